#include "social/dialogs/kick_user_dialog.h"

#include "engine/fields.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/texts.h"
#include "social/dialogs/tournament_warning.h"
#include "social/social_helper.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {
const engine::Register<KickUserDialog> registered{"KickUserDialog"};
}

void KickUserDialog::Describe(engine::Fields& fields) {
  SimpleDialog::Describe(fields);
  fields("KickMessage", KickMessage);
  fields("WarningContainer", WarningContainer);
  fields.Action("Kick", [this] { Kick(); });
}

void KickUserDialog::Show(int64_t userId, const std::string& nick) {
  auto* dialog = DialogManager::Instance()->ShowDialog<KickUserDialog>("SocialConfirmKickDialog");
  if (!dialog) return;
  dialog->_userId = userId;
  dialog->KickMessage->SetPlain(engine::Format(engine::Term("KickMemberQuestion"), nick));
}

void KickUserDialog::DialogCreated() {
  SimpleDialog::DialogCreated();
  WarningContainer->SetActive(TournamentWarning::IsTournamentRunning());
}

void KickUserDialog::Kick() {
  if (SocialHelper* hub = SocialHelper::Instance()) hub->KickMember(_userId);
  Close();
}

}  // namespace game
