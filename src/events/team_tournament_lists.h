// The two rankings of the team tournament: the teams of the group, and the members of the player's team.
#pragma once

#include <memory>
#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "events/team_tournament_entries.h"
#include "ui/pooled_vertical_scroll_controller.h"

namespace engine {
class Template;
}

namespace game {

class RewardCell;
class TabButton;
class TeamTournamentEventManager;

// Shows the rankings of teams and of team members on two tabs, and a panel with the player's result.
class TeamTournamentLists : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;

  // Shows both rankings and the player's result. Returns false if the event has no data for them yet.
  bool Build(const TeamTournamentEventManager& event);
  // Place of the player's team, starting at 1, and the player's share of the team's coins; 0 if there is
  // none.
  int TeamRank() const { return _teamRank; }
  int UserReward() const { return _userReward; }

  engine::Link<VerticalScrollController> TeamScrollController, PlayerScrollController;
  const engine::Template* TeamEntryTemplate = nullptr;
  const engine::Template* PlayerEntryTemplate = nullptr;
  const engine::Template* SeparatorTemplate = nullptr;
  std::vector<engine::Link<TabButton>> Tabs;
  std::vector<engine::Link<engine::Node>> TabLists;  // one for each tab
  engine::Link<engine::Label> RankText;
  engine::Link<engine::Node> NoRewardText;
  engine::Link<RewardCell> Prize;

 private:
  void OnTabClicked(size_t index);
  void BuildTeams(const TeamTournamentEventManager& event);
  void BuildMembers(const TeamTournamentEventManager& event);
  void ShowResult(bool isDisabled);

  int _teamRank = 0, _userReward = 0;
  std::unique_ptr<PooledVerticalScrollController<TeamTournamentTeamEntryData, TeamTournamentTeamEntry>>
      _teams;
  std::unique_ptr<MultipleHeightPooledVSC<TeamTournamentPlayerEntryData, TeamTournamentPlayerEntry>> _members;
};

}  // namespace game
