// A goal of a level, such as 12 ducks.
#pragma once

#include <string>
#include <string_view>

namespace game {

enum class ItemType;

// A number of pieces of one type that have to be collected or destroyed.
class Goal {
 public:
  // `goalName`: the goal's name in the stored level, such as "duckgoal". Upper and lower case don't matter.
  // An unknown name results in the type None.
  Goal(std::string_view goalName, int count);
  Goal(ItemType type, int count);

  void Decrease(int amount) { Count = Count > amount ? Count - amount : 0; }
  void Increase(int amount) {
    Count += amount;
    TotalCount += amount;
  }
  // Returns a description such as "[Goal: Type=Duck, Count=3]".
  std::string ToString() const;

  // Number of pieces still needed, and in total.
  int Count = 0;
  int TotalCount = 0;
  ItemType Type{};
  // Goals are shown in ascending order of this number.
  int Order = 0;
};

}  // namespace game
