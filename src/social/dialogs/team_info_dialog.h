// Dialog that shows the player's own team.
#pragma once

#include "engine/node.h"
#include "ui/simple_dialog.h"

namespace game {

class TeamCard;

// Shows the player's team, with a button for leaving it. The leader also gets a button for editing it.
class TeamInfoDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnFrame() override;
  void OnDialogClosed() override;

  engine::Link<TeamCard> Card;
  engine::Link<engine::Node> EditButtonContainer;

 private:
  void ShowTeam();
  void CloseAndOpen(const char* next);

  bool _isTeamShown = false;
  const char* _nextDialog = nullptr;
};

}  // namespace game
