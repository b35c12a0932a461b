#include "items/combo_item.h"

#include "board/cell.h"
#include "board/match_group.h"

namespace game {

void IComboItem::SetComboGroup(const MatchGroup& group) {
  for (Cell* cell : group.AllCells) _fallBlockers.push_back(cell->RejectsFallInside());
}

}  // namespace game
