#include "map/ranking/leaderboard_entry.h"

#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "events/team_view.h"
#include "ui/player_row.h"

namespace game {
namespace {

constexpr engine::Color OwnColor{131 / 255.0f, 26 / 255.0f, 28 / 255.0f, 1};
constexpr engine::Color OtherColor{138 / 255.0f, 90 / 255.0f, 58 / 255.0f, 1};
// Y position of the player's name, without and with the team's name below it.
constexpr float NameYWithoutTeam = 0.06f, NameYWithTeam = 0.32f;

}  // namespace

void LeaderboardEntry::Describe(engine::Fields& fields) {
  fields("Row", Row);
  fields("Team", Team);
  fields("Caption", Caption);
  fields("Value", Value);
  fields("TeamNameTextField", TeamNameTextField);
  fields("CLScore", CLScore);
  fields("CLContainer", CLContainer);
}

void LeaderboardEntry::ShowRow(int orderNo, const std::string& name, bool isOwn, int value) {
  Row->ShowRank(orderNo + 1);
  Row->ShowName(name, isOwn);
  Value->SetText(engine::Format("{0:n0}", value));
  Caption->Color = isOwn ? OwnColor : OtherColor;
  if (TeamNameTextField) TeamNameTextField->Color = Caption->Color;
}

void LeaderboardEntry::ShowTeam(int64_t teamId, const std::string& teamName, const std::string& badge) {
  Team->SetTeam(teamId, badge);
  if (!TeamNameTextField) return;
  TeamNameTextField->Host().SetActive(!teamName.empty());
  TeamNameTextField->SetPlain(teamName);
  const float nicknameY = teamName.empty() ? NameYWithoutTeam : NameYWithTeam;
  for (const auto& nickname : {Row->NicknameSelfText, Row->NicknameOtherText})
    nickname->Host().SetPosition(engine::Vec2(nickname->Host().Position().x, nicknameY));
}

void LeaderboardEntry::ShowLeagueStage(int clScore) {
  CLContainer->SetActive(clScore > 0);
  CLScore->SetText(std::to_string(clScore));
}

}  // namespace game
