#include "support/dialog_hand.h"

#include "engine/painter.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

namespace game {

void DialogHand::SavePicture(const std::string& file) const {
#if __has_feature(address_sanitizer)
  // The drivers below SDL keep memory until the end, which the check for leaks would report.
  const __lsan::ScopedDisabler drivers;
#endif
  const auto renderer = engine::Renderer::ForPictures(engine::Camera::Screen());
  if (!renderer) throw std::runtime_error("this machine can't draw without a screen");
  engine::Painter(*renderer).Draw();
  if (!renderer->Read().SavePng(file)) throw std::runtime_error("can't write " + file);
}

}  // namespace game
