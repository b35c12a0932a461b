#include "data/inbox_dao.h"

#include "data/sqlite_database.h"
#include "data/transaction.h"
#include "engine/files.h"
#include "shell/log_manager.h"
#include "wire/codec.h"

namespace game {
namespace {

engine::Files::Path InboxFile(std::string_view userId) {
  return engine::Files::Current().DataFolder() / (std::string(userId) + ".dat");
}

// File format of an InboxEntity (see InboxDAO::SaveToFile).
struct SavedLife {
  int64_t id = 0;
  std::string from;
  std::string messageId;
  int64_t fromId = 0;
  int32_t type = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, id);
    field.Optional(2, from);
    field.Optional(3, messageId);
    field.Optional(4, fromId);
    field.Optional(5, type);
  }
};

struct SavedInbox {
  std::vector<SavedLife> lives;
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, lives); }
};

// Returns an empty inbox if the file is missing or invalid.
SavedInbox ReadInbox(std::string_view userId) {
  const std::string content = engine::Files::Current().Read(InboxFile(userId)).value_or("");
  try {
    return wire::ReadWithLength<SavedInbox>(content).value_or(SavedInbox());
  } catch (const wire::Error& error) {
    LogManager::Error(LogTags::InboxDao, "Inbox Dao Load from local file Error:{0}", error.what());
    return {};
  }
}

}  // namespace

InboxDAO::InboxDAO()
    : GenericDao("InboxEntries", AutoIncrement,
                 {{"from", "TEXT NOT NULL", &InboxEntity::From},
                  {"messageId", "TEXT", &InboxEntity::MessageId, "TEXT"},
                  {"fromId", "INTEGER", &InboxEntity::FromId, "INTEGER NOT NULL DEFAULT(0)"},
                  {"type", "INTEGER", &InboxEntity::Type, "INTEGER DEFAULT(0)"}}) {}

bool InboxDAO::AddEntry(std::string from, std::string messageId, int64_t fromId, int type) {
  if (Rows().Count("where messageId = ? and fromId = ?", {messageId, fromId}) > 0) return false;
  InboxEntity entry{{}, std::move(from), std::move(messageId), fromId, type};
  CreateEntity(entry);
  return true;
}

bool InboxDAO::SaveToFile(std::string_view userId) const {
  SavedInbox inbox;
  for (const InboxEntity& entry : GetAllEntries())
    inbox.lives.push_back({*entry.Id, entry.From, entry.MessageId, entry.FromId, entry.Type});
  engine::Files& files = engine::Files::Current();
  const engine::Files::Path file = InboxFile(userId);
  const bool saved = inbox.lives.empty()
                         ? files.Remove(file)
                         : files.Write(file, wire::WriteWithLength(inbox), engine::FileAccess::OwnerOnly);
  if (!saved) LogManager::Error(LogTags::InboxDao, "Inbox Dao Save to local file Error:{0}", userId);
  return saved;
}

void InboxDAO::LoadFromFile(std::string_view userId) {
  const SavedInbox inbox = ReadInbox(userId);
  Transaction changes(Rows().Database());
  for (const SavedLife& life : inbox.lives) {
    InboxEntity entry{{}, life.from, life.messageId, life.fromId, life.type};
    CreateEntity(entry);  // with a new id
  }
  changes.Commit();
}

}  // namespace game
