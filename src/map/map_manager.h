// The map screen, which is shown between levels.
#pragma once

#include <utility>

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "map/container_manager.h"

namespace engine {
class Template;
}

namespace game {

class CameraSizer;
class MapPageSizer;
class NewMapAnimationController;
class NewMapPage;
class SocialHelper;
class SwipeManager;

// Controls the map. When the map opens, it runs an opening sequence that shows new stars, the next level and
// so on. Then the player can continue. Each map scene has one MapManager, on its root node.
class MapManager : public engine::Component, public engine::SingleInstance<MapManager> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnStart() override;

  // Whether the map's pictures are loaded.
  bool IsMapReady() const;
  // Whether the map is the first one since the start of the game, and there was no win to show when it
  // opened.
  bool IsFirstVisitAfterStart() const { return _isFirstVisitAfterStart; }
  // Opens the level's PrelevelDialog, unless another dialog is open.
  void OnLevelStopClick(int levelNo);
  void OnSettingsClick();
  // Slides to the chat of the player's team, or to the teams that the player can join.
  void OpenTeams();
  // For developers: opens the scene for testing single levels.
  static void OpenLevelLoader();
  // Called when the player has reached a stage of the social tutorial. Does nothing unless the tutorial is
  // running (SocialTutorialAnimation).
  void ContinueSocialTutorial(int stage);
  // Dims the top bar and disables its buttons, or undoes this.
  void ShowTopPanelBlocker(bool show) { TopPanelBlocker->SetActive(show); }
  // Called when the league may have begun or ended. Shows the league's background picture on the map while
  // the league is running, and the usual one otherwise.
  void ShouldShowChampionsLeague();
  // Shows the player's new rank in the league.
  void UpdateChampionsLeagueRank(int rank);
  // Shows what has changed since the map was opened, for example new events (see NewMapAnimationController).
  void StartAnimationFlowOnFocusIn();

  // All levels are in episode 1 now, so GetMapIdForLevel always returns 1. GetLevelsForEpisode still uses the
  // old division into 43 episodes, and returns the first and the last level of one of them.
  static int GetMapIdForLevel(int level) { return 1; }
  static std::pair<int, int> GetLevelsForEpisode(int episodeNo);

  // The level that the player plays next.
  int CurrentLevelNo = 1;
  // Whether the last win has unlocked an episode whose opening hasn't been shown yet. Always false, because
  // there is only one episode.
  bool EpisodeUnlocked = false;

  engine::Link<CameraSizer> CurrentCameraSizer;
  engine::Link<ContainerManager> CurrentContainerManager;
  engine::Link<SwipeManager> CurrentSwipeManager;
  engine::Link<MapPageSizer> CurrentMapPageSizer;
  engine::Link<NewMapAnimationController> CurrentNewMapAnimationController;
  engine::Link<SocialHelper> CurrentSocialHelper;
  engine::Link<NewMapPage> NewMapContent;
  engine::Link<engine::Node> TopPanelBlocker;
  const engine::Template* MapTutorialReference = nullptr;
  // Nodes for the social tutorial. LivesTabButton opens the lives page. This page has two panels, each with a
  // button that leads to the teams. At most one of the panels is visible.
  engine::Link<engine::Node> LivesTabButton;
  engine::Link<engine::Node> LivesConnectedContainer, LivesConnectedButtonPos;
  engine::Link<engine::Node> LivesNotConnectedContainer, LivesNotConnectedButtonPos;

 private:
  void SubscribeToChanges();
  int ChooseEpisode();
  void FitToScreen();
  void OnMapAnimationsCompleted();
  engine::Routine WaitAndPlayMapMusic();
  engine::Routine AfterMapAssetLoaded();
  engine::Routine StartSocialContent();

  engine::Hold _loadingScreenHold, _swipeBlocker;  // held until the map is ready
  bool _isFirstVisitAfterStart = false;
  bool _hasNewStars = false;  // whether the last level brought new stars
};

}  // namespace game
