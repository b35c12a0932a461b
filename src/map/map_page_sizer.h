// Fits what stands on the pages of the map between the two bars.
#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/signal.h"

namespace engine {
class Sprite;
}

namespace game {

class CameraSizer;

// The contents hang from the lower edge of the top bar, and shrink where the room is too low for them.
class MapPageSizer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { FitToScreen(); }
  void FitToScreen();

  std::vector<engine::Link<engine::Node>> Containers;
  std::vector<engine::Link<engine::Sprite>> Stretched;  // as wide as the page, whatever its width
  engine::Link<CameraSizer> CurrentCameraSizer;

  // In world units; 0 until the pages were fitted. The width is that of a page in the units of its contents.
  float CurrentWidth = 0;
  float CenterPanelHeight = 0, TopPanelHeight = 0, BottomPanelHeight = 0;
  // How much higher the room is than the pages were designed for; below 0 when it is lower.
  float CenterPanelExtend = 0;
  // The pages were fitted; tells the new width.
  engine::Signal<float> OnResize;
};

}  // namespace game
