// The team shown in a row of a ranking: its badge, and a bubble that opens the team's page.
#pragma once

#include <cstdint>
#include <string>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/object.h"
#include "social/get_team_info_command.h"

namespace engine {
class Sprite;
}

namespace game {

class KickButton;

// Shows a team's badge in a row of a ranking. A tap on the row opens a bubble with a button that leads to the
// team. The next tap closes the bubble.
class TeamView : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // `teamId`: 0 if the player is in no team.
  void SetTeam(int64_t teamId, const std::string& badge);
  void OnEntryClick();
  void OnViewClick();

  engine::Link<engine::Sprite> TeamBadge;
  engine::Link<KickButton> ViewButton;
  engine::Color NoTeamColor{0.827451f, 0.6509804f, 0.4745098f, 1};  // badge of players without a team
  int Referral = 0;     // reported if the player joins the team from here (JoinReason::JoinReferral)
  float Lowest = 1.3f;  // if a row is below this position in the list, its bubble appears above it

 private:
  int64_t _teamId = 0;
  GetTeamInfoCommand::TeamInfo _selectedTeam;  // requested when the row is tapped
};

}  // namespace game
