// The wheel over the page of the teams, while an answer is awaited.
#pragma once

#include "engine/component.h"

namespace game {

class SocialLoading : public engine::Component {
 public:
  // Counted: it goes with the last Hide. Unless `fastDisplay`, it comes only when the answer takes a while.
  void Display(bool fastDisplay) {}
  void Hide() {}
};

}  // namespace game
