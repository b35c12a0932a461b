// The effects of boosters on the board.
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

// Base class of the effects of boosters. Attached to the node of the level being played, and destroyed with
// it. Each use spends one booster and counts as a turn, but not as a move. Nothing falls until the booster
// has struck.
//
// Each booster has a class derived from this one, which registers itself in its source file:
//   const RegisterBoosterUse<HammerUse> registered{InventoryItemType::Hammer};
class BoosterUse : public engine::Component {
 public:
  // Returns the effect of the booster in this level; null if the booster isn't used on a board.
  static BoosterUse* Of(InventoryItemType booster, Level& level);

  // Whether the booster has an effect on the content of the cell.
  bool CanBeUsed(const Cell& cell) const;
  void Start(BoosterManager& manager, Cell& cell);

  using Factory = std::function<BoosterUse&(engine::Node& level)>;
  static void Register(InventoryItemType booster, Factory factory);

 protected:
  using Target = engine::Ref<Cell>;  // never null: the cells live as long as this component
  virtual bool Accepts(const Item& item) const = 0;
  // Whether the booster hits pieces, rather than shuffling or painting them. Such boosters can be used on
  // every covered cell, because they hit what covers it.
  virtual bool HitsItems() const { return true; }
  // Uses the booster on the cell. Must call SwitchToGamePlay at the end.
  virtual engine::Routine Use(Target cell) = 0;

  // Takes one booster from the player's inventory. If the player has none left or the change can't be stored,
  // calls SwitchToGamePlay and returns false.
  bool SpendOrCancel();
  // Returns a node that the booster uses on the board, such as "Hammer". If the node doesn't exist yet,
  // creates it from the template with this name in assets/templates/Boosters.
  engine::Node& ToolNode(std::string_view name) const;
  // Hits a cell that the booster passes. Does nothing if the cell's content can't be hit.
  void HitCell(Cell& cell, Direction from, ExplodeReason reason);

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
