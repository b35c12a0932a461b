#include "league/ranked_entry.h"

#include "engine/fields.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "events/team_view.h"
#include "ui/player_row.h"
#include "ui/reward_cell.h"

namespace game {
namespace {

const engine::Register<RankedEntry> registered{"RankedEntry"};
const engine::Register<StarTournamentEntry> registeredStars{"StarTournamentEntry"};

constexpr float NameYWithTeam = 0.23f, NameYAlone = 0.04f;
constexpr engine::Color otherTeamColor{0.541f, 0.353f, 0.227f, 1}, ownTeamColor{0.518f, 0.102f, 0.114f, 1};

void SetY(engine::Node& node, float y) {
  const engine::Vec3 position = node.Position();
  node.SetPosition({position.x, y, position.z});
}

}  // namespace

void RankedEntry::Describe(engine::Fields& fields) {
  fields("Row", Row);
  fields("Prize", Prize);
  fields("ScoreText", ScoreText);
}

void RankedEntry::SetContent(const RankedPlayer& player) {
  Row->ShowName(player.NickName.empty() ? engine::Term("Player") : player.NickName, player.IsCurrentUser);
  Row->ShowRank(player.Rank);
  Prize->Show(player.Prize, player.Rank);
  ScoreText->SetText(std::to_string(player.Score));
}

void StarTournamentEntry::Describe(engine::Fields& fields) {
  RankedEntry::Describe(fields);
  fields("Team", Team);
  fields("TeamNameText", TeamNameText);
}

void StarTournamentEntry::SetContent(const RankedPlayer& player) {
  RankedEntry::SetContent(player);
  const bool hasTeam = !player.TeamName.empty();
  Team->SetTeam(hasTeam ? player.TeamId : 0, player.TeamBadge);
  TeamNameText->Host().SetActive(hasTeam);
  TeamNameText->SetPlain(player.TeamName);
  TeamNameText->Color = player.IsCurrentUser ? ownTeamColor : otherTeamColor;
  for (const auto& name : {Row->NicknameSelfText, Row->NicknameOtherText})
    SetY(name->Host(), hasTeam ? NameYWithTeam : NameYAlone);
}

}  // namespace game
