// Fits the contents of the map's pages between the top bar and the navigation bar.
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

// Places the contents of the pages directly below the top bar, and shrinks them if there isn't enough height.
class MapPageSizer : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { FitToScreen(); }
  void FitToScreen();

  std::vector<engine::Link<engine::Node>> Containers;
  std::vector<engine::Link<engine::Sprite>> Stretched;  // always as wide as the page
  engine::Link<CameraSizer> CurrentCameraSizer;

  // CurrentWidth: width of a page in the local units of the nodes in Containers, which may be scaled down.
  // The heights are in world units. All of these values are 0 until FitToScreen has been called.
  float CurrentWidth = 0;
  float CenterPanelHeight = 0, TopPanelHeight = 0, BottomPanelHeight = 0;
  // Difference between the available height and the height that the pages were designed for. Negative if less
  // height is available.
  float CenterPanelExtend = 0;
  // Raised when the pages have been fitted, with the new CurrentWidth.
  engine::Signal<float> OnResize;
};

}  // namespace game
