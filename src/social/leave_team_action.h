// Leaving the team, with all that the rest of the game has to know of it.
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
  // `user` is what the server knows of the player now.
  void End(const std::optional<SocialUser>& user, const SocialError& error);

  // The player is in no team any more, by his own will or not.
  static void LeaveUser(const SocialUser& user, SocialSession& session, LeaveType leaveType);

 private:
  void Perform();
  void PerformCancel() override;

  std::optional<Team> _team;  // which the player is leaving; a new connection doesn't know it
};

}  // namespace game
