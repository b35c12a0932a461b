// The badges that teams can have.
#pragma once

#include <string_view>
#include <vector>

#include "engine/component.h"
#include "engine/per_run.h"
#include "engine/picture.h"

namespace game {

// Everywhere else, and at the server, a badge is the name of its picture ("ui/badge_7").
class Badges : public engine::Component, public engine::SingleInstance<Badges> {
 public:
  void Describe(engine::Fields& fields) override;

  // The same as GetBadge wherever the map is open; elsewhere there are no badges.
  static engine::Picture PictureOf(std::string_view name) {
    return Instance() ? Instance()->GetBadge(name) : engine::Picture();
  }

  // The badge itself; the one for all others when there is none of that name.
  engine::Picture GetBadge(std::string_view name) const;
  // One of those that new teams begin with.
  engine::Picture GetRandomBadge() const;

  std::vector<engine::Picture> BadgeSprites, RandomBadges;
  engine::Picture DefaultSprite;
  engine::Picture BlankSprite;  // for players without a team
};

}  // namespace game
