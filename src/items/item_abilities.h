// Interfaces for abilities that only some pieces have. Callers check for them with a cast:
//   if (auto* aware = dynamic_cast<IExplodeAware*>(item)) …
#pragma once

#include "levels/match_type.h"

namespace game {

class Item;

// A piece that is notified of the end of each turn.
class IExplodeAware {
 public:
  virtual ~IExplodeAware() = default;
  virtual void ExplosionOccured(int movesLeft) = 0;
};

// A piece that is notified of each tap that had an effect.
class ITouchAware {
 public:
  virtual ~ITouchAware() = default;
  virtual void TouchOccured() = 0;
};

// A piece that encloses another one, such as a cage or a wall.
class IHoldsItem {
 public:
  virtual ~IHoldsItem() = default;
  // Makes `item` the content of this piece. `item` has no cell of its own; the level builder attaches it to
  // the RelativeContainer of this piece.
  virtual void SetInnerItem(Item& item) = 0;
};

// A piece that a bomb hits at least twice, even if the blast reaches only one of its cells.
// MarkShouldExplodeAtLeast2 is called for each of its cells in the blast, CheckIfExtraExplodeNeeded at the
// end.
class ICanExplodeAtLeast2 {
 public:
  virtual ~ICanExplodeAtLeast2() = default;
  virtual void MarkShouldExplodeAtLeast2() = 0;
  virtual void CheckIfExtraExplodeNeeded() = 0;
};

// A piece that can be recoloured with the paint brush.
class ICanBePaint {
 public:
  virtual ~ICanBePaint() = default;
  virtual void Paint(MatchType color) = 0;
};

// A piece that can be highlighted while the player's finger rests on its group.
class ICanShowCurrentlyUnderTap {
 public:
  virtual ~ICanShowCurrentlyUnderTap() = default;
  virtual void ShowCurrentlyUnderTap() = 0;
  virtual void HideCurrentlyUnderTap() = 0;
};

}  // namespace game
