// Displays a number, with a picture for each digit.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/picture.h"

namespace engine {
class Sprite;
}

namespace game {

struct Sorting;

class BitmapNumberDisplay : public engine::Component {
 public:
  std::vector<engine::Picture> Sprites;                       // pictures of the digits 0 to 9
  std::vector<engine::Link<engine::Sprite>> SpriteRenderers;  // from right to left: units, tens …

  void Describe(engine::Fields& fields) override;
  // Shows the number, or only its last digits if there are too few sprites. Shows nothing if the number is
  // negative.
  void Show(int number);
  // Sets the drawing order: each digit is in front of the one to its right.
  void UpdateSorting(const Sorting& sorting);
};

}  // namespace game
