// Three values that are asked for often.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/object.h"
#include "engine/per_run.h"

namespace game {

class FastPropertiesHelper : public engine::Object, public engine::RunService<FastPropertiesHelper> {
 public:
  FastPropertiesHelper();

  // The number that goes with each request to the game server; 0 at first.
  int SyncId() const;
  void SetSyncId(int syncId);
  // Whether a server with that number has the progress of this device. It counts one more when an answer got
  // lost on its way.
  bool IsInStep(int64_t serverSyncId) const {
    return serverSyncId == SyncId() || serverSyncId == int64_t{SyncId()} + 1;
  }
  bool IsInSocialTeam() const;
  void SetIsInSocialTeam(bool isInTeam);

  // The time from which team mates may be asked for lives again, in local seconds (see Clock::LocalSeconds);
  // 0 when there is none.
  int GetAskLifeAvailableTime() const;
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
