// The star tournament, in which the players of a group compete for the stars they win.
#pragma once

#include <functional>
#include <vector>

#include "events/tournament_event_manager.h"
#include "league/rank_rewards.h"
#include "league/ranked_player.h"
#include "wire/star_tournament_messages.h"

namespace game {

// Manages the star tournament. The server adds players to a group when they win stars. After the end, each
// player claims the prize for their place.
class StarTournamentEventManager : public TournamentEventManager {
 public:
  static constexpr int AnnouncementTime = 10800;  // seconds before the end; nobody can join later

  StarTournamentEventManager() : TournamentEventManager(StarTournamentKind) {}

  void ResetAfterLogout() override;
  bool TryReset() override;
  std::span<const EventReminder> Reminders() const override;
  static void InsertTempEvents();

  // The player's place in the group, as sent by the server; 0 if there is none.
  int Rank() const { return int(_rank); }
  // The level that players must have reached to take part.
  int MinLevel() const { return _event.MinLevel; }
  bool IsClaimed() const { return _status == StatusOver; }
  // Set by a claim until the next request for the player's state. The request after that removes the
  // tournament, so that the player can still look at the result.
  bool WasJustClaimed = false;
  bool IsWaitingForClaim() const override { return _status == StatusJoined; }
  // Whether the icon is visible on the map.
  bool ShouldShowDisplayButton() const;
  // Whether the map should offer the prize. Checks the time again, because the device's clock may have been
  // corrected since the claim became due.
  bool ShouldShowClaimButton() const override {
    return _isClaimDue && IsWaitingForClaim() && Duration() == 0;
  }
  bool ShouldShowInfoPopup() const override { return _isInfoDue; }
  bool ShouldShowAnnouncementPopup() const override;

  // Whether the tournament has ended and this group belongs to a later one.
  bool IsFollowedBy(int64_t groupId) const { return Duration() == 0 && _groupId != 0 && _groupId != groupId; }
  void UpdateFromBackend(const wire::StStatusResponseMessage& response);
  // The members of the player's group, unsorted. Empty until the server has sent them in this run.
  std::vector<wire::StMemberInfo> Leaderboard;
  RankRewards GetRewards() const { return RankRewards(_event.Data); }
  bool ArePrizesKnown() const override { return GetRewards().IsValid(); }
  // Returns the members of the player's group as rows for a ranking, best first. Each row contains the prize
  // for its place. Players with the same number of stars are sorted by id.
  std::vector<RankedPlayer> Ranking() const;

  // Claims the prize. `onClaimed` receives true if the prize may be paid out.
  void ClaimRewards(std::function<void(bool success)> onClaimed);
  // Ends the tournament for a player who has won no prize.
  void ContinueRewards();

 private:
  static const Kind StarTournamentKind;
  bool HasMinLevel() const;
  std::vector<int64_t*> StoredFields() override { return {&_status, &_groupId, &_rank}; }
  void UpdateStateAsClaimed() override;
  int ReconcileStatus(const wire::StStatusResponseMessage& response) const;

  int64_t _rank = 0;
  bool _isClaimDue = false;
};

}  // namespace game
