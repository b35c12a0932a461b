#include "social/suggested_team.h"

#include "engine/clock.h"
#include "engine/format.h"
#include "social/comic_json.h"

namespace game {

SuggestedTeam::SuggestedTeam(const engine::Value& map)
    : Id(ComicJson::GetId("id", map)),
      Name(ComicJson::GetString("name", map)),
      Badge(ComicJson::GetString("badge", map)),
      Description(ComicJson::GetString("desc", map)),
      Manager(ComicJson::GetLong("manager", map)),
      Level(ComicJson::GetLong("level", map)),
      Count(ComicJson::GetLong("count", map)),
      HelpWeek(ComicJson::GetLong("helpWeek", map)),
      HelpCount(ComicJson::GetLong("helpCount", map)),
      IsClosed(ComicJson::GetLong("closed", map) == 1),
      SuggestedTime(engine::Clock::Current().SecondsSinceStart()) {}

std::string SuggestedTeam::Text() const {
  return engine::Format("SuggestedTeam: Id: {0}, Name: {1}, Count: {2}, Badge: {3}", Id, Name, Count, Badge);
}

}  // namespace game
