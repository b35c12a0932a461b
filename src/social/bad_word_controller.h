// Keeps the lists of bad words up to date.
#pragma once

#include <optional>

#include "engine/files.h"
#include "engine/per_run.h"
#include "wire/remote_data_messages.h"

namespace game {

// Some lists ship with the game; the newest that the game server had is kept in the player's data.
struct BadWordController {
  // Reads the lists, and asks the server for newer ones.
  static void Init();

  // Those in use.
  static inline engine::PerRun<int> CurrentVersion{20};
  static engine::Files::Path LocalFilePath();

 private:
  static void LoadBuiltIn();
  static void LoadLocalData();
  static void OnRemoteDataReceived(const std::optional<wire::RemoteConfigData>& data);
};

}  // namespace game
