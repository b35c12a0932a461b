#include "social/dialogs/team_edit_dialog.h"

#include "engine/fields.h"
#include "engine/label.h"
#include "engine/sprite.h"
#include "social/badges.h"
#include "social/page/create_team_sliders.h"
#include "social/page/description_input.h"
#include "social/page/joined_container.h"
#include "social/social_helper.h"
#include "social/team.h"
#include "ui/dialog_manager.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
const engine::Register<TeamEditDialog> registered{"TeamEditDialog"};
}

void TeamEditDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("LoadingIndicator", LoadingIndicator);
  fields("BadgeSpriteRenderer", BadgeSpriteRenderer);
  fields("TeamName", TeamName);
  fields("DescriptionInput", DescriptionInput);
  fields("LevelSlider", LevelSlider);
  fields("TypeSlider", TypeSlider);
  fields.Action("OnSaveClick", [this] { OnSaveClick(); });
  fields.Action("OnCancelClick", [this] { OnCancelClick(); });
}

// Fills in the form as soon as the team is known. The game may still be reconnecting when the dialog opens.
void TeamEditDialog::OnFrame() {
  if (_isFilledIn) return;
  const Team* team = JoinedContainer::OwnTeam();
  if (!team) return;
  _isFilledIn = true;
  TeamName->SetPlain(team->Name);
  BadgeSpriteRenderer->Picture = Badges::PictureOf(team->Badge);
  DescriptionInput->SetText(team->Desc);
  LevelSlider->Force(int(team->Level));
  TypeSlider->Force(team->Closed);
}

// Saves the changes. If the connection has been lost since the dialog opened, the request waits for a new
// one.
void TeamEditDialog::OnSaveClick() {
  if (!_isFilledIn) {  // the team is still unknown, because there is no connection
    ToastManager::ShowTerm("Error_Connection");
    return Close();
  }
  if (!DescriptionInput->Validate()) return;
  _isSaving = true;
  LoadingIndicator->SetActive(true);
  DescriptionInput->EnableInput(false);
  DisableColliders();
  SocialHelper& hub = *SocialHelper::Instance();
  hub.TeamEdited.Subscribe(*this, [this](bool) { CloseWhenInFront(); });  // EditTeamAction reports failures
  hub.EditTeamRequest(DescriptionInput->Text(), LevelSlider->Level(), TypeSlider->IsClosed());
}

void TeamEditDialog::OnCancelClick() {
  _isCancelled = true;
  Close();
}

void TeamEditDialog::OnDialogClosed() {
  if (_isCancelled) DialogManager::Instance()->ShowDialog("SocialTeamInfoDialog");
  SimpleDialog::OnDialogClosed();
}

}  // namespace game
