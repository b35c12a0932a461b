#include "items/mole_item.h"

#include "board/cell.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/random.h"

namespace game {
namespace {

const engine::Register<MoleItem> registered{"MoleItem"};

// Drawing order in front of the piece above, because the mole sticks out of its cell.
constexpr int MoleOrder = 1361;

}  // namespace

void MoleItem::Describe(engine::Fields& fields) {
  HidingItem::Describe(fields);
  fields("MoleSortingGroup", MoleSortingGroup);
  fields("BoardFrontSpriteRenderer", BoardFrontSpriteRenderer);
}

// Starts at a random point of the clip, so that neighbouring moles don't move in step.
void MoleItem::OnItemCreated(Level& level) {
  HidingItem::OnItemCreated(level);
  CurrentAnimator->Play("Idle", engine::Random::Visuals().Value());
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
