// Teams that can be joined, as a list on the page of the teams.
#pragma once

#include <memory>
#include <vector>

#include "engine/component.h"
#include "engine/object.h"
#include "social/page/team_entry.h"
#include "ui/pooled_vertical_scroll_controller.h"

namespace game {

// Sits on a Kit/page_list.
class TeamList : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // From the first one on. `referral` as in TeamEntryData.
  void Show(std::vector<SuggestedTeam> teams, int referral);
  // Somebody has answered the player: the same rows, with the buttons that fit now.
  void UpdateButtons();
  void ScrollToTop();

  const engine::Template* Row = nullptr;
  float RowHeight = 2;

 private:
  VerticalScrollController& List() const { return *Host().Get<VerticalScrollController>(); }
  std::unique_ptr<PooledVerticalScrollController<TeamEntryData, TeamEntry>> _rows;
};

}  // namespace game
