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

void InsertDelays(const std::vector<engine::Ref<CollectAnimation>>& flights) {
  CollectData data;
  const CollectAnimation* first = nullptr;
  for (const auto& flight : flights) {
    if (!flight || !flight->ReferencedCell) continue;
    if (!first) first = flight.Get();
    data.Add(*flight->ReferencedCell);
  }
  if (!first) return;
  const bool fromLeft = data.StartFromLeft(first->TargetPosition);
  for (const auto& flight : flights) {
    const Cell* cell = flight ? flight->ReferencedCell.Get() : nullptr;
    if (!cell) continue;
    flight->XDelay = data.ColumnsFromSide(*cell, fromLeft);
    flight->YDelay = cell->Y - data.LowestRows[size_t(cell->X)];
    if (flight->CollectSpriteRenderer)
      flight->CollectSpriteRenderer->Host().Order += flight->YDelay + BehindOrderOffset;
  }
}

}  // namespace

void CollectManager::Register(CollectAnimation& animation) {
  _collects[size_t(animation.TopPanelGoalId)].emplace_back(animation);
  _dirty = true;
}

void CollectManager::OnLateFrame() {
  if (!std::exchange(_dirty, false)) return;
  for (auto& flights : _collects) {
    InsertDelays(flights);
    flights.clear();
  }
}

}  // namespace game
