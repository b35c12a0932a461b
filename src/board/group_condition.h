// When a group may give pieces.
#pragma once

#include <optional>
#include <string_view>

namespace game {

enum class ItemType;
class Level;
struct MapFieldEntry;

// So many pieces of a kind are on the board: "countofduck" with "<3".
class GroupCondition {
 public:
  // None for an unknown key, which is logged, and for a text without an operator and a number.
  static std::optional<GroupCondition> Create(const MapFieldEntry& entry);
  bool IsMet(const Level& level) const;

 private:
  enum class Operand { Equal, NotEqual, Less, LessOrEqual, Greater, GreaterOrEqual };
  bool Read(std::string_view text);

  ItemType _itemType{};
  Operand _operand = Operand::Equal;
  int _target = 0;
};

}  // namespace game
