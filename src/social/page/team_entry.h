// Row in a list of teams that the player can join.
#pragma once

#include "engine/component.h"
#include "engine/object.h"
#include "social/join_reason.h"
#include "social/suggested_team.h"

namespace engine {
class Label;
class Node;
class Sprite;
}  // namespace engine

namespace game {

struct TeamEntryData {
  SuggestedTeam CurrentSuggestedTeam;
  JoinReason::JoinReferral Referral{};  // where the team was found
};

class TeamEntry : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const TeamEntryData& data);

  // Shows the Join button. If the player has already asked to join, shows a note instead.
  void UpdateButtonStyle();
  void OnSelect();

  game::SuggestedTeam SuggestedTeam;
  JoinReason::JoinReferral Referral{};

  engine::Link<engine::Label> TeamName, MemberCount;
  engine::Link<engine::Node> Button, Pending;  // one of them is shown
  engine::Link<engine::Sprite> BadgeRenderer;
};

}  // namespace game
