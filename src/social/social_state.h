// What the page of the teams shows.
#pragma once

#include "engine/enum_names.h"

namespace game {

enum class SocialState {
  NotJoinedToAnyTeam,
  JoinedToTeam,
  TooEarly,  // before the level that opens teams
  NoConnection,
  Loading,
  ChangingHost,  // the page stays as it is meanwhile
  Maintenance    // the server is closed, or there is none
};
engine::ValueNames EnumNames(SocialState);

}  // namespace game
