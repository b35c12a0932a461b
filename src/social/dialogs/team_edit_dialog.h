// Dialog in which the leader edits the team.
#pragma once

#include "ui/simple_dialog.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

class CreateTeamLevelSlider;
class CreateTeamTypeSlider;
class DescriptionInput;

// Opens in place of TeamInfoDialog. If the leader cancels, that dialog opens again.
class TeamEditDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override { OnFrame(); }  // fills in the form before it is first drawn
  void OnFrame() override;
  void OnDialogClosed() override;
  bool CanHandleBackButton() const override { return !_isSaving; }
  bool CanCloseOnBlackPanelTouch() const override { return !_isSaving; }

  void OnSaveClick();
  void OnCancelClick();

  engine::Link<engine::Node> LoadingIndicator;
  engine::Link<engine::Sprite> BadgeSpriteRenderer;
  engine::Link<engine::Label> TeamName;
  engine::Link<game::DescriptionInput> DescriptionInput;
  engine::Link<CreateTeamLevelSlider> LevelSlider;
  engine::Link<CreateTeamTypeSlider> TypeSlider;

 private:
  bool _isFilledIn = false;  // whether the form contains the team's data
  bool _isSaving = false, _isCancelled = false;
};

}  // namespace game
