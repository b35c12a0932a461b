// Messages about chests and the daily bonus.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace wire {

struct ChestMetaData {
  int32_t tavoChest = 0;  // the level that the player had reached when the last level chest was opened
  std::string UnknownFields;

  void Fields(auto& field) { field.Optional(1, tavoChest); }
};

struct SyncChestMessage {
  std::optional<ChestMetaData> chests;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, chests); }
};

struct DailyClaimMessage {
  int64_t duration = 0;  // seconds since the player claimed the daily bonus
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, duration); }
};

struct DailyClaimResponseMessage {
  int32_t success = 0;
  int32_t dailyBonus = 0;  // 1: another bonus can be claimed
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, success);
    field.Required(2, dailyBonus);
  }
};

// Body of GET_STAR_CHEST_STATUS_RESPONSE.
struct GetStarChestResponseMessage {
  int64_t time = 0;
  std::string UnknownFields;

  void Fields(auto& field) { field.Optional(1, time); }
};

struct SyncStarChestResponseMessage {
  int64_t time = 0;
  int32_t success = 0;
  int64_t availableTime = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, time);
    field.Required(2, success);
    field.Required(3, availableTime);
  }
};

struct MarkStarChestResponseMessage {
  int32_t result = 0;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, result); }
};

}  // namespace wire
