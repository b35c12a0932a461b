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

namespace game {
namespace {

const engine::Register<TeamsPage> registered{"TeamsPage"};

constexpr int PageIndex = 1;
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
  if (const MapManager* map = MapManager::Instance())
    map->CurrentContainerManager->SlideToPosition(PageIndex);
  if (DialogManager* dialogs = DialogManager::Instance()) dialogs->CloseAll();
}

void TeamsPage::OnPageWillBeActive(MapPage page) {
  const bool wasOpen = std::exchange(_isOpen, page == MapPage::Social);
  const engine::Vec3 position = page == MapPage::Social ? OpenPageBadgePosition : BadgePosition;
  CurrentAskLifeNotificationIcon->Host().SetPosition(position);
  CurrentChatHelpNotificationIcon->Host().SetPosition(position);
  SocialHelper& hub = *SocialHelper::Instance();
  if (page != MapPage::Social) {
    for (TabContainer* tabs : std::initializer_list<TabContainer*>{hub.CurrentJoinedContainer.Get(),
                                                                   hub.CurrentNotJoinedContainer.Get()})
      if (tabs && tabs->IsLive()) tabs->TabPages[size_t(tabs->SelectedTabIndex())]->ResetView();
  } else if (JoinedContainer* team = hub.CurrentJoinedContainer.Get(); !wasOpen && team && team->MyTeamTab) {
    team->MyTeamTab->UpdateIfActive();  // members may have given lives in the meantime
  }
  if (hub.CurrentSession && page == MapPage::Social) hub.CurrentSession->OnPageOpened();
  if (hub.CurrentSession && !hub.CurrentSession->IsConnected() && !NetworkHelper::IsThereConnection())
    hub.SwitchState(SocialState::NoConnection);
}

}  // namespace game
