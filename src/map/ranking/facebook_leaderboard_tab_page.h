// The ranking of the player's friends.
#pragma once

#include <memory>
#include <vector>

#include "engine/node.h"
#include "engine/object.h"
#include "map/ranking/leaderboard_entries.h"
#include "map/tab_page.h"
#include "ui/pooled_vertical_scroll_controller.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

struct FacebookFriend;

// Shows the player and their Facebook friends. If the player isn't connected to Facebook, shows only their
// own row and an offer to connect.
class FacebookLeaderboardTabPage : public TabPage {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare() override;
  void Activate() override;

  // Requests the list of friends and their levels, once in the page's lifetime.
  void UpdateLeaderboardData();
  void UpdateLeaderboardScroll();
  // Updates the player's own row. Their team is only shown while the teams server is connected.
  void UpdateNotConnectedContainer();
  void OnConnectFBClick();

  const engine::Template* FriendEntryReference = nullptr;
  engine::Link<VerticalScrollController> ScrollController;
  engine::Link<engine::Node> ConnectedContainer, NotConnectedContainer;
  // The player's own row while they aren't connected to Facebook.
  engine::Link<engine::Label> NotConnectedYouText, NotConnectedTeamText, NotConnectedLevelText, CLScore;
  engine::Link<engine::Sprite> NotConnectedBadgeSpriteRenderer;
  engine::Link<engine::Node> CLContainer;

 private:
  using Data = LeaderboardScrollItemData<LeaderboardItemEntity>;

  void Show();
  void GetFacebookFriends();
  void RequestLevels(const std::vector<FacebookFriend>& friends);
  void OnFriendListReceived();

  std::unique_ptr<PooledVerticalScrollController<Data, FacebookLeaderboardEntry>> _rows;
  bool _leaderboardUpdated = false;
};

}  // namespace game
