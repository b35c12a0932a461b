// The anvil that falls through a column.
#include <algorithm>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "data/inventory_item_type.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/tween.h"
#include "items/item.h"
#include "play/booster_manager.h"
#include "play/booster_use.h"
#include "play/particle_pool.h"
#include "play/shake_animation.h"
#include "shell/camera_helper.h"
#include "ui/audio_manager.h"

namespace game {
namespace {

class AnvilBooster : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Shows the anvil at `position`, with a trail of dust.
  void PlayIn(engine::Vec3 position);
  // Called when the anvil lands. Hides the anvil and shakes the screen.
  void PlayHit();
  // Waits until the screen has stopped shaking, then deactivates the node.
  engine::Routine GetWaiter();

  engine::Link<engine::Node> AnvilSpriteRenderer;
  engine::Link<engine::Effect> TrailSmokeParticle;

 private:
  std::vector<engine::Ref<ShakeAnimation>> _shakes;
};

const engine::Register<AnvilBooster> registered{"AnvilBooster"};

class AnvilUse : public BoosterUse {
  bool Accepts(const Item& item) const override {
    return !item.IsSpecialItem() && item.BoosterAnvilCanBeUsed();
  }
  engine::Routine Use(Target cell) override;
  engine::Tween HitColumn(const Cell& cell, engine::Node& anvil);
};

const RegisterBoosterUse<AnvilUse> registeredUse{InventoryItemType::Anvil};

constexpr float SecondsPerCell = 0.1f;
constexpr float StartY = 7;
constexpr float BottomOffset = 0.6f;      // from the anvil's node down to its lower edge
constexpr float SlowStartSeconds = 0.5f;  // skipped at the beginning of the fall
constexpr float ClankDelay = 0.95f;       // from the start of the sound to its clank

}  // namespace

void AnvilBooster::Describe(engine::Fields& fields) {
  fields("AnvilSpriteRenderer", AnvilSpriteRenderer);
  fields("TrailSmokeParticle", TrailSmokeParticle);
}

void AnvilBooster::PlayIn(engine::Vec3 position) {
  Host().SetWorldPosition(position);
  Host().SetActive(true);
  AnvilSpriteRenderer->SetActive(true);
  TrailSmokeParticle->Play();
}

void AnvilBooster::PlayHit() {
  TrailSmokeParticle->Stop();
  AnvilSpriteRenderer->SetActive(false);
  ParticlePool::PlayParticle(&ParticlePool::AnvilHitParticle,
                             Host().WorldPosition() + engine::Vec3(0, 1.95f, 0));
  _shakes.clear();
  for (const auto& panel : LevelBuilder::Instance()->ShakePanels)
    _shakes.emplace_back(ShakeAnimation::Shake(*panel, 0.2f, 0.3f, 0, ShakeAnimation::Direction::Y));
}

engine::Routine AnvilBooster::GetWaiter() {
  for (const engine::Ref<ShakeAnimation> shake : _shakes) co_await ShakeAnimation::WaitFor(shake);
  Host().SetActive(false);
}

// Returns the fall of the anvil through the cell's column. The anvil accelerates over the whole fall, so the
// ease of the single steps is linear.
engine::Tween AnvilUse::HitColumn(const Cell& cell, engine::Node& anvil) {
  const TessaryGrid& grid = *cell.CurrentGrid;
  const auto fallTo = [&](float y, float seconds) {
    const engine::Vec3 position = anvil.WorldPosition();
    return engine::MoveToWorld(anvil, {position.x, y, position.z}, seconds).SetEase(engine::Ease::Linear);
  };
  engine::Sequence fall(*this);
  const float entryY = grid.At(cell.X, grid.Height - 1)->GetFrozenPosition().y + 1 + BottomOffset;
  fall.Append(fallTo(entryY, (StartY - entryY) * SecondsPerCell));
  for (int y = grid.Height - 1; y >= 0; --y) {
    Cell& passed = *grid.At(cell.X, y);
    fall.Append(fallTo(passed.GetFrozenPosition().y + BottomOffset, SecondsPerCell));
    fall.AppendCallback([this, &passed] { HitCell(passed, Direction::Up, ExplodeReason::Anvil); });
  }
  const float screenBottom = CameraHelper->Bottom.y;
  const float distanceBelowBoard = grid.At(cell.X, 0)->GetFrozenPosition().y - screenBottom;
  fall.Append(fallTo(screenBottom, distanceBelowBoard * SecondsPerCell));
  fall.SetEase(engine::Ease::InCubic);
  return fall;
}

engine::Routine AnvilUse::Use(Target cell) {
  if (!SpendOrCancel()) co_return;
  engine::Hold fallBlocker = FallManager::IncreaseWaitingFallBlocker();
  co_await engine::NextFrame();
  AnvilBooster& anvil = *ToolNode("Anvil").Get<AnvilBooster>();
  anvil.PlayIn({cell->GetFrozenPosition().x, StartY, cell->GetFrozenPosition().z});
  engine::Tween fall = HitColumn(*cell, anvil.Host());
  fall.GoTo(SlowStartSeconds);
  // Starts the sound so that its clank is heard when the anvil lands.
  const float secondsUntilLanding = fall.Duration() - SlowStartSeconds;
  engine::CallLater(*this, std::max(secondsUntilLanding - ClankDelay, 0.f),
                    [] { AudioManager::Play(AudioTag::BoosterAnvil, PlayMode::Frame); });
  co_await fall;
  anvil.PlayHit();
  co_await anvil.GetWaiter();
  co_await engine::Seconds(0.1f);
  fallBlocker.Release();
  co_await engine::NextFrame();  // the pieces above start to fall
  co_await engine::Until([] { return !FallManager::AreThereFallingItems(); });
  _manager->SwitchToGamePlay();
}

}  // namespace game
