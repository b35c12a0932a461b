// A booster's button in the bar below the board.
#pragma once

#include <string>

#include "engine/component.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

enum class InventoryItemType : int;

// Returns the text for a booster's button: the number of boosters, or a large plus sign if there are none.
std::string BoosterCountText(int count);

// Shows how many boosters of its type the player has, or a lock if they aren't unlocked yet. BoosterManager
// handles the clicks.
class BoosterButton : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  // Shows how many boosters the player has, or "+" if there are none.
  void ShowCount();
  // Shows a lock until the player has reached the level that unlocks the booster.
  void UpdateLock(int levelReached);

  InventoryItemType Type{};
  engine::Link<engine::Node> Free, Locked;  // one of them is visible
  engine::Link<engine::Sprite> Picture;
  engine::Link<engine::Label> Count;
};

}  // namespace game
