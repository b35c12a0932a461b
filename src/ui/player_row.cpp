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

void PlayerRow::ShowName(const std::string& name, bool own, bool leader) {
  BackgroundSelf->SetActive(own);
  BackgroundOther->SetActive(!own);
  const bool second = leader && LeaderSelfText;
  const auto& shown = second ? own ? LeaderSelfText : LeaderOtherText
                      : own  ? NicknameSelfText
                             : NicknameOtherText;
  for (const auto& text : {NicknameSelfText, NicknameOtherText, LeaderSelfText, LeaderOtherText})
    if (text) text->Host().SetActive(text == shown);
  shown->SetPlain(name);
}

void PlayerRow::ShowPlace(int place, int medals) {
  const bool medal = place <= medals;
  RankText->Host().SetActive(!medal);
  RankText->SetText(std::to_string(place));
  MedalSpriteRenderer->Host().SetActive(medal);
  if (medal) MedalSpriteRenderer->Picture = SharedImageLibrary::GetMedalSprite(place - 1);
}

}  // namespace game
