// A player's request for lives from their team.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/value.h"

namespace game {

struct LifeRequest {
  LifeRequest() = default;
  // Throws RecordError if the data is invalid; see ReadRecord.
  explicit LifeRequest(const engine::Value& map);

  int64_t FromId = 0;  // the player who asks
  std::string Nick;
  std::string MsgId;                 // id of the request's chat line
  std::array<int64_t, 5> Helpers{};  // ids of players who gave a life; 0 for each missing life
  int HelpsCount = 0;                // number of lives given
  int64_t NextTime = 0;              // when the player may ask again, in milliseconds of the server's clock
  int64_t ServerTime = 0;            // when the server sent this record, in milliseconds

  bool IsCompleted() const { return HelpsCount == int(Helpers.size()); }
  // Sort key: newer requests have higher values.
  int64_t MsgOrder() const;
};

}  // namespace game
