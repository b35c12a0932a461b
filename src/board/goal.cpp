#include "board/goal.h"

#include "engine/format.h"
#include "levels/item_catalogue.h"

namespace game {

Goal::Goal(std::string_view goalName, int count) : Goal(FindGoalType(goalName), count) {}
Goal::Goal(ItemType type, int count)
    : Count(count), TotalCount(count), Type(type), Order(GetItemInfo(type).GoalOrder) {}

std::string Goal::ToString() const {
  return engine::Format("[Goal: Type={0}, Count={1}]", Name(Type), Count);
}

}  // namespace game
