// Tells the game server who came into a team and who left.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "backend/command.h"
#include "wire/team_messages.h"

namespace game {

// Every change is stored for its account until the server has taken it, and each of these commands tells all
// of them. So one that didn't arrive goes along with the next.
class TeamChangeCommand : public CommandOf<wire::MessageTypes::TEAM_CHANGE_MSG, wire::TeamChangeMessage,
                                           wire::TeamChangeResponseMessage> {
 public:
  enum Action { Join = 1, Leave = 2, Kick = 3 };

  // Tells what is waiting.
  TeamChangeCommand() = default;
  // Stores one more change; none for a player without an account.
  TeamChangeCommand(Action action, int64_t userId, int64_t teamId);

  // The changes that wait, the oldest first.
  static std::vector<wire::TeamChangeAction> TeamChangedActionList();

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;

  std::string _key, _told;  // where and how they were stored
};

}  // namespace game
