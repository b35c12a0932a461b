#include "data/user_id_helper.h"

#include <algorithm>
#include <functional>
#include <iomanip>
#include <optional>
#include <sstream>

#include "data/cloud_service.h"
#include "data/database_manager.h"
#include "data/facebook_leaderboard_dao.h"
#include "data/fast_properties_helper.h"
#include "data/inbox_dao.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/players_leaderboard_dao.h"
#include "data/simple_db_property_dao.h"
#include "data/transaction.h"
#include "shell/constants.h"
#include "shell/guid.h"
#include "shell/log_manager.h"

namespace game {
namespace {

std::string ReadText(StoredKey key) {
  return SimpleDbPropertyDao::Instance()->FindValueByKey(key).value_or("");
}

template <class T>
T ReadNumber(StoredKey key) {
  return NumberOrZero<T>(SimpleDbPropertyDao::Instance()->FindValueByKey(key));
}

// Stores the string, or null if it is empty.
void Write(StoredKey key, const std::string& text) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(
      key, text.empty() ? std::nullopt : std::optional(text));
}

}  // namespace

UserIdHelper::UserIdHelper() {
  DatabaseManager::Instance()->CacheInvalidated.Subscribe(*this, [this] { ReadFromDb(); });
  ReadFromDb();
  if (DeviceId.empty()) InitDeviceId();
}

void UserIdHelper::ReadFromDb() {
  UserId = ReadNumber<int64_t>(KeyUserId);
  Token = ReadText(KeyUserToken);
  FacebookId = ReadText(KeyFacebookId);
  FacebookToken = ReadText(KeyFacebookToken);
  FacebookName = ReadText(KeyFacebookName);
  _teamId = ReadNumber<int64_t>(KeyTeamId);
  _teamMemberCount = ReadNumber<int>(KeyTeamMemberCount);
  _teamName = ReadText(KeyTeamName);
  _nickName = ReadText(KeyNickName);
  DeviceId = ReadText(KeyDeviceId);
  IsPaidUser = InventoryHelper::Instance()->IsUserTypeExists(UserType::USER_TYPE_PAID);
}

void UserIdHelper::WriteToDb() {
  Transaction changes(*DatabaseManager::Instance());
  Write(KeyUserId, std::to_string(UserId));
  Write(KeyUserToken, Token);
  Write(KeyFacebookId, FacebookId);
  Write(KeyFacebookToken, FacebookToken);
  Write(KeyFacebookName, FacebookName);
  Write(KeyTeamId, std::to_string(_teamId));
  Write(KeyTeamName, _teamName);
  Write(KeyNickName, _nickName);
  Write(KeyTeamMemberCount, std::to_string(_teamMemberCount));
  StoreOldUsers(OldUsers());  // removes the current account from the stored list
  changes.Commit();
  LogManager::Debug(LogTags::UserIdHelper, "User Id {0} (FB:{1}) and Tokens Updated to DB.", UserId,
                    FacebookId);
}

void UserIdHelper::InitDeviceId() {
  DeviceId = ShortGuid();
  Write(KeyDeviceId, DeviceId);
}

void UserIdHelper::UpdateNickName(const std::string& nickName) {
  if (nickName.empty() || nickName == _nickName) return;
  Write(KeyNickName, nickName);
  _nickName = nickName;
  LogManager::Debug(LogTags::UserIdHelper, "Nick Name:{0} stored.", nickName);
  PlayersLeaderboardDAO::Instance()->UpdateCurrentUser();
  FacebookLeaderboardDAO::Instance()->UpdateCurrentUser();
  NickNameChanged();
}

void UserIdHelper::UpdateUserTeam(int64_t teamId, const std::string& teamName, int teamMemberCount) {
  Transaction changes(*DatabaseManager::Instance());
  Write(KeyTeamId, std::to_string(teamId));
  Write(KeyTeamName, teamName);
  Write(KeyTeamMemberCount, std::to_string(teamMemberCount));
  FastPropertiesHelper::Instance()->SetIsInSocialTeam(teamId != 0);
  changes.Commit();
  _teamId = teamId;
  _teamName = teamName;
  _teamMemberCount = teamMemberCount;
  PushTagChanged(Constants::PushTeamIdTag, std::to_string(teamId));
  LogManager::Debug(LogTags::UserIdHelper, "Team is {0}-{1}-{2} stored.", teamId, teamName, teamMemberCount);
}

