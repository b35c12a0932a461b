// Frequently read values: the game server's counter of account changes, and whether the player is in a team.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/object.h"
#include "engine/per_run.h"

namespace game {

class FastPropertiesHelper : public engine::Object, public engine::RunService<FastPropertiesHelper> {
 public:
  FastPropertiesHelper();

  // Last known value of the game server's counter of changes to the account; 0 at first. The game sends it
  // with each request. The server increments its counter for each request that changes progress, and returns
  // the new value.
  int SyncId() const;
  void SetSyncId(int syncId);
  // Whether the response to a request that changes progress is still missing. The server's counter may then
  // be one ahead, even if no other device was involved. Older versions of the game don't record this, so
  // after one of them has run, a response counts as missing.
  bool IsResponsePending() const;
  void SetResponsePending(bool isPending);
  // Whether an older version of the game has changed the SyncId since this version last stored it.
  bool HasOlderVersionSynced() const;
  bool IsInSocialTeam() const;
  void SetIsInSocialTeam(bool isInTeam);

  // When the player can ask the team for lives again, in UTC seconds; 0 if never set.
  int64_t GetAskLifeAvailableTime() const;
  void UpdateAskLifeAvailableTime(int64_t timestamp);

  // Called when the account changes. Deletes everything except the time when the player can ask for lives
  // again.
  void Reset();

 private:
  void ClearCache();

  // Cached values. Empty until they are first read from the database.
  mutable std::optional<int> _syncId;
  mutable std::optional<bool> _isInSocialTeam;
};

}  // namespace game
