// Tells a player who has won all levels that a newer version of the game has more.
#pragma once

#include "ui/generic_message_dialog.h"

namespace game {

class NewLevelsDialog : public GenericMessageDialog {
 public:
  void Describe(engine::Fields& fields) override;
  // Opens the game's page in the store.
  void UpdateClicked();
};

}  // namespace game
