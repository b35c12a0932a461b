// What everybody can see of a team.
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

  struct Facts {
    std::string Name, Description, Badge;
    int64_t Count = 0;                    // of members
    int64_t HelpWeek = 0, HelpCount = 0;  // lives given in that week; those of an earlier one don't count
    int64_t Level = 0;                    // that a player must have reached to join
    bool IsClosed = false;
  };
  void Show(const Facts& team);
  void ShowScore(int64_t score);
  // Nothing is known yet.
  void Clear();

  engine::Link<engine::Sprite> BadgeSpriteRenderer;
  engine::Link<engine::Label> TeamNameText, TeamDescriptionText, MemberCountText, TeamScoreText,
      WeeklyHelpsText, RequiredLevelText, TeamTypeText;
};

}  // namespace game
