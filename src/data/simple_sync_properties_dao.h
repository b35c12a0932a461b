// Small texts by key that the game server has to learn of.
#pragma once

#include "data/key_value_table.h"
#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

// The table "simple_sync_properties". A value is synced once the server has it.
class SimpleSyncPropertiesDAO : public KeyValueTable, public engine::RunService<SimpleSyncPropertiesDAO> {
 public:
  SimpleSyncPropertiesDAO();

  // Whether the server has the value; a missing key counts as synced.
  bool IsKeySynced(std::string_view key) const;
  // The text, or none when the key is missing or holds nothing.
  std::optional<std::string> FindValueByKey(std::string_view key) const;
  // The same; a missing key is made and gets the default.
  std::optional<std::string> FindValueByKey(std::string_view key, std::optional<std::string> defaultValue,
                                            bool synced);
  void UpdateOrCreateValueByKey(std::string_view key, const std::optional<std::string>& value, bool synced);

  // --- On the way to the server (see backend/server_value.h) ---

  // Stores a new value, of which the server hears at once.
  void Change(std::string_view key, const std::string& value);
  engine::Signal<std::string_view> Changed;
  // The value that is sent now; none when the server has it.
  struct Sent {
    std::string Key;
    std::optional<std::string> Value;
  };
  Sent Send(std::string_view key) const;
  // The server has taken it. One that has changed meanwhile is still to be sent.
  void Confirm(const Sent& sent);
  // Another account of the server goes on with the value, and doesn't know it.
  void Unconfirm(std::string_view key);
};

}  // namespace game
