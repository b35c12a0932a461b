// Fixture for timed events, with a player and functions that act as the game server.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/player_data.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/loop.h"
#include "events/general_event_manager.h"
#include "events/tournament_event_manager.h"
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

  // Returns an event for all players, which runs for `duration` seconds. `type`: a constant of
  // GeneralEventManager, such as CROWN_RUSH; `data`: settings that depend on the type.
  static wire::EventData Event(int64_t id, int type, int64_t duration = 1000, std::string data = "") {
    wire::EventData event;
    event.id = id;
    event.type = type;
    event.duration = duration;
    event.filter = AllPlayers;
    event.data = std::move(data);
    return event;
  }
  // Sends the game the list of current events, as the server does.
  void Announce(const std::vector<wire::EventData>& events) {
    EventDataHelper::Instance()->UpdateEventsFromBackend(events);
  }
  // Wins a level, so that the player has reached the next one.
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

// Return the text in which the game stores a player's progress in a tournament. This returns "12:2:903:4":
//   StarTournamentState({.Status = TournamentEventManager::StatusJoined, .GroupId = 903, .Rank = 4})
struct StarTournamentFields {
  int64_t EventId = 12;
  int Status = TournamentEventManager::StatusError;
  int64_t GroupId = 0;
  int Rank = 0;
};
inline std::string StarTournamentState(const StarTournamentFields& fields) {
  return engine::Format("{0}:{1}:{2}:{3}", fields.EventId, fields.Status, fields.GroupId, fields.Rank);
}
struct TeamTournamentFields {
  int64_t EventId = 12;
  int Status = TournamentEventManager::StatusError;
  int64_t GroupId = 0;
  int64_t VisibleUntil = 0;  // a day after the claim; 0 before it
  bool IsExcluded = false;   // because the player has left a team that was taking part
};
inline std::string TeamTournamentState(const TeamTournamentFields& fields) {
  return engine::Format("{0}:{1}:{2}:{3}:{4}", fields.EventId, fields.Status, fields.GroupId,
                        fields.VisibleUntil, int(fields.IsExcluded));
}

}  // namespace game::support
