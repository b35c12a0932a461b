// What the tournament of players and the tournament of teams have in common.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "data/keys.h"
#include "events/abstract_event_manager.h"
#include "events/prize_claim.h"

namespace game {

// Keeps the player's state under the player's own key, and holds on to a tournament in which a prize still
// waits: neither a newer one nor a change of the account takes it away.
class TournamentEventManager : public AbstractEventManager {
 public:
  // What the server says about the player. The last one is never stored.
  enum State { StatusError, StatusOpen, StatusJoined, StatusOver, StatusThrottled };

  void ProcessData(const EventEntity& event) override;
  void ReadAgain() override;
  bool KeepsItsPlace() const override { return Duration() > 0 || IsWaitingForClaim(); }
  void Reset() override;
  void ResetAfterLogout() override;
  bool TakesPart() const override { return _status == StatusJoined; }

  int Status() const { return int(_status); }
  int64_t GroupId() const { return _groupId; }
  // Whether the player has something to come from the tournament, as stored.
  virtual bool IsWaitingForClaim() const = 0;

  // The server was asked too often, and says nothing for now.
  bool IsThrottled() const { return _isThrottled; }
  void ThrottledByBackend() { _isThrottled = true; }
  // The server knows nothing of a tournament whose prize still waits, or can't tell now. When it says the
  // same a day later, and nothing else in between, the tournament ends.
  void UnknownToBackend();
  // The server refuses to tell. Once it has done so for a day after the end, it knows nothing of it.
  void RefusedByBackend();
  bool IsUnknown() const;
  // What the places earn is known; as long as it isn't, nobody can claim a prize.
  virtual bool ArePrizesKnown() const = 0;
  // It is over, and nothing can be claimed yet because somebody has mistyped the prizes. They may be put
  // right; else it ends like one that the server doesn't know.
  bool AwaitsPrizes() const { return Duration() == 0 && !ArePrizesKnown(); }

  // Which dialog the map has to show by itself now, the most important one first.
  virtual bool ShouldShowClaimButton() const = 0;
  virtual bool ShouldShowInfoPopup() const = 0;
  virtual bool ShouldShowAnnouncementPopup() const = 0;
  void InfoPopupAnimationPlayed();
  void AnnouncementPopupAnimationPlayed();

 protected:
  struct Kind {
    int EventType;
    StoredKey Key;      // + user id: the state; also its name in the log
    StoredKey TempKey;  // + the key above: an event that is kept for the player's return
  };
  explicit TournamentEventManager(const Kind& kind) : _kind(kind) {}

  // Everything that is stored behind the event's id, in its order, beginning with status and group.
  virtual std::vector<int64_t*> StoredFields() = 0;

  PrizeClaim Claim() const { return PrizeClaim(_userKey); }
  // What a claim is sent with in place of the action: once it is paid, the tournament is over for the player.
  std::function<void(bool success, bool isAnswered)> Claiming(std::function<void(bool success)> onClaimed);
  // It is over, and there is no prize.
  void EndWithoutPrize();
  virtual void UpdateStateAsClaimed() = 0;

  // Stores the state, and brings the icons beside the map up to date.
  void PersistState();
  // Begins anew, without a group.
  void ClearState();
  // Puts back the event that was kept when this player left.
  static void InsertTempEvents(const Kind& kind);

  int64_t _status = StatusError, _groupId = 0;
  bool _isEndTold = false;  // since it is over, the server has said how the player stands
  bool _isThrottled = false;
  bool _isInfoDue = false, _isAnnouncementDue = false;

 private:
  void ParseState();
  bool TakeOver(const std::vector<int64_t>& stored);
  std::string AnnouncementKey() const { return std::string(KeyTournamentAnnouncement) + _userKey; }
  std::string UnknownKey() const { return std::string(KeyTournamentUnknown) + _userKey; }

  const Kind& _kind;
  std::string _userKey;
};

}  // namespace game
