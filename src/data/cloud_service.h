// The player's accounts, kept in the cloud for a new installation.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "engine/signal.h"

namespace game {

// One account.
struct CloudUser {
  int64_t UserId = 0;
  std::string UserToken;
  std::string FacebookId;
  bool IsValid() const { return UserId > 0 && !UserToken.empty(); }
  bool operator==(const CloudUser&) const = default;
};

// The device's store of texts in the cloud. What is read arrives later, or never.
struct CloudStore {
  std::function<void(std::string_view key, std::function<void(std::string)> onRead)> Read;
  std::function<void(std::string_view key, std::string value)> Write;
};

// Reads the record of the accounts once, at the start, and offers the one to log in with. The record holds
// tokens, so it never reaches a log.
class CloudService : public engine::Object, public engine::SingleInstance<CloudService> {
 public:
  static constexpr std::string_view CloudUserKey = "CloudUser";

  explicit CloudService(CloudStore store);

  // Begins to read. A player without an account waits for the record for up to 5 s.
  void Start();
  // Whether the wait is over.
  bool IsCloudServiceReady() const { return _isReady; }
  // The account to log in with.
  const CloudUser& ActiveCloudUser() const { return _isFbActive ? _fbUser : _guestUser; }

  // The guest's account takes the place of the one at Facebook, or the other way round.
  void SwitchCloudUsers() { _isFbActive = !_isFbActive; }
  // Writes the accounts as they are now.
  void UpdateCloudData();
  void ClearCloudData();

  // Ready without an account at the game server: it has to be asked for one.
  engine::Signal<> PingRequested;
  // A player with an account has a record in the cloud, too.
  engine::Signal<> BackupFound;

 private:
  static engine::Routine GiveUpWaiting(engine::Ref<CloudService> service);
  void OnCloudDataReceived(const std::string& data);
  void CloudServiceIsReady();
  void ParseCloudData(const std::string& data);
  std::optional<std::string> PrepareCloudData() const;

  const CloudStore _store;
  bool _isFbActive = false;
  CloudUser _guestUser, _fbUser;
  bool _isReady = false;
  engine::RoutineHandle _cloudServiceChecker;
};

}  // namespace game
