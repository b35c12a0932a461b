#include "map/ranking/leaderboard_page_controller.h"

#include <algorithm>
#include <utility>

#include "backend/backend_caller.h"
#include "backend/leaderboard_commands.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/routine.h"
#include "engine/texts.h"
#include "map/container_manager.h"
#include "map/map_manager.h"
#include "map/ranking/facebook_leaderboard_tab_page.h"
#include "map/tab_button.h"
#include "social/friends/facebook_session.h"

namespace game {
namespace {

const engine::Register<LeaderboardPageController> registered{"LeaderboardPageController"};

constexpr int MaxRetries = 5, FriendsTabIndex = 2;
constexpr float RetryDelay = 5;  // seconds

// Returns the index of the button that shows the lists of this type.
size_t RegionButtonIndex(LeaderboardType type) { return type == LeaderboardType::Global ? 0 : 1; }

}  // namespace

void LeaderboardPageController::Describe(engine::Fields& fields) {
  TabContainer::Describe(fields);
  fields("CurrentPlayersLeaderboardTabPage", CurrentPlayersLeaderboardTabPage);
  fields("CurrentTeamLeaderboardTabPage", CurrentTeamLeaderboardTabPage);
  fields("CurrentFacebookLeaderboardTabPage", CurrentFacebookLeaderboardTabPage);
  fields("LeaderboardButtons", LeaderboardButtons);
  fields("RegionButtons", RegionButtons);
  fields("CountryTexts", CountryTexts);
}

void LeaderboardPageController::OnStart() {
  for (const auto& page : TabPages) page->Prepare();
  TabButtons[FriendsTabIndex]->Host().SetActive(FacebookSession::IsAvailable() ||
                                                UserIdHelper::Instance()->IsConnectedToFb());
  for (const LeaderboardType type : {LeaderboardType::Global, LeaderboardType::Local})
    RegionButtons[RegionButtonIndex(type)]->OnClick = [this, type] { SelectLeaderboardTab(type, true); };
  ContainerManager& pages = *MapManager::Instance()->CurrentContainerManager;
  pages.PageWillBeActive.Subscribe(*this, [this](MapPage page) { OnPageWillBeActive(page); });
  pages.PageOpened.Subscribe(*this, [this](MapPage page) { OnPageOpened(page); });
  UserIdHelper::Instance()->NickNameChanged.Subscribe(*this, [this] { UpdateLeaderboardScrolls(); });
  UpdateLeaderboardScrolls();
}

std::vector<LeaderboardTabPage*> LeaderboardPageController::PlayerAndTeamPages() const {
  return {CurrentPlayersLeaderboardTabPage.Get(), CurrentTeamLeaderboardTabPage.Get()};
}

// --- Tabs ---

void LeaderboardPageController::OnTabChanged() {
  LeaderboardButtons->SetActive(SelectedTabIndex() < FriendsTabIndex);
}

void LeaderboardPageController::SelectLeaderboardTab(LeaderboardType type, bool animated) {
  for (size_t i = 0; i < RegionButtons.size(); ++i)
    RegionButtons[i]->Select(i == RegionButtonIndex(type), animated);
  const bool isChange = CurrentTeamLeaderboardTabPage->Type != type;
  for (LeaderboardTabPage* board : PlayerAndTeamPages()) board->Type = type;
  if (isChange) UpdateLeaderboardScrolls();
}

void LeaderboardPageController::UpdateLeaderboardScrolls() {
  for (const auto& text : CountryTexts) text->SetPlain(GetLocalizedCountry());
  TabPages[size_t(SelectedTabIndex())]->Activate();
}

// Returns the team's index in the visible list, or nothing if the list doesn't contain it.
std::optional<int> LeaderboardPageController::FindTeamIndex(int64_t teamId) const {
  const auto teams =
      TeamLeaderboardDAO::Instance()->GetLeaderBoardEntries(CurrentTeamLeaderboardTabPage->Type);
  const auto team = std::ranges::find(teams, teamId, &TeamLeaderboardItemEntity::TeamId);
  return team == teams.end() ? std::nullopt : std::optional(int(team - teams.begin()));
}

void LeaderboardPageController::UpdateTeamScore(int64_t teamId, int score) {
  LeaderboardPageController* page = Instance();
  const std::optional<int> oldIndex = page ? page->FindTeamIndex(teamId) : std::nullopt;
  const bool isUpdated =
      TeamLeaderboardDAO::Instance()->UpdateTeamScoreIfPossibleInAllLeaderboards(teamId, score);
  if (!isUpdated || !page) return;
  const std::optional<int> newIndex = page->FindTeamIndex(teamId);
  const int orderChange = oldIndex && newIndex ? *newIndex - *oldIndex : 0;
  page->CurrentTeamLeaderboardTabPage->UpdateLeaderboardScrollWithOrder(orderChange);
}

std::string LeaderboardPageController::GetLocalizedCountry() {
  const std::string country = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyCountry).value_or("");
  return country.empty() || country == "Local" ? engine::Term("LeaderboardLocal") : country;
}

// --- Opening and leaving the page ---

void LeaderboardPageController::OnPageWillBeActive(MapPage page) {
  if (page != MapPage::Leaderboard) return;
  _isOpen = true;
  if (_shouldFetch)
    Fetch();
  else
    UpdateLeaderboardScrolls();
}

void LeaderboardPageController::OnPageOpened(MapPage page) {
  if (page == MapPage::Leaderboard || !_isOpen) return;
  _isOpen = false;
  SelectLeaderboardTab(LeaderboardType::Global, false);
  InitTabs(0);
}

void LeaderboardPageController::OnPause(bool paused) {
  if (paused) return;
  _shouldFetch = true;
  if (_isOpen) Fetch();
}

// --- The game server ---

void LeaderboardPageController::Fetch() {
  _shouldFetch = false;
  SetLoading(true);
  CurrentFacebookLeaderboardTabPage->UpdateLeaderboardData();
  RequestLeaderboards();
}

void LeaderboardPageController::SetLoading(bool loading) {
  for (LeaderboardTabPage* board : PlayerAndTeamPages()) board->IsLoadingData = loading;
  UpdateLeaderboardScrolls();
}

void LeaderboardPageController::RequestLeaderboards() {
  BackendCaller::Send<GetAllLeaderboardsCommand>([self = engine::Ref(*this)](bool success) {
    if (self) self->OnLeaderboardResponse(success);
  });
}

void LeaderboardPageController::OnLeaderboardResponse(bool success) {
  if (success || !BackendCaller::HasServer()) return SetLoading(false);
  if (_retryCount >= MaxRetries) {
    _shouldFetch = true;  // when the player opens the page again
    return SetLoading(false);
  }
  ++_retryCount;
  StopRoutines();
  StartRoutine(RetryLater());
}

engine::Routine LeaderboardPageController::RetryLater() {
  co_await engine::Seconds(RetryDelay);
  RequestLeaderboards();
}

}  // namespace game
