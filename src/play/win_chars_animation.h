// The celebration at the end of a won level.
#pragma once

#include <functional>

#include "engine/component.h"

namespace game {

class WinCharsAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void StartWinChars(std::function<void()> onComplete);
  // Ends it without a call.
  void SkipAnimation();

 private:
  std::function<void()> _onComplete;
};

}  // namespace game
