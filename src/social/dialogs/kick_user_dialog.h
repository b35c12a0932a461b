// Asks the leader for confirmation before a member is removed from the team.
#pragma once

#include <cstdint>
#include <string>

#include "ui/simple_dialog.h"

namespace engine {
class Label;
}

namespace game {

class KickUserDialog : public SimpleDialog {
 public:
  static void Show(int64_t userId, const std::string& nick);

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void Kick();

  engine::Link<engine::Label> KickMessage;
  engine::Link<engine::Node> WarningContainer;

 private:
  int64_t _userId = 0;
};

}  // namespace game
