// Pictures of goals side by side, on the banner before a level and on the dialog after it.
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
  // From left to right, and the picture in each.
  const std::vector<engine::Link<engine::Node>>& Places;
  const std::vector<engine::Link<engine::Sprite>>& Icons;
  float Distance;

  // The goals stand around the middle; places without one are switched off. Called once.
  void Show(const std::vector<Goal>& goals) const;
};

}  // namespace game
