// Records from the teams server: a member of a team, and a request to join the player's team.
#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "engine/value.h"
#include "social/comic_json.h"

namespace game {

struct TeamMember {
  TeamMember() = default;
  // Throws RecordError if the id is invalid; see ReadRecord.
  explicit TeamMember(const engine::Value& map)
      : Id(ComicJson::GetId("id", map)),
        Nick(ComicJson::GetString("nick", map)),
        MaxLevelReached(ComicJson::GetLong("maxLevelReached", map)),
        HelpWeek(ComicJson::GetLong("helpWeek", map)),
        HelpCount(ComicJson::GetLong("helpCount", map)) {}

  int64_t Id = 0;
  std::string Nick;
  int64_t MaxLevelReached = 0;
  int64_t HelpWeek = 0, HelpCount = 0;  // lives given in HelpWeek
};

// Another player's request to join this player's closed team. Only the team's leader receives it.
struct JoinRequest {
  JoinRequest() = default;
  JoinRequest(int64_t id, std::string nick) : Id(id), Nick(std::move(nick)) {}
  // Throws RecordError if the id is invalid; see ReadRecord.
  explicit JoinRequest(const engine::Value& map)
      : Id(ComicJson::GetId("id", map)), Nick(ComicJson::GetString("nick", map)) {}

  int64_t Id = 0;
  std::string Nick;
};

}  // namespace game
