// How a bubble comes into its cell.
#pragma once

#include "engine/component.h"
#include "engine/tween.h"

namespace engine {
class Sprite;
}

namespace game {

// Base of the flights that fish and soap send bubbles on.
class BubbleAnimation : public engine::Component {
 public:
  // The bubble has arrived and is shown: gives the movement of its picture in the cell.
  virtual engine::Tween ShowBubble(engine::Sprite& bubble) = 0;
};

}  // namespace game
