// Condition under which a group may supply pieces.
#pragma once

#include <optional>

namespace game {

enum class ItemType;
class Level;
struct MapFieldEntry;

// Condition on the number of pieces of one type on the board. For example, the key "countofduck" with the
// value "<3" means fewer than 3 ducks.
class GroupCondition {
 public:
  // Logs an error and returns an empty result if the key is unknown, or if the text has no operator followed
  // by a number.
  static std::optional<GroupCondition> Create(const MapFieldEntry& entry);
  bool IsMet(const Level& level) const;

 private:
  using Comparison = bool (*)(int count, int target);
  GroupCondition(ItemType itemType, Comparison isMet, int target)
      : _itemType(itemType), _isMet(isMet), _target(target) {}

  ItemType _itemType;
  Comparison _isMet;
  int _target;
};

}  // namespace game
