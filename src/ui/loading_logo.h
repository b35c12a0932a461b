// The splash picture with the name of the game on it.
#pragma once

#include "engine/component.h"
#include "engine/node.h"
#include "engine/pixel_size.h"

namespace game {

// Sits on the picture, which covers screens of any shape; the logo on it is never cut off.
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
