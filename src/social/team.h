// The player's own team.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/value.h"
#include "social/life_request.h"
#include "social/social_user.h"

namespace game {

struct Team {
  static constexpr int MaxMembers = 50;

  Team() = default;
  // Throws RecordError if the team's id is invalid; see ReadRecord. If the data of a member or of a request
  // for lives is invalid, only that entry is left out.
  explicit Team(const engine::Value& map);

  int64_t Id = 0;
  std::string Name, Desc, Country, Badge;  // Badge is a name, see Badges
  int64_t Count = 0;                       // number of members
  int64_t Manager = 0;                     // the leader's id
  int64_t Level = 0;                       // required to join
  bool Closed = false;                     // the leader decides who joins
  int64_t HelpWeek = 0, HelpsCount = 0;    // lives given in HelpWeek
  std::map<int64_t, SocialUser> Members;   // by id
  std::map<int64_t, LifeRequest> Helps;    // each player's latest request for lives, by player

  // Describes the team for the log.
  std::string Text() const;
};

}  // namespace game
