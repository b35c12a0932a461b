// Shows a team's public data.
#pragma once

#include <cstdint>
#include <string>

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

class TeamCard : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  struct TeamDetails {
    std::string Name, Description, Badge;
    int64_t Count = 0;                    // number of members
    int64_t HelpWeek = 0, HelpCount = 0;  // lives given in HelpWeek; shown as 0 if the week is over
    int64_t Level = 0;                    // required to join
    bool IsClosed = false;
  };
  void Show(const TeamDetails& team);
  void ShowScore(int64_t score);
  // Hides the badge and clears all text. Call this if the team's data still has to be loaded.
  void Clear();

  engine::Link<engine::Sprite> BadgeSpriteRenderer;
  engine::Link<engine::Label> TeamNameText, TeamDescriptionText, MemberCountText, TeamScoreText,
      WeeklyHelpsText, RequiredLevelText, TeamTypeText;
};

}  // namespace game
