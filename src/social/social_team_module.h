// Teams, their members, and the lives that these give each other.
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

// Requests go out as they are called, and are lost while the session isn't ready. What the player waits for
// goes through SocialHelper, which sees to that.
class SocialTeamModule : public BaseModule {
 public:
  explicit SocialTeamModule(SocialSession& session) : BaseModule(session) {}
  // Takes its events from a new connection.
  void Listen(engine::SocketIo& socket);

  // --- For the actions of the hub ---
  void RequestSuggestedTeams();
  void RequestSearchTeams(const std::string& text);
  void RequestJoinTeam(int64_t teamId);
  void RequestLeaveTeam();
  void RequestCreateTeam(const engine::Value& request, int price);
  void RequestEditTeam(const std::string& description, int level, bool closed);
  void RequestKick(int64_t userId);

  // --- Members ---
  // Who of the team plays now; SocialSession::OnlineUsers has the answer.
  void RequestOnlineUsers();
  // The members of any team, the best first; false when they can't be told.
  using MembersCallback = std::function<void(bool success, std::vector<TeamMember> members)>;
  void RequestTeamMembers(int64_t teamId, MembersCallback callback);
  // The leader's answer to a player who waits at the door. The request leaves the chat tab at once, and comes
  // back when the server can't take the answer.
  void RequestAcceptJoin(const JoinRequest& request);
  void RequestDenyJoin(const JoinRequest& request);

  // --- Lives ---
  // Asks the team; the chat tab learns when the player may ask again.
  void RequestLifeHelp();
  // Gives a life. The coins for it fly from the place that is known as "LifeReq" and that id
  // (MapUIAnimationController::PositionDictionary).
  void RequestHelpUser(int64_t fromId);
  // When the player may ask again.
  void RequestMyLifeRequests();
  // What waits at the server: lives, refusals, prizes. They come one at a time.
  void RequestNextInboxItem();
  void RequestConsumeInboxItem(const std::string& messageId, int64_t fromId);

 private:
  void ListenToTeams(engine::SocketIo& socket);
  void ListenToMembers(engine::SocketIo& socket);
  void ListenToLives(engine::SocketIo& socket);

  void OnResponseCreateTeam(const SocialReply& reply);
  void OnResponseOnlineUsers(const SocialReply& reply);
  void OnResponseTeamMember(const SocialReply& reply);
  void AnswerJoinRequest(const char* event, const JoinRequest& request);
  void OnJoinRequestAnswered(const SocialReply& reply);
  void OnResponseKickUser(const SocialReply& reply);
  void OnDoInformCanJoin(const engine::Value& team);
  void OnDoBeKicked(const engine::Value& content);
  void OnResponseAskHelp(const SocialReply& reply);
  void OnResponseHelpUser(const SocialReply& reply);
  static void OnResponseShowMyHelp(const SocialReply& reply);
  void OnResponseReadInbox(const SocialReply& reply);

  std::map<int64_t, MembersCallback> _callbacks;  // by team
  // Those that the leader has answered, in this order. An error doesn't say which one it means.
  std::deque<JoinRequest> _answeredRequests;
  std::string _lastInboxItem;
  int _inboxRepeats = 0;  // of that one
};

}  // namespace game
