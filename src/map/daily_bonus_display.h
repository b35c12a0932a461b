// The daily bonus beside the map: there while one waits.
#pragma once

#include <functional>

#include "map/map_display.h"

namespace game {

class DailyBonusDisplay : public MapDisplay {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare() override;

  // Run once: at the next tap, and when the dialog that it opens is closed.
  void SetClickOnceCallback(std::function<void()> click, std::function<void()> close);

 private:
  void OnClick();

  std::function<void()> _clickOnceCallback, _closeDialogCallback;
};

}  // namespace game
