// Asks for confirmation before the player leaves the team.
#pragma once

#include "engine/node.h"
#include "ui/simple_dialog.h"

namespace game {

// After the player has confirmed, shows only a loading wheel until the server has responded.
class LeaveTeamDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  bool CanHandleBackButton() const override { return !_clicked; }
  bool CanCloseOnBlackPanelTouch() const override { return !_clicked; }

  void LeaveTeam();

  engine::Link<engine::Node> Content, WarningContainer;

 private:
  bool _clicked = false;
};

}  // namespace game
