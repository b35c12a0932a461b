#include "map/ranking/facebook_leaderboard_tab_page.h"

#include <algorithm>

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "league/champions_league_helper.h"
#include "social/badges.h"
#include "social/friends/facebook_executor.h"
#include "social/friends/fb_friends_manager.h"
#include "social/friends/friends_commands.h"
#include "social/friends/login_utils.h"
#include "social/page/joined_container.h"
#include "social/social_helper.h"
#include "social/social_session.h"

namespace game {
namespace {

const engine::Register<FacebookLeaderboardTabPage> registered{"FacebookLeaderboardTabPage"};

constexpr float RowHeight = 2, FirstRowOffset = 2.46f, BottomPadding = 2, ScrollOffset = 3;
constexpr int RowsInPool = 12, VisibleRows = 14;
// Positions of the player's name, with and without the team's name below it.
constexpr engine::Vec2 NamePositionWithTeam{-3, 0.32f}, NamePositionWithoutTeam{-4.3f, 0.06f};

// Returns the player's stage in the league, or 0. For members of a team, the score from the game server
// counts, too, because CurrentStage returns 0 as soon as the league's prize has been claimed.
int OwnLeagueStage() {
  const int stage = ChampionsLeagueHelper::CurrentStage();
  const Team* team = JoinedContainer::OwnTeam();
  if (!team) return stage;
  const auto own = team->Members.find(UserIdHelper::Instance()->UserId);
  return own == team->Members.end() ? stage : std::max(stage, own->second.CLScore);
}

std::string OwnName() {
  const SocialHelper* social = SocialHelper::Instance();
  const SocialSession* session = social ? social->CurrentSession.get() : nullptr;
  const bool isKnownToServer =
      session && session->CurrentSocialUser && !session->CurrentSocialUser->Nick.empty();
  const std::string& name =
      isKnownToServer ? session->CurrentSocialUser->Nick : UserIdHelper::Instance()->NickName();
  return name.empty() ? PlayersLeaderboardEntry::DefaultNickName : name;
}

}  // namespace

void FacebookLeaderboardTabPage::Describe(engine::Fields& fields) {
  fields("FriendEntryReference", FriendEntryReference);
  fields("ScrollController", ScrollController);
  fields("ConnectedContainer", ConnectedContainer);
  fields("NotConnectedContainer", NotConnectedContainer);
  fields("NotConnectedYouText", NotConnectedYouText);
  fields("NotConnectedTeamText", NotConnectedTeamText);
  fields("NotConnectedLevelText", NotConnectedLevelText);
  fields("NotConnectedBadgeSpriteRenderer", NotConnectedBadgeSpriteRenderer);
  fields("CLContainer", CLContainer);
  fields("CLScore", CLScore);
  fields.Action("OnConnectFBClick", [this] { OnConnectFBClick(); });
}

void FacebookLeaderboardTabPage::Prepare() {
  _rows = std::make_unique<PooledVerticalScrollController<Data, FacebookLeaderboardEntry>>(
      *ScrollController, *FriendEntryReference, RowsInPool, 1.0f);
  _rows->SetScrollParameters(VisibleRows, RowHeight, FirstRowOffset, ScrollOffset);
}

void FacebookLeaderboardTabPage::Activate() {
  TabPage::Activate();
  Show();
}

void FacebookLeaderboardTabPage::Show() {
  const bool isConnected = UserIdHelper::Instance()->IsConnectedToFb();
  ConnectedContainer->SetActive(isConnected);
  NotConnectedContainer->SetActive(!isConnected);
  if (isConnected)
    UpdateLeaderboardScroll();
  else
    UpdateNotConnectedContainer();
}

void FacebookLeaderboardTabPage::UpdateNotConnectedContainer() {
  NotConnectedYouText->SetPlain(OwnName());
  NotConnectedLevelText->SetText(std::to_string(LevelHelper::Instance()->GetHighestLevelUserWon() + 1));
  const Team* team = JoinedContainer::OwnTeam();
  NotConnectedYouText->Host().SetPosition(team ? NamePositionWithTeam : NamePositionWithoutTeam);
  NotConnectedTeamText->Host().SetActive(team != nullptr);
  NotConnectedBadgeSpriteRenderer->Host().SetActive(team != nullptr);
  if (team) {
    NotConnectedTeamText->SetPlain(team->Name);
    NotConnectedBadgeSpriteRenderer->Picture =
        SocialHelper::Instance()->BadgesDictionary->GetBadge(team->Badge);
  }
  const int stage = OwnLeagueStage();
  CLContainer->SetActive(stage > 0);
  CLScore->SetText(std::to_string(stage));
}

// --- Friends ---

void FacebookLeaderboardTabPage::UpdateLeaderboardData() {
  if (_leaderboardUpdated || !UserIdHelper::Instance()->IsConnectedToFb()) return;
  _leaderboardUpdated = true;
  FacebookExecutor::SetName();
  std::optional<PlayerTeam> team;
  if (const Team* own = JoinedContainer::OwnTeam()) team = PlayerTeam{own->Id, own->Name, own->Badge};
  FacebookLeaderboardDAO::Instance()->UpdateCurrentUserAndTeam(team);
  UpdateLeaderboardScroll();
  GetFacebookFriends();
}

// Requests the list of the player's friends, and then their levels.
void FacebookLeaderboardTabPage::GetFacebookFriends() {
  FBFriendsManager::GetOrRequestGameFriendList([self = engine::Ref(*this)](const auto& friends) {
    if (self) self->RequestLevels(friends);
  });
}

void FacebookLeaderboardTabPage::RequestLevels(const std::vector<FacebookFriend>& friends) {
  // The player may have been logged out of Facebook in the meantime.
  if (!UserIdHelper::Instance()->IsConnectedToFb()) return Show();
  if (FBFriendsManager::AreGameFriendsKnown()) EventSender::SendFriendsAnalyticsEvent();
  if (friends.empty()) return OnFriendListReceived();
  std::vector<std::string> ids;
  for (const FacebookFriend& entry : friends) ids.push_back(entry.Id);
  ids.push_back(UserIdHelper::Instance()->FacebookId);
  BackendCaller::Send<GetFacebookLeaderboardCommand>(std::move(ids), [self = engine::Ref(*this)](bool) {
    if (self) self->OnFriendListReceived();
  });
}

// Called when the friends and their levels have been stored, or if the player has no friends in the game.
void FacebookLeaderboardTabPage::OnFriendListReceived() {
  FacebookLeaderboardDAO::Instance()->UpdateCurrentUser();
  UpdateLeaderboardScroll();
}

void FacebookLeaderboardTabPage::UpdateLeaderboardScroll() {
  if (!_rows) return;
  std::vector<Data> data;
  for (LeaderboardItemEntity& entry : FacebookLeaderboardDAO::Instance()->GetLeaderBoardEntries())
    data.push_back({std::move(entry), int(data.size())});
  ScrollController->SetContentSize(RowHeight * float(data.size()) + BottomPadding, true);
  _rows->UpdateDataProvider(std::move(data));
}

void FacebookLeaderboardTabPage::OnConnectFBClick() {
  LoginUtils::StartLogin(LoginUtils::FbConnectFromLeaderboard, FacebookDialogRequest::LoginInOk);
}

}  // namespace game
