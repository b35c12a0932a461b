#include "ui/player_row.h"

#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "ui/shared_image_library.h"

namespace game {
namespace {
const engine::Register<PlayerRow> registered{"PlayerRow"};
}

void PlayerRow::Describe(engine::Fields& fields) {
  fields("BackgroundSelf", BackgroundSelf);
  fields("BackgroundOther", BackgroundOther);
  fields("NicknameSelfText", NicknameSelfText);
  fields("NicknameOtherText", NicknameOtherText);
  fields("LeaderSelfText", LeaderSelfText);
  fields("LeaderOtherText", LeaderOtherText);
  fields("RankText", RankText);
  fields("MedalSpriteRenderer", MedalSpriteRenderer);
}

void PlayerRow::ShowName(const std::string& name, bool isOwn, bool isLeader) {
  BackgroundSelf->SetActive(isOwn);
  BackgroundOther->SetActive(!isOwn);
  engine::Link<engine::Label> nameText = isOwn ? NicknameSelfText : NicknameOtherText;
  if (isLeader && LeaderSelfText) nameText = isOwn ? LeaderSelfText : LeaderOtherText;
  for (const auto& text : {NicknameSelfText, NicknameOtherText, LeaderSelfText, LeaderOtherText})
    if (text) text->Host().SetActive(text == nameText);
  nameText->SetPlain(name);
}

void PlayerRow::ShowRank(int rank, int medalCount) {
  const bool hasMedal = rank <= medalCount;
  RankText->Host().SetActive(!hasMedal);
  RankText->SetText(std::to_string(rank));
  MedalSpriteRenderer->Host().SetActive(hasMedal);
  if (hasMedal) MedalSpriteRenderer->Picture = SharedImageLibrary::GetMedalSprite(rank - 1);
}

}  // namespace game
