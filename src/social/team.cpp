#include "social/team.h"

#include <algorithm>

#include "engine/format.h"
#include "social/comic_json.h"

namespace game {
namespace {

// Resets HelpCount, the number of lives given in a week, for members whose count belongs to an earlier week.
// The newest week among the members counts as the current one.
void ClearOutdatedHelpCounts(std::map<int64_t, SocialUser>& members) {
  int64_t newest = 0;
  for (const auto& [id, member] : members) newest = std::max(newest, member.HelpWeek);
  for (auto& [id, member] : members) {
    if (member.HelpWeek == newest) continue;
    member.HelpWeek = newest;
    member.HelpCount = 0;
  }
}

}  // namespace

Team::Team(const engine::Value& map)
    : Id(ComicJson::GetId("id", map)),
      Name(ComicJson::GetString("name", map)),
      Desc(ComicJson::GetString("desc", map)),
      Country(ComicJson::GetString("country", map)),
      Badge(ComicJson::GetString("badge", map)),
      Count(ComicJson::GetLong("count", map)),
      Manager(ComicJson::GetLong("manager", map)),
      Level(ComicJson::GetLong("level", map)),
      Closed(ComicJson::GetLong("closed", map) == 1),
      HelpWeek(ComicJson::GetLong("helpWeek", map)),
      HelpsCount(ComicJson::GetLong("helpCount", map)),
      Members(ReadRecordsById<SocialUser>(map["loadedUsers"])),
      Helps(ReadRecordsById<LifeRequest>(map["loadedHelps"])) {
  ClearOutdatedHelpCounts(Members);
}

std::string Team::Text() const {
  return engine::Format(
      "Team:  Id: {0}, Name: {1}, Desc: {2}, Country: {3}, Count: {4}, Manager: {5}, Level: {6}, Badge: {7}, "
      "Closed: {8}, HelpWeek {9}",
      Id, Name, Desc, Country, Count, Manager, Level, Badge, Closed, HelpWeek);
}

}  // namespace game
