// Values that are asked for often.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/object.h"
#include "engine/per_run.h"

namespace game {

class FastPropertiesHelper : public engine::Object, public engine::RunService<FastPropertiesHelper> {
 public:
  FastPropertiesHelper();

  // The number that goes with each request to the game server; 0 at first. The server counts one more for
  // each request that changes progress, and its answer brings the new number.
  int SyncId() const;
  void SetSyncId(int syncId);
  // Whether such a request has gone out with this number, and its answer hasn't come. Only then can the
  // server be one ahead with the progress of this device. After an older game, which doesn't note that, it
  // may be so.
  bool IsAnswerOpen() const;
  void SetAnswerOpen(bool isOpen);
  // Whether such a game has changed the number since this one did.
  bool HasOlderGameGoneOn() const;
  bool IsInSocialTeam() const;
  void SetIsInSocialTeam(bool isInTeam);

  // The time from which team mates may be asked for lives again, in UTC seconds; 0 when there is none.
  int64_t GetAskLifeAvailableTime() const;
  void UpdateAskLifeAvailableTime(int64_t timestamp);

  // Forgets all but the time for asking, when the account changes.
  void Reset();

 private:
  void ForgetCached();

  // Read from the table at first use.
  mutable std::optional<int> _syncId;
  mutable std::optional<bool> _isInSocialTeam;
};

}  // namespace game
