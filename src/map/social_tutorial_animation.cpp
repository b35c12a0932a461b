#include "map/social_tutorial_animation.h"

#include <utility>

#include "analytics/ab_data_helper.h"
#include "backend/network_helper.h"
#include "data/fast_properties_helper.h"
#include "engine/template.h"
#include "engine/texts.h"
#include "engine/tween.h"
#include "map/container_manager.h"
#include "map/map_manager.h"
#include "play/map_tutorial.h"
#include "shell/constants.h"
#include "shell/stay_beside.h"
#include "social/social_helper.h"

namespace game {
namespace {

constexpr float ArrowSwing = -0.46f;
// Positions relative to the button that opens the lives page.
constexpr engine::Vec3 LivesArrowOffset{0, 1.7f, 0};
constexpr float LivesMessageHeight = 5.63f;
// Positions relative to the button that leads to the teams. The arrow comes in from the left.
constexpr engine::Vec3 TeamsArrowStart{-10, 0, 0}, TeamsArrowEnd{-3.7f, 0, 0};

}  // namespace

SocialTutorialAnimation::SocialTutorialAnimation(MapManager& mapManager) : _mapManager(mapManager) {}

void SocialTutorialAnimation::Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) {
  if (!MapTutorial::ShouldDisplaySocialTutorial()) return onComplete(false);
  Begin(onComplete);
}

void SocialTutorialAnimation::Begin(Completion onComplete) {
  Instance = engine::Ref(this);
  _onEnd = EnableTaps(onComplete);
  if (_mapManager->CurrentSocialHelper) _mapManager->CurrentSocialHelper->StartSocialHelper();
  ContinueSocialTutorial(0);
  engine::CallLater(Constants::PointOneSecond, [] {}).SetOwner(*this).SetRepeats(-1).OnRepeat([this] {
    Check();
  });
}

void SocialTutorialAnimation::ContinueSocialTutorial(int stage) {
  if (stage <= _socialTutorialState) return;
  _socialTutorialState = stage;
  if (stage == 0) return PointAtLives();
  if (stage == 1) return PointAtTeams();
  if (stage == 2) return LockToTeamPage();
  EndSocialTutorial(true);
}

void SocialTutorialAnimation::EndSocialTutorial(bool complete) {
  if (!_onEnd) return;
  engine::KillTweens(*this);
  RestoreDrawingOrder();
  if (_currentMapTutorial) _currentMapTutorial->Remove(true);
  _mapManager->CurrentContainerManager->FocusSocial(false);
  _mapManager->ShowTopPanelBlocker(false);
  if (complete) MapTutorial::CompleteSocialTutorial();
  Instance = {};
  std::exchange(_onEnd, nullptr)();
}

void SocialTutorialAnimation::EndIfRunning(bool complete) {
  if (*Instance) (*Instance)->EndSocialTutorial(complete);
}

// Ends the tutorial when the player has joined a team, or when they can't join one because the connection is
// lost.
void SocialTutorialAnimation::Check() {
  if (FastPropertiesHelper::Instance()->IsInSocialTeam()) return EndSocialTutorial(true);
  if (_socialTutorialState == 2 && !NetworkHelper::IsThereConnection()) EndSocialTutorial(false);
}

// --- Stages ---

void SocialTutorialAnimation::PointAtLives() {
  const engine::Node& button = *_mapManager->LivesTabButton;
  _currentMapTutorial = _mapManager->MapTutorialReference->Instantiate().Get<MapTutorial>();
  _currentMapTutorial->Init(engine::Term("Tutorial_Social"), {});
  StayBeside::Put(*_currentMapTutorial->Content, button, {-button.Position().x, LivesMessageHeight, 0});
  engine::CallLater(Constants::PointFiveSeconds, [this, &button] {
    _currentMapTutorial->FadeInBackground();
    _currentMapTutorial->ShowArrow(button, LivesArrowOffset, 180, ArrowSwing);
    _currentMapTutorial->ShowDialog(false);
    BringToFront(_mapManager->LivesTabButton.Get());
  }).SetOwner(*_currentMapTutorial);
}

void SocialTutorialAnimation::PointAtTeams() {
  MapManager& map = *_mapManager;
  engine::KillTweens(*_currentMapTutorial);
  _currentMapTutorial->MessagePanel->SetActive(false);
  _currentMapTutorial->UpArrow->SetActive(false);
  RestoreDrawingOrder();
  BringToFront(map.LivesConnectedContainer.Get());
  BringToFront(map.LivesNotConnectedContainer.Get());
  const bool connected = map.LivesConnectedContainer && map.LivesConnectedContainer->Active();
  const auto& button = connected ? map.LivesConnectedButtonPos : map.LivesNotConnectedButtonPos;
  engine::CallLater(3, [this, button] {
    if (!button) return;
    engine::Node& arrow = *_currentMapTutorial->ArrowContainer;
    _currentMapTutorial->ShowArrow(*button, TeamsArrowStart, -90, ArrowSwing);
    engine::Animate(
        &arrow, [] { return TeamsArrowStart; },
        [&arrow, button](engine::Vec3 distance) { StayBeside::Put(arrow, *button, distance); }, TeamsArrowEnd,
        0.6f);
  }).SetOwner(*_currentMapTutorial);
}

// In one variant of an A/B test, keeps the player on the team page until they have joined a team.
void SocialTutorialAnimation::LockToTeamPage() {
  if (!AbDataHelper::IsSocialTutorialABAvailable()) return EndSocialTutorial(true);
  if (!NetworkHelper::IsThereConnection()) return EndSocialTutorial(false);
  RestoreDrawingOrder();
  _currentMapTutorial->Remove(true);
  _mapManager->CurrentContainerManager->FocusSocial(true);
  _mapManager->ShowTopPanelBlocker(true);
}

void SocialTutorialAnimation::BringToFront(engine::Node* node) {
  if (!node) return;
  MapTutorial::BringToFront(*node, true);
  _nodesInFront.push_back(node);
}

void SocialTutorialAnimation::RestoreDrawingOrder() {
  for (const auto& node : std::exchange(_nodesInFront, {}))
    if (node) MapTutorial::BringToFront(*node, false);
}

}  // namespace game
