// Animates the flight of collected pieces to their goal. Some types of pieces have their own animation.
#pragma once

namespace game {

enum class ItemType;
class CollectAnimation;

class ICollectStrategy {
 public:
  virtual ~ICollectStrategy() = default;
  // Starts the flight. Called one frame after CollectAnimation::StartAnimation.
  virtual void StartAnimation(CollectAnimation& piece) const = 0;
  // Called when the piece arrives. Counts the piece towards its goal and hides it.
  virtual void MoveCompleted(CollectAnimation& piece) const = 0;

  static const ICollectStrategy& For(ItemType goalType);
};

}  // namespace game
