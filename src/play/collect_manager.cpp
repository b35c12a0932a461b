#include "play/collect_manager.h"

#include "engine/sprite.h"
#include "play/collect_animation.h"
#include "play/collect_data.h"

namespace game {
namespace {

const engine::Register<CollectManager> registered{"CollectManager"};

// Added to the drawing order of collected pieces. Puts them behind the pieces of their row that stay on the
// board.
constexpr int BehindOrderOffset = -50;

// Determines the order in which pieces fly that were collected for the same goal in the same frame. The
// column nearest to the goal takes off first.
void InsertDelays(const std::vector<engine::Ref<CollectAnimation>>& flights) {
  CollectData cells;
  const CollectAnimation* first = nullptr;
  for (const auto& flight : flights) {
    if (!flight || !flight->ReferencedCell) continue;
    if (!first) first = flight.Get();
    cells.Add(*flight->ReferencedCell);
  }
  if (!first) return;
  const bool fromLeft = cells.StartFromLeft(first->TargetPosition);
  for (const auto& flight : flights) {
    const Cell* cell = flight ? flight->ReferencedCell.Get() : nullptr;
    if (!cell) continue;
    flight->XDelay = cells.ColumnsFromSide(*cell, fromLeft);
    flight->YDelay = cell->Y - cells.LowestRows[size_t(cell->X)];
    if (flight->CollectSpriteRenderer)
      flight->CollectSpriteRenderer->Host().Order += flight->YDelay + BehindOrderOffset;
  }
}

}  // namespace

void CollectManager::Register(CollectAnimation& animation) {
  _newFlights[size_t(animation.TopPanelGoalId)].emplace_back(animation);
  _hasNewFlights = true;
}

void CollectManager::OnLateFrame() {
  if (!_hasNewFlights) return;
  _hasNewFlights = false;
  for (auto& flights : _newFlights) {
    InsertDelays(flights);
    flights.clear();
  }
}

}  // namespace game
