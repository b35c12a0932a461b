#include "ui/tessary_native_tools.h"

#include "data/cloud_service.h"
#include "engine/mesh.h"
#include "engine/texts.h"
#include "shell/addresses.h"
#include "ui/dialog_library.h"
#include "ui/dialog_manager.h"

namespace game {

TessaryNativeTools::TessaryNativeTools() = default;
TessaryNativeTools::~TessaryNativeTools() = default;

void TessaryNativeTools::ShowForceUpdateMessage() {
  _isForceUpdateShown = true;
  DialogManager::WaitDialogLibraryAndTakeAction([self = engine::Ref(*this)] {
    if (self && self->_isForceUpdateShown) self->CoverScreen();  // the message may have been cancelled
  });
}

void TessaryNativeTools::CoverScreen() {
  DialogLibrary& library = *DialogLibrary::Instance();
  engine::Layer& layer = library.DialogBackground->Host().Layer;
  if (!_originalOverlayLayer) _originalOverlayLayer = layer;
  layer = engine::Layer::LoadingScreen;
  library.ShowDialogBackground(false, 0);
  ShowNativeForceUpdateMessage(engine::Term("Update"), engine::Term("ForceUpdateMessage"),
                               engine::Term("Update"), Address("Store"));
}

void TessaryNativeTools::CancelForceUpdateMessage() {
  if (!std::exchange(_isForceUpdateShown, false)) return;
  CancelNativeForceUpdateMessage();
  const auto layer = std::exchange(_originalOverlayLayer, std::nullopt);
  DialogLibrary* library = DialogLibrary::Instance();
  if (!layer || !library) return;
  library->HideDialogBackground();
  library->DialogBackground->Host().Layer = *layer;
}

void TessaryNativeTools::StartCloudService() {
  if (_cloudService) return;
  const engine::Ref self(*this);
  _cloudService = std::make_unique<CloudService>(CloudStore{
      [self](std::string_view key, auto onRead) { self->ReadDataFromCloud(key, std::move(onRead)); },
      [self](std::string_view key, std::string value) { self->WriteDataToCloud(key, value); }});
  _cloudService->Start();
}

}  // namespace game
