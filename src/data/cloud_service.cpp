#include "data/cloud_service.h"

#include <vector>

#include "data/user_id_helper.h"
#include "engine/format.h"
#include "shell/log_manager.h"
#include "shell/string_extensions.h"
#include "shell/task.h"
#include "shell/tessary_native_tools.h"

namespace game {
namespace {

constexpr std::string_view FacebookMark = "fb";

CloudUser ReadUser(std::string_view id, std::string_view token, std::string_view facebookId = {}) {
  return {engine::ToNumber<int64_t>(id).value_or(0), std::string(token), std::string(facebookId)};
}

// Returns both accounts as the string stored in the cloud. `mark`: FacebookMark if the Facebook account is
// active, otherwise empty.
std::string FormatBackup(std::string_view mark, const CloudUser& guest, const CloudUser& facebook) {
  return engine::Format("{0}:{1}:{2}:{3}:{4}:{5}", mark, guest.UserId, guest.UserToken, facebook.UserId,
                        facebook.UserToken, facebook.FacebookId);
}

}  // namespace

void CloudService::StartCloudService() {
  if (_isStarted) return;
  _isStarted = true;
  LogManager::Debug(LogTags::NativeToolsSupport, "CloudService is initialized.");
  TessaryNativeTools& device = *TessaryNativeTools::Instance();
  const bool hasAccount = UserIdHelper::Instance()->UserId > 0;
  if (hasAccount) {
    _isReady = true;
    device.ReadDataFromCloud(CloudUserKey, [service = engine::Ref(this)](const std::string& data) {
      if (service && !data.empty()) service->BackupFound();
    });
  } else {
    _cloudServiceChecker = StartTask(GiveUpLater(this), LifeTime::App);
    device.ReadDataFromCloud(CloudUserKey, [service = engine::Ref(this)](const std::string& data) {
      if (service) service->OnCloudDataReceived(data);
    });
  }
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

// Reads the accounts from the string stored in the cloud (see FormatBackup).
void CloudService::ParseCloudData(const std::string& data) {
  enum { Mark, GuestId, GuestToken, UserId, UserToken, FacebookId, FieldCount };
  if (data.empty()) return;
  const std::vector<std::string_view> fields = StringExtensions::Split(data, ':');
  _isFbActive = fields[Mark] == FacebookMark;
  if (fields.size() > GuestToken) _guestUser = ReadUser(fields[GuestId], fields[GuestToken]);
  if (fields.size() < FieldCount) {
    LogManager::Warning(LogTags::NativeToolsSupport, "Exception on parsing cloud data: {0}",
                        "fields are missing");
    return;
  }
  _fbUser = ReadUser(fields[UserId], fields[UserToken], fields[FacebookId]);
  if (_isFbActive && _guestUser.IsValid())
    UserIdHelper::Instance()->AddOldUser(_guestUser.UserId, _guestUser.UserToken);
}

// Returns the string to store in the cloud: the current account, together with the player's other account. If
// that isn't known on this device, the one from the last backup is kept. Returns nothing if there is nothing
// to store.
std::optional<std::string> CloudService::PrepareCloudData() const {
  const UserIdHelper& user = *UserIdHelper::Instance();
  if (user.UserId <= 0) return {};
  const CloudUser current{user.UserId, user.Token, user.FacebookId};
  const CloudUser guest{user.OldUserId(), user.OldUserToken(), ""};
  if (guest.UserId > 0) return FormatBackup(FacebookMark, guest, current);
  if (user.IsConnectedToFb()) return FormatBackup(FacebookMark, _guestUser, current);
  if (_fbUser.UserId == current.UserId) return {};  // the last backup contains the account already
  return FormatBackup("", current, _fbUser);        // the current account is a guest account
}

void CloudService::UpdateCloudData() {
  const std::optional<std::string> record = PrepareCloudData();
  if (!record) return;
  LogManager::Debug(LogTags::NativeToolsSupport, "Cloud data is updated on user change.");
  _cloudServiceChecker.Stop();
  TessaryNativeTools::Instance()->WriteDataToCloud(CloudUserKey, *record);
}

void CloudService::ClearCloudData() {
  _guestUser = _fbUser = {};
  _isFbActive = false;
  if (TessaryNativeTools* device = TessaryNativeTools::Instance()) device->WriteDataToCloud(CloudUserKey, "");
}

}  // namespace game
