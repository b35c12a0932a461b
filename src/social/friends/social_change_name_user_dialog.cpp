#include "social/friends/social_change_name_user_dialog.h"

#include "analytics/event_sender.h"
#include "backend/backend_caller.h"
#include "backend/network_helper.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/guard.h"
#include "engine/label.h"
#include "engine/tween.h"
#include "shell/log_manager.h"
#include "social/name_input.h"
#include "social/nickname_commands.h"
#include "ui/dialog_manager.h"
#include "ui/result_dialog.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<SocialChangeNameUserDialog> registered{"SocialChangeNameUserDialog"};

constexpr engine::Vec3 ToastPosition{0, -0.5f, 0};
constexpr float ShrinkTime = 0.15f, GrowTime = 0.3f;

// Stores the name. Called even if the dialog has been closed, because the server has already changed the
// name.
void StoreNickname(const std::string& name) {
  UserIdHelper& player = *UserIdHelper::Instance();
  LogManager::Debug(LogTags::NameChange, "Nickname changed successfully!");
  EventSender::SendChangeNameEvent(player.NickName(), name);
  player.UpdateNickName(name);
}

}  // namespace

void SocialChangeNameUserDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("NickInputField", NickInputField);
  fields("DescriptionText", DescriptionText);
  fields("NewNickNameText", NewNickNameText);
  fields("ChangeNameTitle", ChangeNameTitle);
  fields("AreYouSureTitle", AreYouSureTitle);
  fields("EnterNameContainer", EnterNameContainer);
  fields("AreYouSureContainer", AreYouSureContainer);
  fields("ContinueButtonContainer", ContinueButtonContainer);
  fields("YesButtonContainer", YesButtonContainer);
  fields("EnabledYesButton", EnabledYesButton);
  fields("DisabledYesButton", DisabledYesButton);
  fields("LoadingIndicator", LoadingIndicator);
  fields("SuccesDialog", SuccesDialog);
  fields("FailedDialog", FailedDialog);
  fields("FailedMessage", FailedMessage);
  fields.Action("PostNick", [this] { PostNick(); });
  fields.Action("ChangeNickName", [this] { ChangeNickName(); });
  fields.Action("Close", [this] { Close(); });
}

void SocialChangeNameUserDialog::PlayedIn() {
  if (EnterNameContainer->ActiveSelf()) NickInputField->Open();
}

// --- Entering the name ---

// Called when the player has entered the name. Nothing is sent before they have entered it twice and
// confirmed it.
void SocialChangeNameUserDialog::PostNick() {
  const std::string name = NickInputField->Name();
  if (_newNickName.empty()) {
    if (!NickInputField->Validate()) return;
    _newNickName = name;
    ShowPrompt("EnterNewNameAgain");
  } else if (name != _newNickName) {
    ToastManager::ShowTerm("ChangeNameSame", ToastPosition);
    _newNickName.clear();
    ShowPrompt("EnterNewName");
  } else {
    ShowConfirmation();
  }
}

// Empties the input field, opens it again if the return key has closed it, and replaces the text above it.
void SocialChangeNameUserDialog::ShowPrompt(const char* term) {
  NickInputField->Clear();
  NickInputField->Open();
  engine::Sequence change(*this);
  change.Append(engine::ScaleTo(DescriptionText->Host(), 0, ShrinkTime));
  change.AppendCallback([this, term] { DescriptionText->SetTerm(term); });
  change.Append(engine::ScaleTo(DescriptionText->Host(), 1, ShrinkTime).SetEase(engine::Ease::OutBack));
}

// Replaces the input field by the question whether the player really wants the new name.
void SocialChangeNameUserDialog::ShowConfirmation() {
  NickInputField->EnableInput(false);
  NewNickNameText->SetPlain(_newNickName);
  engine::Sequence change(*this);
  change.Append(engine::ScaleTo(*EnterNameContainer, 0, ShrinkTime));
  change.AppendCallback([this] {
    for (const auto& node : {EnterNameContainer, ChangeNameTitle, ContinueButtonContainer})
      node->SetActive(false);
    for (const auto& node : {AreYouSureContainer, AreYouSureTitle, YesButtonContainer}) node->SetActive(true);
    AreYouSureContainer->SetScale(0);
  });
  change.Append(engine::ScaleTo(*AreYouSureContainer, 1, GrowTime).SetEase(engine::Ease::OutBack));
}

// --- Changing the name ---

void SocialChangeNameUserDialog::ChangeNickName() {
  if (!NetworkHelper::IsThereConnection()) return ToastManager::ShowTerm("Error_Connection", ToastPosition);
  LogManager::Debug(LogTags::NameChange, "Changing nickname: {0} -> {1}",
                    UserIdHelper::Instance()->NickName(), _newNickName);
  DisableColliders();
  EnabledYesButton->SetActive(false);
  DisabledYesButton->SetActive(true);
  LoadingIndicator->SetActive(true);
  const auto onComplete = [self = engine::Ref(*this), name = _newNickName](int error) {
    OnResponse(self, name, error);
  };
  BackendCaller::Send<ChangeNicknameCommand>(_newNickName, onComplete);
}

// Stores the new name and shows the result, even if storing has failed. `dialog` is null if it has been
// closed in the meantime.
void SocialChangeNameUserDialog::OnResponse(engine::Ref<SocialChangeNameUserDialog> dialog,
                                            const std::string& name, int error) {
  const auto store = [&] {
    if (error == 0) StoreNickname(name);
  };
  const auto showResult = [&] {
    if (dialog) dialog->PlayResultDialog(error);
  };
  engine::RunAllGuarded("ChangeNickName", {store, showResult});
}

void SocialChangeNameUserDialog::PlayResultDialog(int error) {
  _isChanged = error == 0;
  const bool canTryAgain = error == ChangeNicknameCommand::NotNow;
  if (!_isChanged && !canTryAgain) FailedMessage->SetTerm("ChangeNameUsed");
  ResultDialog& result = _isChanged ? *SuccesDialog : *FailedDialog;
  EnableColliders();
  result.DialogCreated();
  result.PlayDialogInAnimation();
}

// After a successful change, the settings close as well, because there is nothing more to do there.
void SocialChangeNameUserDialog::OnDialogClosed() {
  SimpleDialog::OnDialogClosed();
  if (_isChanged) DialogManager::Instance()->ClearStackWithoutAnimation();
}

}  // namespace game
