// Dialog that shows a team and its members, and lets the player join it.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "social/get_team_info_command.h"
#include "social/join_reason.h"
#include "social/page/friend_entry.h"
#include "social/suggested_team.h"
#include "ui/pooled_vertical_scroll_controller.h"
#include "ui/simple_dialog.h"

namespace game {

class TeamCard;

// Opens when the player chooses a team in a list or a leaderboard.
class TeamInfoJoinDialog : public SimpleDialog {
 public:
  // Opens the dialog. `referral`: where the team was found. `cached`: data that the game server has already
  // sent; without it, the dialog requests the data. `suggestedTeam`: see SocialHelper::JoinToTeam.
  static void ShowTeamInfoFromParent(int64_t teamId, JoinReason::JoinReferral referral,
                                     GetTeamInfoCommand::TeamInfo cached = {},
                                     std::optional<SuggestedTeam> suggestedTeam = {});

  void Describe(engine::Fields& fields) override;
  void PlayedIn() override { _isPlayedIn = true; }
  void OnFrame() override;
  void OnDialogClosed() override;

  void OnJoinClick();

  engine::Link<TeamCard> Card;
  engine::Link<engine::Node> LoadingIndicator;
  engine::Link<engine::Node> JoinButton, JoinButtonOff;  // one of them is shown
  const engine::Template* TeamEntryPrefab = nullptr;
  engine::Link<VerticalScrollController> TeamEntryScrollController;

 private:
  enum class PendingAction { None, Join, Change };

  void Load(GetTeamInfoCommand::TeamInfo cached);
  void ShowTeamInfo(const wire::TeamInfo& team);
  void ShowTeamInfoWithMembers(const GetTeamInfoCommand::TeamInfo& reply);
  void ShowMembers(const std::vector<wire::TeamMemberInfo>& members);
  void CreateList();
  const char* FindJoinError() const;
  void Join();

  int64_t _teamId = 0;
  JoinReason::JoinReferral _referral{};
  std::optional<SuggestedTeam> _teamEntry;
  std::optional<GetTeamInfoCommand::TeamInfo> _replyToShow;  // the response, until OnFrame shows it
  double _showAt = 0;                                        // earliest time for showing the response
  std::optional<wire::TeamInfo> _teamInfo;
  bool _isPlayedIn = false;
  PendingAction _actionAfterClose = PendingAction::None;
  using MemberRows = PooledVerticalScrollController<FriendEntryData, FriendEntry>;
  std::unique_ptr<MemberRows> _rows;
};

}  // namespace game
