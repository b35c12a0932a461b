// Data that is sent to analytics when a level has ended. Member names match the JSON keys.
#pragma once

#include <string>

#include "analytics/json_event_data.h"

namespace game {

struct JsonLevelEndInventory {
  JsonInventory inventory;
  int online = 0;
  int crown = 0;  // crowns before the level

  void FillExtraData();
  void Write(JsonObject& json) const;
};

struct JsonLevelEndData : JsonSessionData {
  std::string user_id;
  int level = 0;  // negative in the champions league
  int level_max = 0;
  std::string level_name;
  int number_of_ego_shown = 0;
  int result = 0;  // stars; 0 if the level was lost, -1 if the player gave up
  int user_score = 0;
  int moves_given = 0, moves_made = 0;
  int duration = 0;  // seconds
  std::string min_fps, avg_fps, max_fps;
  int under_50_fps = 0;
  JsonLevelEndInventory data;

  void Write(JsonObject& json) const override;
};

}  // namespace game
