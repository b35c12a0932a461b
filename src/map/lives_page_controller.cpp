#include "map/lives_page_controller.h"

#include "data/fast_properties_helper.h"
#include "data/inbox_dao.h"
#include "data/keys.h"
#include "data/life_status_helper.h"
#include "data/once_data_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "map/container_manager.h"
#include "map/inbox_tab.h"
#include "map/map_lives_display.h"
#include "map/map_manager.h"
#include "map/map_page_sizer.h"
#include "social/lives_inbox.h"
#include "social/page/joined_container.h"
#include "store/sales_data.h"

namespace game {
namespace {

const engine::Register<LivesPageController> registered{"LivesPageController"};

// Positions of the inbox badge on the button that opens the lives page. OpenBadgePosition: while this page is
// open.
constexpr engine::Vec3 BadgePosition{0.47f, 0.47f, 0}, OpenBadgePosition{0.47f, 1.09f, 0};

}  // namespace

void LivesPageController::Describe(engine::Fields& fields) {
  fields("CurrentContainerManager", CurrentContainerManager);
  fields("CurrentInboxTab", CurrentInboxTab);
  fields("LivesInboxContainer", LivesInboxContainer);
  fields("ConnectedLivesContainer", ConnectedLivesContainer);
  fields("NotConnectedLivesContainer", NotConnectedLivesContainer);
  fields("VideosContainer", VideosContainer);
  fields("PrizeCoinsText", PrizeCoinsText);
  // Also used by the button "Ask my team", because players ask for lives in the chat of their team.
  fields.Action("OnJoinClick", [] { MapManager::Instance()->OpenTeams(); });
  fields.Action("OnVideoClick", MapLivesDisplay::OfferVideo);
}

void LivesPageController::OnStart() {
  CurrentContainerManager->PageWillBeActive.Subscribe(*this,
                                                      [this](MapPage page) { OnPageWillBeActive(page); });
  MapPageSizer& sizer = *Host().GetInParents<MapPageSizer>();
  sizer.OnResize.Subscribe(*this, [this, &sizer](float) { FitPanels(sizer); });
  FitPanels(sizer);
  PrizeCoinsText->SetText(std::to_string(SalesData::TeamPrize->CostInCoins));
  Show();
}

// Scales the panels in the middle of the screen like the rest of the page, which shrinks if the screen isn't
// tall enough.
void LivesPageController::FitPanels(const MapPageSizer& sizer) {
  const engine::Vec3 scale = sizer.Containers.front()->Scale();
  for (const auto& panel : {ConnectedLivesContainer, NotConnectedLivesContainer, VideosContainer,
                            LivesInboxContainer->NoLivesContainer})
    panel->SetScale(scale);
}

void LivesPageController::OnPageWillBeActive(MapPage page) {
  CurrentInboxTab->Host().SetPosition(page == MapPage::Lives ? OpenBadgePosition : BadgePosition);
  if (page == MapPage::Lives) Show();
}

LivesPageController::PageState LivesPageController::ChooseState() {
  if (LifeStatusHelper::Instance()->IsManagedByRewardServer()) return PageState::Videos;
  if (InboxDAO::Instance()->GetCount() > 0 || FastPropertiesHelper::Instance()->IsInSocialTeam())
    return PageState::Inbox;
  if (OnceDataHelper::Instance()->IsCompleted(KeyHasJoinedTeam)) return PageState::Connected;
  return JoinedContainer::OwnTeam() ? PageState::Inbox : PageState::NotConnected;
}

void LivesPageController::Show() {
  const PageState state = ChooseState();
  ConnectedLivesContainer->SetActive(state == PageState::Connected);
  NotConnectedLivesContainer->SetActive(state == PageState::NotConnected);
  VideosContainer->SetActive(state == PageState::Videos);
  LivesInboxContainer->Host().SetActive(state == PageState::Inbox);
  LivesInboxContainer->UpdateScrollContent();
}

void LivesPageController::Refresh() {
  CurrentInboxTab->UpdateToCurrentCount();
  Show();
}

}  // namespace game
