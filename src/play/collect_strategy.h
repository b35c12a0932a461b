// How collected pieces of a kind fly to their goal.
#pragma once

namespace game {

enum class ItemType;
class CollectAnimation;

class ICollectStrategy {
 public:
  virtual ~ICollectStrategy() = default;
  // Sets the flight off, one frame after it was prepared.
  virtual void StartAnimation(CollectAnimation& master) const = 0;
  // It has arrived: counts the goal and takes the flight back.
  virtual void MoveCompleted(CollectAnimation& master) const = 0;

  // The way of that kind.
  static const ICollectStrategy& For(ItemType goalType);
};

}  // namespace game
