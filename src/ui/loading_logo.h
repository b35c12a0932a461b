// The splash image with the game's logo.
#pragma once

#include "engine/component.h"
#include "engine/node.h"
#include "engine/pixel_size.h"

namespace game {

// Scales the splash image on the same node, so that it covers screens of any shape, but the logo on it is
// never cut off.
class LoadingLogo : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnEnabled() override { FitToScreen(); }
  void OnFrame() override;

  engine::Link<engine::Node> Logo;

 private:
  void FitToScreen();

  engine::PixelSize _screen;
};

}  // namespace game
