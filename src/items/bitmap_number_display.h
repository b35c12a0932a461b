// A number of up to four digits, put together from pictures.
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
  std::vector<engine::Picture> Sprites;                       // of the digits 0 to 9
  std::vector<engine::Link<engine::Sprite>> SpriteRenderers;  // the last digit first, then the tens …

  void Describe(engine::Fields& fields) override;
  // Shows the last digits of the number, as many as there are places; nothing when it is negative.
  void Show(int no);
  // Draws the digits there, each one in front of the one to its right.
  void UpdateSorting(const Sorting& sorting);
};

}  // namespace game
