// A team that can be joined, as a row of a list.
#pragma once

#include "engine/component.h"
#include "social/suggested_team.h"

namespace game {

class TeamEntry : public engine::Component {
 public:
  // Its button, or that an answer is awaited.
  void UpdateButtonStyle() {}

  game::SuggestedTeam SuggestedTeam;
  // Where a join from here comes from (JoinTeamAction::Referral).
  int Referral = 0;
};

}  // namespace game
