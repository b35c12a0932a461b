// Interfaces for abilities that only some pieces have. Callers check for them with a cast: if (auto* aware =
// dynamic_cast<IExplodeAware*>(item)) …
#pragma once

#include "levels/match_type.h"

namespace game {

class Item;

// Is notified of the end of each turn. Has to add itself to Level::ExplodeAwareItem when it is created.
class IExplodeAware {
 public:
  virtual ~IExplodeAware() = default;
  virtual void ExplosionOccured(int movesLeft) = 0;
};

// Is notified of each tap that had an effect. Has to add itself to Level::TouchAwareItem when it is created.
class ITouchAware {
 public:
  virtual ~ITouchAware() = default;
  virtual void TouchOccured() = 0;
};

// Encloses another piece, like a cage or a wall.
class IHoldsItem {
 public:
  virtual ~IHoldsItem() = default;
  // `item` has no cell of its own. The level builder moves it into the RelativeContainer of this piece.
  virtual void SetInnerItem(Item& item) = 0;
};

// Takes at least two hits from a bomb. During the blast, it is marked once for each of its cells that is hit.
// After the blast, it checks whether it needs an extra hit.
class ICanExplodeAtLeast2 {
 public:
  virtual ~ICanExplodeAtLeast2() = default;
  virtual void MarkShouldExplodeAtLeast2() = 0;
  virtual void CheckIfExtraExplodeNeeded() = 0;
};

// Can be recoloured with the paint brush.
class ICanBePaint {
 public:
  virtual ~ICanBePaint() = default;
  virtual void Paint(MatchType color) = 0;
};

// Can be highlighted while the player's finger rests on its group.
class ICanShowCurrentlyUnderTap {
 public:
  virtual ~ICanShowCurrentlyUnderTap() = default;
  virtual void ShowCurrentlyUnderTap() = 0;
  virtual void HideCurrentlyUnderTap() = 0;
};

}  // namespace game
