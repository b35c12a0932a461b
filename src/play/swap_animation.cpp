#include "play/swap_animation.h"

#include "board/cell.h"
#include "board/fall_manager.h"
#include "engine/node.h"
#include "items/item.h"

namespace game {

static const engine::Register<SwapAnimation> registered{"SwapAnimation"};

void SwapAnimation::Swap(Item& target) {
  Item& own = *Host().Get<Item>();
  Cell &from = *own.CurrentCell(), &to = *target.CurrentCell();
  _holds.push_back(FallManager::IncreaseStatAnimation());  // delays the end of the level
  for (Cell* cell : {&from, &to}) _holds.push_back(cell->RejectsFallInside());
  _moves = {MoveToCell(own, to), MoveToCell(target, from)};
  _moves[0].MoveTween.SetOwner(*this).OnKill([this] { _holds.clear(); });
}

SwapAnimation::Move SwapAnimation::MoveToCell(Item& item, Cell& cell) const {
  item.SetCurrentCell(&cell);
  return {item,
          engine::MoveTo(item.Host(), cell.GetFrozenLocalPosition(), AnimationTime).SetDelay(AnimationDelay)};
}

// If a piece starts to fall during the swap, stops moving it, so that it falls from its current position.
void SwapAnimation::OnFrame() {
  for (Move& move : _moves)
    if (move.Piece && move.Piece->IsFalling) move.MoveTween.Kill();
}

}  // namespace game
