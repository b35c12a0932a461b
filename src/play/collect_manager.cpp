#include "play/collect_manager.h"

#include <algorithm>
#include <limits>

#include "board/cell.h"
#include "board/match_group.h"
#include "engine/sprite.h"
#include "play/collect_animation.h"

namespace game {
namespace {

const engine::Register<CollectManager> registered{"CollectManager"};

// Below the pieces that it leaves behind.
constexpr int StartOrder = -50;

// How the pieces stood on the board that were collected together.
struct CollectData {
  std::array<int, MaxBoardSize> MinYForXs;
  const Cell *MostLeft = nullptr, *MostRight = nullptr;

  CollectData() { MinYForXs.fill(std::numeric_limits<int>::max()); }
  void Add(const Cell& cell) {
    if (!MostLeft || cell.X < MostLeft->X) MostLeft = &cell;
    if (!MostRight || cell.X > MostRight->X) MostRight = &cell;
    int& lowest = MinYForXs[size_t(cell.X)];
    lowest = std::min(lowest, cell.Y);
  }
  bool StartFromLeft(engine::Vec3 target) const {
    return engine::Length(target - MostLeft->GetFrozenPosition()) <=
           engine::Length(target - MostRight->GetFrozenPosition());
  }
};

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
    flight->XDelay = fromLeft ? cell->X - data.MostLeft->X : data.MostRight->X - cell->X;
    flight->YDelay = cell->Y - data.MinYForXs[size_t(cell->X)];
    if (flight->CollectSpriteRenderer)
      flight->CollectSpriteRenderer->Host().Order += flight->YDelay + StartOrder;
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
