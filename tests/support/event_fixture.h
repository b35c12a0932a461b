// Fixture for timed events, with a player and functions that act as the game server.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/player_data.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "events/general_event_manager.h"
#include "wire/event_messages.h"

namespace game::support {

struct EventFixture {
  engine::MemoryFiles Files;
  engine::FakeClock Clock;
  engine::Loop Loop;
  PlayerData Data;
  GeneralEventManager Events;

  static constexpr int AllPlayers = 15, User = 7;
  EventFixture() {
    Data.User.UserId = User;
    Data.User.WriteToDb();
  }

  // Returns an event for all players, which runs for `duration` seconds.
  static wire::EventData Event(int64_t id, int type, int64_t duration = 1000, std::string data = "") {
    wire::EventData event;
    event.id = id;
    event.type = type;
    event.duration = duration;
    event.filter = AllPlayers;
    event.data = std::move(data);
    return event;
  }
  void Announce(const std::vector<wire::EventData>& events) {
    EventDataHelper::Instance()->UpdateEventsFromBackend(events);
  }
  void WinLevels(int highest) { Data.Levels.SaveOrUpdateLevel(highest, 1000, 3); }

  // Returns the string stored for a key, or an empty one.
  std::string Stored(std::string_view key) const {
    return Data.SimpleProperties.FindValueByKey(key).value_or("");
  }
  void Store(std::string_view key, const std::string& text) {
    Data.SimpleProperties.UpdateOrCreateValueByKey(key, text);
  }
  std::vector<int64_t> StoredEventIds() {
    std::vector<int64_t> ids;
    for (const DataRow& row : Data.Database.ExecuteQuery("select id from Events order by id"))
      ids.push_back(row[0].AsInt64());
    return ids;
  }
};

}  // namespace game::support
