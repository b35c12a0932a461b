#include "backend/server_value.h"

#include "backend/backend_caller.h"

namespace game {

ServerValue::ServerValue(StoredKey key, AddCommand add) { Rows().push_back({key, add}); }

// Returns the list of all values. Static objects fill it before main() starts.
std::vector<ServerValue::Row>& ServerValue::Rows() {
  static std::vector<Row> all;
  return all;
}

void ServerValue::AddUnsynced(CommandList& commands) {
  for (const Row& row : Rows())
    if (!SimpleSyncPropertiesDAO::Instance()->IsKeySynced(row.Key)) row.Add(row.Key, commands);
}

void ServerValue::Send(StoredKey key) {
  CommandList commands;
  for (const Row& row : Rows())
    if (row.Key == key) row.Add(row.Key, commands);
  BackendCaller::Send(std::move(commands));
}

void ServerValue::MarkAllUnsynced() {
  for (const Row& row : Rows()) SimpleSyncPropertiesDAO::Instance()->MarkUnsynced(row.Key);
}

}  // namespace game
