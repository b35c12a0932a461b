// The bar below the board, with settings and boosters.
#pragma once

#include "board/abstract_tap_listener.h"
#include "engine/component.h"
#include "engine/hold.h"
#include "engine/per_run.h"
#include "engine/signal.h"
#include "engine/tween.h"

namespace game {

class BoosterManager;
class SpriteButton;

// The bar below the board. Its settings button opens a menu: a small fan of buttons for sounds, music and
// leaving the level. One instance per gameplay scene.
class SettingsPanel : public engine::Component, public engine::SingleInstance<SettingsPanel> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  // Whether the settings menu is open.
  bool Showing = false;
  // Opens or closes the settings menu. The back key also closes it.
  void SettingsClicked();
  void SoundButtonClicked();
  void MusicButtonClicked();
  // Raised with the new setting if the player has changed it in the menu and then closed the menu.
  static inline engine::Signal<bool> MusicChanged, FxChanged;
  // Asks the player whether to leave the level.
  void QuitButtonClicked();
  // Closes the settings menu if it is open. Hides the dark overlay immediately.
  void Hide();

  // The bottom panel consists of the settings button and the boosters. Disabling the settings also closes
  // their menu.
  void DisableSettings();
  void EnableSettings();
  void DisableBottomPanel();
  void EnableBottomPanel();

  // Null if there are no boosters below the board.
  engine::Link<BoosterManager> CurrentBoosterManager;
  // The settings button, and the buttons that fan out from it, starting with the outermost.
  engine::Link<SpriteButton> SettingButton;
  engine::Link<engine::Node> SettingsButton1, SettingsButton2, SettingsButton3, SettingsButtonsHolder;
  // Pictures that cover the buttons while music or sounds are off.
  engine::Link<engine::Node> DisabledImageMusic, DisabledImageSound;

 private:
  bool HandleBackKey();
  void Open();
  void Close();
  void ShowSettingsPanel();
  void HideSettingsPanel();
  void ShowSwitchStates();

  bool _disabled = false;
  engine::Tween _panelAnimation;
  // State of the settings when the menu was opened.
  bool _initialStateMusic = false, _initialStateFx = false;
  InputBlocker _inputBlocker;
  engine::Hold _hintBlocker;
};

}  // namespace game
