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
  engine::Picture BlurSprite, StarSprite;  // shown while the star shoots up, and afterwards
  // Easing curves of the star's flight: to its first stop in front of the map, and from there to the chest.
  engine::Curve StartScaleCurve, EndMoveCurve;
};

}  // namespace game
