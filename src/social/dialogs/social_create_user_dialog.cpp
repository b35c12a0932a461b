#include "social/dialogs/social_create_user_dialog.h"

#include "backend/network_helper.h"
#include "engine/fields.h"
#include "social/name_input.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "ui/toast_manager.h"

namespace game {
namespace {
const engine::Register<SocialCreateUserDialog> registered{"SocialCreateUserDialog"};
}

void SocialCreateUserDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("NickInputField", NickInputField);
  fields.Action("PostNick", [this] { PostNick(); });
}

void SocialCreateUserDialog::PlayedIn() { NickInputField->Open(); }

void SocialCreateUserDialog::PostNick() {
  const SocialHelper* hub = SocialHelper::Instance();
  if (!hub || !hub->CurrentSession || !NetworkHelper::IsThereConnection()) {
    ToastManager::ShowTerm("Error_Connection");
    return Close();
  }
  if (!NickInputField->Validate()) return;
  hub->CurrentSession->UserModule.RequestCreateUser(NickInputField->Name());
  Close();
}

}  // namespace game
