// State of the team page.
#pragma once

#include "engine/enum_names.h"

namespace game {

enum class SocialState {
  NotJoinedToAnyTeam,
  JoinedToTeam,
  TooEarly,  // teams are still locked
  NoConnection,
  Loading,
  ChangingHost,  // the team page stays as it is
  Maintenance    // teams aren't available, for example during maintenance of the server
};
engine::ValueNames EnumNames(SocialState);

}  // namespace game
