#include "items/disco_ball_and_bomb_item.h"

#include "board/cell.h"
#include "board/level.h"
#include "board/level_builder.h"

namespace game {

static const engine::Register<DiscoBallAndBombItem> registered{"DiscoBallAndBombItem"};

SpecialItem* DiscoBallAndBombItem::CreateSpecialItem(const Cell& cell) {
  return CurrentLevel->CurrentLevelBuilder->CreateSpecialItemWithoutCell(ItemType::Bomb, MatchType::None,
                                                                         cell.GetFrozenPosition());
}

}  // namespace game
