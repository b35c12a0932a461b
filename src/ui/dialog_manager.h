// The one stack of all dialogs.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/object.h"
#include "engine/per_run.h"
#include "ui/dialog.h"

namespace game {

// How a dialog is shown.
struct DialogOptions {
  bool ShowAfterActiveIsClosed = false;  // waits behind the one in front instead of covering it
  bool ShowLighterBackground = false;
  bool ShowDarkBackground = true;  // false when the caller shows the background in its own way
};

// One dialog is in front; the others wait and come back last in, first out. The application owns one.
class DialogManager : public engine::Object, public engine::SingleInstance<DialogManager> {
 public:
  // Shows the dialog of that template ("QuitDialog" in assets/templates/Dialogs). It begins to come into
  // sight at once, and the caller fills it in right after. None, and a log line, when there is no such
  // dialog.
  Dialog* ShowDialog(std::string_view name, DialogOptions options = {});
  // The same for a certain class of dialog.
  template <class T>
  T* ShowDialog(std::string_view name, DialogOptions options = {}) {
    return dynamic_cast<T*>(ShowDialog(name, options));
  }

  // Only the one in front can be closed; for any other this logs a warning.
  void CloseDialog(Dialog* dialog);
  void CloseCurrentDialog();
  // The one in front, or none.
  Dialog* GetActiveDialog() const { return _currentDialog.Get(); }
  // A dialog is open, or waits. While that is so, lists are locked and the board takes no taps.
  static bool AreThereActiveDialogs() { return Instance() && Instance()->_areThereActiveDialogs; }

  // Removes all that wait; the one in front stays.
  void ClearStackWithoutAnimation();
  // The player goes elsewhere: closes all at once. Each hears it, as others may wait for its end.
  void CloseAll();
  // Removes all, for a change of scene. One in front that outlives it (Dialog::ShouldBeClosedOnSceneChange)
  // is only forgotten unless forced.
  void ClearAll(bool force);
  // Fits them to the screen again.
  void RescaleDialogs();
  // As large as the screen allows in both directions.
  static void ScaleDialog(Dialog& dialog);
  // Runs the action as soon as the scene has a DialogLibrary.
  static void WaitDialogLibraryAndTakeAction(std::function<void()> action);

 private:
  engine::Tween Cover();
  void DestroyWaiting();
  void ShowOldDialog(engine::Ref<Dialog> closed);

  std::vector<engine::Ref<Dialog>> _dialogs;  // those that wait; the last one comes back first
  engine::Ref<Dialog> _currentDialog;
  bool _areThereActiveDialogs = false;
};

}  // namespace game
