// Records which event prizes were claimed and paid out, so that the player gets each prize only once.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace game {

// What the game server has done with a claim.
enum class ClaimResult {
  Granted,
  MaybeGranted,  // the response was lost; counts as granted, so that the player doesn't lose the prize
  Refused,
  NeverArrived
};

// Makes sure that each prize is paid only once, even if the response to a claim is late or lost. To do so,
// stores the last event whose prize was claimed, and the last one whose prize was paid. An example:
//   BackendCaller::Send<StClaimCommand>(_groupId, claim.Start(EventId(), onClaimed));
//   …
//   if (claim.IsClaimed(EventId(), reply.status == StatusOver)) …
class PrizeClaim {
 public:
  // `userKey`: the key under which the current player's progress in the event is stored (UserKey).
  explicit PrizeClaim(const std::string& userKey);
  PrizeClaim(std::string pendingKey, std::string paidKey)
      : _pendingKey(std::move(pendingKey)), _paidKey(std::move(paidKey)) {}

  // Records that a claim is pending, and returns the callback for its request. The callback calls `onClaimed`
  // and updates the stored claim in one transaction. `onClaimed` has to pay the prize if it receives true. It
  // receives false if the claim has failed, the account has changed, or the prize was already paid.
  [[nodiscard]] std::function<void(ClaimResult)> Start(int64_t eventId,
                                                       std::function<void(bool mayPay)> onClaimed) const;
  // Records that the player has received the prize. From then on, it counts as claimed, even if the server
  // reports otherwise.
  void MarkPaid(int64_t eventId) const;

  // Whether the prize was claimed, but has been neither paid nor rejected.
  bool IsPending(int64_t eventId) const { return IsStored(_pendingKey, eventId); }
  // Whether the player has the prize.
  bool IsPaid(int64_t eventId) const { return IsStored(_paidKey, eventId); }
  // Whether the claim is complete. A pending claim isn't complete, even if the server reports the prize as
  // claimed.
  bool IsClaimed(int64_t eventId, bool isClaimedOnServer) const {
    return IsPaid(eventId) || (isClaimedOnServer && !IsPending(eventId));
  }
  // Called when the event is deleted or the server has rejected the claim. Deletes the record of the pending
  // claim, but not the record of the last prize that the player received.
  void Clear() const;

 private:
  static bool IsStored(const std::string& key, int64_t eventId);

  std::string _pendingKey, _paidKey;
};

}  // namespace game
