// Tells the game server who has joined or left a team.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "backend/command.h"
#include "wire/team_messages.h"

namespace game {

// Command with the team changes of the current account. Each change is stored until the server has confirmed
// it. Every command sends all stored changes, so a change whose command failed is sent with the next one.
class TeamChangeCommand : public CommandOf<wire::MessageTypes::TEAM_CHANGE_MSG, wire::TeamChangeMessage,
                                           wire::TeamChangeResponseMessage> {
 public:
  enum Action { Join = 1, Leave = 2, Kick = 3 };

  // Creates a command that sends the stored changes.
  TeamChangeCommand() = default;
  // Stores a change, and creates a command that sends all changes that the server hasn't confirmed yet. If
  // `userId` is 0, the player has no account yet, and the change isn't stored.
  TeamChangeCommand(Action action, int64_t userId, int64_t teamId);

  // Returns the stored changes, oldest first.
  static std::vector<wire::TeamChangeAction> TeamChangedActionList();

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;

  std::string _key, _sentChanges;  // database key and text of the changes that were sent
};

}  // namespace game
