// Claims the prize of an event from the game server, and makes sure that the player gets it exactly once.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace game {

// Stores the last event whose prize was claimed, and the last one whose prize was paid. With these, each
// prize is paid only once, even if the response to a claim arrives late or never, or if the game ends or the
// account changes before it arrives. An example:
//   BackendCaller::Send<StClaimCommand>(_groupId, claim.Start(EventId(), pay));
//   …
//   if (claim.IsClaimed(EventId(), reply.status == StatusOver)) …
class PrizeClaim {
 public:
  // `userKey`: the key under which the current player's progress in the event is stored (UserKey).
  explicit PrizeClaim(const std::string& userKey);
  PrizeClaim(std::string pendingKey, std::string paidKey)
      : _pendingKey(std::move(pendingKey)), _paidKey(std::move(paidKey)) {}

  // Stores that a claim is pending, and returns the callback for its request. The callback receives two
  // values: whether the prize may be paid out, and whether the server has responded at all. It calls `pay`
  // and updates the stored claim in one transaction. `pay` receives false even after a success if the account
  // has changed or an earlier response has already paid the prize.
  std::function<void(bool success, bool hasResponse)> Start(int64_t eventId,
                                                            std::function<void(bool success)> pay) const;
  // Records that the player has received the prize. From then on, it counts as claimed, even if the server
  // reports otherwise.
  void MarkPaid(int64_t eventId) const;

  // Whether the prize was claimed but no response has arrived.
  bool IsPending(int64_t eventId) const { return IsStored(_pendingKey, eventId); }
  // Whether the player has the prize.
  bool IsPaid(int64_t eventId) const { return IsStored(_paidKey, eventId); }
  // Whether the prize doesn't have to be claimed any more. If the server reports it as claimed but the
  // response to the claim was lost, the player hasn't received the prize yet, and can claim it again.
  bool IsClaimed(int64_t eventId, bool isClaimedOnServer) const {
    return IsPaid(eventId) || (isClaimedOnServer && !IsPending(eventId));
  }
  // Called when the event is deleted. Deletes a pending claim. The last paid prize stays stored until the
  // next one is paid.
  void Clear() const;

 private:
  static bool IsStored(const std::string& key, int64_t eventId);

  std::string _pendingKey, _paidKey;
};

}  // namespace game
