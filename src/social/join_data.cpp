#include "social/join_data.h"

#include "social/comic_json.h"

namespace game {
namespace {

// A line that asks for lives shows the request as it was at first; the team knows how it stands. False when
// nobody needs to see it any more.
bool BringUpToDate(ChatMessage& line, const Team& team) {
  if (line.Type != ChatMessageType::HelpAsked) return true;
  const auto help = team.Helps.find(line.LifeRequest.FromId);
  if (line.LifeRequest.IsCompleted() || help == team.Helps.end() || help->second.IsCompleted()) return false;
  line.LifeRequest = help->second;
  return true;
}

}  // namespace

JoinData::JoinData(const engine::Value& map) : ServerTime(ComicJson::GetLong("serverTime", map)) {
  if (!map["team"].IsObject()) throw RecordError("a join without a team");
  CurrentTeam = Team(map["team"]);
  for (ChatMessage& line : ReadRecords<ChatMessage>(map["history"]))
    if (BringUpToDate(line, CurrentTeam)) Messages.push_back(std::move(line));
}

}  // namespace game
