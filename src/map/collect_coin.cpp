#include "map/collect_coin.h"

#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/random.h"
#include "engine/visual_tweens.h"

namespace game {
namespace {

const engine::Register<CollectCoin> registered{"CollectCoin"};

constexpr engine::Color StartColor{101 / 255.0f, 93 / 255.0f, 54 / 255.0f, 0};

}  // namespace

void CollectCoin::Describe(engine::Fields& fields) {
  fields("CoinAnimator", CoinAnimator);
  fields("CoinSpriteRenderer", CoinSpriteRenderer);
}

void CollectCoin::OnEnabled() {
  CoinAnimator->Play("CoinCollectAnimation", engine::Random::Visuals().Range(0.0f, 0.1f));
  CoinSpriteRenderer->Color = StartColor;
  engine::ColorTo(*CoinSpriteRenderer, engine::White, 0.5f);
}

}  // namespace game
