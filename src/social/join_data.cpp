#include "social/join_data.h"

#include "social/comic_json.h"

namespace game {
namespace {

// Replaces a request for lives in the chat history with its current version. Returns false if the request is
// completed or no longer exists.
bool UpdateLifeRequest(ChatMessage& line, const Team& team) {
  if (line.Type != ChatMessageType::HelpAsked) return true;
  const auto help = team.Helps.find(line.LifeRequest.FromId);
  if (line.LifeRequest.IsCompleted() || help == team.Helps.end() || help->second.IsCompleted()) return false;
  line.LifeRequest = help->second;
  return true;
}

}  // namespace

JoinData::JoinData(const engine::Value& map) : ServerTime(ComicJson::GetLong("serverTime", map)) {
  if (!map["team"].IsObject()) throw RecordError("the joined team is missing");
  CurrentTeam = Team(map["team"]);
  for (ChatMessage& line : ReadRecords<ChatMessage>(map["history"]))
    if (UpdateLifeRequest(line, CurrentTeam)) Messages.push_back(std::move(line));
}

}  // namespace game
