#include "social/social_team_module.h"

#include <algorithm>
#include <tuple>

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "data/tessary_date_time.h"
#include "engine/guard.h"
#include "engine/socket_io.h"
#include "shell/log_manager.h"
#include "social/chat_tab.h"
#include "social/join_data.h"
#include "social/leave_team_action.h"
#include "social/page/joined_container.h"
#include "social/social_commands.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "social/suggested_team.h"
#include "social/team_change_command.h"
#include "social/unpaid_team.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

engine::Value Id(int64_t id) { return double(id); }

std::optional<std::vector<SuggestedTeam>> ReadTeams(const SocialReply& reply) {
  if (reply.Error() || !reply.Content().IsList()) return {};
  return ReadRecords<SuggestedTeam>(reply.Content());
}

SocialError ErrorOf(const SocialReply& reply) { return reply.Error().value_or(SocialError()); }

}  // namespace

void SocialTeamModule::RegisterHandlers(engine::SocketIo& socket) {
  RegisterTeamHandlers(socket);
  RegisterMemberHandlers(socket);
  RegisterLifeHandlers(socket);
}

// --- Finding, joining and editing teams ---

void SocialTeamModule::RegisterTeamHandlers(engine::SocketIo& socket) {
  SocialHelper& hub = _socialSession.CurrentSocialHelper;
  OnReply(socket, SocialCommands::ResponseSuggestTeam,
          [&hub](auto& reply) { hub.SuggestedTeamsFetched(ReadTeams(reply)); });
  OnReply(socket, SocialCommands::ResponseSearchTeam,
          [&hub](auto& reply) { hub.SearchTeamEnded(ReadTeams(reply), ErrorOf(reply)); });
  OnReply(socket, SocialCommands::ResponseJoinTeam,
          [&hub](auto& reply) { hub.JoinToTeamEnded(reply.template Read<JoinData>(), ErrorOf(reply)); });
  OnReply(socket, SocialCommands::ResponseLeaveTeam,
          [&hub](auto& reply) { hub.LeaveTeamEnded(reply.template Read<SocialUser>(), ErrorOf(reply)); });
  OnReply(socket, SocialCommands::ResponseCreateTeam, [this](auto& reply) { OnResponseCreateTeam(reply); });
  OnReply(socket, SocialCommands::ResponseTeamEdit,
          [&hub](auto& reply) { hub.EditTeamResponse(reply.ReadId(), ErrorOf(reply)); });
  socket.On(SocialCommands::DoInformCanJoin, [this](auto& arguments) { OnDoInformCanJoin(arguments[0]); });
  socket.On(SocialCommands::DoBeKicked, [this](auto& arguments) { OnKicked(arguments[0]); });
}

void SocialTeamModule::RequestSuggestedTeams() {
  _socialSession.Emit(SocialCommands::RequestSuggestTeam, {UserModule::SocialLevel()});
}

void SocialTeamModule::RequestSearchTeams(const std::string& text) {
  _socialSession.Emit(SocialCommands::RequestSearchTeam, {engine::Value::Object({{"name", text}})});
}

void SocialTeamModule::RequestJoinTeam(int64_t teamId) {
  _socialSession.Emit(SocialCommands::RequestJoinTeam, {Id(teamId), UserModule::SocialLevel()});
}

void SocialTeamModule::RequestLeaveTeam() { _socialSession.Emit(SocialCommands::RequestLeaveTeam); }

void SocialTeamModule::RequestCreateTeam(const engine::Value& request, int price) {
  UnpaidTeam::StorePrice(price);
  _socialSession.Emit(SocialCommands::RequestCreateTeam, {request});
}

void SocialTeamModule::RequestEditTeam(const std::string& description, int level, bool closed) {
  _socialSession.Emit(
      SocialCommands::RequestTeamEdit,
      {engine::Value::Object({{"desc", description}, {"level", level}, {"closed", int(closed)}})});
}

void SocialTeamModule::OnResponseCreateTeam(const SocialReply& reply) {
  const auto teamId = reply.ReadId();
  const SocialError error = ErrorOf(reply);
  const bool isResultKnown = teamId || error.ErrorNo != SocialError::None;
  // If the payment fails because the disk is full, the price stays stored. It is then charged when the player
  // has joined the team.
  if (isResultKnown) engine::RunGuarded("UnpaidTeam", [&] { UnpaidTeam::Settle(teamId.has_value()); });
  _socialSession.CurrentSocialHelper.CreateTeamEnded(teamId, error);
}

void SocialTeamModule::OnDoInformCanJoin(const engine::Value& team) {
  const auto teamId = SocialReply::AsId(team);
  if (!teamId) return ComicJson::LogDroppedRecord("the team that accepted the player has no id");
  _socialSession.CurrentSocialHelper.JoinToTeam(*teamId, {JoinReason::ACCEPT, JoinReason::REF_SEARCH});
  EventSender::SendJoinRequestResponseEvent(true, teamId, {});
}

void SocialTeamModule::OnKicked(const engine::Value& content) {
  const auto user = ReadRecord<SocialUser>(content);
  if (!user) return;
  LogManager::Debug(LogTags::SocialTeamModule, "Kicked from team, new user: {0}", user->Text());
  // If the player has already asked to leave the team, the kick completes this request.
  _socialSession.CurrentSocialHelper.LeaveTeamEnded(*user, {});
  const auto& player = _socialSession.CurrentSocialUser;
  const bool hasLeft = player && player->TeamId == 0;
  if (!hasLeft) LeaveTeamAction::LeaveUser(*user, _socialSession, LeaveType::Kick);
}

