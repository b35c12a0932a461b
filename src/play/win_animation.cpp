#include "play/win_animation.h"

#include <algorithm>

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/hint_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/label.h"
#include "engine/node.h"
#include "engine/random.h"
#include "engine/tween.h"
#include "items/can_cast_shadow_component.h"
#include "items/horizontal_rocket_item.h"
#include "play/particle_player.h"
#include "play/particle_pool.h"
#include "play/score_manager.h"
#include "play/settings_panel.h"
#include "play/tessary_top_panel.h"
#include "ui/audio_manager.h"

namespace game {
namespace {

constexpr float SecondsBetweenRockets = 0.2f, SecondsPerUnit = 0.075f;

// Number of exploded special items after which the bar below the board is disabled.
constexpr int ItemsUntilPanelDisabled = 3;

// Returns the position where the rays start, right below the number in the moves counter.
engine::Vec3 PositionBelow(const engine::Label& number) {
  const engine::Node& node = number.Host();
  return node.WorldPosition() - engine::Vec3(0, number.EmSize() * node.WorldScale().y / 2 + 0.05f, 0);
}

SpecialItem* FindSpecialItem(const Cell& cell) {
  return cell.Exists ? dynamic_cast<SpecialItem*>(cell.CurrentItem()) : nullptr;
}

void DisableBottomPanel() {
  if (SettingsPanel* panel = SettingsPanel::Instance()) panel->DisableBottomPanel();
}

}  // namespace

void WinAnimation::Prepare(TessaryTopPanel& topPanel, Level& level) {
  _currentTopPanel = topPanel;
  _currentLevel = level;
}

std::vector<Cell*> WinAnimation::FindCellsForRockets() const {
  std::vector<Cell*> cells;
  for (Cell* cell : _currentLevel->CurrentGrid->WalkOnExistings())
    if (!cell->HasCellItem() && cell->HasItem() && cell->CurrentItem()->CanBeReplacedByPreLevelBooster())
      cells.push_back(cell);
  engine::Random::Gameplay().Shuffle(cells);
  return cells;
}

// Turns the remaining moves into rockets and explodes them. Moves for which there was no room only earn
// points.
engine::Routine WinAnimation::StartMovesLeft() {
  if (auto* hints = HintManager::Instance()) hints->DisableComboHints();
  co_await ThrowRockets();
  co_await engine::Seconds(1);
  co_await ExplodeSpecialItems();
  while (_currentLevel->MovesLeft() > 0) {
    _currentLevel->IncreaseMoveCount();
    ++_scoredMoves;
    ScoreManager::RaiseSudden(RocketScore);
    co_await engine::NextFrame();
  }
  while (FallManager::AreThereActiveAnimations()) co_await engine::NextFrame();
}

void WinAnimation::SkipAnimations() {
  StopRoutines();
  for (const auto& ray : _rays)
    if (ray) ray->HardStop();
  ScoreManager::RaiseSudden((_currentLevel->MovesLeftBeforeWin - _scoredMoves) * Level::SkipRocketScore);
}

// --- Remaining moves ---

// Turns the remaining moves into rockets. Keeps pieces from falling, so that each cube is still in its place
// when its rocket arrives.
engine::Routine WinAnimation::ThrowRockets() {
  // If a booster has met the last goal, it still holds the pieces above the gap.
  while (FallManager::AreFallsBlocked()) co_await engine::NextFrame();
  do co_await engine::NextFrame();
  while (FallManager::AreThereFallingItems());
  const engine::Hold falls = FallManager::IncreaseWaitingFallBlocker();
  const std::vector<Cell*> cells = FindCellsForRockets();
  const int rockets = std::clamp(_currentLevel->MovesLeft(), 0, int(cells.size()));
  for (int i = 0; i < rockets; ++i)
    StartRoutine(ThrowRocket(cells[size_t(i)], float(i) * SecondsBetweenRockets));
  while (_landedRockets < rockets) co_await engine::NextFrame();
}

// Uses one move for a ray that flies from the moves counter to the cell, and becomes a rocket there.
engine::Routine WinAnimation::ThrowRocket(engine::Ref<Cell> target, float delay) {
  if (delay > 0) co_await engine::Seconds(delay);
  AudioManager::Play(AudioTag::RemainingThrow, PlayMode::Frame);
  _currentLevel->IncreaseMoveCount();
  const engine::Vec3 start = PositionBelow(*_currentTopPanel->MovesLeftText);
  const engine::Vec3 end = target->GetFrozenPosition();
  const float seconds = engine::Length(end - start) * SecondsPerUnit;
  const engine::Ref<ParticlePlayer> ray =
      ParticlePool::PlayParticle(&ParticlePool::RemainingMoveRayParticle, start);
  if (ray) {
    _rays.push_back(ray);
    engine::MoveToWorld(ray->Host(), end, seconds).SetEase(engine::Ease::OutSine);
  }
  co_await engine::Seconds(seconds);
  if (ray) ray->SoftStop();
  co_await PlaceRocket(target);
}

// Replaces the piece in the cell with a rocket.
engine::Routine WinAnimation::PlaceRocket(engine::Ref<Cell> target) {
  ++_landedRockets;
  const engine::Vec3 position = target->GetFrozenPosition();
  const engine::Ref<Item> old = target->CurrentItem();
  const engine::Ref<Item> rocket = LevelBuilder::Instance()->CreateRandomRocket(position);
  target->SetCurrentItem(rocket.Get());
  rocket->Host().SetScale(0);
  if (old) {
    co_await engine::ScaleTo(old->Host(), 0.5f, 0.1f);
    old->Host().SetScale(1);  // for its next use, because it may return to a pool
    old->RemoveSelf();
  }
  rocket->ChangeSorting(rocket->GetSorting().Above(200));
  CanCastShadowComponent::UpdateShadow(*target);
  ParticlePool::PlayParticle(&ParticlePool::RemainingMoveReplaceParticle, position);
  AudioManager::Play(AudioTag::RemainingPlace, PlayMode::Frame);
  co_await engine::ScaleTo(rocket->Host(), 1.2f, 0.15f);
  co_await engine::ScaleTo(rocket->Host(), 1, 0.08f);
  ++_scoredMoves;
  ScoreManager::RaiseScore(RocketScore);
}

// --- Special items ---

// Explodes the special items one after another, starting at the upper left.
engine::Routine WinAnimation::ExplodeSpecialItems() {
  const TessaryGrid& grid = *_currentLevel->CurrentGrid;
  int exploded = 0;
  for (int y = grid.Height - 1; y >= 0; --y)
    for (int x = 0; x < grid.Width; ++x) {
      SpecialItem* item = FindSpecialItem(*grid.At(x, y));
      if (!item) continue;
      item->CanNotJoinToCombo = true;
      // Applies to vertical rockets as well, because their class derives from this one.
      if (auto* rocket = dynamic_cast<HorizontalRocketItem*>(item)) rocket->AllowBlockFalls();
      ++exploded;
      if (exploded == ItemsUntilPanelDisabled) DisableBottomPanel();
      co_await item->StartAutoExplode({});
    }
  if (exploded < ItemsUntilPanelDisabled) DisableBottomPanel();
}

}  // namespace game
