#include "play/swap_animation.h"

#include "board/cell.h"
#include "engine/node.h"
#include "engine/tween.h"
#include "items/item.h"

namespace game {
namespace {

const engine::Register<SwapAnimation> registered{"SwapAnimation"};

engine::Tween MoveInto(Item& item, Cell& cell) {
  item.SetCurrentCell(&cell);
  return engine::MoveToWorld(item.Host(), cell.GetFrozenPosition(), SwapAnimation::AnimationTime)
      .SetDelay(SwapAnimation::AnimationDelay);
}

}  // namespace

void SwapAnimation::Swap(Item& target) {
  Item& own = *Host().Get<Item>();
  Cell &from = *own.CurrentCell(), &to = *target.CurrentCell();
  for (Cell* cell : {&from, &to}) _closedCells.push_back(cell->RejectsFallInside());
  MoveInto(own, to).SetTarget(*this).OnComplete([this] {
    _closedCells.clear();
    if (OnComplete) OnComplete();
  });
  MoveInto(target, from);
}

}  // namespace game
