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

  // Last known value of the server's counter of changes to the account; 0 at first. The server increments it
  // for each request that changes progress. The game sends it with each request.
  int SyncId() const;
  void SetSyncId(int syncId);
  // Whether a request that changes progress is pending, or its response was lost. The server's change counter
  // may then already be one ahead of SyncId. Also true if an older version of the game was the last to
  // synchronise, because older versions don't record pending requests.
  bool IsResponsePending() const;
  void SetResponsePending(bool isPending);
  // Whether an older version of the game has changed the SyncId since this version last stored it. This can
  // happen if the player temporarily goes back to an older version.
  bool HasOlderVersionSynced() const;
  bool IsInSocialTeam() const;
  void SetIsInSocialTeam(bool isInTeam);

  // Unix time in seconds from which the player can ask the team for lives again; 0 if never set.
  int64_t GetAskLifeAvailableTime() const;
  void UpdateAskLifeAvailableTime(int64_t timestamp);

  // Called when the account changes. Deletes all values except AskLifeAvailableTime.
  void Reset();

 private:
  void ClearCache();

  // Cached values. Empty until they are first read from the database.
  mutable std::optional<int> _syncId;
  mutable std::optional<bool> _isInSocialTeam;
};

}  // namespace game
