// The sheet with the words of a tutorial.
#pragma once

#include <vector>

#include "engine/component.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

// Higher where they need a third line: what looks over its upper edge and what hangs on its lower one move
// along.
class TutorialSheet : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnLateFrame() override;

  engine::Link<engine::Label> Text;
  engine::Link<engine::Sprite> Sheet;
  std::vector<engine::Link<engine::Node>> Above, Below;

 private:
  float _growth = 0;
};

}  // namespace game
