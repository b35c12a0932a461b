// The glove on a spring that punches through a row.
#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "data/inventory_item_type.h"
#include "engine/animator.h"
#include "engine/effect.h"
#include "engine/fields.h"
#include "engine/tween.h"
#include "items/item.h"
#include "play/booster_manager.h"
#include "play/booster_use.h"
#include "play/shake_animation.h"
#include "shell/camera_helper.h"
#include "ui/audio_manager.h"

namespace game {
namespace {

class BoxingGloveBooster : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // If a wide window would show the glove at `start`, brings it there from outside the window.
  engine::Routine Approach(engine::Vec3 start);
  // Shows the glove at `position`. `seconds`: duration of the punch.
  void PlayAnimationIn(engine::Vec3 position, float seconds);
  // Shakes the screen when the glove hits the edge.
  void ShakeScreen();
  // Pulls the glove back on its spring, then hides it.
  void PlayAnimationOut();

  engine::Link<engine::Animator> BoxingGloveAnimator;
  engine::Link<engine::Effect> ExplodeParticle, HitParticle;

 private:
  engine::Routine PlayOut();
  std::vector<engine::Ref<ShakeAnimation>> _shakes;
  engine::RoutineHandle _out;
};

const engine::Register<BoxingGloveBooster> registered{"BoxingGloveBooster"};

class BoxingGloveUse : public BoosterUse {
  bool Accepts(const Item& item) const override {
    return !item.IsSpecialItem() && item.BoosterBoxingGloveCanBeUsed();
  }
  engine::Routine Use(Target cell) override;
  engine::Tween HitRow(const Cell& cell, engine::Node& glove);
};

const RegisterBoosterUse<BoxingGloveUse> registeredUse{InventoryItemType::BoxingGlove};

constexpr float SecondsPerCell = 0.04f;
constexpr float StartX = -7;
constexpr float GloveLength = 1.2f;  // from the glove's node to the cell that is being hit
// Behind the board, the glove hits the edge of the screen and bounces there for a moment. BounceSeconds is
// the time from the hit, which shakes the screen, to the end of this movement.
constexpr float LastMoveSeconds = 0.4f, BounceSeconds = 0.35f;
// The clip "In" lasts this much longer than the glove takes to cross the board.
constexpr float RemainingClipSeconds = 0.2f;

}  // namespace

void BoxingGloveBooster::Describe(engine::Fields& fields) {
  fields("BoxingGloveAnimator", BoxingGloveAnimator);
  fields("ExplodeParticle", ExplodeParticle);
  fields("HitParticle", HitParticle);
}

engine::Routine BoxingGloveBooster::Approach(engine::Vec3 start) {
  const float outsideX = CameraHelper->Left.x - 1;
  if (start.x <= outsideX) co_return;
  _out.Stop();
  Host().SetWorldPosition({outsideX, start.y, start.z});
  Host().SetActive(true);
  BoxingGloveAnimator->Speed = 0;  // keeps the pose in which the punch starts
  BoxingGloveAnimator->Play("In");
  co_await engine::MoveToWorld(Host(), start, (start.x - outsideX) * SecondsPerCell)
      .SetEase(engine::Ease::Linear);
}

void BoxingGloveBooster::PlayAnimationIn(engine::Vec3 position, float seconds) {
  _out.Stop();
  Host().SetWorldPosition(position);
  Host().SetActive(true);
  BoxingGloveAnimator->Speed = 1 / seconds;
  BoxingGloveAnimator->Play("In");
  ExplodeParticle->Play();
  AudioManager::Play(AudioTag::BoosterBoxing, PlayMode::Frame);
}

void BoxingGloveBooster::ShakeScreen() {
  HitParticle->Play();
  ExplodeParticle->Stop();
  _shakes.clear();
  for (const auto& panel : LevelBuilder::Instance()->ShakePanels)
    _shakes.emplace_back(ShakeAnimation::Shake(*panel, 0.08f, 0.3f, 0.3f, ShakeAnimation::Direction::X));
}

void BoxingGloveBooster::PlayAnimationOut() { _out = StartRoutine(PlayOut()); }

engine::Routine BoxingGloveBooster::PlayOut() {
  for (const engine::Ref<ShakeAnimation> shake : _shakes) co_await ShakeAnimation::WaitFor(shake);
  BoxingGloveAnimator->Speed = 1.42f;
  BoxingGloveAnimator->Play("Out");
  co_await engine::Until([this] { return !BoxingGloveAnimator->IsPlaying(); });
  Host().SetActive(false);
}

// Returns the movement of the glove through the cell's row.
engine::Tween BoxingGloveUse::HitRow(const Cell& cell, engine::Node& glove) {
  const TessaryGrid& grid = *cell.CurrentGrid;
  const auto punchTo = [&](float x, float seconds) {
    const engine::Vec3 position = glove.WorldPosition();
    return engine::MoveToWorld(glove, {x, position.y, position.z}, seconds).SetEase(engine::Ease::Linear);
  };
  engine::Sequence punch(*this);
  const float entryX = grid.At(0, cell.Y)->GetFrozenPosition().x - 1 - GloveLength;
  punch.Append(punchTo(entryX, (entryX - StartX) * SecondsPerCell));
  for (int x = 0; x < grid.Width; ++x) {
    Cell& passed = *grid.At(x, cell.Y);
    punch.Append(punchTo(passed.GetFrozenPosition().x - GloveLength, SecondsPerCell));
    punch.AppendCallback([this, &passed] { HitCell(passed, Direction::Left, ExplodeReason::BoxingGlove); });
  }
  punch.Append(punchTo(CameraHelper->Right.x - 1, LastMoveSeconds).SetEase(engine::Ease::OutElastic, 1));
  punch.InsertCallback(punch.Duration() - BounceSeconds,
                       [&glove] { glove.Get<BoxingGloveBooster>()->ShakeScreen(); });
  punch.AppendInterval(0.1f);
  return punch;
}

engine::Routine BoxingGloveUse::Use(Target cell) {
  if (!SpendOrCancel()) co_return;
  const engine::Hold fallBlocker = FallManager::IncreaseWaitingFallBlocker();
  co_await engine::NextFrame();
  BoxingGloveBooster& glove = *ToolNode("BoxingGlove").Get<BoxingGloveBooster>();
  const engine::Vec3 target = cell->GetFrozenPosition(), start{StartX, target.y, target.z};
  co_await glove.Approach(start);
  glove.PlayAnimationIn(start, float(cell->CurrentGrid->Width) * SecondsPerCell + RemainingClipSeconds);
  co_await HitRow(*cell, glove.Host());
  glove.PlayAnimationOut();
  _manager->SwitchToGamePlay();
}

}  // namespace game
