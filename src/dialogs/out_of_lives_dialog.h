// Dialog that offers lives to players who have run out of them or want more.
#pragma once

#include <string>

#include "engine/per_run.h"
#include "engine/routine.h"
#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

// Tells the player when the next life is due, and offers a full set of lives for coins.
class OutOfLivesDialog : public SimpleDialog, public engine::SingleInstance<OutOfLivesDialog> {
 public:
  // Values for `refillStatus`: what the player needs a life for.
  static constexpr const char* Play = "play";
  static constexpr const char* TryAgain = "tryagain";

  // Shows the version of the dialog for the current scene.
  static void CreateAndShowOutOfLivesDialog(const char* refillStatus);
  // Returns the current dialog's `refillStatus`, which is reported with every purchase. Empty if the dialog
  // isn't open.
  static std::string RefillStatus() { return Instance() ? Instance()->_refillStatus : std::string(); }

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnEnabled() override;

  // Buys a full set of lives. If the player doesn't have enough coins, offers coins for sale.
  void Refill();
  // Opens the map's lives page, where the player can ask friends for lives.
  void AskFriends();

  engine::Link<engine::Label> LifeCountText, TimeLeftText, TitleText, CostText;

 private:
  engine::Routine ShowLives();
  void ShowLifeCount(int count);
  bool TryPurchase();  // returns false if the player can't afford it
  std::string _refillStatus;
  int _cost = 0;  // as displayed, even if the game server changes the price in the meantime
};

}  // namespace game
