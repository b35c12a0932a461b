#include "social/social_error.h"

#include "social/comic_json.h"

namespace game {

SocialError::SocialError(const engine::Value& map)
    : ErrorNo(ComicJson::GetLong("errNo", map)),
      ErrorMessage(ComicJson::GetString("errorMsg", map)),
      Host(ComicJson::GetString("host", map)),
      Level(ComicJson::GetLong("level", map)),
      TeamId(ComicJson::GetLong("teamId", map)),
      UserId(ComicJson::GetLong("userId", map)),
      ServerTime(ComicJson::GetLong("serverTime", map)),
      Time(ComicJson::GetLong("time", map)) {}

std::string SocialError::Text() const {
  return engine::Format("ErrorNo: {0}, ErrorMessage: {1}", ErrorNo, ErrorMessage);
}

}  // namespace game
