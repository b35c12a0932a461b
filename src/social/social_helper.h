// Teams and their chat, on the map.
#pragma once

#include "engine/component.h"

namespace game {

class SocialHelper : public engine::Component {
 public:
  // Connects to the player's team, once.
  void StartSocialHelper() {}
};

}  // namespace game
