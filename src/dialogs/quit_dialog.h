// Asks whether the player really wants to leave the level, or the game.
#pragma once

#include "ui/simple_dialog.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

class CrownDisplay;

// Asks for confirmation. In a level, also shows what leaving costs: the crowns, a life, or nothing.
class QuitDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnDialogClosed() override;

  // Gives up the level, or ends the game.
  void YesClicked();

  engine::Link<engine::Sprite> BrokenHearth;
  engine::Link<engine::Node> Friend;  // replaces the heart outside of levels
  engine::Link<engine::Label> InfoText;
  // Replaces the heart and the text while crowns are at stake.
  engine::Link<engine::Node> CrownRushEvent;
  engine::Link<CrownDisplay> CrownRushCrowns;

 private:
  void ShowCrownsAtStake(int crownCount);
  void ShowLifeAtStake();
  void LeaveLevel();

  bool _loadMap = false;
};

}  // namespace game
