// A row with the pictures of the goals, on the banner before a level and in the dialog after a win.
#pragma once

#include <vector>

#include "engine/object.h"

namespace engine {
class Node;
class Sprite;
}  // namespace engine

namespace game {

class Goal;

struct GoalRow {
  // Slots for the goals, from left to right, and the picture in each slot.
  const std::vector<engine::Link<engine::Node>>& Slots;
  const std::vector<engine::Link<engine::Sprite>>& Icons;
  float Distance;

  // Centres the goals and hides unused slots.
  void Show(const std::vector<Goal>& goals) const;
};

}  // namespace game
