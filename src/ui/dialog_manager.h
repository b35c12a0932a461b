// The stack of all dialogs.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/signal.h"
#include "ui/dialog.h"

namespace game {

struct DialogOptions {
  bool ShowAfterActiveIsClosed = false;  // opens after the dialog in front has closed, instead of covering it
  bool ShowLighterBackground = false;
  bool ShowDarkBackground = true;  // false if the caller shows the dark overlay itself
};

// Shows and closes dialogs. One dialog is in front; the others wait and return in last-in, first-out order.
// Each run of the game has one DialogManager.
class DialogManager : public engine::Object, public engine::SingleInstance<DialogManager> {
 public:
  // Creates a dialog from the template with this name in assets/templates/Dialogs, for example "QuitDialog",
  // and shows it. Its opening animation may start before the caller fills in the content. If there is no such
  // dialog, returns null and logs an error.
  Dialog* ShowDialog(std::string_view name, DialogOptions options = {});
  // Shows the dialog and returns it as a T, or null if it isn't one.
  template <class T>
  T* ShowDialog(std::string_view name, DialogOptions options = {}) {
    return dynamic_cast<T*>(ShowDialog(name, options));
  }

  // Closes the dialog if it is in front; otherwise only logs a warning.
  void CloseDialog(Dialog* dialog);
  void CloseCurrentDialog();
  // Returns the dialog in front, or null.
  static Dialog* GetActiveDialog() { return Instance() ? Instance()->_currentDialog.Get() : nullptr; }
  // Whether any dialog is open or waiting. If so, only lists in the front dialog can scroll, and the board
  // ignores taps.
  static bool AreThereActiveDialogs() { return Instance() && Instance()->_areThereActiveDialogs; }

  // Removes all waiting dialogs. The one in front stays.
  void ClearStackWithoutAnimation();
  // Closes all dialogs without animations, when the player is taken to another page or dialog. Calls
  // OnDialogClosed for each of them, because other code may be waiting for this call.
  void CloseAll();
  // Removes all dialogs for a scene change or the celebration after a win. If the dialog in front outlives
  // the scene (see Dialog::ShouldBeClosedOnSceneChange), it stays on the screen but is no longer managed.
  // `force` removes it, too.
  void ClearAll(bool force);
  // Fits all dialogs to a new screen size.
  void RescaleDialogs();
  // Scales the dialog to fit the screen, and keeps its proportions.
  static void ScaleDialog(Dialog& dialog);
  // Runs the action as soon as the scene has a DialogLibrary.
  static void WaitDialogLibraryAndTakeAction(std::function<void()> action);

  // Raised when a dialog that has delayed the map's animations has closed.
  engine::Signal<> MapAnimationsRequested;

 private:
  void OpenInFront(Dialog& dialog);
  engine::Tween PushCurrentDialog();
  void DestroyWaitingDialogs();
  void ShowPreviousDialog(engine::Ref<Dialog> closed);

  std::vector<engine::Ref<Dialog>> _dialogs;  // waiting dialogs; the last one returns first
  engine::Ref<Dialog> _currentDialog;
  bool _areThereActiveDialogs = false;  // also true while the last dialog is closing
};

}  // namespace game
