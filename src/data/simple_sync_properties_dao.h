// Key/value table of strings that are also sent to the game server.
#pragma once

#include "data/key_value_table.h"
#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

// Stores strings by key, in the table "simple_sync_properties". Also records for each value whether the
// server has received it (`synced`).
class SimpleSyncPropertiesDAO : public KeyValueTable, public engine::RunService<SimpleSyncPropertiesDAO> {
 public:
  SimpleSyncPropertiesDAO();

  // Whether the server has the value; a missing key counts as synced.
  bool IsKeySynced(std::string_view key) const;
  // Returns the value, or none if it is null or the key is missing.
  std::optional<std::string> FindValueByKey(std::string_view key) const;
  // Returns the value. If the key is missing, creates it with the default value.
  std::optional<std::string> FindValueByKey(std::string_view key, std::optional<std::string> defaultValue,
                                            bool synced);
  void UpdateOrCreateValueByKey(std::string_view key, const std::optional<std::string>& value, bool synced);

  // --- Sending values to the server (see backend/server_value.h) ---

  // Stores a new value and sends it to the server immediately.
  void StoreAndSend(std::string_view key, const std::string& value);
  // Raised with the key when StoreAndSend has stored a value.
  engine::Signal<std::string_view> SendRequested;
  struct UnsyncedValue {
    std::string Key;
    std::optional<std::string> Value;
  };
  // Returns the key with its value. The value is left out if the server already has it.
  UnsyncedValue GetUnsyncedValue(std::string_view key) const;
  // Marks a sent value as synced, unless it has changed since.
  void MarkSynced(const UnsyncedValue& sent);
  // Marks the value as not synced, for example when the server has created a new account for the player.
  void MarkUnsynced(std::string_view key);
};

}  // namespace game
