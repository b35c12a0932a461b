#include "map/map_manager.h"

#include <algorithm>

#include "analytics/quintera_ab.h"
#include "analytics/statistics_manager.h"
#include "backend/command_manager.h"
#include "board/level_builder.h"
#include "board/level_outcome.h"
#include "cash/cash_comfig_help.h"
#include "data/chest_helper.h"
#include "data/daily_bonus_helper.h"
#include "data/keys.h"
#include "data/level_helper.h"
#include "data/once_data_helper.h"
#include "data/version_upgrade.h"
#include "dialogs/prelevel_dialog.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "league/champions_league_helper.h"
#include "league/cl_rank_display.h"
#include "map/level_button.h"
#include "map/map_display_controller.h"
#include "map/map_page_sizer.h"
#include "map/new_map_animation_controller.h"
#include "map/new_map_page.h"
#include "map/social_tutorial_animation.h"
#include "map/swipe_manager.h"
#include "social/friends/login_utils.h"
#include "social/page/joined_container.h"
#include "social/page/not_joined_container.h"
#include "social/social_helper.h"
#include "ui/audio_manager.h"
#include "ui/camera_sizer.h"
#include "ui/dialog_manager.h"
#include "ui/tessary_scene_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<MapManager> registered{"MapManager"};

constexpr float SocialStartDelay = 0.5f;  // seconds

// Exchanges the player's progress with the servers. The first start and any login count as completed now.
void SyncWithServers() {
  CashComfigHelp::ApplyLevel();  // the reward server may count more levels as won
  VersionUpgrade::Instance()->IsNewInstall = false;
  engine::RunGuarded("MapManager", CommandManager::SendGameStartCommands);
  LoginUtils::LoginInprogress = false;
  QuinteraAB::ProcessWaitingABList();
}

}  // namespace

void MapManager::Describe(engine::Fields& fields) {
  fields("CurrentCameraSizer", CurrentCameraSizer);
  fields("CurrentContainerManager", CurrentContainerManager);
  fields("CurrentSwipeManager", CurrentSwipeManager);
  fields("CurrentMapPageSizer", CurrentMapPageSizer);
  fields("CurrentNewMapAnimationController", CurrentNewMapAnimationController);
  fields("CurrentSocialHelper", CurrentSocialHelper);
  fields("NewMapContent", NewMapContent);
  fields("TopPanelBlocker", TopPanelBlocker);
  fields("MapTutorialReference", MapTutorialReference);
  fields("LivesTabButton", LivesTabButton);
  fields("LivesConnectedContainer", LivesConnectedContainer);
  fields("LivesConnectedButtonPos", LivesConnectedButtonPos);
  fields("LivesNotConnectedContainer", LivesNotConnectedContainer);
  fields("LivesNotConnectedButtonPos", LivesNotConnectedButtonPos);
  fields.Action("OnSettingsClick", [this] { OnSettingsClick(); });
}

// --- Opening the map ---

// Stores the last win if it is still pending, and chooses the next level. If something can't be stored, the
// map opens anyway.
void MapManager::OnCreated() {
  _loadingScreenHold = TessarySceneManager::HoldLoadingScreen();
  engine::RunGuarded("MapManager", FinishPendingWin);
  // If FinishPendingWin has just stored a win, the map opens as if the player had come from that level, and
  // shows the win.
  _isFirstVisitAfterStart =
      TessarySceneManager::CurrentScene == Scenes::Start && !LevelBuilder::LastLevel->MovedToNextLevel;
  SyncWithServers();
  _hasNewStars = ChestHelper::Instance()->StarCollectCount > 0;
  CurrentLevelNo = LevelHelper::Instance()->GetHighestLevelUserWon() + 1;
}

void MapManager::OnStart() {
  _swipeBlocker = CurrentSwipeManager->BlockSwipes();
  StartRoutine(WaitAndPlayMapMusic());
  NewMapContent->LevelButton->PrepareButton(CurrentLevelNo, *this);
  NewMapContent->FitToScreen(*CurrentCameraSizer);
  SubscribeToChanges();
  CurrentNewMapAnimationController->OnAnimationCompleted = [this] { OnMapAnimationsCompleted(); };
  CurrentNewMapAnimationController->ShouldWaitForMapManager = true;
  NewMapContent->LoadMapAsset(ChooseEpisode(), [this] {
    _loadingScreenHold.Release();
    StartRoutine(AfterMapAssetLoaded());
  });
  OnceDataHelper& once = *OnceDataHelper::Instance();
  if (!once.IsCompleted(KeyUserEnteredMap)) once.CompleteKey(KeyUserEnteredMap);
}

void MapManager::SubscribeToChanges() {
  CurrentCameraSizer->Resized.Subscribe(*this, [this] { FitToScreen(); });
  CurrentContainerManager->PageWillBeActive.Subscribe(*this, [this](MapPage page) {
    if (page == MapPage::Lives) ContinueSocialTutorial(SocialTutorialAnimation::OnLivesPage);
    if (page == MapPage::Social) ContinueSocialTutorial(SocialTutorialAnimation::OnTeamPage);
  });
  DailyBonusHelper::Instance()->AvailabilityChanged.Subscribe(
      *this, [this] { NewMapContent->MapDisplayController->PrepareAll(); });
}

