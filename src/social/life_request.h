// A player who asks his team for lives.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/value.h"

namespace game {

struct LifeRequest {
  LifeRequest() = default;
  // Throws RecordError for nonsense; see ReadRecord.
  explicit LifeRequest(const engine::Value& map);

  int64_t FromId = 0;  // who asks
  std::string Nick;
  std::string MsgId;                 // the chat line that asked
  std::array<int64_t, 5> Helpers{};  // who gave a life; 0 where a place is free
  int HelpsCount = 0;                // how many did
  int64_t NextTime = 0;              // when he may ask again; both in milliseconds of the teams server
  int64_t ServerTime = 0;            // when this was told

  bool IsCompleted() const { return HelpsCount == int(Helpers.size()); }
  // Grows from one request to the next. Which of two is the newer one: see ChatTab.
  int64_t MsgOrder() const;
};

}  // namespace game
