#include "play/settings_panel.h"

#include "board/hint_manager.h"
#include "board/level.h"
#include "board/level_builder.h"
#include "data/user_settings.h"
#include "engine/fields.h"
#include "engine/node.h"
#include "play/black_panel.h"
#include "play/booster_manager.h"
#include "shell/camera_helper.h"
#include "ui/dialog_library.h"
#include "ui/dialog_manager.h"
#include "ui/sprite_button.h"
#include "ui/sprite_button_listener.h"

namespace game {
namespace {

const engine::Register<SettingsPanel> registered{"SettingsPanel"};

// How far off the left edge of the screen the settings buttons are before they slide in, and after they have
// slid out, in world units.
constexpr float SlideInDistance = 1.7f, SlideOutDistance = 1.9f;
constexpr float ClosedAngle = 60;
constexpr bool KeepColor = false;  // for DisableButton and DisableButtons: the buttons don't get darker

bool IsMusicOn() { return UserSettings::Instance()->IsMusicEnabled(); }
bool IsFxOn() { return UserSettings::Instance()->IsFxEnabled(); }

// Slides a settings button into its place from `distance` units further left. The greater the distance, the
// later the button arrives.
void SlideIn(engine::Sequence& sequence, engine::Node& button, float distance) {
  button.SetPosition(engine::Vec2(-distance, button.Position().y));
  sequence.Join(engine::MoveToX(button, 0, distance * 0.15f + 0.3f));
}

}  // namespace

void SettingsPanel::Describe(engine::Fields& fields) {
  fields("CurrentBoosterManager", CurrentBoosterManager);
  fields("SettingButton", SettingButton);
  fields("SettingsButton1", SettingsButton1);
  fields("SettingsButton2", SettingsButton2);
  fields("SettingsButton3", SettingsButton3);
  fields("SettingsButtonsHolder", SettingsButtonsHolder);
  fields("DisabledImageMusic", DisabledImageMusic);
  fields("DisabledImageSound", DisabledImageSound);
  fields.Action("SettingsClicked", [this] { SettingsClicked(); });
  fields.Action("SoundButtonClicked", [this] { SoundButtonClicked(); });
  fields.Action("MusicButtonClicked", [this] { MusicButtonClicked(); });
  fields.Action("QuitButtonClicked", [this] { QuitButtonClicked(); });
}

// --- The back key ---

void SettingsPanel::OnStart() {
  SpriteButtonListener* buttons = SpriteButtonListener::Instance();
  if (!buttons) return;
  buttons->BackKey.IsDisabled = [] {
    const Level* level = LevelBuilder::ActiveLevel();
    return level && level->IsGoalsCompleted();  // the level has been won
  };
  buttons->BackKey.OnPressed = [self = engine::Ref(*this)] { return self && self->HandleBackKey(); };
}

// Called when the back key is pressed. Closes the settings menu and cancels the selection of a booster.
// Returns false if no booster was selected; QuitDialog then opens. If the level has ended, does nothing and
// returns true.
bool SettingsPanel::HandleBackKey() {
  const Level* level = LevelBuilder::ActiveLevel();
  if (level && (level->MovesLeft() <= 0 || level->LevelWon())) return true;
  if (Showing) SettingsClicked();
  return CurrentBoosterManager && CurrentBoosterManager->CancelSelection();
}

// --- Opening and closing ---

void SettingsPanel::SettingsClicked() {
  const Level* level = LevelBuilder::ActiveLevel();
  if (level && level->IsGoalsCompleted()) return;
  if (Showing)
    Close();
  else if (!_disabled)
    Open();
}

void SettingsPanel::Open() {
  Showing = true;
  if (auto* hints = HintManager::Instance()) _hintBlocker = hints->DisableHints();
  _inputBlocker = BlockInput();
  if (CurrentBoosterManager) CurrentBoosterManager->DisableButtons(KeepColor);
  BlackPanel::Instance()->ShowPanel();
  _initialStateMusic = IsMusicOn();
  _initialStateFx = IsFxOn();
  ShowSwitchStates();
  ShowSettingsPanel();
}

void SettingsPanel::Close() {
  Showing = false;
  BlackPanel::Instance()->HidePanel();
  HideSettingsPanel();
  _hintBlocker.Release();
  _inputBlocker = {};
  if (CurrentBoosterManager) CurrentBoosterManager->EnableButtons();
  if (IsMusicOn() != _initialStateMusic) MusicChanged(IsMusicOn());
  if (IsFxOn() != _initialStateFx) FxChanged(IsFxOn());
}

void SettingsPanel::Hide() {
  if (Showing) Close();
  BlackPanel::Instance()->HidePanelFast();  // even if the menu is already closing
}

void SettingsPanel::ShowSettingsPanel() {
  _panelAnimation.Kill(true);
  engine::Node& holder = *SettingsButtonsHolder;
  holder.SetActive(true);
  const engine::Vec3 position = holder.WorldPosition();
  holder.SetWorldPosition({CameraHelper->Left.x - SlideInDistance, position.y, position.z});
  holder.SetAngle(ClosedAngle);
  engine::Sequence open(*this);
  open.Append(engine::MoveToX(holder, 0, 0.3f)).Join(engine::RotateTo(holder, 0, 0.3f));
  SlideIn(open, *SettingsButton1, 1.5f);  // the outermost button arrives last
  SlideIn(open, *SettingsButton2, 1);
  SlideIn(open, *SettingsButton3, 0);
  _panelAnimation = open;
}

void SettingsPanel::HideSettingsPanel() {
  _panelAnimation.Kill(true);
  engine::Node& holder = *SettingsButtonsHolder;
  const engine::Vec3 outside = holder.Parent()->ToLocal({CameraHelper->Left.x - SlideOutDistance, 0, 0});
  engine::Sequence close(*this);
  close.Append(engine::MoveToX(holder, outside.x, 0.5f));
  close.Join(engine::RotateTo(holder, ClosedAngle, 0.4f));
  close.InsertCallback(0.3f, [&holder] { holder.SetActive(false); });  // all buttons have left the screen
  _panelAnimation = close;
}

// --- Settings buttons ---

void SettingsPanel::ShowSwitchStates() {
  DisabledImageMusic->SetActive(!IsMusicOn());
  DisabledImageSound->SetActive(!IsFxOn());
}

void SettingsPanel::SoundButtonClicked() {
  UserSettings::Instance()->SetFxEnabled(!IsFxOn());
  ShowSwitchStates();
}

void SettingsPanel::MusicButtonClicked() {
  UserSettings::Instance()->SetMusicEnabled(!IsMusicOn());
  ShowSwitchStates();
}

void SettingsPanel::QuitButtonClicked() {
  Hide();
  if (auto* library = DialogLibrary::Instance()) library->ShowDialogBackgroundFast();
  DialogManager::Instance()->ShowDialog("QuitDialog", {.ShowDarkBackground = false});
}

// --- Enabling and disabling the buttons ---

void SettingsPanel::DisableSettings() {
  if (Showing) Close();
  SettingButton->DisableButton(KeepColor);
  _disabled = true;
}

void SettingsPanel::EnableSettings() {
  SettingButton->EnableButton();
  _disabled = false;
}

void SettingsPanel::DisableBottomPanel() {
  DisableSettings();
  if (CurrentBoosterManager) CurrentBoosterManager->DisableButtons(KeepColor);
}

void SettingsPanel::EnableBottomPanel() {
  EnableSettings();
  if (CurrentBoosterManager) CurrentBoosterManager->EnableButtons();
}

}  // namespace game
