// The bar below the board: settings and boosters.
#pragma once

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/per_run.h"

namespace game {

class BoosterManager;

// One for each gameplay scene. Its button opens a small fan: sounds, music, quit.
class SettingsPanel : public engine::Component, public engine::SingleInstance<SettingsPanel> {
 public:
  void Describe(engine::Fields& fields) override;

  // The fan is open.
  bool Showing = false;
  // Opens or closes it; the back key does that, too.
  void SettingsClicked();
  // Closes an open fan at once.
  void Hide();

  // Switches the settings button, or the whole bar, off and on.
  void DisableSettings();
  void EnableSettings();
  void DisableBottomPanel();
  void EnableBottomPanel();

  // None as long as the bar has no boosters.
  engine::Link<BoosterManager> CurrentBoosterManager;

 private:
  bool _disabled = false;
  engine::Hold _boosterTaps, _hints;
};

}  // namespace game
