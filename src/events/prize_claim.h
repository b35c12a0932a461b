// A prize that the game server grants when an event is over, and that the player gets exactly once.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace game {

// The answer to a claim may come late or never, and the game may end or the account change before it. So it
// is noted which event's prize was asked for, and which one the player has:
//   StarTournament:  BackendCaller::Send<StClaimCommand>(_groupId, claim.Ask(EventId(), pay));
//   a status reply:  if (claim.IsTaken(EventId(), reply.status == StatusOver)) …
class PrizeClaim {
 public:
  // The notes stand beside what is stored of the event for the player who is here now (UserKey).
  explicit PrizeClaim(const std::string& userKey);
  PrizeClaim(std::string askedKey, std::string takenKey)
      : _askedKey(std::move(askedKey)), _takenKey(std::move(takenKey)) {}

  // Notes that the prize is asked for. What it returns wants to hear the server's answer: whether the prize
  // may be paid out, and whether that was an answer at all. Then `pay` runs, in one transaction with the
  // notes; with false also when another player has come meanwhile, or the prize with an earlier answer.
  std::function<void(bool success, bool isAnswered)> Ask(int64_t eventId,
                                                         std::function<void(bool success)> pay) const;
  // The player has it, whatever the server will say.
  void Take(int64_t eventId) const;

  // It was asked for, and no answer was heard.
  bool IsAsked(int64_t eventId) const { return IsNoted(_askedKey, eventId); }
  // The player has it.
  bool IsPaid(int64_t eventId) const { return IsNoted(_takenKey, eventId); }
  // Whether there is nothing more to be had, as the server says it or as the notes know better.
  bool IsTaken(int64_t eventId, bool serverSaysSo) const {
    return IsPaid(eventId) || (serverSaysSo && !IsAsked(eventId));
  }
  // The event is forgotten. That its prize was paid is remembered until the next one is.
  void Forget() const;

 private:
  static bool IsNoted(const std::string& key, int64_t eventId);

  std::string _askedKey, _takenKey;
};

}  // namespace game
