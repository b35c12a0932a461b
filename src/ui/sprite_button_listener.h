// Passes touches and the back key on to buttons and dialogs.
#pragma once

#include <functional>

#include "engine/hold.h"
#include "engine/math.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "ui/base_button.h"

namespace engine {
class Camera;
struct Touch;
}  // namespace engine

namespace game {

class Dialog;

// Passes touches and the back key on to buttons and dialogs. Each scene with buttons has one listener, on the
// node of its camera. Buttons with SpriteButtonDialogTag react while a dialog is open or a tutorial is
// running. Buttons with SpriteButtonTag react at all other times. A BoxCollider on a node without a tag
// blocks touches to everything behind it. If a dialog is open in front of a tutorial, only the dialog's
// buttons react. While the loading screen is visible, only dialogs that were opened after it react.
class SpriteButtonListener : public engine::Component, public engine::SingleInstance<SpriteButtonListener> {
 public:
  static constexpr const char* SpriteButtonTag = "SpriteButton";
  static constexpr const char* SpriteButtonDialogTag = "DialogSpriteButton";

  // Disables all buttons and the back key while the returned hold exists.
  [[nodiscard]] static engine::Hold BlockClicks() {
    return Instance() ? Instance()->_clickBlockers.Take() : engine::Hold();
  }
  // Returns a function that calls `action`. Buttons and the back key don't react until that function is
  // called or destroyed.
  [[nodiscard]] static std::function<void()> BlockClicksUntil(std::function<void()> action);
  bool AreClicksEnabled() const { return _clickBlockers.IsFree(); }
  // The button that is being pressed, or null.
  const BaseButton* PressedButton() const { return _pressedButton.Get(); }
  // World position where the last touch ended.
  engine::Vec2 LastTouchUpPosition{0, 0};

  // Called when the touch has become a drag or has stopped a moving list, so that the button under it isn't
  // clicked.
  void InvalidateTouch();
  // Closes the dialog in front. If there is none, asks whether to quit.
  static void BackButtonClicked();
  // Behaviour of the back key in this particular scene.
  struct BackKeyRules {
    // Whether the back key is currently disabled, even for closing dialogs.
    std::function<bool()> IsDisabled = [] { return false; };
    // Called when the back key is pressed while no dialog is open. If it returns false, QuitDialog opens.
    std::function<bool()> OnPressed = IsDisabled;
  } BackKey;

  // For tutorials: disables the back key and all buttons except those of dialogs while the returned hold
  // exists.
  [[nodiscard]] static engine::Hold BlockAllButDialogs();

  void OnLateFrame() override;

 private:
  void HandleTouch(const engine::Touch& touch, const engine::Camera& camera);
  void TouchStarted(engine::Vec2 position);
  void TouchMoved(engine::Vec2 position);
  void TouchEnded(engine::Vec2 position);
  void PressButton(BaseButton& button);
  void ReleaseButton(bool click);
  bool IsOnPressedButton(engine::Vec2 position) const;
  void CloseCurrentDialogOnOuterClick() const;

  engine::HoldCounter _clickBlockers{"buttons"}, _nonDialogBlockers{"buttons beside dialogs"};
  engine::Ref<BaseButton> _pressedButton;
  engine::Vec2 _firstTouchPosition{0, 0};
  bool _touchInvalidated = false;
  engine::Ref<Dialog> _touchedDialog;  // dialog in front when the touch began, if it didn't begin on a button
};

}  // namespace game
