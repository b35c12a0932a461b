#include "items/magic_hat_item.h"

#include "board/cell.h"
#include "board/fall_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "board/tessary_grid.h"
#include "engine/animator.h"
#include "play/collect_animation.h"
#include "play/particle_player.h"

namespace game {
namespace {

const engine::Register<MagicHatItem> registered{"MagicHatItem"};

// Time until the carrot comes out of the hat, in seconds.
constexpr float ThrowDelay = 0.15f;
// Added to the drawing order, because the rabbit sticks out of its cell and would be hidden by the piece
// above.
constexpr int HatOrder = 130;

}  // namespace

engine::Routine MagicHatItem::ThrowCarrot() {
  // Keeps the level from ending before the carrot has taken off.
  const engine::Hold hold = FallManager::IncreaseStatAnimation();
  CurrentAnimator->Play("MagicHatThrowAnimation");
  PlayAudio(0);
  co_await engine::Seconds(ThrowDelay);

  CollectAnimation& flight = PrepareThrow(*CurrentLevel->CurrentLevelBuilder->GenericCollectItem);
  flight.StartAnimation();
  if (ParticlePlayer* trail = PlayParticle(0)) flight.SetParticle(*trail);
}

// --- Appearance ---

void MagicHatItem::ChangeSorting(Sorting sorting) { ThrowingItem::ChangeSorting(sorting.Above(HatOrder)); }

// Updates the drawing order of a whole stack of hats. Lower hats are in front, so that no rabbit is hidden by
// the hat above it.
void MagicHatItem::OnCellChanged() {
  ThrowingItem::OnCellChanged();
  MagicHatItem* hat = this;
  while (MagicHatItem* upper = hat->NextHat(Direction::Up)) hat = upper;
  if (!hat->CurrentCell()) return;
  Sorting sorting = GetItemSorting(hat->CurrentCell()->Y);
  for (; hat; hat = hat->NextHat(Direction::Down)) {
    hat->ChangeSorting(sorting);
    sorting = sorting.Above(1);
  }
}

MagicHatItem* MagicHatItem::NextHat(Direction side) const {
  const Cell* cell = CurrentCell();
  const Cell* next = cell ? cell->CurrentGrid->GetCellWithDirection(cell, side) : nullptr;
  return next && next->HasItem() ? dynamic_cast<MagicHatItem*>(next->CurrentItem()) : nullptr;
}

}  // namespace game
