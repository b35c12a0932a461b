// The badges that teams can have.
#pragma once

#include <string_view>
#include <vector>

#include "engine/component.h"
#include "engine/per_run.h"
#include "engine/picture.h"

namespace game {

// Pictures of the badges that teams can have. Both the game and the teams server identify a badge by the name
// of its picture ("ui/badge_7").
class Badges : public engine::Component, public engine::SingleInstance<Badges> {
 public:
  void Describe(engine::Fields& fields) override;

  // Returns the same as GetBadge, or an empty picture if the map isn't open.
  static engine::Picture PictureOf(std::string_view name) {
    return Instance() ? Instance()->GetBadge(name) : engine::Picture();
  }

  // Returns the badge with this name, or DefaultSprite if there is none.
  engine::Picture GetBadge(std::string_view name) const;
  // Returns a random badge for a new team.
  engine::Picture GetRandomBadge() const;

  std::vector<engine::Picture> BadgeSprites, RandomBadges;
  engine::Picture DefaultSprite;
  engine::Picture BlankSprite;  // for players without a team
};

}  // namespace game
