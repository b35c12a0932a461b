// The player has no life to play with.
#pragma once

#include <functional>
#include <string>

#include "engine/per_run.h"
#include "engine/routine.h"
#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

class EventBasedSpriteButton;

// Shows when the next life comes, and offers all of them for coins.
class OutOfLivesDialog : public SimpleDialog {
 public:
  // Shows the one that fits the scene. The action runs when it is closed; whoever opened it may be gone then.
  static void CreateAndShowOutOfLivesDialog(std::function<void()> actionToPerformOnClose);
  // What the player wants a life for: "play", "tryagain" or nothing. Told with all that is bought meanwhile.
  static inline engine::PerRun<std::string> RefillStatus;

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnEnabled() override;
  void OnDialogClosed() override;

  // Buys all lives.
  void Refill();
  // Leads to the page of the map where friends are asked for lives.
  void AskFriends();

  std::function<void()> ActionToPerformOnClose;
  engine::Link<engine::Label> LifeCountText, TimeLeftText, TitleText, CostText;
  engine::Link<EventBasedSpriteButton> RefillButton;

 private:
  engine::Routine ShowLives();
  bool _askedFriends = false;
};

}  // namespace game
