#include "map/level_star.h"

#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/sprite.h"

namespace game {
namespace {
const engine::Register<LevelStar> registered{"LevelStar"};
}

void LevelStar::Describe(engine::Fields& fields) {
  fields("TrailParticle", TrailParticle);
  fields("StarSpriteRenderer", StarSpriteRenderer);
  fields("ShadowSpriteRenderer", ShadowSpriteRenderer);
  fields("BlurSprite", BlurSprite);
  fields("StarSprite", StarSprite);
  fields("StartScaleCurve", StartScaleCurve);
  fields("EndMoveCurve", EndMoveCurve);
}

}  // namespace game
