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
constexpr int64_t MissingType = -99;  // none of the server's numbers

ChatMessageType TypeOf(int64_t number) {
  return number >= 0 && number < TypeCount - 1 ? ChatMessageType(number + 1) : Unknown;
}

struct TimeUnit {
  int64_t Seconds;
  std::string_view Term;
};
constexpr TimeUnit timeUnits[] = {
    {86400, "daysStr"}, {3600, "hoursStr"}, {60, "minutesStr"}, {1, "secondsStr"}};

// Returns a part of a text such as "2 h 5 m ago": the number of whole units in `seconds`, and their name.
std::string AgoPart(int64_t seconds, const TimeUnit& unit) {
  return engine::Format(engine::Term("AgoPartText"), seconds / unit.Seconds, engine::Term(unit.Term));
}

}  // namespace

engine::ValueNames EnumNames(ChatMessageType) { return engine::Names<ChatMessageType, TypeCount>(); }

ChatMessage::ChatMessage(const engine::Value& map)
    : Id(ComicJson::GetString("id", map)),
      Dependant(ComicJson::GetString("dependant", map)),
      FromId(ComicJson::GetId("fid", map)),
      FromName(ComicJson::GetString("from", map)),
      ReceivedDate(std::max<int64_t>(ComicJson::GetLong("date", map), 0)),
      Type(TypeOf(ComicJson::GetLong("type", map, MissingType))) {
  ReadContent(map);
}

// Reads "msg", which is a text, a record or a player's id, depending on the type.
void ChatMessage::ReadContent(const engine::Value& map) {
  const engine::Value& content = map["msg"];
  switch (Type) {
    case Unknown:
      break;
    case UserMessage:
      Message = content.AsString();
      break;
    case LeftRoom:
      return ReadUserEvent(content, "Social_Left");
    case JoinRoom:
    case AcceptedToTeam:
      return ReadUserEvent(content, "Social_Join");
    case Disconnected:
      return ReadUserEvent(content, "Social_Offline");
    case Connected:
      return ReadUserEvent(content, "Social_Online");
    case HelpAsked:
      LifeRequest = game::LifeRequest(content);
      break;
    case HelpedToUser:
      LifeRequest = game::LifeRequest(content["lifeRequest"]);
      FromName = ComicJson::GetString("helperNick", content);
      HelperId = ComicJson::GetLong("helper", content);
      break;
    case NewManagerAssignedToTeam:
      HelperId = ComicJson::GetLong("msg", map);  // the new leader
      break;
    case UserIsKicked:
      EffectedSocialUser = SocialUser(content["user"]);
      // Without the left-to-right mark, long Hebrew names could reverse the sentence: "Ida removed Bo."
      Message = "\u200E" + engine::Format(engine::Term("Social_Kicked"), EffectedSocialUser.Nick,
                                          ComicJson::GetString("kickerName", content));
      break;
  }
}

void ChatMessage::ReadUserEvent(const engine::Value& user, std::string_view term) {
  EffectedSocialUser = SocialUser(user);
  Message = engine::Format(engine::Term(term), EffectedSocialUser.Nick);
}

// Uses the largest unit that fits into the message's age, and the next smaller one.
std::string ChatMessage::DateAsAgoText() const {
  const int64_t age = engine::Clock::Current().UtcSeconds() - ReceivedDate;
  if (!ReceivedDate || age <= 0) return {};
  const TimeUnit* unit = timeUnits;
  while (age < unit->Seconds) ++unit;
  std::string text = AgoPart(age, *unit);
  const int64_t rest = age % unit->Seconds;  // always 0 for the last unit
  if (rest > 0 && rest >= unit[1].Seconds) text += AgoPart(rest, unit[1]);
  return engine::Format(engine::Term("AgoText"), text);
}

}  // namespace game
