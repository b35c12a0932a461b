#include "shell/tessary_native_tools.h"

#include "data/cloud_service.h"
#include "engine/texts.h"
#include "shell/addresses.h"

namespace game {

TessaryNativeTools::TessaryNativeTools() = default;
TessaryNativeTools::~TessaryNativeTools() = default;

void TessaryNativeTools::ShowForceUpdateMessage() {
  _forceUpdateShows = true;
  ShowNativeForceUpdateMessage(engine::Term("Update"), engine::Term("ForceUpdateMessage"),
                               engine::Term("Update"), Address("Store"));
}

void TessaryNativeTools::CancelForceUpdateMessage() {
  if (std::exchange(_forceUpdateShows, false)) CancelNativeForceUpdateMessage();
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
