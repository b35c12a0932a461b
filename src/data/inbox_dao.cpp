#include "data/inbox_dao.h"

#include "data/sqlite_database.h"
#include "data/transaction.h"
#include "engine/files.h"
#include "engine/value.h"
#include "shell/log_manager.h"

namespace game {
namespace {

engine::Files::Path BackupFile(std::string_view userId) {
  return engine::Files::Current().DataFolder() / (std::string(userId) + ".dat");
}

engine::Value ToValue(const InboxEntity& entry) {
  engine::Value value = engine::Value::Object();
  value.Set("id", double(*entry.Id));
  value.Set("from", entry.From);
  value.Set("messageId", entry.MessageId);
  value.Set("fromId", double(entry.FromId));
  value.Set("type", entry.Type);
  return value;
}

InboxEntity FromValue(const engine::Value& value) {
  return {{int64_t(value["id"].AsNumber())},
          value["from"].AsString(),
          value["messageId"].AsString(),
          int64_t(value["fromId"].AsNumber()),
          int(value["type"].AsNumber())};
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

void InboxDAO::SaveToFile(std::string_view userId) const {
  engine::Value list = engine::Value::List();
  for (const InboxEntity& entry : GetAllEntries()) list.Push(ToValue(entry));
  engine::Files& files = engine::Files::Current();
  const bool saved = list.Size() == 0
                         ? files.Remove(BackupFile(userId))
                         : files.Write(BackupFile(userId), list.Text(), engine::FileAccess::OwnerOnly);
  if (!saved) LogManager::Error(LogTags::InboxDao, "Inbox Dao Save to local file Error:{0}", userId);
}

void InboxDAO::LoadFromFile(std::string_view userId) {
  const auto content = engine::Files::Current().Read(BackupFile(userId));
  if (!content) return;
  try {
    const engine::Value list = engine::Value::Parse(*content);
    Transaction changes(Rows().Database());
    for (const engine::Value& value : list.Items()) {
      InboxEntity entry = FromValue(value);
      CreateOrUpdate(entry);
    }
    changes.Commit();
  } catch (const engine::ValueError& error) {
    LogManager::Error(LogTags::InboxDao, "Inbox Dao Load from local file Error:{0}", error.what());
  }
}

}  // namespace game
