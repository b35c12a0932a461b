// What boosters do to the board.
#pragma once

#include <functional>
#include <string_view>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/routine.h"
#include "levels/direction.h"

namespace game {

enum class ExplodeReason;
enum class InventoryItemType : int;
class BoosterManager;
class Cell;
class Item;
class Level;

// Sits beside the level being played and ends with it. Each use takes one booster out of the player's bag and
// counts as a turn, not as a move; falls wait until it has struck.
//
// A booster is a class derived from it that registers itself in its source file:
//   const RegisterBoosterUse<HammerUse> registered{InventoryItemType::Hammer};
class BoosterUse : public engine::Component {
 public:
  // What the booster does in this level; none for what isn't used on a board.
  static BoosterUse* Of(InventoryItemType booster, Level& level);

  // Whether it does anything to what is in the cell.
  bool CanBeUsed(const Cell& cell) const;
  void Start(BoosterManager& manager, Cell& cell);

  using Maker = std::function<BoosterUse&(engine::Node& level)>;
  static void Register(InventoryItemType booster, Maker maker);

 protected:
  using Target = engine::Ref<Cell>;
  virtual bool Accepts(const Item& item) const = 0;
  // Strikes what it reaches: also what lies over a cell, which can't be shuffled or painted.
  virtual bool DoesStrike() const { return true; }
  // Ends with SwitchToGamePlay.
  virtual engine::Routine Use(Target cell) = 0;

  // Tells that the booster is at work; false when the player has none after all.
  bool Spend();
  // What acts on the board for a booster, from its template in Boosters.
  engine::Node& Tool(std::string_view name) const;
  // Passes over a cell: hits what can be hit.
  void Strike(Cell& cell, Direction from, ExplodeReason reason);

  engine::Ref<BoosterManager> _manager;

 private:
  InventoryItemType _booster{};
};

template <class T>
struct RegisterBoosterUse {
  explicit RegisterBoosterUse(InventoryItemType booster) {
    BoosterUse::Register(booster, [](engine::Node& level) -> BoosterUse& { return level.GetOrAdd<T>(); });
  }
};

}  // namespace game