// --- Members ---

void SocialTeamModule::RegisterMemberHandlers(engine::SocketIo& socket) {
  OnReply(socket, SocialCommands::ResponseOnlineUsers, [this](auto& reply) { OnResponseOnlineUsers(reply); });
  OnReply(socket, SocialCommands::ResponseTeamMember, [this](auto& reply) { OnResponseTeamMember(reply); });
  for (const char* response : {SocialCommands::ResponseAcceptJoin, SocialCommands::ResponseDenyJoin})
    OnReply(socket, response, [this](auto& reply) { OnJoinRequestResponse(reply); });
  OnReply(socket, SocialCommands::ResponseKickUser, [this](auto& reply) { OnResponseKickUser(reply); });
  socket.On(SocialCommands::DoListRequests, [](auto& arguments) {
    if (ChatTab* chat = ChatTab::Instance()) chat->AddJoinRequests(ReadRecords<JoinRequest>(arguments[0]));
  });
  socket.On(SocialCommands::DoInformNewRequest, [](auto& arguments) {
    const auto request = ReadRecord<JoinRequest>(arguments[0]);
    if (ChatTab* chat = ChatTab::Instance(); chat && request) chat->AddJoinRequest(*request, true);
  });
}

void SocialTeamModule::RequestOnlineUsers() { _socialSession.Emit(SocialCommands::RequestOnlineUsers); }

void SocialTeamModule::RequestTeamMembers(int64_t teamId, MembersCallback callback) {
  _membersCallbacks.insert_or_assign(teamId, std::move(callback));
  _socialSession.Emit(SocialCommands::RequestTeamMember, {Id(teamId)});
}

void SocialTeamModule::RequestAcceptJoin(const JoinRequest& request) {
  RespondToJoinRequest(SocialCommands::RequestAcceptJoin, request);
}

void SocialTeamModule::RequestDenyJoin(const JoinRequest& request) {
  RespondToJoinRequest(SocialCommands::RequestDenyJoin, request);
}

// Sends the leader's decision about a join request. If there is no connection, the decision is lost, and the
// server lists the request again after the reconnect.
void SocialTeamModule::RespondToJoinRequest(const char* event, const JoinRequest& request) {
  _pendingDecisions.push_back(request);
  if (ChatTab* chat = ChatTab::Instance()) chat->RemoveRequest(request.Id);
  _socialSession.Emit(event, {Id(request.Id)});
}

void SocialTeamModule::RequestKick(int64_t userId) {
  _socialSession.Emit(SocialCommands::RequestKickUser, {Id(userId)});
}

void SocialTeamModule::OnResponseOnlineUsers(const SocialReply& reply) {
  if (reply.Error()) return;
  _socialSession.OnlineUsers.clear();
  for (const auto& [key, value] : reply.Content().Members())
    if (const auto user = value.IsObject() ? ReadRecord<SocialUser>(value) : std::nullopt)
      _socialSession.OnlineUsers.insert_or_assign(user->Id, *user);
  _socialSession.CurrentSocialHelper.CurrentJoinedContainer->UpdateOnlineUserCounts();
}

void SocialTeamModule::OnResponseTeamMember(const SocialReply& reply) {
  const auto& error = reply.Error();
  const auto teamId = error ? error->TeamId : SocialReply::AsId(reply.Content()["teamId"]).value_or(0);
  const auto request = _membersCallbacks.extract(teamId);
  if (!request) return;
  const MembersCallback& onResponse = request.mapped();
  if (error) return onResponse(false, {});
  auto members = ReadRecords<TeamMember>(reply.Content()["members"]);
  for (TeamMember& member : members)
    if (member.HelpWeek < TessaryDateTime::GetServerWeek()) member.HelpCount = 0;
  std::ranges::stable_sort(members, std::greater(), [](const TeamMember& member) {
    return std::tuple(member.MaxLevelReached, member.HelpWeek, member.HelpCount);
  });
  onResponse(true, std::move(members));
}

// If the server couldn't carry out the leader's decision, shows the join request in the chat tab again,
// unless the applicant has joined another team in the meantime.
void SocialTeamModule::OnJoinRequestResponse(const SocialReply& reply) {
  if (_pendingDecisions.empty()) return;
  const JoinRequest request = std::move(_pendingDecisions.front());
  _pendingDecisions.pop_front();
  if (reply.IsErrorFree() || (reply.Error() && reply.Error()->ErrorNo == SocialError::NotFound)) return;
  const bool isFull = reply.Error() && reply.Error()->ErrorNo == SocialError::TeamIsFull;
  ToastManager::ShowTerm(isFull ? "Error_TeamFull" : "Error_TryAgain");
  if (ChatTab* chat = ChatTab::Instance()) chat->AddJoinRequest(request, true);
}

// Removes the kicked member from the team, and tells the game server. The chat message about the kick also
// removes the member, and may arrive first.
void SocialTeamModule::OnResponseKickUser(const SocialReply& reply) {
  const auto user = reply.Read<SocialUser>();
  _socialSession.CurrentSocialHelper.KickEnded(user.has_value());
  if (!user) return;
  _socialSession.RemoveUserFromTeam(user->Id);
  BackendCaller::Send<TeamChangeCommand>(TeamChangeCommand::Kick, user->Id, user->TeamId);
}

}  // namespace game