// Returns the id of the background picture to show. When a new episode opens, the map first shows the picture
// of the previous episode.
int MapManager::ChooseEpisode() {
  if (ChampionsLeagueHelper::IsRunning()) return 0;
  const int episode = GetMapIdForLevel(CurrentLevelNo);
  EpisodeUnlocked =
      LevelBuilder::LastLevel->MovedToNextLevel && CurrentLevelNo == GetLevelsForEpisode(episode).first;
  return EpisodeUnlocked ? episode - 1 : episode;
}

void MapManager::FitToScreen() {
  NewMapContent->FitToScreen(*CurrentCameraSizer);
  CurrentContainerManager->FitToScreen();
  CurrentMapPageSizer->FitToScreen();
}

bool MapManager::IsMapReady() const { return NewMapContent && NewMapContent->IsReady; }

engine::Routine MapManager::WaitAndPlayMapMusic() {
  co_await engine::Until([] { return !TessarySceneManager::IsInLoading(); });
  AudioManager::PlaySong();
}

engine::Routine MapManager::AfterMapAssetLoaded() {
  NewMapContent->PrepareMapDisplays();
  co_await engine::NextFrame();
  co_await engine::Until([] { return !LoadingScreenDisplayer::IsHintBeingRead(); });
  CurrentNewMapAnimationController->ShouldWaitForMapManager = false;
  CurrentNewMapAnimationController->StartAnimationFlow();
  _swipeBlocker.Release();
}

void MapManager::ShouldShowChampionsLeague() {
  const int episode = ChampionsLeagueHelper::IsRunning() ? 0 : GetMapIdForLevel(CurrentLevelNo);
  NewMapContent->LoadMapAsset(episode, [this] {
    NewMapContent->PrepareChampionsLeagueDisplay();
    NewMapContent->PrepareMapDisplays();
  });
}

void MapManager::UpdateChampionsLeagueRank(int rank) { NewMapContent->CLRankDisplay->UpdateRank(rank); }

void MapManager::StartAnimationFlowOnFocusIn() {
  CurrentNewMapAnimationController->StartAnimationFlowOnFocusIn();
}

void MapManager::OnMapAnimationsCompleted() {
  NewMapContent->PrepareMapDisplays();
  if (HasPendingWin()) ToastManager::ShowTerm("Error_NoRoom");  // the last win couldn't be stored
  if (CurrentSocialHelper) StartRoutine(StartSocialContent());
}

engine::Routine MapManager::StartSocialContent() {
  if (_hasNewStars) co_await engine::Seconds(SocialStartDelay);
  CurrentSocialHelper->StartSocialHelper();
}

// --- Player actions ---

void MapManager::OnLevelStopClick(int levelNo) {
  if (DialogManager::AreThereActiveDialogs()) return;
  if (auto* dialog = DialogManager::Instance()->ShowDialog<PrelevelDialog>("PrelevelDialog"))
    dialog->SetContent({.LevelNo = levelNo});
  StatisticsManager::Notify(&IEventStatistics::OnLevelStart, "LevelStart", std::to_string(CurrentLevelNo));
}

void MapManager::ContinueSocialTutorial(int stage) {
  const engine::Ref<SocialTutorialAnimation> running = *SocialTutorialAnimation::Instance;
  if (running) running->ContinueSocialTutorial(stage);
}

void MapManager::OpenLevelLoader() { TessarySceneManager::Load(Scenes::LevelLoader); }

void MapManager::OnSettingsClick() { DialogManager::Instance()->ShowDialog("SettingsDialog"); }

void MapManager::OpenTeams() {
  if (CurrentSocialHelper) {
    TabContainer* tabs = CurrentSocialHelper->CurrentNotJoinedContainer.Get();
    if (JoinedContainer::OwnTeam()) tabs = CurrentSocialHelper->CurrentJoinedContainer.Get();
    if (tabs) tabs->SelectTab(0);
  }
  CurrentContainerManager->ShowPage(MapPage::Social);
}

// --- Episodes ---

std::pair<int, int> MapManager::GetLevelsForEpisode(int episodeNo) {
  struct Block {
    int FirstEpisode, FirstLevel, LevelsPerEpisode;
  };
  constexpr Block blocks[] = {{15, 351, 50}, {14, 321, 30}, {11, 201, 40}, {1, 1, 20}};
  const int episode = std::clamp(episodeNo, 1, 43);
  const Block& block =
      *std::ranges::find_if(blocks, [episode](const Block& b) { return episode >= b.FirstEpisode; });
  const int first = block.FirstLevel + (episode - block.FirstEpisode) * block.LevelsPerEpisode;
  return {first, first + block.LevelsPerEpisode - 1};
}

}  // namespace game
