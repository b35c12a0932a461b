#include "analytics/json_level_end_data.h"

#include "backend/network_helper.h"
#include "events/general_event_manager.h"
#include "map/crown_display.h"

namespace game {

void JsonLevelEndInventory::FillExtraData() {
  online = NetworkHelper::IsThereConnection();
  crown = GeneralEventManager::CrownRush() ? CrownDisplay::GetPreviousCrownStage() : -1;
}

void JsonLevelEndInventory::Write(JsonObject& json) const {
  json("inventory", inventory)("online", online)("crown", crown);
}

// Doesn't use the base class's function, because this event contains `online` only as a part of `data`.
void JsonLevelEndData::Write(JsonObject& json) const {
  json("aid", aid)("device_id", device_id)("app_version", app_version)("cl_stage", cl_stage)("cl_id", cl_id);
  json("game_session_id", game_session_id)("gameplay_id", gameplay_id)("user_id", user_id);
  json("level", level)("level_max", level_max)("level_name", level_name);
  json("number_of_ego_shown", number_of_ego_shown)("result", result)("user_score", user_score);
  json("moves_given", moves_given)("moves_made", moves_made)("duration", duration);
  json("min_fps", min_fps)("avg_fps", avg_fps)("max_fps", max_fps)("under_50_fps", under_50_fps);
  json("data", data);
}

}  // namespace game
