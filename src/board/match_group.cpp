#include "board/match_group.h"

#include "board/cell.h"
#include "engine/format.h"
#include "items/disco_ball_item.h"

namespace game {
namespace {

ItemType SpecialItemOf(int groupSize) {
  if (groupSize >= 9) return ItemType::DiscoBall;
  if (groupSize >= 7) return ItemType::Bomb;
  return groupSize >= 4 ? ItemType::Rocket : ItemType::None;
}

ItemType ComboOf(int discoBalls, int bombs, int rockets) {
  if (discoBalls + bombs + rockets < 2) return ItemType::None;
  if (discoBalls >= 2) return ItemType::DoubleDiscoBall;
  if (discoBalls == 1) return bombs > 0 ? ItemType::DiscoBallAndBomb : ItemType::DiscoBallAndRocket;
  if (bombs >= 2) return ItemType::DoubleBomb;
  return bombs == 1 ? ItemType::RocketAndBomb : ItemType::DoubleRocket;
}

}  // namespace

MatchGroup::MatchGroup(Cell* clickedCell) : ClickedCell(clickedCell) {
  if (clickedCell && clickedCell->HasItem()) MatchType = clickedCell->CurrentItem()->GetMatchType();
}

void MatchGroup::Summarize() {
  int discoBalls = 0, bombs = 0, rockets = 0;
  for (const Cell* cell : AllCells) {
    if (!cell->HasItem()) continue;
    const Item& item = *cell->CurrentItem();
    AtLeastOneFalling |= item.IsMoving();
    Score += item.GetScore();
    const ItemType type = item.GetItemType();
    discoBalls += type == ItemType::DiscoBall;
    bombs += type == ItemType::Bomb;
    rockets += type == ItemType::Rocket;
  }
  Size = int(AllCells.size());
  CanMatchExplode = Size >= 2;
  CanGenerateSpecialItem = Size >= 5;
  SpecialItemType = SpecialItemOf(Size);
  ComboType = ComboOf(discoBalls, bombs, rockets);
  CanGenerateCombo = ComboType != ItemType::None;
}

DiscoBallItem* MatchGroup::GetFirstDiscoBall() const {
  for (const Cell* cell : AllCells)
    if (cell->HasItem() && cell->CurrentItem()->GetItemType() == ItemType::DiscoBall)
      return dynamic_cast<DiscoBallItem*>(cell->CurrentItem());
  return nullptr;
}

std::string MatchGroup::ToString() const {
  return engine::Format("[MatchGroup: ClickedCell={0}, Size={1}, MatchType={2}, CanExplode={3}]",
                        ClickedCell ? ClickedCell->ToString() : "", Size, Name(MatchType), CanMatchExplode);
}

}  // namespace game
