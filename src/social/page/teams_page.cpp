#include "social/page/teams_page.h"

#include <utility>

#include "backend/network_helper.h"
#include "engine/fields.h"
#include "map/ask_life_notification_icon.h"
#include "map/chat_help_notification_icon.h"
#include "map/map_manager.h"
#include "social/page/joined_container.h"
#include "social/page/not_joined_container.h"
#include "social/social_helper.h"
#include "social/social_session.h"
#include "ui/dialog_manager.h"
#include "ui/input_field.h"

namespace game {
namespace {

const engine::Register<TeamsPage> registered{"TeamsPage"};

// Positions of the badges on the button. They move up while the page is open.
constexpr engine::Vec3 BadgePosition{0.47f, 0.47f, 0}, OpenPageBadgePosition{0.47f, 0.9f, 0};

}  // namespace

void TeamsPage::Describe(engine::Fields& fields) {
  fields("CurrentAskLifeNotificationIcon", CurrentAskLifeNotificationIcon);
  fields("CurrentChatHelpNotificationIcon", CurrentChatHelpNotificationIcon);
}

void TeamsPage::OnStart() {
  HideBadges();
  MapManager::Instance()->CurrentContainerManager->PageWillBeActive.Subscribe(
      *this, [this](MapPage page) { OnPageWillBeActive(page); });
}

void TeamsPage::HideBadges() {
  if (CurrentAskLifeNotificationIcon) CurrentAskLifeNotificationIcon->UpdateCount(0);
  if (CurrentChatHelpNotificationIcon) CurrentChatHelpNotificationIcon->Hide();
}

void TeamsPage::Open() {
  if (const MapManager* map = MapManager::Instance()) map->CurrentContainerManager->ShowPage(MapPage::Social);
  if (DialogManager* dialogs = DialogManager::Instance()) dialogs->CloseAll();
}

// Called when the map slides to a page.
void TeamsPage::OnPageWillBeActive(MapPage page) {
  const bool wasOpen = _isOpen;
  _isOpen = page == MapPage::Social;
  const engine::Vec3 badgePosition = _isOpen ? OpenPageBadgePosition : BadgePosition;
  CurrentAskLifeNotificationIcon->Host().SetPosition(badgePosition);
  CurrentChatHelpNotificationIcon->Host().SetPosition(badgePosition);
  if (!_isOpen) ResetTabs();
  if (_isOpen && !wasOpen) UpdateMembers();
  SocialHelper& hub = *SocialHelper::Instance();
  if (!hub.CurrentSession) return;
  if (_isOpen) hub.CurrentSession->OnPageOpened();
  if (!hub.CurrentSession->IsConnected() && !NetworkHelper::IsThereConnection())
    hub.SwitchState(SocialState::NoConnection);
}

// Updates the list of members, who may have given lives while the page was closed.
void TeamsPage::UpdateMembers() {
  SocialHelper::Instance()->CurrentJoinedContainer->MyTeamTab->UpdateIfActive();
}

void TeamsPage::ResetTabs() {
  const SocialHelper& hub = *SocialHelper::Instance();
  for (const TabContainer* tabs : std::initializer_list<const TabContainer*>{
           hub.CurrentJoinedContainer.Get(), hub.CurrentNotJoinedContainer.Get()}) {
    if (!tabs->IsLive()) continue;
    TabPage& tab = *tabs->TabPages[size_t(tabs->SelectedTabIndex())];
    // Closes the keyboard, which is still open if the player's swipe has started on the text field itself.
    for (InputField* field : tab.Host().GetAllInChildren<InputField>()) field->Close();
    tab.ResetView();
  }
}

}  // namespace game
