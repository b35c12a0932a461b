// The team of a row in a list: its badge, and a bubble that leads to it.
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

// The bubble opens at a tap on the row, and closes at the next one.
class TeamView : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // The id 0 is no team.
  void SetTeam(int64_t teamId, const std::string& badge);
  void OnEntryClick();
  void OnViewClick();

  engine::Link<engine::Sprite> TeamBadge;
  engine::Link<KickButton> ViewButton;
  engine::Color NoTeamColor{0.827451f, 0.6509804f, 0.4745098f, 1};  // of the badge of who is in none
  int Referral = 0;     // where a join from here comes from (JoinReason::JoinReferral)
  float Lowest = 1.3f;  // rows that lie lower in their list have the bubble above them

 private:
  int64_t _teamId = 0;
  GetTeamInfoCommand::TeamInfo _selectedTeam;  // asked for when the row was tapped
};

}  // namespace game
