// Claims the prize of an event from the game server, and makes sure that the player gets it exactly once.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace game {

// Stores which event's prize was claimed last, and which event's prize was paid last. This is necessary
// because the response to a claim may arrive late or never, and the game may end or the account may change
// before it arrives. An example:
//   BackendCaller::Send<StClaimCommand>(_groupId, claim.Start(EventId(), pay));
//   …
//   if (claim.IsClaimed(EventId(), reply.status == StatusOver)) …
class PrizeClaim {
 public:
  // `userKey`: the key under which the current player's progress in the event is stored (UserKey).
  explicit PrizeClaim(const std::string& userKey);
  PrizeClaim(std::string pendingKey, std::string paidKey)
      : _pendingKey(std::move(pendingKey)), _paidKey(std::move(paidKey)) {}

  // Stores that the prize was claimed, and returns the callback for the request. The callback receives two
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
  // Whether there is no prize left to claim. If the server says so but the response to a claim was lost, the
  // player hasn't got the prize yet, and can claim it again.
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
