#include "data/cloud_service.h"

#include <utility>
#include <vector>

#include "data/key_value_table.h"
#include "data/user_id_helper.h"
#include "engine/format.h"
#include "shell/log_manager.h"
#include "shell/task.h"
#include "shell/tessary_native_tools.h"

namespace game {
namespace {

constexpr std::string_view FacebookMark = "fb";

std::vector<std::string> Split(const std::string& text) {
  std::vector<std::string> fields;
  size_t begin = 0;
  for (size_t end; (end = text.find(':', begin)) != std::string::npos; begin = end + 1)
    fields.push_back(text.substr(begin, end - begin));
  fields.push_back(text.substr(begin));
  return fields;
}

std::string FormatBackup(std::string_view mark, int64_t guestId, const std::string& guestToken,
                         const CloudUser& facebook) {
  return engine::Format("{0}:{1}:{2}:{3}:{4}:{5}", mark, guestId, guestToken, facebook.UserId,
                        facebook.UserToken, facebook.FacebookId);
}

}  // namespace

void CloudService::StartCloudService() {
  if (std::exchange(_isStarted, true)) return;
  LogManager::Debug(LogTags::NativeToolsSupport, "CloudService is initialized.");
  _isReady = UserIdHelper::Instance()->UserId > 0;
  if (!_isReady) _cloudServiceChecker = StartTask(GiveUpLater(this), LifeTime::App);
  const auto onRead = [service = engine::Ref(this), hadAccount = _isReady](const std::string& data) {
    if (!service) return;
    if (!hadAccount) {
      service->OnCloudDataReceived(data);
    } else if (!data.empty()) {
      service->BackupFound();
    }
  };
  TessaryNativeTools::Instance()->ReadDataFromCloud(CloudUserKey, onRead);
}

engine::Routine CloudService::GiveUpLater(engine::Ref<CloudService> service) {
  co_await engine::Seconds(5);
  if (!service || service->_isReady) co_return;
  LogManager::Debug(LogTags::NativeToolsSupport, "CloudService read data is timeouted.");
  service->CloudServiceIsReady();
}

void CloudService::OnCloudDataReceived(const std::string& data) {
  LogManager::Debug(LogTags::NativeToolsSupport, "Cloud data received.");
  _cloudServiceChecker.Stop();
  ParseCloudData(data);
  CloudServiceIsReady();
}

void CloudService::CloudServiceIsReady() {
  _isReady = true;
  if (UserIdHelper::Instance()->UserId <= 0) PingRequested();
}

// Reads the accounts from the string stored in the cloud. Its fields are separated by colons: type of the
// active account ("fb" or empty), guest id and token, then id, token and Facebook id of the Facebook account.
void CloudService::ParseCloudData(const std::string& data) {
  if (data.empty()) return;
  std::vector<std::string> fields = Split(data);
  _isFbActive = fields[0] == FacebookMark;
  if (fields.size() >= 3) _guestUser = {NumberOrZero<int64_t>(fields[1]), fields[2], ""};
  if (fields.size() < 6) {
    LogManager::Warning(LogTags::NativeToolsSupport, "Exception on parsing cloud data: {0}",
                        "fields are missing");
    return;
  }
  _fbUser = {NumberOrZero<int64_t>(fields[3]), fields[4], fields[5]};
  if (_isFbActive && _guestUser.IsValid())
    UserIdHelper::Instance()->AddOldUser(_guestUser.UserId, _guestUser.UserToken);
}

std::optional<std::string> CloudService::PrepareCloudData() const {
  const UserIdHelper& user = *UserIdHelper::Instance();
  if (user.UserId <= 0) return {};
  const int64_t oldUserId = user.OldUserId();
  if (oldUserId > 0 || user.IsConnectedToFb()) {
    const CloudUser current{user.UserId, user.Token, user.FacebookId};
    return oldUserId > 0 ? FormatBackup(FacebookMark, oldUserId, user.OldUserToken(), current)
                         : FormatBackup(FacebookMark, _guestUser.UserId, _guestUser.UserToken, current);
  }
  if (_fbUser.UserId == user.UserId) return {};
  return FormatBackup("", user.UserId, user.Token, _fbUser);
}

void CloudService::UpdateCloudData() {
  const std::optional<std::string> record = PrepareCloudData();
  if (!record) return;
  LogManager::Debug(LogTags::NativeToolsSupport, "Cloud data is updated on user change.");
  _cloudServiceChecker.Stop();
  TessaryNativeTools::Instance()->WriteDataToCloud(CloudUserKey, *record);
}

void CloudService::ClearCloudData() {
  if (TessaryNativeTools* device = TessaryNativeTools::Instance()) device->WriteDataToCloud(CloudUserKey, "");
}

}  // namespace game
