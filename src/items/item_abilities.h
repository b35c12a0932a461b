// What only some pieces can do. Whoever needs it asks the piece: if (auto* aware =
// dynamic_cast<IExplodeAware*>(item)) …
#pragma once

#include "levels/match_type.h"

namespace game {

class Item;

// Hears of the end of each turn. Joins Level::ExplodeAwareItem when it is created.
class IExplodeAware {
 public:
  virtual ~IExplodeAware() = default;
  virtual void ExplosionOccured(int movesLeft) = 0;
};

// Hears of each tap that did something. Joins Level::TouchAwareItem when it is created.
class ITouchAware {
 public:
  virtual ~ITouchAware() = default;
  virtual void TouchOccured() = 0;
};

// Stands around another piece: a cage, a wall.
class IHoldsItem {
 public:
  virtual ~IHoldsItem() = default;
  // The piece has no cell of its own; the level builder moves it into the RelativeContainer of this one.
  virtual void SetInnerItem(Item& item) = 0;
};

// Takes at least two hits from a bomb that covers it: marked once for each of its cells that the blast
// covers, and asked after the blast.
class ICanExplodeAtLeast2 {
 public:
  virtual ~ICanExplodeAtLeast2() = default;
  virtual void MarkShouldExplodeAtLeast2() = 0;
  virtual void CheckIfExtraExplodeNeeded() = 0;
};

// Takes another colour from the paint brush.
class ICanBePaint {
 public:
  virtual ~ICanBePaint() = default;
  virtual void Paint(MatchType color) = 0;
};

// Shows that the finger rests on its group.
class ICanShowCurrentlyUnderTap {
 public:
  virtual ~ICanShowCurrentlyUnderTap() = default;
  virtual void ShowCurrentlyUnderTap() = 0;
  virtual void HideCurrentlyUnderTap() = 0;
};

}  // namespace game
