// A team that the player could join: suggested by the server or found by a search.
#pragma once

#include <cstdint>
#include <string>

#include "engine/value.h"

namespace game {

struct SuggestedTeam {
  SuggestedTeam() = default;
  // Throws RecordError if the id is invalid; see ReadRecord.
  explicit SuggestedTeam(const engine::Value& map);

  int64_t Id = 0;
  std::string Name, Badge, Description;
  int64_t Manager = 0;                  // the leader's id
  int64_t Level = 0;                    // required to join
  int64_t Count = 0;                    // number of members
  int64_t HelpWeek = 0, HelpCount = 0;  // lives given in HelpWeek
  bool IsClosed = false;                // the leader decides who joins
  double SuggestedTime = 0;             // when the team was received (Clock::SecondsSinceStart)

  // Describes the team for the log.
  std::string Text() const;
};

}  // namespace game