// Returns all guest accounts except the current account. Older versions stored a single guest account under
// separate keys; it is included, too.
std::vector<UserIdHelper::OldUser> UserIdHelper::OldUsers() const {
  std::vector<OldUser> all;
  std::istringstream stored(ReadText(KeyOldUsers));
  for (OldUser user; stored >> user.Level >> user.UserId >> std::quoted(user.Token);) all.push_back(user);
  const OldUser known{0, OldUserId(), OldUserToken()};
  if (known.UserId > 0 && std::ranges::find(all, known.UserId, &OldUser::UserId) == all.end())
    all.push_back(known);
  std::erase_if(all, [this](const OldUser& user) { return user.UserId == UserId; });
  return all;
}

void UserIdHelper::StoreOldUsers(const std::vector<OldUser>& all) {
  std::ostringstream text;
  for (const OldUser& user : all)
    text << user.Level << ' ' << user.UserId << ' ' << std::quoted(user.Token) << ' ';
  // The first account is also stored separately, in the format of older versions.
  const OldUser next = all.empty() ? OldUser() : all.front();
  Transaction changes(*DatabaseManager::Instance());
  Write(KeyOldUsers, text.str());
  Write(KeyOldUserId, std::to_string(next.UserId));
  Write(KeyOldUserToken, next.Token);
  changes.Commit();
}

int64_t UserIdHelper::OldUserId() const { return ReadNumber<int64_t>(KeyOldUserId); }

std::string UserIdHelper::OldUserToken() const { return ReadText(KeyOldUserToken); }

bool UserIdHelper::HasOldUser() const {
  const std::vector<OldUser> all = OldUsers();
  return !all.empty() && all.front().Level != DeniedLevel;
}

std::string UserIdHelper::TokenOf(int64_t userId) const {
  if (userId == UserId) return Token;
  for (const OldUser& user : OldUsers())
    if (user.UserId == userId) return user.Token;
  return {};
}

void UserIdHelper::AddOldUser(int64_t userId, const std::string& token, int level) {
  std::vector<OldUser> all = OldUsers();
  std::erase_if(all, [userId](const OldUser& user) { return user.UserId == userId; });
  all.push_back({level, userId, token});
  std::ranges::stable_partition(all, [](const OldUser& user) { return user.Level != DeniedLevel; });
  StoreOldUsers(all);
}

void UserIdHelper::SaveCurrentUserIdAndToken() {
  std::vector<OldUser> all = OldUsers();
  all.push_back({LevelHelper::Instance()->GetHighestLevelUserWon(), UserId, Token});
  std::ranges::stable_sort(all, std::greater(), &OldUser::Level);
  StoreOldUsers(all);
  LogManager::Debug(LogTags::UserIdHelper, "User Id {0} and Token {0} stored as old userId.", UserId);
}

void UserIdHelper::LoadOldUser() {
  const bool hasGuestAccount = OldUserId() > 0;
  Transaction changes(*DatabaseManager::Instance());
  UserId = OldUserId();
  Token = hasGuestAccount ? OldUserToken() : "";
  FacebookId = FacebookToken = FacebookName = "";
  if (hasGuestAccount) {
    InboxDAO::Instance()->LoadFromFile(std::to_string(UserId));
    MarkProgressMissing();
  }
  WriteToDb();  // also removes the account from the guest accounts
  changes.Commit();

  if (hasGuestAccount) PushTagChanged(Constants::PushUserIdTag, std::to_string(UserId));
  DatabaseManager::Instance()->AfterCommit([] { CloudService::Instance()->SwitchCloudUsers(); });
  LogManager::Debug(LogTags::UserIdHelper, "Id {0} selected as old user.", UserId);
}

bool UserIdHelper::IsProgressMissing() const {
  return UserId > 0 && ReadNumber<int64_t>(KeyUserWithoutProgress) == UserId;
}

void UserIdHelper::MarkProgressMissing() { Write(KeyUserWithoutProgress, std::to_string(UserId)); }

void UserIdHelper::MarkProgressReceived() {
  SimpleDbPropertyDao::Instance()->DeleteByKey(KeyUserWithoutProgress);
}

// Keeps the member count of the last team, which is meaningless without a team.
void UserIdHelper::Reset() {
  Transaction changes(*DatabaseManager::Instance());
  InitDeviceId();
  IsPaidUser = false;
  UserId = _teamId = 0;
  Token = FacebookId = FacebookToken = FacebookName = _teamName = _nickName = "";
  WriteToDb();
  changes.Commit();
}

}  // namespace game
