#include "analytics/conversion_data_service.h"

#include "engine/value.h"
#include "shell/log_manager.h"
#include "shell/signal_bus.h"
#include "shell/task.h"

namespace game {
namespace {

// Services never answer inside the call that starts them.
engine::Routine AnswerTrial(std::string status) {
  co_await engine::NextFrame();
  ConversionDataService::HandleReceiveConversionData(engine::Value::Object({{"af_status", status}}).Text());
}

}  // namespace

void ConversionSdkController::Init() {
  if (!TrialStatus->empty()) StartTask(AnswerTrial(TrialStatus), LifeTime::App);
}

void ConversionSdkController::SendRichEvent(std::string_view name,
                                            const std::vector<std::pair<std::string, std::string>>& values) {
  LogManager::Debug(LogTags::Attribution, "{0} {1}", name, values.empty() ? "" : values.front().second);
}

void ConversionDataService::HandleReceiveConversionData(std::string_view conversionData) {
  if (_received) return;
  AttributionConversionData data;
  try {
    const engine::Value value = engine::Value::Parse(conversionData);
    if (!value.IsObject()) throw engine::ValueError("no object");
    data.af_status = value["af_status"].AsString();
  } catch (const engine::ValueError& error) {
    return LogManager::Debug(LogTags::Attribution, "Can't be read: {0}", error.what());
  }
  _received = true;
  SignalBus::Attribution->OnReceiveConversionData(data);
}

}  // namespace game
