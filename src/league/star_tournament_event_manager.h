// The players of a group compete for the stars that they win.
#pragma once

#include <functional>
#include <vector>

#include "events/tournament_event_manager.h"
#include "league/rank_rewards.h"
#include "league/ranked_player.h"
#include "wire/star_tournament_messages.h"

namespace game {

// The server puts whoever wins stars into a group. When the tournament is over, each player takes the prize
// of the place.
class StarTournamentEventManager : public TournamentEventManager {
 public:
  static constexpr int AnnouncementTime = 10800;  // seconds; nobody joins later than that before the end

  StarTournamentEventManager() : TournamentEventManager(Stars) {}

  void ResetAfterLogout() override;
  bool TryReset() override;
  std::span<const EventReminder> Reminders() const override;
  static void InsertTempEvents();

  // The player's place in the group, as the server counts it; 0 without one.
  int Rank() const { return int(_rank); }
  // The level that the player has to play next, at least.
  int MinLevel() const { return _event.MinLevel; }
  // The prize was taken.
  bool IsClaimed() const { return _status == StatusOver; }
  bool IsWaitingForClaim() const override { return _status == StatusJoined; }
  bool ShouldShowClaimButton() const override {
    return _isClaimDue && IsWaitingForClaim() && Duration() == 0;  // the device's date may have been ahead
  }
  bool ShouldShowInfoPopup() const override { return _isInfoDue; }
  bool ShouldShowAnnouncementPopup() const override;

  // It has ended, and the group that the server tells of belongs to a later one.
  bool IsFollowedBy(int64_t groupId) const { return Duration() == 0 && _groupId != 0 && _groupId != groupId; }
  void UpdateFromBackend(const wire::StStatusResponseMessage& response);
  // The players of the group, in any order; none before the server has told them in this run.
  std::vector<wire::StMemberInfo> Leaderboard;
  RankRewards GetRewards() const { return RankRewards(_event.Data); }
  bool ArePrizesKnown() const override { return GetRewards().IsReadable(); }
  // The same players with the prizes of their places, the best one first. Of two with equal stars, the one
  // with the smaller id stands higher.
  std::vector<RankedPlayer> Ranking() const;

  // Asks the server for the prize and tells whether it may be paid out.
  void ClaimRewards(std::function<void(bool success)> onClaimed);
  // There is nothing to be claimed: the tournament is over for the player.
  void ContinueRewards();

 private:
  static const Kind Stars;
  std::vector<int64_t*> StoredFields() override { return {&_status, &_groupId, &_rank}; }
  void UpdateStateAsClaimed() override;
  int StatusOf(const wire::StStatusResponseMessage& response) const;

  int64_t _rank = 0;
  bool _isClaimDue = false;
};

}  // namespace game
