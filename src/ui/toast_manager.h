// Short messages that float in front of the current screen.
#pragma once

#include <string>
#include <string_view>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/per_run.h"

namespace game {

class FadingAndFloatingText;

// Shows one message at a time. Each scene with dialogs has one ToastManager. In other scenes, the static
// functions do nothing.
class ToastManager : public engine::Component, public engine::SingleInstance<ToastManager> {
 public:
  engine::Link<FadingAndFloatingText> ErrorMessage;

  void Describe(engine::Fields& fields) override;

  // World position below the middle of the screen.
  static constexpr engine::Vec3 UsualPosition{0, -2.8f, 0};

  // Shows the text with this key.
  static void ShowTerm(std::string_view key, engine::Vec3 position = UsualPosition);
  // Show the given text.
  static void ShowErrorMessage(const std::string& text) { ShowErrorMessageAtPosition(text, UsualPosition); }
  static void ShowErrorMessageAtPosition(const std::string& text, engine::Vec3 position);
};

}  // namespace game
