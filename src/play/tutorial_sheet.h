// Background of a tutorial's text, which grows with the text.
#pragma once

#include <vector>

#include "engine/component.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

// Background of a tutorial's text. Grows if the text needs a third line. The nodes in Above and Below move
// with its upper and lower edges.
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
