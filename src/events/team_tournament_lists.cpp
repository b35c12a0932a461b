#include "events/team_tournament_lists.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "data/inventory_item_type.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "engine/label.h"
#include "events/team_tournament_event_manager.h"
#include "map/tab_button.h"
#include "shell/log_manager.h"
#include "social/page/joined_container.h"
#include "social/team.h"
#include "ui/reward_cell.h"

namespace game {
namespace {

const engine::Register<TeamTournamentLists> registered{"TeamTournamentLists"};

constexpr float RowHeight = 1.4f, SeparatorHeight = 0.8f, BottomPadding = 0.2f;
constexpr float RowScale = 0.86f;
constexpr int RewardedRanks = 5;

// Number of rows that are created in advance, number of rows that are shown at a time, and how far a row
// scrolls out of view before it is removed.
constexpr int PooledRowCount = 10, VisibleRowCount = 13;
constexpr float TeamRemovalDistance = 3, MemberRemovalDistance = 1;

// Divides the team's coins by the number of members, and rounds up to a multiple of ten.
int ShareOf(int reward, int members) { return members > 0 ? (reward / members + 9) / 10 * 10 : 0; }

// Returns the id of the team's leader, or 0 if the teams server hasn't sent the team yet.
int64_t LeaderId() {
  const Team* team = JoinedContainer::OwnTeam();
  return team ? team->Manager : 0;
}

float HeightOf(const std::vector<TeamTournamentPlayerEntryData>& rows) {
  float height = BottomPadding;
  for (const auto& row : rows) height += row.Height;
  return height;
}

}  // namespace

void TeamTournamentLists::Describe(engine::Fields& fields) {
  fields("TeamScrollController", TeamScrollController);
  fields("PlayerScrollController", PlayerScrollController);
  fields("TeamEntryTemplate", TeamEntryTemplate);
  fields("PlayerEntryTemplate", PlayerEntryTemplate);
  fields("SeparatorTemplate", SeparatorTemplate);
  fields("Tabs", Tabs);
  fields("TabLists", TabLists);
  fields("RankText", RankText);
  fields("NoRewardText", NoRewardText);
  fields("Prize", Prize);
}

void TeamTournamentLists::OnCreated() {
  for (size_t i = 0; i < Tabs.size(); ++i) Tabs[i]->OnClick = [this, i] { OnTabClicked(i); };
  _teams = std::make_unique<decltype(_teams)::element_type>(*TeamScrollController, *TeamEntryTemplate,
                                                            PooledRowCount, RowScale);
  _teams->SetScrollParameters(VisibleRowCount, RowHeight, RowHeight / 2, TeamRemovalDistance);
  // There is at most one separator.
  _members = std::make_unique<decltype(_members)::element_type>(
      *PlayerScrollController, std::vector{SeparatorTemplate, PlayerEntryTemplate},
      std::vector{1, PooledRowCount}, RowScale);
  _members->SetScrollParameters(VisibleRowCount, MemberRemovalDistance);
}

void TeamTournamentLists::OnTabClicked(size_t index) {
  for (size_t i = 0; i < Tabs.size(); ++i) {
    Tabs[i]->Select(i == index, true);
    TabLists[i]->SetActive(i == index);
  }
}

bool TeamTournamentLists::Build(const TeamTournamentEventManager& event) {
  if (event.Leaderboard.empty() || event.MyTeam.empty()) return false;
  BuildTeams(event);
  BuildMembers(event);
  ShowResult(event.IsUserDisabled());
  return true;
}

void TeamTournamentLists::BuildTeams(const TeamTournamentEventManager& event) {
  const std::vector<int> rewards = event.Config().rewards;
  _teamRank = _userReward = 0;
  std::vector<TeamTournamentTeamEntryData> rows;
  for (const wire::TtTeamInfo& team : event.Leaderboard) {
    const bool isOwn = team.teamId == UserIdHelper::Instance()->TeamId();
    const int rank = int(rows.size()) + 1;
    const int reward = rank <= int(rewards.size()) ? rewards[size_t(rank - 1)] : 0;
    rows.push_back({team.teamName.value_or(""), team.teamBadge.value_or(""), team.teamId, isOwn, rank,
                    team.starCount, reward});
    if (!isOwn) continue;
    _teamRank = rank;
    _userReward = ShareOf(reward, event.RewardedMemberCount);
    LogManager::Debug(LogTags::Events, "TeamTournament Team total star count: {0} - Team rank: {1}",
                      team.starCount, _teamRank);
  }
  TeamScrollController->SetContentSize(float(rows.size()) * RowHeight + BottomPadding, false);
  _teams->UpdateDataProvider(std::move(rows));
}

// Members are sorted by their stars first. So the separator, which stands above the first member who is
// excluded from the prize, can also have other members below it.
void TeamTournamentLists::BuildMembers(const TeamTournamentEventManager& event) {
  std::vector<wire::TtMemberInfo> members = event.MyTeam;
  std::ranges::stable_sort(
      members, {}, [](const auto& member) { return std::pair(-int64_t(member.progress), member.disabled); });
  const int64_t leader = LeaderId();
  std::vector<TeamTournamentPlayerEntryData> rows;
  int rank = 0;
  bool hasSeparator = false;
  for (const wire::TtMemberInfo& member : members) {
    if (member.disabled == 1 && !hasSeparator) {
      rows.push_back({{TeamTournamentPlayerEntryData::Separator, SeparatorHeight}});
      hasSeparator = true;
    }
    const bool isOwn = member.id == UserIdHelper::Instance()->UserId, isLeader = member.id == leader;
    rows.push_back({{TeamTournamentPlayerEntryData::Member, RowHeight},
                    member.nick.value_or(""),
                    isOwn,
                    isLeader,
                    ++rank,
                    member.progress,
                    member.id});
    if (isOwn)
      LogManager::Debug(LogTags::Events, "TeamTournament Current user star count: {0}", member.progress);
  }
  PlayerScrollController->SetContentSize(HeightOf(rows), false);
  _members->UpdateDataProvider(std::move(rows));
}

// Shows the team's place and the player's share of the prize. `isDisabled`: the player is excluded from the
// tournament and gets nothing.
void TeamTournamentLists::ShowResult(bool isDisabled) {
  const bool wins = _userReward > 0 && !isDisabled;
  RankText->SetText("# " + std::to_string(_teamRank));
  NoRewardText->SetActive(!wins);
  Prize->Host().SetActive(wins);
  Prize->Show({InventoryItemType::Coins, _userReward}, std::min(_teamRank, RewardedRanks));
}

}  // namespace game
