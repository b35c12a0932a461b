#include "items/mole_item.h"

#include "board/cell.h"
#include "engine/animator.h"
#include "engine/chance.h"
#include "engine/fields.h"

namespace game {
namespace {

const engine::Register<MoleItem> registered{"MoleItem"};

// The mole looks over the edge of the piece above it.
constexpr int MoleOrder = 1361;

}  // namespace

void MoleItem::Describe(engine::Fields& fields) {
  HidingItem::Describe(fields);
  fields("MoleSortingGroup", MoleSortingGroup);
  fields("BoardFrontSpriteRenderer", BoardFrontSpriteRenderer);
}

// Moles side by side don't look out in step.
void MoleItem::OnItemCreated(Level& level) {
  HidingItem::OnItemCreated(level);
  CurrentAnimator->Play("Idle", engine::Chance::Looks().Value());
}

void MoleItem::ChangeSorting(Sorting sorting) {
  HidingItem::ChangeSorting(sorting);
  if (const Cell* cell = CurrentCell()) sorting.Order = MoleOrder - 20 * cell->Y;
  sorting.ApplyTo(*MoleSortingGroup);
  sorting.Above(1).ApplyTo(*BoardFrontSpriteRenderer);
}

void MoleItem::StartTranformationToNewLayer() {
  CurrentAnimator->Play("MoleUpAnimation");
  PlayAudio(0);
}

void MoleItem::Hide() { CurrentAnimator->Play("MoleDownAnimation"); }

}  // namespace game
