// Base class of the managers of the star tournament and the team tournament.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "data/keys.h"
#include "events/abstract_event_manager.h"
#include "events/prize_claim.h"

namespace game {

// Stores the player's state in a tournament under a key that contains the player's id. A tournament whose
// prize can still be claimed is kept, even if there is a newer one or the player switches accounts.
class TournamentEventManager : public AbstractEventManager {
 public:
  // The player's state, as sent by the server. StatusOver means that the prize was claimed (star tournament)
  // or that the tournament has ended (team tournament). StatusThrottled is never stored.
  enum State { StatusError, StatusOpen, StatusJoined, StatusOver, StatusThrottled };

  void ProcessData(const EventEntity& event) override;
  void ReloadState() override;
  bool IsOver() const override { return Duration() == 0; }
  bool ShouldStayActive() const override { return !IsOver() || IsWaitingForClaim(); }
  void Reset() override;
  void ResetAfterLogout() override;
  bool IsParticipating() const override { return _status == StatusJoined; }

  int Status() const { return int(_status); }
  int64_t GroupId() const { return _groupId; }
  // Whether the player has joined the tournament and hasn't claimed a prize yet, according to the stored
  // state. Also true while the tournament is running.
  virtual bool IsWaitingForClaim() const = 0;

  // Whether the server has rejected the last request for the player's state, because it received too many
  // requests.
  bool IsThrottled() const { return _isThrottled; }
  void ThrottledByBackend() { _isThrottled = true; }
  // Called when the server doesn't know the tournament or its state, or has sent invalid prizes. If the
  // player may still get a prize, the tournament ends only if this continues for a day.
  void OnUnknownToBackend();
  // Called when the server refuses to send the player's state. If the server keeps refusing for a whole day
  // after the end of the tournament, calls OnUnknownToBackend.
  void OnRefusedByBackend();
  bool IsUnknownToBackend() const;
  // Whether the prizes are known. If not, nobody can claim one.
  virtual bool ArePrizesKnown() const = 0;
  // Whether the tournament is over but nobody can claim a prize, because the server has sent invalid prizes.
  bool HasInvalidPrizes() const { return Duration() == 0 && !ArePrizesKnown(); }

  // Return whether the map should open one of the tournament's dialogs by itself: the results with the claim
  // button, the ranking, or the announcement. If several are due, the map opens only the first of them.
  virtual bool ShouldShowClaimButton() const = 0;
  virtual bool ShouldShowInfoPopup() const = 0;
  virtual bool ShouldShowAnnouncementPopup() const = 0;
  void InfoPopupAnimationPlayed();
  void AnnouncementPopupAnimationPlayed();

 protected:
  struct Kind {
    int EventType;
    StoredKey Key;      // key of the stored state, to which the player's id is added; also used in the log
    StoredKey TempKey;  // prefix of the key for the event that is kept when the player switches accounts
  };
  explicit TournamentEventManager(const Kind& kind) : _kind(kind) {}

  // Returns the fields that are stored after the event's id, in their stored order. Status and group come
  // first.
  virtual std::vector<int64_t*> StoredFields() = 0;

  PrizeClaim Claim() const { return PrizeClaim(_userKey); }
  // Records that a claim is pending, and returns the callback for its request. The callback calls
  // `onClaimed`. If the prize was paid, it then ends the tournament for the player.
  [[nodiscard]] std::function<void(ClaimResult)> StartClaim(std::function<void(bool success)> onClaimed);
  // Called when there is no prize to claim. Ends the tournament for the player, as if they had claimed one.
  void EndWithoutPrize();
  virtual void UpdateStateAsClaimed() = 0;

  // Stores the state and updates the icons on the map.
  void PersistState();
  // Resets all stored fields to 0.
  void ClearState();
  // Restores the event that was kept when this player switched to another account.
  static void RestoreKeptEvent(const Kind& kind);

  int64_t _status = StatusError, _groupId = 0;
  bool _hasFinalState = false;  // the tournament is over, and no newer state is expected from the server
  bool _isThrottled = false;
  bool _isInfoDue = false, _isAnnouncementDue = false;

 private:
  void LoadState();
  bool RestoreState(const std::vector<int64_t>& stored);
  std::string AnnouncementKey() const { return std::string(KeyUnannouncedTournament) + _userKey; }
  std::string UnknownSinceKey() const { return std::string(KeyTournamentUnknownSince) + _userKey; }

  const Kind& _kind;
  std::string _userKey;
};

}  // namespace game
