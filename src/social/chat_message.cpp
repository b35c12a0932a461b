#include "social/chat_message.h"

#include <utility>

#include "engine/clock.h"
#include "engine/format.h"
#include "engine/make_enum_names.h"
#include "engine/texts.h"
#include "social/comic_json.h"

namespace game {
namespace {

using enum ChatMessageType;

constexpr int TypeCount = 11;

ChatMessageType TypeOf(int64_t number) {
  return number >= 0 && number < TypeCount - 1 ? ChatMessageType(number + 1) : Unknown;
}

}  // namespace

engine::ValueNames EnumNames(ChatMessageType) { return engine::Names<ChatMessageType, TypeCount>(); }

ChatMessage::ChatMessage(const engine::Value& map)
    : Id(ComicJson::GetString("id", map)),
      Dependant(ComicJson::GetString("dependant", map)),
      FromId(ComicJson::GetId("fid", map)),
      FromName(ComicJson::GetString("from", map)),
      ReceivedDate(std::max<int64_t>(ComicJson::GetLong("date", map), 0)),
      Type(TypeOf(ComicJson::GetLong("type", map, -99))) {
  const engine::Value& content = map["msg"];
  const auto showUser = [&](std::string_view term) {
    EffectedSocialUser = SocialUser(content);
    Message = engine::Format(engine::Term(term), EffectedSocialUser.Nick);
  };
  switch (Type) {
    case Unknown:
      break;
    case UserMessage:
      Message = content.AsString();
      break;
    case LeftRoom:
      showUser("Social_Left");
      break;
    case JoinRoom:
    case AcceptedToTeam:
      showUser("Social_Join");
      break;
    case Disconnected:
      showUser("Social_Offline");
      break;
    case Connected:
      showUser("Social_Online");
      break;
    case HelpAsked:
      LifeRequest = game::LifeRequest(content);
      break;
    case HelpedToUser:
      LifeRequest = game::LifeRequest(content["lifeRequest"]);
      FromName = ComicJson::GetString("helperNick", content);
      HelperId = ComicJson::GetLong("helper", content);
      break;
    case NewManagerAssignedToTeam:
      HelperId = ComicJson::GetLong("msg", map);
      break;
    case UserIsKicked:
      EffectedSocialUser = SocialUser(content["user"]);
      Message = engine::Format(engine::Term("Social_Kicked"), EffectedSocialUser.Nick,
                               ComicJson::GetString("kickerName", content));
      break;
  }
}

std::string ChatMessage::DateAsAgoText() const {
  const int64_t seconds = engine::Clock::Current().UtcSeconds() - ReceivedDate;
  if (!ReceivedDate || seconds <= 0) return {};
  struct Unit {
    int64_t Seconds;
    std::string_view Label;
  };
  static constexpr Unit units[] = {
      {86400, "daysStr"}, {3600, "hoursStr"}, {60, "minutesStr"}, {1, "secondsStr"}};
  size_t first = 0;
  while (seconds < units[first].Seconds) ++first;
  const auto part = [](int64_t count, const Unit& unit) {
    return engine::Format(engine::Term("AgoPartText"), count, engine::Term(unit.Label));
  };
  std::string text = part(seconds / units[first].Seconds, units[first]);
  const size_t next = first + 1;
  const int64_t rest = next < std::size(units) ? seconds % units[first].Seconds / units[next].Seconds : 0;
  if (rest > 0) text += part(rest, units[next]);
  return engine::Format(engine::Term("AgoText"), text);
}

}  // namespace game
