// Keeps the lists of bad words up to date.
#pragma once

#include <optional>

#include "engine/files.h"
#include "engine/per_run.h"
#include "wire/remote_data_messages.h"

namespace game {

// The game ships with word lists. Newer ones from the game server are stored on the device and replace them.
struct BadWordController {
  // Loads the lists, and requests newer ones from the server.
  static void Init();

  // Version of the word lists in use.
  static inline engine::PerRun<int> CurrentVersion{20};
  static engine::Files::Path LocalFilePath();

 private:
  static void LoadBuiltIn();
  static void LoadLocalData();
  static void OnRemoteDataReceived(const std::optional<wire::RemoteConfigData>& data);
};

}  // namespace game
