#include "social/dialogs/team_card.h"

#include "data/tessary_date_time.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "social/badges.h"
#include "social/emoji_helper.h"
#include "social/team.h"

namespace game {
namespace {
const engine::Register<TeamCard> registered{"TeamCard"};
}

void TeamCard::Describe(engine::Fields& fields) {
  fields("BadgeSpriteRenderer", BadgeSpriteRenderer);
  fields("TeamNameText", TeamNameText);
  fields("TeamDescriptionText", TeamDescriptionText);
  fields("MemberCountText", MemberCountText);
  fields("TeamScoreText", TeamScoreText);
  fields("WeeklyHelpsText", WeeklyHelpsText);
  fields("RequiredLevelText", RequiredLevelText);
  fields("TeamTypeText", TeamTypeText);
}

void TeamCard::Show(const TeamDetails& team) {
  BadgeSpriteRenderer->Host().SetActive(true);
  BadgeSpriteRenderer->Picture = Badges::PictureOf(team.Badge);
  TeamNameText->SetPlain(team.Name);
  TeamDescriptionText->SetPlain(EmojiHelper::ParseEmojis(team.Description));
  MemberCountText->SetText(std::to_string(team.Count) + "/" + std::to_string(Team::MaxMembers));
  const bool thisWeek = team.HelpWeek >= TessaryDateTime::GetServerWeek();
  WeeklyHelpsText->SetText(std::to_string(thisWeek ? team.HelpCount : 0));
  RequiredLevelText->SetText(std::to_string(team.Level));
  TeamTypeText->SetTerm(team.IsClosed ? "Closed" : "OpenNoun");
}

void TeamCard::ShowScore(int64_t score) { TeamScoreText->SetText(engine::Format("{0:n0}", score)); }

void TeamCard::Clear() {
  BadgeSpriteRenderer->Host().SetActive(false);
  for (const auto& text : {TeamNameText, TeamDescriptionText, MemberCountText, TeamScoreText, WeeklyHelpsText,
                           RequiredLevelText, TeamTypeText})
    text->SetText("");
}

}  // namespace game
