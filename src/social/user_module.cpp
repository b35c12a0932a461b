#include "social/user_module.h"

#include <utility>

#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "engine/guard.h"
#include "engine/socket_io.h"
#include "map/social_tutorial_animation.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "social/chat_tab.h"
#include "social/page/not_joined_container.h"
#include "social/social_commands.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "social/team_change.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

// Stores the player's nickname. If the disk is full, the player must still be able to use their team.
void StoreNickname(const SocialUser& user) {
  engine::RunGuarded("UserModule", [&] { UserIdHelper::Instance()->UpdateNickName(user.Nick); });
}

}  // namespace

void UserModule::RegisterHandlers(engine::SocketIo& socket) {
  socket.On(SocialCommands::DoAuthenticate, [this](auto&) { OnDoAuthenticate(); });
  socket.On(SocialCommands::DoAuthenticateResult,
            [this](auto& arguments) { OnDoAuthenticateResult(arguments); });
  OnReply(socket, SocialCommands::ResponseCreateUser, [this](auto& reply) { OnResponseCreateUser(reply); });
  OnReply(socket, SocialCommands::ResponseUpdateMaxLevel, [](auto&) {});  // only for the log
  socket.On(SocialCommands::Throttled,
            [](auto&) { LogManager::Error(LogTags::UserModule, "Too much commands send!"); });
}

int UserModule::SocialLevel() { return LevelHelper::Instance()->GetHighestLevelUserWon() + 1; }

void UserModule::RequestCreateUser(const std::string& nickname) {
  WaitingCreateUser = true;
  _socialSession.Emit(SocialCommands::RequestCreateUser,
                      {engine::Value::Object({{"nick", nickname}, {"level", SocialLevel()}})});
}

void UserModule::RequestUpdateMaxLevel() {
  const auto& user = _socialSession.CurrentSocialUser;
  if (!user || user->MaxLevelReached >= SocialLevel()) return;
  LogManager::Debug(LogTags::UserModule, "Updating user level as {0}", SocialLevel());
  _socialSession.Emit(SocialCommands::RequestUpdateMaxLevel, {SocialLevel()});
}

// --- Logging in ---

void UserModule::OnDoAuthenticate() {
  const UserIdHelper& player = *UserIdHelper::Instance();
  LogManager::Debug(LogTags::UserModule, "OnDoAuthenticate UserId:{0} Version:{1}", player.UserId,
                    Constants::ClientVersion);
  _socialSession.Emit(SocialCommands::ReplyAuthenticate,
                      {engine::Value::Object({{"userId", std::to_string(player.UserId)},
                                              {"token", player.Token},
                                              {"version", std::string(Constants::ClientVersion)}})});
}

void UserModule::OnDoAuthenticateResult(const engine::Value& arguments) {
  if (!arguments[0].IsBool()) return ComicJson::LogDroppedRecord("the login result is missing");
  const bool result = arguments[0].AsBool();
  LogManager::Debug(LogTags::UserModule, "OnDoAuthenticateResult Result:{0}", result);
  SocialHelper& hub = _socialSession.CurrentSocialHelper;
  if (!result) return hub.SwitchState(SocialState::Maintenance);  // the server rejects this player
  if (!ReadUser(arguments[1])) return _socialSession.ReconnectLater();
  // A player who is in a team must be known to the server. If the server has no record of such a player, it
  // may have made a mistake. So the game logs in again, and believes the response only if it is repeated.
  _wasRecordMissing =
      !_socialSession.CurrentSocialUser && UserIdHelper::Instance()->TeamId() != 0 && !_wasRecordMissing;
  if (_wasRecordMissing) return _socialSession.Reconnect();
  _socialSession.OnLoggedIn();
  FinishLogin();
}

// Stores the player's record from the server. Null means that the player has no nickname yet. Returns false
// if the record is invalid.
bool UserModule::ReadUser(const engine::Value& record) {
  if (record.IsNull()) return true;
  _socialSession.CurrentSocialUser = record.IsObject() ? ReadRecord<SocialUser>(record) : std::nullopt;
  return _socialSession.CurrentSocialUser.has_value();
}

void UserModule::FinishLogin() {
  SocialHelper& hub = _socialSession.CurrentSocialHelper;
  if (const auto& user = _socialSession.CurrentSocialUser) {
    RequestUpdateMaxLevel();
    hub.RequestInbox();
    StoreNickname(*user);
    if (user->TeamId > 0) return hub.JoinOwnTeam();
  }
  TeamChange::OnLeftWhileOffline();  // does nothing if the player was in no team before
  if (ChatTab* chat = ChatTab::Instance()) chat->ResetView();
  hub.SwitchState(SocialState::NotJoinedToAnyTeam);
}

// --- A new player ---

// Ignores a repeated response, because the player may have joined a team since the first one.
void UserModule::OnResponseCreateUser(const SocialReply& reply) {
  if (!std::exchange(WaitingCreateUser, false)) return;
  auto user = reply.IsErrorFree() ? reply.Read<SocialUser>() : std::nullopt;
  if (!user) return ToastManager::ShowTerm("Error_TryAgain");
  StoreNickname(*user);
  _socialSession.NewUserId = user->Id;
  _socialSession.CurrentSocialUser = std::move(user);
  _socialSession.CurrentSocialHelper.CurrentNotJoinedContainer->CurrentCreateTeamTab->LockFields();
  constexpr bool isTutorialComplete = true;
  SocialTutorialAnimation::EndIfRunning(isTutorialComplete);
}

}  // namespace game
