// The map, where the player is between levels.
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

// One for each map scene, on its root. When the room can be seen, it shows what is new (stars, the next
// level), and then lets the player go on.
class MapManager : public engine::Component, public engine::SingleInstance<MapManager> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  void OnStart() override;

  // Its pictures are there.
  bool IsMapReady() const;
  // Opens the dialog before a level, unless a dialog is open.
  void OnLevelStopClick(int levelNo);
  void OnSettingsClick();
  // Slides to the teams; who is in none sees those that can be joined.
  void OpenTeams();
  // For developers: the scene in which single levels are tried out.
  static void OpenLevelLoader();
  // The player has come to that stage of the social tutorial, if it runs (SocialTutorialAnimation).
  void ContinueSocialTutorial(int stage);
  // Darkens the upper bar; its buttons don't answer.
  void ShowTopPanelBlocker(bool show) { TopPanelBlocker->SetActive(show); }
  // The league has begun or ended: shows its room, or that of the other levels.
  void ShouldShowChampionsLeague();
  // The player has another place in the league.
  void UpdateChampionsLeagueRank(int rank);
  // Goes on with what the map shows when it is opened.
  void StartAnimationFlowOnFocusIn();

  // All levels are in one episode now; the first and the last level of the old ones, 1 to 43.
  static int GetMapIdForLevel(int level) { return 1; }
  static std::pair<int, int> GetLevelsForEpisode(int episodeNo);

  // The program has only just started, and there is no win to show.
  bool IsFirstVisit = false;
  // The level that the player plays next.
  int CurrentLevelNo = 1;
  // The last win led into the first level of an episode; its opening is still to be shown.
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
  // For the social tutorial: the button of the lives' page, and the panels of that page that lead to the
  // teams, each with its button. One of them is shown; none while the page is closed.
  engine::Link<engine::Node> LivesTabButton;
  engine::Link<engine::Node> LivesConnectedContainer, LivesConnectedButtonPos;
  engine::Link<engine::Node> LivesNotConnectedContainer, LivesNotConnectedButtonPos;

 private:
  int ChooseMap();
  void FitToScreen();
  void OnMapAnimationsCompleted();
  engine::Routine WaitAndPlayMapMusic();
  engine::Routine AfterMapAssetLoaded();
  engine::Routine StartSocialContent();

  engine::Hold _loadingScreen, _pages;  // until the map is there
  bool _starsCollected = false;         // in the level before
};

}  // namespace game
