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
    RegionButtons[size_t(type) - 1]->OnClick = [this, type] { SelectLeaderboardTab(type, true); };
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
  for (size_t i = 0; i < RegionButtons.size(); ++i) RegionButtons[i]->Select(i + 1 == size_t(type), animated);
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
  const std::optional<int> before = page ? page->FindTeamIndex(teamId) : std::nullopt;
  if (!TeamLeaderboardDAO::Instance()->UpdateTeamScoreIfPossibleInAllLeaderboards(teamId, score) || !page)
    return;
  const int change = before ? page->FindTeamIndex(teamId).value_or(*before) - *before : 0;
  page->CurrentTeamLeaderboardTabPage->UpdateLeaderboardScrollWithOrder(change);
}

std::string LeaderboardPageController::GetLocalizedCountry() {
  const std::string country = SimpleDbPropertyDao::Instance()->FindValueByKey(KeyCountry).value_or("");
  return country.empty() || country == "Local" ? engine::Term("LeaderboardLocal") : country;
}

// --- Opening and leaving the page ---

void LeaderboardPageController::OnPageWillBeActive(MapPage page) {
  if (page != MapPage::Leaderboard) return;
  _isOpen = true;
  if (_firstTime)
    Fetch();
  else
    UpdateLeaderboardScrolls();
}

void LeaderboardPageController::OnPageOpened(MapPage page) {
  if (page == MapPage::Leaderboard || !std::exchange(_isOpen, false)) return;
  SelectLeaderboardTab(LeaderboardType::Global, false);
  InitTabs(0);
}

void LeaderboardPageController::OnPause(bool paused) {
  if (paused) return;
  _firstTime = true;
  if (_isOpen) Fetch();
}

// --- The game server ---

void LeaderboardPageController::Fetch() {
  _firstTime = false;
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
  if (_checkServerCount >= MaxRetries) {
    _firstTime = true;
    return SetLoading(false);
  }
  ++_checkServerCount;
  StopRoutines();
  StartRoutine(RetryLater());
}

engine::Routine LeaderboardPageController::RetryLater() {
  co_await engine::Seconds(RetryDelay);
  RequestLeaderboards();
}

}  // namespace game
