// Explains one thing on the map: darkens everything else, points at it and says a few words.
#pragma once

#include <functional>
#include <string>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/object.h"

namespace engine {
class Label;
class Mesh;
}  // namespace engine

namespace game {

class EventBasedButton;

// Whoever shows it lets buttons be clicked again.
class MapTutorial : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // What is due now. Asking also ends what the player has grown out of.

  // The first stars are just flying into the star chest.
  static bool ShouldDisplayStarChestStarTutorial();
  // The star chest, or the level chest, is full for the first time.
  static bool ShouldDisplayStarChestOpenTutorial();
  static bool ShouldDisplayTavoChestOpenTutorial();
  // The first daily bonus waits.
  static bool ShouldDisplayDailyBonusTutorial();
  // Teams and their events explain themselves: never due.
  static bool ShouldDisplaySocialTutorial();
  static bool ShouldDisplayTeamChestTutorial();
  static bool ShouldDisplayTeamTournamentTutorial();

  // Each of them is shown once.
  static void CompleteStarChestStartTutorial();
  static void CompleteStarChestOpenTutorial();
  static void CompleteDailyBonusTutorial();
  static void CompleteSocialTutorial();
  static void CompleteTeamChestTutorial();
  static void CompleteTeamTournamentTutorial();

  // Lifts something on the map above the dark, with all below it, or puts it back.
  static void BringToFront(engine::Node& node, bool front);

  // Called right after it was made. `onClose` runs when it is removed, `onHide` when it is hidden.
  void Init(const std::string& message, std::function<void()> onClose, std::function<void()> onHide = {});
  void OnFrame() override;
  void FadeInBackground();
  // Pops up the message.
  void ShowDialog(bool showContinueButton);
  // At that distance from something on the map. At 0 degrees it points up; it swings along its own direction.
  void ShowArrow(const engine::Node& beside, engine::Vec3 distance, float rotation, float swingY);
  // Whether a tap on the dark ends it.
  void EnableBackgroundButton(bool value);
  void HideTutorial();
  // Takes it away; `instant` also leaves out `onClose`. Nothing can be shown on it any more.
  void Remove(bool instant, float animationTime = 0.3f);

  engine::Link<engine::Mesh> BlackBackground;  // larger than any screen
  engine::Link<EventBasedButton> BackgroundButton;
  engine::Link<engine::Node> Content, MessagePanel, ContinueButton;
  engine::Link<engine::Label> MessageText;
  engine::Link<engine::Node> ArrowContainer, UpArrow;

 private:
  std::function<void()> _onClose, _onHide;
  bool _destroyed = false;
};

}  // namespace game
