// The team tournament, in which teams compete for the stars that their members win.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "events/tournament_event_manager.h"
#include "wire/team_tournament_messages.h"

namespace game {

// Settings of a tournament. `rewards`: coins for the team in each place, with 0 for invalid amounts.
// `userRewardLimit`: minimum divisor when the team's coins are split among its members.
struct TeamTournamentConfig {
  std::vector<int> rewards;
  int userRewardLimit = 0;
  bool IsValid = false;
};

// Manages the team tournament. The server puts the player's team into a group. After the end, each member
// claims a share of the team's coins. The result stays visible for another day.
class TeamTournamentEventManager : public TournamentEventManager {
 public:
  static constexpr int MinLevel = 21;             // the player must have won this level
  static constexpr int AnnouncementTime = 90000;  // nobody can join in these last seconds
  static constexpr int AdditionalExtraTime = 86400;
  static constexpr bool CanWinUnnoticed = true;

  TeamTournamentEventManager() : TournamentEventManager(TeamTournamentKind) {}

  bool TryReset() override;
  bool ShouldStayActive() const override {
    return TournamentEventManager::ShouldStayActive() || MayHaveJoinedUnnoticed();
  }
  std::span<const EventReminder> Reminders() const override;
  static void InsertTempEvents();

  // Whether the player is excluded from this tournament, because they have left a team that was taking part.
  bool IsUserDisabled() const { return _disabled == 1; }
  bool IsWaitingForClaim() const override;
  // Time at which the result disappears from the map: a day after the claim, in Unix seconds. 0 before the
  // claim.
  int64_t ExtraTime() const { return _extraTime; }
  // Whether the icon is visible on the map.
  bool ShouldShowDisplayButton() const;
  bool ShouldShowClaimButton() const override;
  bool ShouldShowInfoPopup() const override { return _isInfoDue && ShouldShowDisplayButton(); }
  bool ShouldShowAnnouncementPopup() const override {
    return _isAnnouncementDue && _status <= StatusOpen && ShouldShowDisplayButton();
  }

  // Whether the server's last response is older than ten seconds.
  bool ShouldUpdateFromBackend() const;
  void UpdateFromBackend(const wire::TtStatusResponseMessage& response);
  // The teams of the group, best first, and the members of the player's team. Empty until the server has sent
  // them.
  std::vector<wire::TtTeamInfo> Leaderboard;
  std::vector<wire::TtMemberInfo> MyTeam;
  // Number by which the team's coins are divided to get each member's share.
  int RewardedMemberCount = 0;
  TeamTournamentConfig Config() const;
  bool ArePrizesKnown() const override { return Config().IsValid; }

  // Called when the player has left the team. `disable`: whether they are excluded from the tournament.
  void LeaveTeam(bool disable);
  // Claims the player's share of the prize. `success`: whether the share may be paid out.
  void ClaimRewards(int rank, std::function<void(bool success)> onClaimed);
  // Ends the tournament for a player who gets no share of the prize.
  void ContinueRewards(int rank);

 private:
  static const Kind TeamTournamentKind;
  std::vector<int64_t*> StoredFields() override { return {&_status, &_groupId, &_extraTime, &_disabled}; }
  bool IsInExtraTime() const;
  // Whether the team may have taken part without this device knowing it. If so, the game still has to ask the
  // server for the result.
  bool MayHaveJoinedUnnoticed() const;
  void StartExtraTime();
  void UpdateExtraTime(bool isClaimed);
  void UpdateStateAsClaimed() override;
  void UpdateDueDialogs(const wire::TtStatusResponseMessage& response, bool isClaimed);
  void UpdateJoinedTournament(const wire::TtStatusResponseMessage& response, bool isClaimed);
  int RankOf(int64_t teamId) const;
  void UpdateTeam(int64_t teamId);

  int64_t _extraTime = 0, _disabled = 0;
  int64_t _lastUpdatedTimeFromBackend = 0;  // Unix seconds
};

}  // namespace game
