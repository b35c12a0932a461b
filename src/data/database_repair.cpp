#include "data/database_repair.h"

#include <limits>
#include <set>

#include "data/keys.h"
#include "data/sqlite_database.h"
#include "data/transaction.h"
#include "shell/log_manager.h"

namespace game {
namespace {

namespace fs = std::filesystem;

constexpr int MaxDamagedFiles = 9;

// Returns false if `read` fails because the file is damaged. Other exceptions propagate.
template <class Read>
bool TryRead(Read read) {
  try {
    read();
    return true;
  } catch (const SqliteException& error) {
    if (!error.IsCorruption()) throw;
    LogManager::Error(LogTags::DatabaseManager, error.what());
    return false;
  }
}

struct TableDefinition {
  std::string Name, CreateStatement;
};

std::vector<TableDefinition> ReadTableDefinitions(SqliteDatabase& database) {
  std::vector<TableDefinition> tables;
  for (const DataRow& row : database.ExecuteQuery(
           "select name, sql from sqlite_master where type = 'table' and name not like 'sqlite_%'"))
    tables.push_back({row[0].AsText().value_or(""), row[1].AsText().value_or("")});
  return tables;
}

// Queries for rows that exist in the backup but not in the current database. They detect pages that were
// overwritten with other intact pages, which the integrity check doesn't notice. Each query covers only rows
// that the game never deletes while there is a backup.
const std::pair<std::string, const char*> missingRowQueries[] = {
    {"Inventory",
     "select 1 from earlier.Inventory where itemId in (1, 12) and (id, itemId) not in "
     "(select id, itemId from main.Inventory)"},
    {"simple_properties",
     "select 1 from earlier.simple_properties where pkey = 'KeyDeviceId' and pkey not in "
     "(select pkey from main.simple_properties)"},
    {"Levels",
     "select 1 from earlier.Levels where levelNo > (select coalesce(max(levelNo), 0) from main.Levels)"}};

// Returns the tables with missing rows (see missingRowQueries). Returns none if the backup can't be read. The
// backup stays attached until the database is closed.
std::set<std::string> OverwrittenTables(SqliteDatabase& database, const fs::path& backup) {
  std::set<std::string> overwritten;
  if (!fs::exists(backup)) return overwritten;
  try {
    database.ExecuteUpdate("attach ? as earlier", {backup.string()});
    for (const auto& [table, query] : missingRowQueries)
      if (!database.ExecuteQuery(query).empty()) overwritten.insert(table);
  } catch (const SqliteException& error) {
    LogManager::Warning(LogTags::DatabaseManager, error.what());
  }
  return overwritten;
}

// Whether the file is intact. SQLite accepts an empty file as a database without tables. If there is a
// backup, such a file must have lost its data, so the function returns false.
bool IsValidDatabase(const fs::path& file) {
  const fs::path backup = BackupPath(file);
  bool isValid = false;
  TryRead([&] {
    SqliteDatabase database(file);
    isValid = database.ExecuteQuery("pragma integrity_check(1)") == DataTable{{"ok"}} &&
              !(fs::exists(backup) && ReadTableDefinitions(database).empty()) &&
              OverwrittenTables(database, backup).empty();
  });
  return isValid;
}

std::string Quoted(const std::string& name) { return "\"" + name + "\""; }

// Inserts the row, unless the table already contains it.
void InsertIfMissing(SqliteDatabase& database, const std::string& table, const DataRow& row) {
  std::string insert = "insert or ignore into " + Quoted(table) + " values (?";
  for (size_t i = 1; i < row.size(); ++i) insert += ", ?";
  database.ExecuteUpdate(insert + ")", row);
}

enum class RowOrder { Forwards, Backwards };

// Copies the rows that fulfil the condition, one by one. Rows that `to` already contains are kept. Returns
// false if damage ended the copying early.
bool CopyRows(SqliteDatabase& from, SqliteDatabase& to, const std::string& table, RowOrder order,
              const std::string& condition = "true") {
  using Limits = std::numeric_limits<int64_t>;
  const bool backwards = order == RowOrder::Backwards;
  const std::string nextRowQuery =
      "select rowid, * from " + Quoted(table) + " where " + condition +
      (backwards ? " and rowid < ? order by rowid desc limit 1" : " and rowid > ? order by rowid limit 1");
  bool reachedEnd = false;
  TryRead([&] {
    int64_t lastId = backwards ? Limits::max() : Limits::min();
    while (true) {
      const DataTable found = from.ExecuteQuery(nextRowQuery, {lastId});
      if (found.empty()) break;
      const DataRow& row = found.front();
      const int64_t id = row.front().AsInt64();
      if (backwards ? id >= lastId : id <= lastId) return;  // damage can cause endless loops
      lastId = id;
      InsertIfMissing(to, table, DataRow(row.begin() + 1, row.end()));
    }
    reachedEnd = true;
  });
  return reachedEnd;
}

// Copies all readable tables and returns those that are complete. If a page is damaged, the rows after it are
// read backwards, from the end of the table. Overwritten tables (see OverwrittenTables) are left empty.
std::set<std::string> CopyTables(const fs::path& damaged, SqliteDatabase& to) {
  std::set<std::string> intactTables;
  TryRead([&] {
    SqliteDatabase from(damaged);
    const std::set<std::string> overwritten = OverwrittenTables(from, BackupPath(damaged));
    for (const auto& [table, createStatement] : ReadTableDefinitions(from)) {
      to.ExecuteUpdate(createStatement);
      if (overwritten.contains(table)) continue;
      if (CopyRows(from, to, table, RowOrder::Forwards))
        intactTables.insert(table);
      else
        CopyRows(from, to, table, RowOrder::Backwards);
    }
  });
  return intactTables;
}

// Returns the condition for restoring rows from the backup (see UnrestorableKeys).
std::string RestorableRowsCondition(const std::string& table) {
  if (table != "simple_properties" && table != "simple_sync_properties") return "true";
  std::string condition = "pkey not in (''";
  for (const StoredKey key : UnrestorableKeys) condition.append(", '").append(key).append("'");
  return condition + ")";
}

// Restores lost rows from the backup. Balances are restored as a whole, because a mix of old and current ones
// could contain both a booster and the coins that paid for it.
void RestoreFromBackup(const fs::path& backup, SqliteDatabase& to,
                       const std::set<std::string>& intactTables) {
  if (!fs::exists(backup)) return;
  TryRead([&] {
    SqliteDatabase from(backup);
    for (const auto& [table, createStatement] : ReadTableDefinitions(from)) {
      if (intactTables.contains(table)) continue;
      const bool exists = !to.ExecuteQuery("select 1 from sqlite_master where name = ?", {table}).empty();
      if (!exists) to.ExecuteUpdate(createStatement);
      if (table == "Inventory") to.ExecuteUpdate("delete from Inventory");  // the table of the balances
      CopyRows(from, to, table, RowOrder::Forwards, RestorableRowsCondition(table));
    }
  });
}

fs::path PathForDamagedFile(const fs::path& file) {
  fs::path candidate = file.string() + ".damaged";
  for (int number = 2; fs::exists(candidate) && number <= MaxDamagedFiles; ++number)
    candidate = file.string() + ".damaged" + std::to_string(number);
  return candidate;
}

fs::path JournalPath(const fs::path& database) { return database.string() + "-wal"; }

void SaveDamagedFile(const fs::path& file) {
  const fs::path savedFile = PathForDamagedFile(file);
  std::error_code ignored;
  fs::copy_file(file, savedFile, fs::copy_options::overwrite_existing, ignored);
  fs::copy_file(JournalPath(file), JournalPath(savedFile), fs::copy_options::overwrite_existing, ignored);
}

void BuildRepairedFile(const fs::path& file, const fs::path& repaired) {
  fs::remove(repaired);
  fs::remove(JournalPath(repaired));
  {
    SqliteDatabase to(repaired);
    Transaction transaction(to);
    const std::set<std::string> intactTables = CopyTables(file, to);
    RestoreFromBackup(BackupPath(file), to, intactTables);
    transaction.Commit();
  }
  // SQLite only leaves the journal behind if it couldn't write all changes to the file.
  if (fs::exists(JournalPath(repaired)))
    throw std::runtime_error("There is no disk space for the repaired database.");
}

}  // namespace

fs::path BackupPath(const fs::path& file) { return file.string() + ".copy"; }

// Replaces a damaged file with a repaired copy. Also deletes the old journal, because SQLite would apply it
// to the new file. If the game is killed before the replacement is finished, the next start finishes it.
void RepairDatabase(const fs::path& file) {
  const fs::path repaired = file.string() + ".mended", complete = file.string() + ".complete";
  if (!fs::exists(complete)) {
    if (!fs::exists(file) || IsValidDatabase(file)) return;
    BuildRepairedFile(file, repaired);
    SaveDamagedFile(file);
    fs::rename(repaired, complete);
  }
  fs::remove(JournalPath(file));
  fs::rename(complete, file);
}

}  // namespace game
