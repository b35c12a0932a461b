// A star that flies from a won level into the star chest.
#pragma once

#include "engine/component.h"
#include "engine/ease.h"
#include "engine/object.h"
#include "engine/picture.h"

namespace engine {
class Effect;
class Sprite;
}  // namespace engine

namespace game {

// Holds the parts of a star. StaticMapStarCollectAnimation moves the star.
class LevelStar : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  engine::Link<engine::Effect> TrailParticle;
  engine::Link<engine::Sprite> StarSpriteRenderer, ShadowSpriteRenderer;
  // BlurSprite is shown at the start of the star's flight, StarSprite afterwards.
  engine::Picture BlurSprite, StarSprite;
  // Easing curves for the two parts of the star's flight. StartScaleCurve: the star grows and shoots up to
  // the place where it pauses. EndMoveCurve: the star flies on into the chest.
  engine::Curve StartScaleCurve, EndMoveCurve;
};

}  // namespace game
