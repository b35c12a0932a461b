// Leads the player to the teams: over the page of the lives to that of the teams.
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

// Ends as soon as the player has joined a team.
class SocialTutorialAnimation : public MapAnimation {
 public:
  explicit SocialTutorialAnimation(MapManager& mapManager);
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;
  // Runs it, due or not.
  void Begin(Completion onComplete);

  // Goes on to a stage, never back: 0 points at the lives, 1 at what leads from there to the teams, 2 is the
  // page of the teams, 3 the end.
  void ContinueSocialTutorial(int stage);
  // Ends it. Incomplete, it comes again.
  void EndSocialTutorial(bool complete);
  // The same, when one runs.
  static void EndRunning(bool complete);

  // The one that runs.
  static inline engine::PerRun<engine::Ref<SocialTutorialAnimation>> Instance;

 private:
  void PointAtLives();
  void PointAtTeams();
  void HoldOnTeamPage();
  void BringToFront(engine::Node* node);
  void PutBack();
  void Check();

  engine::Ref<MapManager> _mapManager;
  engine::Ref<MapTutorial> _currentMapTutorial;
  std::vector<engine::Ref<engine::Node>> _inFront;
  std::function<void()> _end;
  int _socialTutorialState = -1;
};

}  // namespace game
