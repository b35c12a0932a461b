// Explains something on the map: dims everything else, and shows an arrow and sometimes a short text.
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

// A tutorial on the map. While map animations run, the map blocks clicks, so an animation that shows a
// tutorial must enable them again (MapAnimation::EnableTaps).
class MapTutorial : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // The following functions return whether a tutorial is due. They also mark it as completed if the player no
  // longer needs it.

  // Returns true when the first stars fly into the star chest.
  static bool ShouldDisplayStarChestStarTutorial();
  // Return true when the star chest or the level chest is full for the first time.
  static bool ShouldDisplayStarChestOpenTutorial();
  static bool ShouldDisplayTavoChestOpenTutorial();
  // Returns true when the first daily bonus is available.
  static bool ShouldDisplayDailyBonusTutorial();
  // Always return false: teams and their events need no tutorial.
  static bool ShouldDisplaySocialTutorial();
  static bool ShouldDisplayTeamChestTutorial();
  static bool ShouldDisplayTeamTournamentTutorial();

  // Mark a tutorial as completed, so that it isn't shown again.
  static void CompleteStarChestStartTutorial();
  static void CompleteStarChestOpenTutorial();
  static void CompleteDailyBonusTutorial();
  static void CompleteSocialTutorial();
  static void CompleteTeamChestTutorial();
  static void CompleteTeamTournamentTutorial();

  // Draws a node of the map and its children above the dark overlay, or restores their drawing order.
  static void BringToFront(engine::Node& node, bool front);

  // Called right after creation. `onClose`: called when the tutorial is removed. `onHide`: called when it is
  // hidden.
  void Init(const std::string& message, std::function<void()> onClose, std::function<void()> onHide = {});
  void OnFrame() override { FitToScreen(); }
  void FadeInBackground();
  // Shows the tutorial's message.
  void ShowDialog(bool showContinueButton);
  // Shows an arrow that moves back and forth. `offset`: position of the arrow relative to `target`.
  // `rotation`: direction in which the arrow points, in degrees; 0 is up. `swingY`: how far the arrow moves
  // in that direction.
  void ShowArrow(const engine::Node& target, engine::Vec3 offset, float rotation, float swingY);
  // Sets whether a tap on the dimmed area ends the tutorial.
  void EnableBackgroundButton(bool value);
  void HideTutorial();
  // Removes the tutorial for good. `instant`: without an animation and without calling `onClose`.
  void Remove(bool instant, float animationTime = 0.3f);

  engine::Link<engine::Mesh> BlackBackground;  // larger than any screen
  engine::Link<EventBasedButton> BackgroundButton;
  engine::Link<engine::Node> Content, MessagePanel, ContinueButton;
  engine::Link<engine::Label> MessageText;
  engine::Link<engine::Node> ArrowContainer, UpArrow;

 private:
  void FitToScreen();

  std::function<void()> _onClose, _onHide;
  bool _destroyed = false;
};

}  // namespace game
