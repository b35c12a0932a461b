// Tutorial that leads the player to the teams: first to the lives page, and from there to the team page.
#pragma once

#include <functional>
#include <vector>

#include "engine/node.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "map/map_animation.h"

namespace game {

class MapManager;
class MapTutorial;

// Leads the player to the teams. The tutorial ends when the team page opens. In one variant of an A/B test,
// the tutorial only ends when the player has joined a team. The game doesn't show this tutorial at the moment
// (see MapTutorial::ShouldDisplaySocialTutorial).
class SocialTutorialAnimation : public MapAnimation {
 public:
  explicit SocialTutorialAnimation(MapManager& mapManager);
  void Process(bool wasSomethingShown, bool willMoreBeShown, Completion onComplete) override;
  // Starts the tutorial, even if it isn't due.
  void Begin(Completion onComplete);

  enum Stage {
    OnMap,        // points at the button of the lives page
    OnLivesPage,  // points at the button on this page that leads to the teams
    OnTeamPage,
    Finished
  };
  // Goes to a stage of the tutorial, but never back to an earlier one.
  void ContinueSocialTutorial(int stage);
  // Ends the tutorial. `complete`: whether to mark the tutorial as completed.
  void EndSocialTutorial(bool complete);
  static void EndIfRunning(bool complete);

  // The running tutorial, or null.
  static inline engine::PerRun<engine::Ref<SocialTutorialAnimation>> Instance;

 private:
  void PointAtLives();
  void PointAtTeams();
  void SlideArrowTo(engine::Node& button);
  void LockToTeamPage();
  void BringToFront(engine::Node* node);
  void RestoreDrawingOrder();
  void Check();

  engine::Ref<MapManager> _mapManager;
  engine::Ref<MapTutorial> _currentMapTutorial;
  std::vector<engine::Ref<engine::Node>> _nodesInFront;
  std::function<void()> _onEnd;
  int _stage = -1;  // the current Stage; -1 before the start
};

}  // namespace game
