// Cloud backup of the player's accounts, so that they survive a reinstallation.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "engine/signal.h"

namespace game {

struct CloudUser {
  int64_t UserId = 0;
  std::string UserToken;
  std::string FacebookId;
  bool IsValid() const { return UserId > 0 && !UserToken.empty(); }
  bool operator==(const CloudUser&) const = default;
};

// Reads the backup of the player's accounts from the cloud once, at the start, and provides the account to
// log in with. The backup contains tokens, so it must never be logged.
class CloudService : public engine::Object, public engine::RunService<CloudService> {
 public:
  static constexpr std::string_view CloudUserKey = "CloudUser";

  // Starts reading the backup. If the player has no account on this device, PingRequested is raised when the
  // result arrives, or after 5 s. Further calls have no effect.
  void StartCloudService();
  // Whether the game can stop waiting for the backup. This is the case when it has arrived, when the time is
  // up, or if the player already has an account.
  bool IsCloudServiceReady() const { return _isReady; }
  // The account to log in with.
  const CloudUser& ActiveCloudUser() const { return _isFbActive ? _fbUser : _guestUser; }

  // Switches between the guest account and the Facebook account.
  void SwitchCloudUsers() { _isFbActive = !_isFbActive; }
  // Writes the current accounts to the cloud.
  void UpdateCloudData();
  // Deletes the backup. Also forgets its accounts, so that the next login doesn't request a deleted one.
  void ClearCloudData();

  // Raised when the backup has been read or the wait for it has timed out, but only if this device still has
  // no account. The game then has to log in.
  engine::Signal<> PingRequested;
  // Raised when a backup was found, but isn't used because this device already has an account.
  engine::Signal<> BackupFound;

 private:
  static engine::Routine GiveUpLater(engine::Ref<CloudService> service);
  void OnCloudDataReceived(const std::string& data);
  void CloudServiceIsReady();
  void ParseCloudData(const std::string& data);
  std::optional<std::string> PrepareCloudData() const;

  bool _isFbActive = false;
  CloudUser _guestUser, _fbUser;
  bool _isStarted = false, _isReady = false;
  engine::RoutineHandle _cloudServiceChecker;
};

}  // namespace game
