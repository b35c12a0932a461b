#include "support/dialog_driver.h"

#include "engine/painter.h"
#include "support/leak_check_disabler.h"

namespace game {

void DialogDriver::SavePicture(const std::string& file) const {
  const support::LeakCheckDisabler drivers;
  const auto renderer = engine::Renderer::CreateOffscreen(engine::Camera::WindowSize());
  if (!renderer) throw std::runtime_error("cannot draw without a screen on this machine");
  engine::Painter(*renderer).Draw();
  if (!renderer->Read().SavePng(file)) throw std::runtime_error("can't write " + file);
}

}  // namespace game
