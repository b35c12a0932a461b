// The team chest, which the player's team fills with stars.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/reward.h"
#include "data/team_chest_dao.h"
#include "engine/object.h"
#include "events/abstract_event_manager.h"
#include "wire/team_chest_messages.h"

namespace game {

struct EventState;

// Manages the team chest, which is filled by the stars that the team's members win. Once the chest is full,
// each member can open it, until a few days after the event. A player can open only one chest per event, even
// after changing teams.
class TeamChestEventManager : public AbstractEventManager, public engine::Object {
 public:
  static constexpr int MinLevel = 22;  // the player must have won this level

  // State shown to the player: the chest is being filled, can be opened, or can no longer be opened.
  enum DisplayState : int { DisplayStatusOpen = 1, DisplayStatusSucceed, DisplayStatusFinished };
  // States sent by the server: ChestStatus for the team's chest, UserStatus for each team member.
  enum ChestStatus {
    ChestStatusError,
    ChestStatusOpen,
    ChestStatusSucceed,
    ChestStatusFailed,
    ChestStatusClaimed
  };
  enum UserStatus { UserNotClaimed, UserClaimed, UserDismissed };

  TeamChestEventManager();
  void ProcessData(const EventEntity& event) override;
  void ReloadState() override;
  bool ShouldStayActive() const override;
  void Reset() override;
  void ResetAfterLogout() override;
  bool TryReset() override;
  bool IsParticipating() const override;
  std::span<const EventReminder> Reminders() const override;

  int TeamChestDisplayState() const { return _displayState; }
  // Seconds until the chest disappears from the map.
  int64_t ExtendedDuration() const;
  // Number of stars that fill the chest, and the team's leader and badge, as sent by the server.
  int ChestTarget = 0;
  int64_t TeamLeader = 0;
  std::string TeamBadge;
  // Returns the team with its total number of stars, or nothing if the state of its chest is unknown.
  std::optional<TeamChestEntity> ChestEntity() const;
  // Returns the team's members, sorted by stars in descending order.
  std::vector<TeamChestEntity> ChestMembers() const;

  // Stores the state of the chest sent by the server. The reply may also say that the server doesn't know the
  // chest.
  void PersistTeamChestInfo(wire::TcStatusResponseMessage reply);
  // Called when the server refuses to send the state of the chest, or sends the state of another event's
  // chest. If this continues for a day after the event has ended, the chest counts as unknown to the server.
  void OnRefusedByBackend();
  // Adds the stars that the player has won in a level.
  void LevelWin(int stars);
  // Called when the player has opened the chest. Reports this to the server, and again whenever the map
  // opens, until the server has confirmed it.
  void ClaimRewards(const Rewards& rewards);
  // If the player has opened a chest but the server hasn't confirmed that yet, returns the id of the chest's
  // team; otherwise 0.
  static int64_t ClaimedTeamId();
  // Deletes the record of an opened chest. Called when the server has confirmed it or it no longer matters.
  static void ClaimRewardsSynced();
  // Called when the player has left the team.
  void LeaveTeam();

 private:
  bool MayStillBeOpened() const;
  void LoadState();
  bool RestoreState(const EventState& stored);
  void LoadChestInfo();
  void PersistState(int state);
  void WriteState();
  int64_t EndOfFinishedChest(int oldState) const;
  void OnUnknownToBackend();
  void ClearTeam();
  std::string UnknownSinceKey() const;
  void SendAnalyticsEvent(const std::optional<Rewards>& rewards) const;

  bool _hasFinalState = false;  // the event is over, and no newer state is expected from the server
  int _displayState = 0;
  int64_t _visibleUntil = 0;  // Unix seconds
  std::string _userKey;
};

}  // namespace game
