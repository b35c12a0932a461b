// One goal of a level.
#pragma once

#include <string>
#include <string_view>

namespace game {

enum class ItemType;

// So many pieces of a kind, to be collected or destroyed.
class Goal {
 public:
  // By its name in the level ("duckgoal", in any case). A name that means nothing gives the type None.
  Goal(std::string_view goalName, int count);
  Goal(ItemType type, int count);

  void Decrease(int amount) { Count = Count > amount ? Count - amount : 0; }
  void Increase(int amount) { Count += amount, TotalCount += amount; }
  // "[Goal: Type=Duck, Count=3]"
  std::string ToString() const;

  // Still to go, and how many there are in all.
  int Count = 0;
  int TotalCount = 0;
  ItemType Type{};
  // Goals are shown in ascending order.
  int Order = 0;
};

}  // namespace game
