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

// Its parts; StaticMapStarCollectAnimation moves it.
class LevelStar : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  engine::Link<engine::Effect> TrailParticle;
  engine::Link<engine::Sprite> StarSpriteRenderer, ShadowSpriteRenderer;
  engine::Picture BlurSprite, StarSprite;  // while it shoots up, and from then on
  // How it spreads out, and how it flies to the chest.
  engine::Curve StartScaleCurve, EndMoveCurve;
};

}  // namespace game
