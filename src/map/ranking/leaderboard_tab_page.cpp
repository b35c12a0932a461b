#include "map/ranking/leaderboard_tab_page.h"

#include "backend/network_helper.h"
#include "engine/fields.h"

namespace game {
namespace {
const engine::Register<TeamLeaderboardTabPage> teams{"TeamLeaderboardTabPage"};
const engine::Register<PlayersLeaderboardTabPage> players{"PlayersLeaderboardTabPage"};
}  // namespace

void LeaderboardTabPage::Describe(engine::Fields& fields) {
  fields("RowReference", RowReference);
  fields("CurrentVerticalScrollController", CurrentVerticalScrollController);
  fields("LoadingIcon", LoadingIcon);
  fields("NoInternetContainer", NoInternetContainer);
  fields("EmptyContainer", EmptyContainer);
}

void LeaderboardTabPage::Activate() {
  TabPage::Activate();
  UpdateLeaderboardScroll();
}

void LeaderboardTabPage::UpdateLeaderboardScroll() {
  const bool isEmpty = !ShowRows();
  const bool isOnline = NetworkHelper::IsThereConnection();
  LoadingIcon->SetActive(isEmpty && isOnline && IsLoadingData);
  NoInternetContainer->SetActive(isEmpty && !isOnline);
  EmptyContainer->SetActive(isEmpty && isOnline && !IsLoadingData);
}

void LeaderboardTabPage::UpdateLeaderboardScrollWithOrder(int orderChange) {
  const float y = ContentY();
  UpdateLeaderboardScroll();
  CurrentVerticalScrollController->SetLocalPos(y + RowHeight * float(orderChange));
}

}  // namespace game
