// Short messages that float over whatever is shown.
#pragma once

#include <string>
#include <string_view>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/per_run.h"

namespace game {

class FadingAndFloatingText;

// One for each scene; there is one message at a time.
class ToastManager : public engine::Component, public engine::SingleInstance<ToastManager> {
 public:
  engine::Link<FadingAndFloatingText> ErrorMessage;

  void Describe(engine::Fields& fields) override;

  // Shows the words of a key, in a scene that has a toast manager.
  static void Say(std::string_view key, engine::Vec3 position = {0, -2.8f, 0});
  // Shows words of our own, near the lower edge or at a place in the world.
  void ShowErrorMessage(const std::string& text) { ShowErrorMessageAtPosition(text, {0, -2.8f, 0}); }
  void ShowErrorMessageAtPosition(const std::string& text, engine::Vec3 position);
};

}  // namespace game
