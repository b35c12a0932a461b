// Requests and events about teams, their members, and the lives that members give each other.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "social/base_module.h"
#include "social/team_member.h"

namespace game {

// Part of SocialSession that handles teams. Its requests are sent at once, and are lost if the session isn't
// ready. If the player waits for the result, use SocialHelper, which first waits for the connection.
class SocialTeamModule : public BaseModule {
 public:
  explicit SocialTeamModule(SocialSession& session) : BaseModule(session) {}
  // Subscribes to the events of a new connection.
  void RegisterHandlers(engine::SocketIo& socket);

  // --- Called by the actions of SocialHelper ---
  void RequestSuggestedTeams();
  void RequestSearchTeams(const std::string& text);
  void RequestJoinTeam(int64_t teamId);
  void RequestLeaveTeam();
  void RequestCreateTeam(const engine::Value& request, int price);
  void RequestEditTeam(const std::string& description, int level, bool closed);
  void RequestKick(int64_t userId);

  // --- Members ---
  // Updates SocialSession::OnlineUsers.
  void RequestOnlineUsers();
  // Requests the members of any team, best first. `success` is false if they couldn't be loaded.
  using MembersCallback = std::function<void(bool success, std::vector<TeamMember> members)>;
  void RequestTeamMembers(int64_t teamId, MembersCallback callback);
  // Accept or reject a player who has asked to join. The request disappears from the chat tab at once, and
  // reappears if the server reports an error.
  void RequestAcceptJoin(const JoinRequest& request);
  void RequestDenyJoin(const JoinRequest& request);
  // Discards the leader's decisions that the server hasn't confirmed. Called after each login, because
  // responses to requests from an earlier connection never arrive.
  void ClearPendingDecisions() { _pendingDecisions.clear(); }

  // --- Lives ---
  // Asks the team for lives. The response tells the chat tab when the player may ask again.
  void RequestLifeHelp();
  // Gives a life to a teammate. The coins that the player earns for it fly from the node that is stored in
  // MapUIAnimationController::PositionDictionary under "LifeReq" followed by the teammate's id.
  void RequestHelpUser(int64_t fromId);
  // Requests the time at which the player may ask for lives again.
  void RequestMyLifeRequests();
  // Fetches the oldest message of the inbox: a life, a rejection or a prize.
  void RequestNextInboxItem();
  // Confirms that the life in an inbox message has been stored on the phone. The server then deletes the
  // message.
  void RequestConsumeInboxItem(const std::string& messageId, int64_t fromId);

 private:
  void RegisterTeamHandlers(engine::SocketIo& socket);
  void RegisterMemberHandlers(engine::SocketIo& socket);
  void RegisterLifeHandlers(engine::SocketIo& socket);

  void OnResponseCreateTeam(const SocialReply& reply);
  void OnResponseOnlineUsers(const SocialReply& reply);
  void OnResponseTeamMember(const SocialReply& reply);
  void RespondToJoinRequest(const char* event, const JoinRequest& request);
  void OnJoinRequestResponse(const SocialReply& reply);
  void OnResponseKickUser(const SocialReply& reply);
  void OnDoInformCanJoin(const engine::Value& team);
  void OnKicked(const engine::Value& content);
  void OnResponseAskHelp(const SocialReply& reply);
  void OnResponseHelpUser(const SocialReply& reply);
  static void OnResponseShowMyHelp(const SocialReply& reply);
  void OnResponseReadInbox(const SocialReply& reply);

  std::map<int64_t, MembersCallback> _membersCallbacks;  // by team
  // Join requests that the leader has accepted or rejected, but the server hasn't confirmed yet, oldest
  // first. Responses are matched by order, because an error doesn't contain the id of the player.
  std::deque<JoinRequest> _pendingDecisions;
  std::string _lastInboxItem;
  int _inboxRepeats = 0;  // number of times that the server has repeated the last item
};

}  // namespace game
