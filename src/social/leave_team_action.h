// Leaves the player's team. When the player has left or was kicked out, removes the team from the game's data
// and pages.
#pragma once

#include <optional>

#include "social/one_action.h"
#include "social/social_error.h"
#include "social/social_user.h"
#include "social/team.h"

namespace game {

enum class LeaveType { Leave, Kick };

class LeaveTeamAction : public OneAction {
 public:
  explicit LeaveTeamAction(SocialSession& session) : OneAction(session, "LeaveTeamAction", true) {}
  void Begin();
  // `user` is the player's new record from the server, or none if the request has failed.
  void HandleResponse(const std::optional<SocialUser>& user, const SocialError& error);

  // Called when the player has left the team or was kicked out. Updates the session, the team page and the
  // rest of the game.
  static void LeaveUser(const SocialUser& user, SocialSession& session, LeaveType leaveType);

 private:
  void Perform();
  void PerformCancel() override;

  std::optional<Team> _teamToLeave;  // a copy, because a reconnect clears SocialSession::JoinedTeam
};

}  // namespace game
