// Leads touches and the back key to buttons and dialogs.
#pragma once

#include <functional>

#include "engine/hold.h"
#include "engine/math.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "ui/base_button.h"

namespace game {

class Dialog;

// One for each scene with buttons, on the node of its camera. Boxes of buttons carry one of two tags: while a
// dialog is open or a tutorial runs, only those of dialogs answer, otherwise only the others; a tutorial
// behind a dialog waits. A box without a tag stops touches: nothing behind it answers. Behind a loading
// screen only those of dialogs answer, which have opened meanwhile.
class SpriteButtonListener : public engine::Component, public engine::SingleInstance<SpriteButtonListener> {
 public:
  static constexpr const char* SpriteButtonTag = "SpriteButton";
  static constexpr const char* SpriteButtonDialogTag = "DialogSpriteButton";

  // While somebody keeps such a hold, neither buttons nor the back key of the scene answer.
  [[nodiscard]] static engine::Hold HoldClicks() {
    return Instance() ? Instance()->_noClicks.Take() : engine::Hold();
  }
  // The same until the action is called, or forgotten.
  static std::function<void()> HoldClicksUntil(std::function<void()> action);
  bool ClicksWork() const { return _noClicks.Free(); }
  // Where the last touch ended, in the world.
  engine::Vec2 LastTouchUpPosition{0, 0};

  // The touch has become a drag: the button under it won't click.
  void InvalidateTouch();
  // Closes what is open, or else asks whether to quit.
  static void BackButtonClicked();
  // What else the back key does in this scene.
  struct BackKeyRules {
    // Whether it does nothing at all now, not even close a dialog.
    std::function<bool()> Rests = [] { return false; };
    // No dialog is open: true when the scene has found something to do, or the player has to stay.
    std::function<bool()> Answer = Rests;
  } BackKey;

  // A tutorial runs: only buttons of dialogs answer, and the back key rests.
  [[nodiscard]] static engine::Hold HoldAllButDialogs();

  void OnLateFrame() override;

 private:
  void TouchStarted(engine::Vec2 position);
  void TouchMoved(engine::Vec2 position);
  void TouchEnded(engine::Vec2 position);
  void LetGo(bool click);
  bool IsOnClickedButton(engine::Vec2 position) const;
  void CloseCurrentDialogOnOuterClick() const;

  engine::HoldCounter _noClicks{"buttons"}, _onlyDialogs{"buttons beside dialogs"};
  engine::Ref<BaseButton> _clickedButton;
  engine::Vec2 _firstTouchPosition{0, 0};
  bool _touchInvalidated = false;
  engine::Ref<Dialog> _touchedDialog;  // was in front, and not its button was touched
};

}  // namespace game
