#include "social/friends/highscore_friend_display.h"

#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "social/friends/fb_friends_manager.h"
#include "social/friends/friend_picture.h"
#include "wire/leaderboard_messages.h"

namespace game {
namespace {
const engine::Register<HighscoreFriendDisplay> registered{"HighscoreFriendDisplay"};
}

void HighscoreFriendDisplay::Describe(engine::Fields& fields) {
  fields("BackgroundImage", BackgroundImage);
  fields("FrameImage", FrameImage);
  fields("HighlightFrame", HighlightFrame);
  fields("FacebookImage", FacebookImage);
  fields("NameText", NameText);
  fields("NoText", NoText);
  fields("ScoreText", ScoreText);
}

void HighscoreFriendDisplay::Init(const wire::FriendScore& score, int rank) {
  const bool own = score.facebookId == UserIdHelper::Instance()->FacebookId;
  BackgroundImage->SetActive(rank % 2 == 1);
  FrameImage->Picture = own ? HighlightFrame : engine::Picture();
  if (own)
    NameText->SetTerm("Dialog_HighScoresPanel_YouLabel");
  else
    NameText->SetPlain(FBFriendsManager::GetShortNameWithFacebookId(score.facebookId));
  NoText->SetText(std::to_string(rank));
  ScoreText->SetText(engine::Format("{0:n0}", score.score));
  FacebookImage->Show(score.facebookId);
}

}  // namespace game
