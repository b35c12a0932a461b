#include "board/fall_manager.h"

#include "board/cell.h"
#include "board/fall_animation.h"
#include "board/level.h"
#include "board/tessary_grid.h"
#include "engine/fields.h"
#include "items/item.h"

namespace game {
using engine::Hold;

namespace {

const engine::Register<FallManager> registered{"FallManager"};

// New pieces normally enter at the height of FallReference. As long as the previous piece is less than this
// distance below FallReference, the next piece enters higher up, so that the two don't overlap.
constexpr float MinSpawnGap = 0.2f;

Hold Take(engine::HoldCounter FallManager::* counter) {
  FallManager* manager = FallManager::Instance();
  return manager ? (manager->*counter).Take() : Hold();
}

bool IsHeld(engine::HoldCounter FallManager::* counter) {
  const FallManager* manager = FallManager::Instance();
  return manager && (manager->*counter).IsHeld();
}

}  // namespace

void FallManager::Describe(engine::Fields& fields) { fields("FallReference", FallReference); }

Hold FallManager::AddOneFall() { return Take(&FallManager::Falls); }
Hold FallManager::IncreaseWaitingFallBlocker() { return Take(&FallManager::WaitingFallBlockers); }
Hold FallManager::IncreaseMechanicAnimation() { return Take(&FallManager::MechanicAnimations); }
Hold FallManager::IncreaseStatAnimation() { return Take(&FallManager::StatAnimations); }

bool FallManager::AreFallsBlocked() { return IsHeld(&FallManager::WaitingFallBlockers); }
bool FallManager::AreThereFallingItems() { return IsHeld(&FallManager::Falls); }
bool FallManager::AreThereMechanicAnimations() { return IsHeld(&FallManager::MechanicAnimations); }
bool FallManager::AreThereActiveAnimations() {
  return AreThereFallingItems() || AreThereMechanicAnimations() || IsHeld(&FallManager::StatAnimations);
}

void FallManager::StartRunning() {
  if (Instance()) Instance()->_started = true;
}

// Prepares for a new attempt.
void FallManager::SceneReloadedSetups(Level& level) {
  _currentLevel = level;
  _started = false;
  for (engine::HoldCounter* counter : {&Falls, &WaitingFallBlockers, &MechanicAnimations, &StatAnimations})
    counter->Reset();
}

// Goes through each column from the bottom: a piece that moves frees its cell for the one above, so a whole
// stack drops by one cell per frame.
void FallManager::OnFrame() {
  if (!_started || !_currentLevel || WaitingFallBlockers.IsHeld()) return;
  const auto cells = _currentLevel->CurrentGrid->WalkOnExistings();
  for (Cell* cell : cells) {
    Cell* below = cell->FirstExistingBottomCell;
    if (below && cell->HasItem() && !below->HasItem() && below->CanItemsFallInside() &&
        cell->CanItemFallFromThisCell())
      FallItemInCell(*cell, *below);
  }
  for (Cell* cell : cells)
    if (cell->IsFilling && !cell->HasItem() && cell->CanItemsFallInside()) Fill(*cell);
}

void FallManager::FallItemInCell(Cell& source, Cell& target) {
  source.UpdateFall(target);
  Item& item = *source.CurrentItem();
  item.IsFalling = true;
  item.AppendFallAnimation(target);
  target.SetCurrentItem(&item);
}

// Lets a new piece fall into the cell from above the board.
void FallManager::Fill(Cell& cell) {
  Item* item = cell.CreateRefillItem();
  if (!item) return;
  cell.SetCurrentItem(item);
  item->FilledNewly = true;
  engine::Vec3 position = cell.GetFrozenPosition();
  position.y = SpawnY(cell);
  item->Host().SetWorldPosition(position);
  item->AppendFallAnimation(cell);
}

// Returns the height at which a new piece enters: that of FallReference or, if the previous piece is still
// near it, one cell above that piece.
float FallManager::SpawnY(const Cell& cell) const {
  const float fallPoint = FallReference->WorldPosition().y;
  const Cell* below = cell.FirstExistingBottomCell;
  if (!below || !below->HasItem()) return fallPoint;
  const Item& previous = *below->CurrentItem();
  const float height = previous.Host().WorldPosition().y;
  const bool isFallingIn = previous.IsFalling && previous.FilledNewly && previous.CurrentFallAnimation;
  const bool isNear = isFallingIn && height > fallPoint - MinSpawnGap;
  return isNear ? height + 1 : fallPoint;
}

}  // namespace game
