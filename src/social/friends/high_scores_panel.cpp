#include "social/friends/high_scores_panel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "backend/backend_caller.h"
#include "backend/network_helper.h"
#include "data/level_helper.h"
#include "data/user_id_helper.h"
#include "dialogs/win_dialog.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/loop.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "shell/camera_helper.h"
#include "shell/config_service.h"
#include "social/friends/facebook_friends_helper.h"
#include "social/friends/facebook_session.h"
#include "social/friends/fb_friends_manager.h"
#include "social/friends/friends_commands.h"
#include "social/friends/highscore_friend_display.h"
#include "social/friends/login_utils.h"
#include "ui/scroll_controller.h"

namespace game {
namespace {

const engine::Register<HighScoresPanel> registered{"HighScoresPanel"};

constexpr float DesignWidth = 10;               // width of the screen, in the panel's own units
constexpr float MaxAspectRatio = 0.75f;         // width divided by height, as on a tablet
constexpr float StripOverhang = 0.8f;           // difference between the widths of strip and screen
constexpr float VisibleY = 0.3f, HiddenY = -4;  // height above the screen's lower edge
constexpr float SlideTime = 0.3f;
constexpr float CardDistance = 1.85f, CardY = -0.238f, CardScale = 1.36f;
constexpr float HideDistance = 2;       // distance outside the screen from which cards are hidden
constexpr double LoadingTextDelay = 2;  // seconds until a loading message appears

// Returns the scores of the friends and the player in a level, the best first.
std::vector<wire::FriendScore> SortedScores(int levelNo) {
  const auto* known = FacebookFriendsHelper::GetScores(levelNo);
  std::vector<wire::FriendScore> scores = known ? *known : std::vector<wire::FriendScore>();
  const int ownScore = LevelHelper::Instance()->GetLevelEntity(levelNo).Score;
  if (ownScore != 0) scores.push_back({UserIdHelper::Instance()->FacebookId, ownScore, {}});
  std::ranges::stable_sort(scores, std::greater(), &wire::FriendScore::score);
  return scores;
}

}  // namespace

void HighScoresPanel::Show(const engine::Node& dialog, int levelNo, Type type) {
  if (auto* panel = dialog.GetInChildren<HighScoresPanel>(true)) panel->Init(levelNo, type);
}

void HighScoresPanel::Describe(engine::Fields& fields) {
  fields("Strip", Strip);
  fields("ConnectFacebookButton", ConnectFacebookButton);
  fields("FriendDisplayReference", FriendDisplayReference);
  fields("LoadingText", LoadingText);
  fields("ScrollController", ScrollController);
  fields.Action("ConnectButtonClicked", [this] { ConnectButtonClicked(); });
}

void HighScoresPanel::Init(int levelNo, Type type) {
  _levelNo = levelNo;
  _type = type;
  _isInitialized = true;
  if (IsLive()) RefreshHighscorePanel();
}

// Refreshes the scores when the dialog opens, and when it returns to the front, because the player may have
// connected to Facebook in the meantime.
void HighScoresPanel::OnEnabled() {
  Slide(false);
  RefreshHighscorePanel();
}

void HighScoresPanel::Slide(bool in) {
  engine::KillTweens(*this);
  if (in)
    engine::Animate(
        this, [this] { return _slideProgress; }, [this](float value) { _slideProgress = value; }, 1,
        SlideTime);
  else
    _slideProgress = 0;
  UpdateLayout();
}

// Fits the panel to the window, which may be resized at any time. In a wide window, the panel stops growing,
// so that it doesn't cover the dialog's buttons.
void HighScoresPanel::UpdateLayout() {
  const float unit = std::min(CameraHelper->Width, CameraHelper->Height * MaxAspectRatio) / DesignWidth;
  const float hiddenY = HiddenY * unit, visibleY = VisibleY * unit + ConfigService::GetHalfBottomOffsetY();
  _width = CameraHelper->Width / unit;
  Strip->Size.x = _width + StripOverhang;
  Host().SetScale(unit / Host().Parent()->WorldScale().x);
  const float y = CameraHelper->Bottom.y + std::lerp(hiddenY, visibleY, _slideProgress);
  Host().SetWorldPosition({0, y, Host().WorldPosition().z});
}

void HighScoresPanel::ShowOnly(const engine::Node* part) {
  for (engine::Node* child : {ConnectFacebookButton.Get(), &LoadingText->Host(), &ScrollController->Host()})
    child->SetActive(child == part);
  Slide(part);
}

void HighScoresPanel::RefreshHighscorePanel() {
  if (!_isInitialized) return;
  if (!UserIdHelper::Instance()->IsConnectedToFb()) {
    _areFriendsRequested = _isLoaded = false;
    return ShowOnly(FacebookSession::IsAvailable() ? ConnectFacebookButton.Get() : nullptr);
  }
  if (_isLoaded) return PlaceFriendScores();
  if (!NetworkHelper::IsThereConnection()) {
    LoadingText->SetTerm("NoConnection");
    return ShowOnly(&LoadingText->Host());
  }
  ShowOnly(nullptr);
  _requestStartTime = engine::Loop::Instance()->Now();
  if (_areFriendsRequested) return;
  _areFriendsRequested = true;
  GetScores();
}

// --- Cards with the friends' scores ---

// Requests the friends and their scores, unless the game knows them, and then shows them.
void HighScoresPanel::GetScores() {
  FBFriendsManager::GetOrRequestGameFriendList([self = engine::Ref(*this)](const auto& friends) {
    if (!self) return;
    // If Facebook has rejected the player's token, the account is no longer connected.
    if (!UserIdHelper::Instance()->IsConnectedToFb()) return self->RefreshHighscorePanel();
    const bool areScoresKnown = FacebookFriendsHelper::GetScores(self->_levelNo) != nullptr;
    if (friends.empty() || areScoresKnown) return self->PlaceFriendScores();
    BackendCaller::Send<GetFriendsScoresCommand>(self->_levelNo, friends, [self](bool) {
      if (self) self->PlaceFriendScores();
    });
  });
}

// Shows the scores as a row of cards, and scrolls to the player's own card.
void HighScoresPanel::PlaceFriendScores() {
  _isLoaded = true;
  const std::vector<wire::FriendScore> scores = SortedScores(_levelNo);
  if (scores.empty()) return ShowOnly(nullptr);
  for (const FacebookFriendItem& item : _friendList)
    if (item.Display) item.Display->Host().SetActive(false);
  _friendList.clear();
  float ownX = 0;
  for (size_t i = 0; i < scores.size(); ++i) {
    const float x = float(i) * CardDistance;
    const int rank = int(i) + 1;
    _friendList.push_back({scores[i], rank, x});
    if (scores[i].facebookId == UserIdHelper::Instance()->FacebookId) ownX = x;
  }
  ShowOnly(&ScrollController->Host());
  ScrollController->SetContentSize(CardDistance * float(scores.size()), CardDistance / 2);
  ScrollController->SetPos(ownX);
  UpdateVisibleCards();
}

void HighScoresPanel::OnFrame() {
  UpdateLayout();
  if (_isLoaded) return UpdateVisibleCards();
  const double loadingSeconds = engine::Loop::Instance()->Now() - _requestStartTime;
  const bool isSlow = _areFriendsRequested && loadingSeconds >= LoadingTextDelay;
  if (!isSlow || LoadingText->Host().ActiveSelf()) return;
  LoadingText->SetTerm("LoadingFriends");
  ShowOnly(&LoadingText->Host());
}

void HighScoresPanel::UpdateVisibleCards() {
  const float x = ScrollController->Content->Position().x;
  for (FacebookFriendItem& item : _friendList) {
    const bool visible = std::abs(item.PosX + x) < _width / 2 + HideDistance;
    if (visible == bool(item.Display)) continue;
    if (visible) {
      item.Display = GetFriendDisplay();
      item.Display->Host().SetPosition(engine::Vec2(item.PosX, CardY));
      item.Display->Init(item.Score, item.Order);
    } else {
      item.Display->Host().SetActive(false);
      item.Display = {};
    }
  }
}

// Takes an unused card from the pool and makes it visible. If there is none, creates one.
engine::Link<HighscoreFriendDisplay> HighScoresPanel::GetFriendDisplay() {
  for (const auto& display : _friendDisplayPool) {
    if (display->Host().ActiveSelf()) continue;
    display->Host().SetActive(true);
    return display;
  }
  engine::Node& card = FriendDisplayReference->Instantiate(ScrollController->Content.Get());
  card.SetScale(CardScale);
  return _friendDisplayPool.emplace_back(card.Get<HighscoreFriendDisplay>());
}

// --- Connecting to Facebook ---

// Starts the Facebook login. If the panel belongs to the dialog shown after a level, that dialog stays open
// and then shows the friends' scores, unless the login switches to another account.
void HighScoresPanel::ConnectButtonClicked() {
  const WinDialog* win = Host().GetInParents<WinDialog>();
  if (win && win->IsLeaving()) return;  // the dialog would be gone when the login ends
  if (_type == Type::Prelevel)
    LoginUtils::StartLogin(LoginUtils::FbConnectFromPrelevel, FacebookDialogRequest::LoginInOk);
  else
    LoginUtils::StartLogin(LoginUtils::FbConnectFromLevel, FacebookDialogRequest::NoSceneLoad);
}

}  // namespace game
