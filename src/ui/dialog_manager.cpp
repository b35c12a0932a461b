#include "ui/dialog_manager.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/guard.h"
#include "engine/loop.h"
#include "engine/node.h"
#include "engine/template.h"
#include "shell/camera_helper.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "ui/dialog_library.h"
#include "ui/vertical_scroll_controller.h"

namespace game {
using engine::Ref;

namespace {

engine::Routine RunLater(engine::Tween tween, std::function<void()> action) {
  co_await tween;
  action();
}

// Calls the action when the tween has ended, or immediately if there is none.
void RunAfter(engine::Tween tween, std::function<void()> action) {
  if (tween.IsAlive())
    StartTask(RunLater(tween, std::move(action)));
  else
    action();
}

engine::Routine WaitForLibrary(std::function<void()> action) {
  co_await engine::Until([] { return DialogLibrary::Instance() != nullptr; });
  action();
}

void ShowBackground(bool lighter = false) {
  if (auto* library = DialogLibrary::Instance()) library->ShowDialogBackground(lighter);
}

void HideBackground() {
  if (auto* library = DialogLibrary::Instance()) library->HideDialogBackground();
}

// Shows the dialog and unlocks its lists; all other lists stay locked. Activates the node, because not every
// dialog does this by itself. Scales the dialog again, because its size is wrong if another dialog has
// interrupted its opening animation.
void PlayIn(Dialog& dialog) {
  dialog.Host().SetActive(true);
  DialogManager::ScaleDialog(dialog);
  dialog.PlayDialogInAnimation();
  for (auto* list : dialog.Host().GetAllInChildren<VerticalScrollController>(true)) list->Unlock();
}

// Destroys the dialog. First calls OnDialogClosed, because other code may be waiting for this call.
void NotifyAndDestroy(const Ref<Dialog>& dialog) {
  if (dialog) engine::RunGuarded("OnDialogClosed", dialog, [&] { dialog->OnDialogClosed(); });
  if (dialog) dialog->Host().Destroy();
}

// Destroys the dialogs, the last one first. Dialogs that open in the meantime stay open.
void NotifyAndDestroyAll(const std::vector<Ref<Dialog>>& dialogs) {
  for (const Ref<Dialog>& dialog : dialogs | std::views::reverse) NotifyAndDestroy(dialog);
}

Dialog* CreateDialog(std::string_view name) {
  const engine::Template* dialogTemplate = engine::Template::Find("Dialogs/" + std::string(name));
  if (!dialogTemplate) return nullptr;
  engine::Node& node = dialogTemplate->Instantiate();
  if (Dialog* dialog = node.Get<Dialog>()) return dialog;
  engine::ReportFailure("DialogManager",
                        dialogTemplate->Name() + " needs a dialog component, such as DefaultDialog");
  node.Destroy();
  return nullptr;
}

// Moves the dialog to the vertical position that it was designed for, which may be different on tablets. Does
// nothing while the dialog is sliding.
void ResetVerticalPosition(Dialog& dialog) {
  const engine::Vec3 position = dialog.Host().WorldPosition();
  if (position.y != dialog.OffsetY && position.y != dialog.IPadOffsetY) return;
  dialog.Host().SetWorldPosition(
      {position.x, CameraHelper->IsIpad ? dialog.IPadOffsetY : dialog.OffsetY, position.z});
}

}  // namespace

Dialog* DialogManager::ShowDialog(std::string_view name, DialogOptions options) {
  LogManager::Debug(LogTags::DialogManager, "Show Dialog:{0}", name);
  Dialog* dialog = CreateDialog(name);
  if (!dialog) return nullptr;
  if (options.ShowDarkBackground) ShowBackground(options.ShowLighterBackground);
  _areThereActiveDialogs = true;
  engine::RunGuarded("DialogCreated", *dialog,
                     [&] { dialog->DialogCreated(); });  // if this fails, the dialog can still be closed
  ScaleDialog(*dialog);
  if (_currentDialog && options.ShowAfterActiveIsClosed)
    _dialogs.push_back(dialog);
  else
    OpenInFront(*dialog);
  return dialog;
}

// Makes this the current dialog. Its opening animation starts when the previous dialog has left the screen,
// unless a third dialog is in front by then.
void DialogManager::OpenInFront(Dialog& dialog) {
  VerticalScrollController::LockAllScrolls();  // PlayIn unlocks the lists of this dialog
  VerticalScrollController::InvalidateScrolls();
  const engine::Tween previousLeaves = PushCurrentDialog();
  _currentDialog = dialog;
  RunAfter(previousLeaves, [this, opening = Ref<Dialog>(dialog)] {
    if (opening && _currentDialog == opening) PlayIn(*opening);
  });
  dialog.SetDialogBounds();
}

// Hides the current dialog and adds it to the waiting ones. Returns the closing animation, which is already
// running, or an empty tween if there is nothing to wait for.
engine::Tween DialogManager::PushCurrentDialog() {
  if (!_currentDialog) return {};
  _dialogs.push_back(_currentDialog);
  if (_currentDialog->FrameCreated != engine::Loop::CurrentFrame())
    return _currentDialog->PlayDialogOutAnimation();
  _currentDialog->PlayDialogOutFast();
  return {};
}

void DialogManager::CloseDialog(Dialog* dialog) {
  if (!dialog || _currentDialog != dialog)
    return LogManager::Warning(LogTags::DialogManager, "Can not close dialog! Not latest dialog.");
  LogManager::Debug(LogTags::DialogManager, "Close arrived for:{0}", dialog->Host().Name);
  const engine::Tween leaving = dialog->PlayDialogOutAnimation();
  _currentDialog = nullptr;
  RunAfter(leaving, [this, closed = Ref<Dialog>(dialog)] { ShowPreviousDialog(closed); });
}

void DialogManager::CloseCurrentDialog() {
  if (_currentDialog) CloseDialog(_currentDialog.Get());
}

// Called when a dialog has closed: shows the next waiting dialog (last in, first out). If another dialog has
// opened in the meantime, or opens in OnDialogClosed, that dialog stays in front and the others continue to
// wait.
void DialogManager::ShowPreviousDialog(Ref<Dialog> closed) {
  if (!closed) return;  // a scene change has already removed it
  if (!_currentDialog) {
    if (_dialogs.empty()) {
      _areThereActiveDialogs = false;
      VerticalScrollController::UnlockAllScrolls();
    }
    HideBackground();
  }
  NotifyAndDestroy(closed);
  std::erase_if(_dialogs, [](const Ref<Dialog>& dialog) { return !dialog; });
  if (_currentDialog || !_areThereActiveDialogs || _dialogs.empty()) return;
  _currentDialog = _dialogs.back();
  _dialogs.pop_back();
  _currentDialog->SetDialogBounds();
  ShowBackground();
  PlayIn(*_currentDialog);
}

void DialogManager::DestroyWaitingDialogs() {
  for (const Ref<Dialog>& dialog : std::exchange(_dialogs, {}))
    if (dialog) dialog->Host().Destroy();
}

void DialogManager::ClearStackWithoutAnimation() {
  const std::vector<Ref<Dialog>> waiting = std::exchange(_dialogs, {});
  if (!_currentDialog) {
    HideBackground();
    _areThereActiveDialogs = false;
    VerticalScrollController::UnlockAllScrolls();
  }
  NotifyAndDestroyAll(waiting);
}

void DialogManager::CloseAll() {
  std::vector<Ref<Dialog>> open = std::exchange(_dialogs, {});
  if (_currentDialog) {
    HideBackground();
    open.push_back(std::exchange(_currentDialog, nullptr));
  }
  ClearAll(false);            // no dialog is left to be removed, but lists can scroll again
  NotifyAndDestroyAll(open);  // at the end, because OnDialogClosed may open a new dialog
}

void DialogManager::ClearAll(bool force) {
  DestroyWaitingDialogs();
  if (_currentDialog && (force || _currentDialog->ShouldBeClosedOnSceneChange())) {
    HideBackground();
    _currentDialog->Host().Destroy();
  }
  _currentDialog = nullptr;  // a dialog that outlives the scene isn't managed any more
  _areThereActiveDialogs = false;
  VerticalScrollController::UnlockAllScrolls();
}

void DialogManager::RescaleDialogs() {
  if (_currentDialog) _currentDialog->SkipDialogInAnimation();
  if (_currentDialog) {  // the dialog may have closed itself
    ScaleDialog(*_currentDialog);
    ResetVerticalPosition(*_currentDialog);
    _currentDialog->SetDialogBounds();
  }
  for (const Ref<Dialog>& dialog : _dialogs)
    if (dialog) ScaleDialog(*dialog);
}

void DialogManager::ScaleDialog(Dialog& dialog) {
  const float width = CameraHelper->IsIpad ? dialog.IPadReferenceWidth : dialog.ReferenceWidth;
  dialog.Host().SetScale(
      std::min(CameraHelper->Height / dialog.ReferenceHeight, CameraHelper->Width / width));
}

void DialogManager::WaitDialogLibraryAndTakeAction(std::function<void()> action) {
  if (DialogLibrary::Instance()) return action();
  StartTask(WaitForLibrary(std::move(action)), LifeTime::App);
}

}  // namespace game
