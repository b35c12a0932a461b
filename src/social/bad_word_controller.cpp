#include "social/bad_word_controller.h"

#include "backend/backend_caller.h"
#include "backend/remote_config_checker.h"
#include "engine/assets.h"
#include "engine/value.h"
#include "shell/log_manager.h"
#include "social/bad_word_filter.h"

namespace game {
namespace {

constexpr const char *EndPoint = "badwords", *FilePath = "badwords.dat", *DefaultPath = "words/badwords.json";

// Decodes the stored word lists. Returns nothing if they are damaged.
std::optional<wire::RemoteConfigData> ReadData(const std::string& file) {
  try {
    return wire::ReadWithLength<wire::RemoteConfigData>(file);
  } catch (const wire::Error& error) {
    LogManager::Error(LogTags::BadWordController, "Cannot read the stored bad word list: {0}", error.what());
    return {};
  }
}

}  // namespace

engine::Files::Path BadWordController::LocalFilePath() {
  return engine::Files::Current().DataFolder() / FilePath;
}

void BadWordController::Init() {
  LogManager::Debug(LogTags::BadWordController, "BadWordController Inited");
  LoadBuiltIn();
  LoadLocalData();
  LogManager::Debug(LogTags::BadWordController, "Current version is:{0}", *CurrentVersion);
  if (BackendCaller::HasServer())
    RemoteConfigChecker::FetchData<wire::RemoteConfigData>(EndPoint, CurrentVersion, OnRemoteDataReceived);
}

void BadWordController::LoadBuiltIn() {
  const auto document = engine::ReadAsset(DefaultPath);
  if (document && BadWordFilter::GetFilter().LoadData(*document))
    CurrentVersion = int(engine::Value::Parse(*document)["version"].AsNumber(CurrentVersion));
}

void BadWordController::LoadLocalData() {
  const auto file = engine::Files::Current().Read(LocalFilePath());
  if (!file) return LogManager::Debug(LogTags::BadWordController, "There is no downloaded bad word list!");
  const auto data = ReadData(*file);
  if (data && data->version > CurrentVersion &&
      BadWordFilter::GetFilter().LoadData(data->jsonData.value_or("")))
    CurrentVersion = data->version;
}

// Uses and stores newer word lists from the server. Invalid lists are ignored, and don't overwrite the stored
// ones.
void BadWordController::OnRemoteDataReceived(const std::optional<wire::RemoteConfigData>& data) {
  if (!data || data->version <= CurrentVersion ||
      !BadWordFilter::GetFilter().LoadData(data->jsonData.value_or("")))
    return;
  CurrentVersion = data->version;
  engine::Files::Current().Write(LocalFilePath(), wire::WriteWithLength(*data));
}

}  // namespace game
