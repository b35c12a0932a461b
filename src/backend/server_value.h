// Sends values of SimpleSyncPropertiesDAO to the game server. To add a value, define its command in any
// source file:
//
//   using MessagesCommand = ValueCommand<wire::MessageTypes::SYNC_MESSAGES_MSG, wire::SyncMessages>;
//   class SyncMessagesCommand : public MessagesCommand {
//     using MessagesCommand::MessagesCommand;
//     void Write(Message& message, const std::string& value) override { message.wanted = value == "t"; }
//   };
//   const ServerValue messages = ServerValue::SentBy<SyncMessagesCommand>(KeyMessages);
//
//   SimpleSyncPropertiesDAO::Instance()->StoreAndSend(KeyMessages, "t");
#pragma once

#include <concepts>
#include <string>

#include "backend/command_list.h"
#include "data/simple_sync_properties_dao.h"
#include "data/stored_key.h"
#include "data/user_id_helper.h"

namespace game {

// Sends a value, unless the server already has it.
template <wire::MessageTypes type, wire::Message MessageBody>
class ValueCommand : public CommandOf<type, MessageBody> {
 public:
  explicit ValueCommand(StoredKey key) : _key(key) {}
  bool IsValid() override {
    return !Values().IsKeySynced(_key) && !UserIdHelper::Instance()->IsProgressMissing();
  }

 protected:
  using Message = MessageBody;
  virtual void Write(Message& message, const std::string& value) = 0;

 private:
  static SimpleSyncPropertiesDAO& Values() { return *SimpleSyncPropertiesDAO::Instance(); }
  void Fill(Message& message) final {
    _sent = Values().GetUnsyncedValue(_key);
    Write(message, _sent.Value.value_or(""));
  }
  void PerformSuccessOperation(NoBody&) final { Values().MarkSynced(_sent); }

  StoredKey _key;
  SimpleSyncPropertiesDAO::UnsyncedValue _sent;
};

// Connects a value to its command. The command is sent when the value changes, and then whenever the map
// opens until the server has confirmed it. After a switch to another account, it is sent again, so
// ResetManager::Reset has to delete values that belong to the old account.
class ServerValue {
 public:
  template <std::derived_from<Command> C>
  static ServerValue SentBy(StoredKey key) {
    return {key, [](StoredKey of, CommandList& commands) { commands.Add<C>(of); }};
  }

  // Adds the commands for all values that the server hasn't confirmed.
  static void AddUnsynced(CommandList& commands);
  // Sends a value that has changed.
  static void Send(StoredKey key);
  // Marks all values as unknown to the server, for example after a switch to another account.
  static void MarkAllUnsynced();

 private:
  using AddCommand = void (*)(StoredKey key, CommandList& commands);
  struct Row {
    StoredKey Key;
    AddCommand Add;
  };
  ServerValue(StoredKey key, AddCommand add);
  static std::vector<Row>& Rows();
};

}  // namespace game
