// Tab with the members of the player's team.
#pragma once

#include <memory>

#include "map/tab_page.h"
#include "social/page/friend_entry.h"
#include "ui/pooled_vertical_scroll_controller.h"

namespace game {

class MyTeamTab : public TabPage {
 public:
  void Describe(engine::Fields& fields) override;
  void Activate() override;
  void ResetView() override;

  // Rebuild the list of members. UpdateIfActive does so only if the tab is visible.
  void UpdateTeamMembers();
  void UpdateIfActive();
  void ShowTeamInfo();

  const engine::Template* FriendEntryPrefab = nullptr;
  engine::Link<VerticalScrollController> MembersScrollController;

 private:
  void CreateList();

  using MemberRows = PooledVerticalScrollController<FriendEntryData, FriendEntry>;
  std::unique_ptr<MemberRows> _rows;
};

}  // namespace game
