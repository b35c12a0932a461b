// Base of everything that pops up.
#pragma once

#include <cstdint>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/tween.h"

namespace game {

// Stands in a template that is switched off, and is shown and closed by the DialogManager. Most dialogs
// derive from SimpleDialog, which answers all that is left open here.
class Dialog : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Once, right after it was made; its content is filled in after that.
  virtual void DialogCreated() = 0;
  // Comes into sight, and leaves it: with a movement, after which the next dialog follows, or at once (an
  // ended tween). A dialog that another one covers does both again.
  virtual void PlayDialogInAnimation() = 0;
  virtual engine::Tween PlayDialogOutAnimation() = 0;
  virtual void PlayDialogOutFast() = 0;
  // The screen has got another size: what comes into sight is there at once.
  virtual void EndDialogInAnimation() {}
  // It was closed and goes. Not called when a change of scene takes it away.
  virtual void OnDialogClosed();
  // Closes it, if it is the one in front.
  virtual void Close();

  // The part of the world that counts as the dialog: touches outside close it.
  virtual void SetDialogBounds() = 0;
  engine::Rect DialogBounds;

  // Its buttons work. Before that it can't be closed by hand either: nobody has seen it yet.
  virtual bool Answers() const { return true; }
  // What closes it: the back key, a touch beside it, a change of scene.
  virtual bool CanHandleBackButton() const { return true; }
  virtual bool CanCloseOnBlackPanelTouch() const { return true; }
  virtual bool ShouldBeClosedOnSceneChange() const { return true; }
  // The map waits with its animations until it is closed.
  virtual bool CanBlockFocusAnimations() const { return false; }

  // The size of the screen that it was drawn for, in world units, and how high it stands there.
  float ReferenceWidth = 8, ReferenceHeight = 11, OffsetY = 0;
  float IPadReferenceWidth = 10, IPadOffsetY = 0;

  // The map goes on with its animations when it closes.
  bool ShoudlPlayMapAnimationsOnClose = false;
  uint64_t FrameCreated = 0;
};

}  // namespace game
