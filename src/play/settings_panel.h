// The bar below the board: settings and boosters.
#pragma once

#include "engine/component.h"
#include "engine/hold.h"
#include "engine/per_run.h"
#include "engine/tween.h"

namespace game {

class BoosterManager;
class SpriteButton;

// One for each gameplay scene. Its button opens a small fan: sounds, music, quit.
class SettingsPanel : public engine::Component, public engine::SingleInstance<SettingsPanel> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  // The fan is open.
  bool Showing = false;
  // Opens or closes it; the back key does that, too.
  void SettingsClicked();
  void SoundButtonClicked();
  void MusicButtonClicked();
  // Asks whether to leave the level.
  void QuitButtonClicked();
  // Closes an open fan at once.
  void Hide();

  // Switches the settings button, or the whole bar, off and on.
  void DisableSettings();
  void EnableSettings();
  void DisableBottomPanel();
  void EnableBottomPanel();

  // None as long as the bar has no boosters.
  engine::Link<BoosterManager> CurrentBoosterManager;
  // The button of the bar, and those of the fan from the outer end.
  engine::Link<SpriteButton> SettingButton;
  engine::Link<engine::Node> SettingsButton1, SettingsButton2, SettingsButton3, SettingsButtonsHolder;
  // Lie over the buttons when they are off.
  engine::Link<engine::Node> DisabledImageMusic, DisabledImageSound;

 private:
  bool AnswerBackKey();
  void Open();
  void Close(bool fast);
  void ShowSettingsPanel();
  void HideSettingsPanel();
  void ShowSwitches();
  void ReportChanges() const;

  bool _disabled = false;
  engine::Tween _panelAnimation;
  // When the fan was opened.
  bool _initialStateMusic = false, _initialStateFx = false;
  engine::Hold _taps, _boosterTaps, _hints;
};

}  // namespace game
