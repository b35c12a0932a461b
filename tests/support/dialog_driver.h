// Lets a test read the frontmost dialog and tap its buttons.
#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/camera.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/touch.h"
#include "ui/base_button.h"
#include "ui/dialog_manager.h"
#include "ui/time_to_read.h"

namespace game {

// Example:
//   dialogs.ShowDialog("QuitDialog");
//   driver.WaitForDialog("QuitDialog");
//   driver.Press("Yes");
struct DialogDriver {
  // Returns the name of the dialog in front, or an empty string if there is none.
  std::string Front() const {
    const Dialog* dialog = DialogManager::Instance()->GetActiveDialog();
    return dialog ? dialog->Host().Name : "";
  }
  // Returns a part of the dialog in front. Throws if there is none with this path.
  engine::Node& Part(std::string_view path) const {
    const Dialog* dialog = DialogManager::Instance()->GetActiveDialog();
    engine::Node* part = dialog ? dialog->Host().Find(path) : nullptr;
    if (!part) throw std::runtime_error("no \"" + std::string(path) + "\" on \"" + Front() + "\"");
    return *part;
  }
  std::string Text(std::string_view path) const { return Part(path).Get<engine::Label>()->Text(); }

  void Step(int frames = 1) const {
    for (int i = 0; i < frames; ++i) {
      engine::Input::Instance().BeginFrame();
      engine::Loop::Instance()->Step(false);
    }
  }
  // Steps until the condition is met. Returns false if that takes more than 20 seconds of game time.
  bool StepUntil(const std::function<bool()>& isMet) const {
    for (int i = 0; i < 20 * 60; ++i, Step())
      if (isMet()) return true;
    return false;
  }
  // Steps until this dialog is in front and its buttons work, and half a second longer, because the game
  // ignores taps that quickly follow a click. Throws if the dialog doesn't open. An empty name waits until no
  // dialog is open.
  void WaitForDialog(std::string_view name) const {
    const auto isOpen = [&] {
      const Dialog* dialog = DialogManager::Instance()->GetActiveDialog();
      return Front() == name && (!dialog || dialog->IsInteractive());
    };
    if (!StepUntil(isOpen))
      throw std::runtime_error("\"" + std::string(name) + "\" doesn't open; in front is \"" + Front() + "\"");
    Step(30);
  }
  // Taps a position in the world, and steps two frames.
  void Tap(engine::Vec2 world) const {
    const engine::Vec2 position = engine::Camera::FromBackToFront().front()->ToScreen(world);
    engine::Input::Instance().ReportTouch(0, engine::TouchPhase::Began, position);
    engine::Input::Instance().ReportTouch(0, engine::TouchPhase::Ended, position);
    Step(2);
  }
  // Waits until the button accepts taps (TimeToRead), then taps it.
  void Press(std::string_view path) const {
    const engine::Ref button(Part(path).GetInChildren<BaseButton>());  // the dialog may close in the meantime
    for (int i = 0; i < 60 && button && !TimeToRead::IsOver(*button); ++i) Step();
    Tap(engine::Vec2(Part(path).WorldPosition()));
  }
  // Saves a picture of the current screen, for debugging a test: driver.SavePicture("seen.png").
  void SavePicture(const std::string& file) const;
};

}  // namespace game
