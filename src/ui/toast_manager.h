// Short messages that float in front of the current screen.
#pragma once

#include <string>
#include <string_view>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/per_run.h"

namespace game {

class FadingAndFloatingText;

// Shows one message at a time. Each scene with dialogs has one ToastManager.
class ToastManager : public engine::Component, public engine::SingleInstance<ToastManager> {
 public:
  engine::Link<FadingAndFloatingText> ErrorMessage;

  void Describe(engine::Fields& fields) override;

  // Shows the text with this key. Does nothing if the scene has no toast manager.
  static void ShowTerm(std::string_view key, engine::Vec3 position = {0, -2.8f, 0});
  // Show the given text, below the middle of the screen or at a world position.
  void ShowErrorMessage(const std::string& text) { ShowErrorMessageAtPosition(text, {0, -2.8f, 0}); }
  void ShowErrorMessageAtPosition(const std::string& text, engine::Vec3 position);
};

}  // namespace game
