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
#include "shell/stay_beside.h"
#include "social/social_helper.h"

namespace game {
namespace {

constexpr float ArrowSwing = -0.46f, ArrowDown = 180, ArrowRight = -90;  // see MapTutorial::ShowArrow
// Positions relative to the button that opens the lives page.
constexpr engine::Vec3 LivesArrowOffset{0, 1.7f, 0};
constexpr float LivesMessageHeight = 5.63f;
// Positions relative to the button that leads to the teams. The arrow comes in from the left.
constexpr engine::Vec3 TeamsArrowStart{-10, 0, 0}, TeamsArrowEnd{-3.7f, 0, 0};
// Seconds until an arrow appears. On the lives page, the player first has time to read the panel.
constexpr float LivesArrowDelay = 0.5f, TeamsArrowDelay = 3;
constexpr float CheckInterval = 0.1f;

}  // namespace

SocialTutorialAnimation::SocialTutorialAnimation(MapManager& mapManager) : _mapManager(mapManager) {}

void SocialTutorialAnimation::Process(bool, bool, Completion onComplete) {
  if (!MapTutorial::ShouldDisplaySocialTutorial()) return onComplete(false);
  Begin(onComplete);
}

void SocialTutorialAnimation::Begin(Completion onComplete) {
  Instance = engine::Ref(this);
  _onEnd = EnableTaps(onComplete);
  if (_mapManager->CurrentSocialHelper) _mapManager->CurrentSocialHelper->StartSocialHelper();
  ContinueSocialTutorial(OnMap);
  engine::Tween checks = engine::CallLater(*this, CheckInterval, [] {});  // only serves as a repeating timer
  checks.SetRepeats(-1).OnRepeat([this] { Check(); });
}

void SocialTutorialAnimation::ContinueSocialTutorial(int stage) {
  if (stage <= _stage) return;
  _stage = stage;
  if (stage == OnMap) return PointAtLives();
  if (stage == OnLivesPage) return PointAtTeams();
  if (stage == OnTeamPage) return LockToTeamPage();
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
  Instance = nullptr;
  const std::function<void()> onEnd = std::exchange(_onEnd, nullptr);
  onEnd();  // last, because a new opening sequence may start and destroy this step
}

void SocialTutorialAnimation::EndIfRunning(bool complete) {
  if (*Instance) (*Instance)->EndSocialTutorial(complete);
}

// Ends the tutorial when the player has joined a team, or when they can't join one because the connection is
// lost.
void SocialTutorialAnimation::Check() {
  if (FastPropertiesHelper::Instance()->IsInSocialTeam()) return EndSocialTutorial(true);
  if (_stage == OnTeamPage && !NetworkHelper::IsThereConnection()) EndSocialTutorial(false);
}

// --- Stages ---

void SocialTutorialAnimation::PointAtLives() {
  const engine::Node& button = *_mapManager->LivesTabButton;
  _currentMapTutorial = _mapManager->MapTutorialReference->Instantiate().Get<MapTutorial>();
  _currentMapTutorial->Init(engine::Term("Tutorial_Social"), {});
  StayBeside::Put(*_currentMapTutorial->Content, button, {-button.Position().x, LivesMessageHeight, 0});
  engine::CallLater(*_currentMapTutorial, LivesArrowDelay, [this, &button] {
    _currentMapTutorial->FadeInBackground();
    _currentMapTutorial->ShowArrow(button, LivesArrowOffset, ArrowDown, ArrowSwing);
    _currentMapTutorial->ShowDialog(false);
    BringToFront(_mapManager->LivesTabButton.Get());
  });
}

// Points at the button on the lives page that leads to the teams. Each of this page's two panels has one.
void SocialTutorialAnimation::PointAtTeams() {
  MapManager& map = *_mapManager;
  engine::KillTweens(*_currentMapTutorial);
  _currentMapTutorial->MessagePanel->SetActive(false);
  _currentMapTutorial->UpArrow->SetActive(false);
  RestoreDrawingOrder();
  BringToFront(map.LivesConnectedContainer.Get());
  BringToFront(map.LivesNotConnectedContainer.Get());
  const bool isConnected = map.LivesConnectedContainer && map.LivesConnectedContainer->Active();
  const auto& button = isConnected ? map.LivesConnectedButtonPos : map.LivesNotConnectedButtonPos;
  engine::CallLater(*_currentMapTutorial, TeamsArrowDelay, [this, button] {
    if (button) SlideArrowTo(*button);
  });
}

void SocialTutorialAnimation::SlideArrowTo(engine::Node& button) {
  engine::Node& arrow = *_currentMapTutorial->ArrowContainer;
  _currentMapTutorial->ShowArrow(button, TeamsArrowStart, ArrowRight, ArrowSwing);
  const auto placeArrow = [&arrow, button = engine::Ref(button)](engine::Vec3 distance) {
    StayBeside::Put(arrow, *button, distance);
  };
  engine::Animate(&arrow, [] { return TeamsArrowStart; }, placeArrow, TeamsArrowEnd, 0.6f);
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
