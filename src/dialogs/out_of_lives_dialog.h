// The player has no life to play with.
#pragma once

#include <string>

#include "engine/per_run.h"
#include "engine/routine.h"
#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

// Shows when the next life comes, and offers all of them for coins.
class OutOfLivesDialog : public SimpleDialog, public engine::SingleInstance<OutOfLivesDialog> {
 public:
  // What the player wants a life for.
  static constexpr const char* Play = "play";
  static constexpr const char* TryAgain = "tryagain";

  // Shows the one that fits the scene.
  static void CreateAndShowOutOfLivesDialog(const char* refillStatus);
  // What the player wants a life for while this is open, otherwise nothing. Told with all that is bought.
  static std::string RefillStatus() { return Instance() ? Instance()->_refillStatus : std::string(); }

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnEnabled() override;

  // Buys all lives; a player who lacks coins for them can buy some first.
  void Refill();
  // Leads to the page of the map where friends are asked for lives.
  void AskFriends();

  engine::Link<engine::Label> LifeCountText, TimeLeftText, TitleText, CostText;

 private:
  engine::Routine ShowLives();
  bool Trade();  // false without enough coins
  std::string _refillStatus;
  int _cost = 0;  // as it is shown, also when the game server changes the price meanwhile
  bool _askedFriends = false;
};

}  // namespace game
