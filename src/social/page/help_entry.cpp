#include "social/page/help_entry.h"

#include <algorithm>

#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "engine/node.h"
#include "map/map_ui_animation_controller.h"
#include "shell/log_manager.h"
#include "social/page/joined_container.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "ui/toast_manager.h"

namespace game {
namespace {

const engine::Register<HelpEntry> registered{"HelpEntry"};

bool IsOwn(const LifeRequest& request) { return request.FromId == UserIdHelper::Instance()->UserId; }

}  // namespace

void HelpEntry::Describe(engine::Fields& fields) {
  ChatEntry::Describe(fields);
  fields("HelpButton", HelpButton);
  fields("HelpButtonActive", HelpButtonActive);
  fields("HelpButtonDisabled", HelpButtonDisabled);
  fields("HelpCountsText", HelpCountsText);
  fields("BarSegments", BarSegments);
  fields.Action("HelpClicked", [this] { HelpClicked(); });
  fields.Action("DisabledHelpClick", [this] { DisabledHelpClick(); });
}

bool HelpEntry::CanBeHelped(const ChatRow& row) {
  const LifeRequest& request = row.Message->LifeRequest;
  return !row.HelpSent && !request.IsCompleted() && !IsOwn(request) &&
         std::ranges::find(request.Helpers, UserIdHelper::Instance()->UserId) == request.Helpers.end();
}

void HelpEntry::Prepare(const std::shared_ptr<ChatRow>& row) {
  _row = row;
  const LifeRequest& request = row->Message->LifeRequest;
  Sender->SetPlain(request.Nick.empty() ? JoinedContainer::NickOf(request.FromId) : request.Nick);
  const int helps = std::clamp(request.HelpsCount, 0, int(BarSegments.size()));
  HelpCountsText->SetText(engine::Format("{0}/{1}", helps, BarSegments.size()));
  for (size_t i = 0; i < BarSegments.size(); ++i) BarSegments[i]->SetActive(i < size_t(helps));
  HelpButton->SetActive(!IsOwn(request));
  UpdateButton();
}

void HelpEntry::UpdateButton() {
  const bool active = CanBeHelped(*_row);
  HelpButtonActive->SetActive(active);
  HelpButtonDisabled->SetActive(!active);
}

// Gives a life to the teammate, and disables the button.
void HelpEntry::HelpClicked() {
  const int64_t teammateId = _row->Message->LifeRequest.FromId;
  _row->HelpSent = true;
  UpdateButton();
  LogManager::Debug(LogTags::HelpEntry, "User tried to help.");
  SocialHelper::Instance()->CurrentSession->TeamModule.RequestHelpUser(teammateId);
  const auto enableAgain = [row = _row] {
    row->HelpSent = false;
    if (row->Node) row->Node->Get<HelpEntry>()->UpdateButton();
  };
  // MapUIAnimationController lets the earned coins fly from the help button. If the server responds that the
  // player can't help yet, it calls `enableAgain` instead.
  const std::string key = "LifeReq" + std::to_string(teammateId);
  MapUIAnimationController::Instance()->PositionDictionary[key] = {HelpButton.Get(), enableAgain};
}

void HelpEntry::DisabledHelpClick() { ToastManager::ShowTerm("Error_AlreadyHelped"); }

}  // namespace game
