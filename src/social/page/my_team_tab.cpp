#include "social/page/my_team_tab.h"

#include <utility>

#include "data/tessary_date_time.h"
#include "data/user_id_helper.h"
#include "engine/fields.h"
#include "social/page/joined_container.h"
#include "social/team.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

const engine::Register<MyTeamTab> registered{"MyTeamTab"};

constexpr int RowsInPool = 15, VisibleRows = 17;
constexpr float RowHeight = 1.65f, RowScale = 1, FirstRow = 1, ScrollOffset = 3;

FriendEntryData RowOf(const SocialUser& member, const Team& team) {
  const int64_t player = UserIdHelper::Instance()->UserId;
  const bool isLeader = member.Id == team.Manager;
  return {.Nick = member.Nick,
          .UserId = member.Id,
          .MaxLevelReached = member.MaxLevelReached,
          .HelpWeek = member.HelpWeek,
          .HelpCount = member.HelpWeek < TessaryDateTime::GetServerWeek() ? 0 : member.HelpCount,
          .CLScore = member.CLScore,
          .IsManagerOfTeam = isLeader,
          .IsCurrentUser = member.Id == player,
          .CanBeKicked = !isLeader && player == team.Manager};
}

}  // namespace

void MyTeamTab::Describe(engine::Fields& fields) {
  fields("FriendEntryPrefab", FriendEntryPrefab);
  fields("MembersScrollController", MembersScrollController);
  fields.Action("ShowTeamInfo", [this] { ShowTeamInfo(); });
}

void MyTeamTab::Activate() {
  TabPage::Activate();
  UpdateTeamMembers();
}

void MyTeamTab::ResetView() { MembersScrollController->ScrollToTop(); }

void MyTeamTab::UpdateIfActive() {
  if (IsLive()) UpdateTeamMembers();
}

void MyTeamTab::UpdateTeamMembers() {
  const Team* team = JoinedContainer::OwnTeam();
  if (!team) return;
  std::vector<FriendEntryData> members;
  for (const auto& [id, member] : team->Members) members.push_back(RowOf(member, *team));
  FriendEntryData::Rank(members);
  if (!_rows) CreateList();
  MembersScrollController->SetContentSize(RowHeight * float(members.size()) + FirstRow, true);
  _rows->UpdateDataProvider(std::move(members));
}

void MyTeamTab::CreateList() {
  _rows = std::make_unique<MemberRows>(*MembersScrollController, *FriendEntryPrefab, RowsInPool, RowScale);
  _rows->SetScrollParameters(VisibleRows, RowHeight, FirstRow, ScrollOffset);
}

void MyTeamTab::ShowTeamInfo() { DialogManager::Instance()->ShowDialog("SocialTeamInfoDialog"); }

}  // namespace game
