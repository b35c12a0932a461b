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

engine::PerRun<bool> isMessageRequested{false};
// Layer of the dark overlay before the message moved it in front of everything. Set while the message covers
// the screen.
engine::PerRun<std::optional<engine::Layer>> originalOverlayLayer;

// Shows the message, and dims everything else.
void BlockScreenWithMessage() {
  if (!isMessageRequested) return;  // the message was cancelled before the scene could show it
  DialogLibrary& library = *DialogLibrary::Instance();
  engine::Layer& layer = library.DialogBackground->Host().Layer;
  if (!*originalOverlayLayer) originalOverlayLayer = layer;
  layer = engine::Layer::LoadingScreen;
  library.ShowDialogBackground(false, 0);  // dims the screen without a fade
  TessaryNativeTools::Instance()->ShowNativeForceUpdateMessage(
      engine::Term("Update"), engine::Term("ForceUpdateMessage"), engine::Term("Update"), Address("Store"));
}

}  // namespace

void ShowForceUpdateMessage() {
  isMessageRequested = true;
  DialogManager::WaitDialogLibraryAndTakeAction(BlockScreenWithMessage);
}

void CancelForceUpdateMessage() {
  if (!isMessageRequested) return;
  isMessageRequested = false;
  TessaryNativeTools::Instance()->CancelNativeForceUpdateMessage();
  const std::optional<engine::Layer> originalLayer = std::exchange(*originalOverlayLayer, std::nullopt);
  DialogLibrary* library = DialogLibrary::Instance();
  if (!originalLayer || !library) return;  // the scene hasn't shown the message yet
  library->HideDialogBackground();
  library->DialogBackground->Host().Layer = *originalLayer;
}

bool ForceUpdateMessageWasDisplayingBefore() { return isMessageRequested; }

bool IsBlockedByForceUpdate() { return originalOverlayLayer->has_value(); }

}  // namespace game
