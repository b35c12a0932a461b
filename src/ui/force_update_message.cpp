#include "ui/force_update_message.h"

#include <optional>
#include <utility>

#include "engine/mesh.h"
#include "engine/node.h"
#include "engine/per_run.h"
#include "engine/texts.h"
#include "shell/addresses.h"
#include "shell/tessary_native_tools.h"
#include "ui/dialog_library.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

engine::PerRun<bool> isShown{false};
// Layer of the dark overlay before the message moved it in front of everything. Set while the message covers
// the screen.
engine::PerRun<std::optional<engine::Layer>> originalOverlayLayer;

void CoverScreen() {
  if (!isShown) return;  // the message was cancelled before the scene could show it
  DialogLibrary& library = *DialogLibrary::Instance();
  engine::Layer& layer = library.DialogBackground->Host().Layer;
  if (!*originalOverlayLayer) originalOverlayLayer = layer;
  layer = engine::Layer::LoadingScreen;
  library.ShowDialogBackground(false, 0);
  TessaryNativeTools::Instance()->ShowNativeForceUpdateMessage(
      engine::Term("Update"), engine::Term("ForceUpdateMessage"), engine::Term("Update"), Address("Store"));
}

}  // namespace

void ShowForceUpdateMessage() {
  isShown = true;
  DialogManager::WaitDialogLibraryAndTakeAction(CoverScreen);
}

void CancelForceUpdateMessage() {
  if (!std::exchange(*isShown, false)) return;
  TessaryNativeTools::Instance()->CancelNativeForceUpdateMessage();
  const auto layer = std::exchange(*originalOverlayLayer, std::nullopt);
  DialogLibrary* library = DialogLibrary::Instance();
  if (!layer || !library) return;
  library->HideDialogBackground();
  library->DialogBackground->Host().Layer = *layer;
}

bool ForceUpdateMessageWasDisplayingBefore() { return isShown; }

bool IsBlockedByForceUpdate() { return originalOverlayLayer->has_value(); }

}  // namespace game
