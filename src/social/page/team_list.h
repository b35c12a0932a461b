// List of teams that can be joined, on the team page.
#pragma once

#include <memory>
#include <vector>

#include "engine/component.h"
#include "engine/object.h"
#include "social/page/team_entry.h"
#include "ui/pooled_vertical_scroll_controller.h"

namespace game {

// Shows teams in a list that was created from the template Kit/page_list.
class TeamList : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Shows the teams, scrolled to the top. `referral` is the same as in TeamEntryData.
  void Show(std::vector<SuggestedTeam> teams, JoinReason::JoinReferral referral);
  // Updates the buttons of all rows, for example after a team has rejected the player.
  void UpdateButtons();
  void ScrollToTop();

  const engine::Template* Row = nullptr;
  float RowHeight = 2;

 private:
  VerticalScrollController& List() const { return *Host().Get<VerticalScrollController>(); }
  void CreateRows();

  using TeamRows = PooledVerticalScrollController<TeamEntryData, TeamEntry>;
  std::unique_ptr<TeamRows> _rows;
};

}  // namespace game
