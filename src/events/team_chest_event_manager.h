// A chest that the player's team fills with stars.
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

// Every star that a member wins counts. Once the chest is full, each member opens it for himself, also for a
// while after the event. Who has opened one gets no other of the same event, whatever team he joins.
class TeamChestEventManager : public AbstractEventManager, public engine::Object {
 public:
  static constexpr int MinLevel = 22;  // the highest level won, at least

  // What the player sees of it: it fills, it can be opened, it is over.
  enum DisplayState : int { DisplayStatusOpen = 1, DisplayStatusSucceed, DisplayStatusFinished };
  // How the server sees the chest, and a member.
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
  void ReadAgain() override;
  bool KeepsItsPlace() const override;
  void Reset() override;
  void ResetAfterLogout() override;
  bool TryReset() override;
  bool TakesPart() const override;
  std::span<const EventReminder> Reminders() const override;

  int TeamChestDisplayState() const { return _displayState; }
  // Seconds until the player sees nothing of it any more.
  int64_t ExtendedDuration() const;
  // The stars that fill it, the team's leader and its badge, as the server told them.
  int ChestTarget = 0;
  int64_t TeamLeader = 0;
  std::string TeamBadge;
  // The team with all its stars, and its members, those with the most stars first.
  std::optional<TeamChestEntity> ChestEntity() const;
  std::vector<TeamChestEntity> ChestMembers() const;

  // The server has told how the chest stands.
  void PersistTeamChestInfo(wire::TcStatusResponseMessage reply);
  // The server knows of no such chest, or can't tell now.
  void UnknownToBackend();
  // The server refuses to tell, or tells of another one. Once it has done so for a day after the end, it
  // knows of no such chest.
  void RefusedByBackend();
  // The player has won so many stars.
  void LevelWin(int stars);
  // The player has opened the chest; the server is told until it knows.
  void ClaimRewards(const Rewards& rewards);
  // The team with which the player opened a chest that the server doesn't know of; 0 when there is none.
  static int64_t ClaimedTeamId();
  static void ClaimRewardsSynced();
  // The player is in this team no more.
  void LeaveTeam();

 private:
  bool MayBeOpened() const;
  void ParseState();
  bool TakeOver(const std::optional<std::vector<int64_t>>& stored);
  void ParseInfo();
  void PersistState(int state, const std::optional<Rewards>& rewards = {});
  void WriteState();
  int64_t EndOfClaims(int oldState) const;
  void ForgetTeam();
  std::string UnknownKey() const;
  void SendAnalyticsEvent(const std::optional<Rewards>& rewards) const;

  bool _isEndTold = false;  // since it is over, the server has said whether it is full, or hasn't for a day
  int _displayState = 0;
  int64_t _extendedTime = 0;  // Unix seconds
  std::string _userKey;
};

}  // namespace game
