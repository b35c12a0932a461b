#include "analytics/conversion_data_service.h"

#include "analytics/outside_services.h"
#include "engine/application.h"
#include "engine/value.h"
#include "shell/log_manager.h"
#include "shell/signal_bus.h"
#include "shell/task.h"

namespace game {
namespace {

// Reports the simulated status in the next frame, because real services never respond during the call that
// starts them.
engine::Routine SimulateResponse(std::string status) {
  co_await engine::NextFrame();
  ConversionDataService::HandleReceiveConversionData(engine::Value::Object({{"af_status", status}}).Text());
}

}  // namespace

void ConversionSdkController::Init() {
  if (SimulatedStatus->empty()) return SendToService("Conversion", "start");
  StartTask(SimulateResponse(SimulatedStatus), LifeTime::App);
}

void ConversionDataService::HandleReceiveConversionData(std::string_view conversionData) {
  if (*LastConversionData) return;  // the service may report several times
  AttributionConversionData data;
  try {
    const engine::Value value = engine::Value::Parse(conversionData);
    if (!value.IsObject()) throw engine::ValueError("not an object");
    data.af_status = value["af_status"].AsString();
  } catch (const engine::ValueError& error) {
    return LogManager::Debug(LogTags::Attribution, "Cannot read the attribution data: {0}", error.what());
  }
  LastConversionData = data;
  SignalBus::Attribution->OnReceiveConversionData(data);
}

void ConversionDataService::OpenStoreLink(const std::string& link) {
  LogManager::Debug(LogTags::Attribution, "Store link: {0}", link);
  if (IsWebOrStoreLink(link)) engine::Application::OpenInBrowser(link);
}

bool ConversionDataService::IsWebOrStoreLink(std::string_view link) {
  return link.starts_with("https://") || link.starts_with("http://") || link.starts_with("market://");
}

}  // namespace game
