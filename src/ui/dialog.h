// Base class of all dialogs.
#pragma once

#include <cstdint>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/tween.h"

namespace game {

// Base class of dialogs, which are shown and closed by the DialogManager. The node of a dialog is inactive in
// its template. Most dialogs derive from SimpleDialog, which implements all pure virtual functions.
class Dialog : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Called once, right after the dialog has been created and before its content is filled in.
  virtual void DialogCreated() = 0;
  // Play the opening and the closing animation. The next dialog follows when the returned tween has ended, or
  // immediately if the tween is empty. A dialog also plays its closing animation when another dialog covers
  // it, and its opening animation when it returns to the front.
  virtual void PlayDialogInAnimation() = 0;
  virtual engine::Tween PlayDialogOutAnimation() = 0;
  virtual void PlayDialogOutFast() = 0;
  // Called when the screen size has changed: skips to the end of the opening animation.
  virtual void SkipDialogInAnimation() {}
  // Called when the dialog has closed, before its node is destroyed. Not called if a scene change removes the
  // dialog. Overrides have to call the base class's function if the dialog can delay the map's animations.
  virtual void OnDialogClosed();
  // Closes the dialog if it is in front.
  virtual void Close();

  // Updates DialogBounds, the dialog's area in the world. Touches outside of this area close the dialog.
  virtual void SetDialogBounds() = 0;
  engine::Rect DialogBounds;

  // Whether the dialog's buttons work yet. Until they do, the back key doesn't close the dialog either,
  // because the player hasn't seen the dialog yet.
  virtual bool IsInteractive() const { return true; }
  // Whether the back key, a touch outside or a scene change closes the dialog.
  virtual bool CanHandleBackButton() const { return true; }
  virtual bool CanCloseOnBlackPanelTouch() const { return true; }
  virtual bool ShouldBeClosedOnSceneChange() const { return true; }
  // Whether the map delays its animations until the dialog has closed.
  virtual bool CanBlockFocusAnimations() const { return false; }

  // ReferenceWidth and ReferenceHeight: size of the screen that the dialog was designed for. OffsetY:
  // vertical position of the dialog. All are in world units. On tablets, the IPad fields replace
  // ReferenceWidth and OffsetY.
  float ReferenceWidth = 8, ReferenceHeight = 11, OffsetY = 0;
  float IPadReferenceWidth = 10, IPadOffsetY = 0;

  // Set if this dialog has delayed the map's animations. They start when the dialog has closed.
  bool ShoudlPlayMapAnimationsOnClose = false;
  uint64_t FrameCreated = 0;
};

}  // namespace game
