#include "social/social_user.h"

#include "engine/format.h"
#include "social/comic_json.h"

namespace game {

SocialUser::SocialUser(const engine::Value& map)
    : Id(ComicJson::GetId("id", map)),
      Nick(ComicJson::GetString("nick", map)),
      Country(ComicJson::GetString("country", map)),
      TeamId(ComicJson::GetId("teamId", map)),
      MaxLevelReached(ComicJson::GetLong("maxLevelReached", map)),
      HelpWeek(ComicJson::GetLong("helpWeek", map)),
      HelpCount(ComicJson::GetLong("helpCount", map)),
      Campaigns(ComicJson::GetLong("campaigns", map)),
      OrderNo(ComicJson::GetLong("orderNo", map)),
      KickedCount(ComicJson::GetLong("kickedCount", map)) {}

std::string SocialUser::Text() const {
  return engine::Format(
      "Social User Id:{0}, Nick:{1}, Country:{2}, TeamId:{3}, OrderNo:{4}, KickedCount:{5}, Helps:{6}, "
      "CLScore:{7}",
      Id, Nick, Country, TeamId, OrderNo, KickedCount, HelpCount, CLScore);
}

}  // namespace game
