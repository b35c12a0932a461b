// Teams compete for the stars that their members win.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "events/tournament_event_manager.h"
#include "wire/team_tournament_messages.h"

namespace game {

// The settings of a tournament: the coins of the teams by their place, and how many members must share them
// at least. A place whose coins make no sense has none.
struct TtConfig {
  std::vector<int> rewards;
  int userRewardLimit = 0;
  bool IsReadable = false;
};

// The server puts the player's team into a group. When the tournament is over, each member takes a share of
// the team's coins; the result can be seen for another day.
class TeamTournamentEventManager : public TournamentEventManager {
 public:
  static constexpr int MinLevel = 21;             // the highest level won, at least
  static constexpr int AnnouncementTime = 90000;  // seconds; nobody joins later than that before the end
  static constexpr int AdditionalExtraTime = 86400;
  static constexpr bool MayHoldUnheardPrize = true;

  TeamTournamentEventManager() : TournamentEventManager(Teams) {}

  bool TryReset() override;
  bool KeepsItsPlace() const override {
    return TournamentEventManager::KeepsItsPlace() || MayHoldUnheardShare();
  }
  std::span<const EventReminder> Reminders() const override;
  static void InsertTempEvents();

  // The player has left a team that played, and is out of this tournament.
  bool IsUserDisabled() const { return _disabled == 1; }
  bool IsWaitingForClaim() const override;
  // When the day after the claim ends, Unix seconds; 0 before it begins.
  int64_t ExtraTime() const { return _extraTime; }
  // The icon is on the map.
  bool ShouldShowDisplayButton() const;
  bool ShouldShowClaimButton() const override;
  bool ShouldShowInfoPopup() const override { return _isInfoDue && ShouldShowDisplayButton(); }
  bool ShouldShowAnnouncementPopup() const override {
    return _isAnnouncementDue && _status <= StatusOpen && ShouldShowDisplayButton();
  }

  // What the server has said last is older than ten seconds.
  bool ShouldUpdateFromBackend() const;
  void UpdateFromBackend(const wire::TtStatusResponseMessage& response);
  // The teams of the group, the best one first, and the members of the player's team; none before the server
  // has told them.
  std::vector<wire::TtTeamInfo> Leaderboard;
  std::vector<wire::TtMemberInfo> MyTeam;
  // How many share the team's coins.
  int RewardedMemberCount = 0;
  TtConfig Config() const;
  bool ArePrizesKnown() const override { return Config().IsReadable; }

  // The player has left the team, and is out of the tournament if that is wanted.
  void LeaveTeam(bool disable);
  // Asks the server for the player's share and tells whether it may be paid out.
  void ClaimRewards(int rank, std::function<void(bool success)> onClaimed);
  // There is nothing to be claimed: the tournament is over for the player.
  void ContinueRewards(int rank);

 private:
  static const Kind Teams;
  std::vector<int64_t*> StoredFields() override { return {&_status, &_groupId, &_extraTime, &_disabled}; }
  bool IsInExtraTime() const;
  // The team may have played without this device hearing of it: the server is still to be asked how it ended.
  bool MayHoldUnheardShare() const;
  void StartExtraTime();
  void UpdateStateAsClaimed() override;
  void UpdateRanking(const wire::TtStatusResponseMessage& response, bool isClaimed);
  int RankOf(int64_t teamId) const;
  void UpdateTeam(int64_t teamId);

  int64_t _extraTime = 0, _disabled = 0;
  int64_t _lastUpdatedTimeFromBackend = 0;  // Unix seconds
};

}  // namespace game
