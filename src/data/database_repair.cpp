#include "data/database_repair.h"

#include <limits>

#include "data/sqlite_database.h"
#include "data/transaction.h"
#include "shell/log_manager.h"

namespace game {
namespace {

namespace fs = std::filesystem;

constexpr int MostCopies = 9;

// Whatever is read from a damaged file may fail. Other failures are none of its own.
template <class Read>
bool IsReadable(Read read) {
  try {
    read();
    return true;
  } catch (const SqliteException& error) {
    if (!error.IsDamage()) throw;
    LogManager::Error(LogTags::DatabaseManager, error.what());
    return false;
  }
}

bool IsWhole(const fs::path& file) {
  DataTable found;
  const bool readable =
      IsReadable([&] { found = SqliteDatabase(file).ExecuteQuery("pragma integrity_check(1)"); });
  return readable && found == DataTable{{"ok"}};
}

// Row by row up to the end, or to the first damage: then the result is false. Rows that are there already
// stay.
bool CopyRows(SqliteDatabase& from, SqliteDatabase& to, const std::string& table, bool backwards) {
  using Limits = std::numeric_limits<int64_t>;
  const std::string next = "select rowid, * from " + table +
                           (backwards ? " where rowid < ? order by rowid desc limit 1"
                                      : " where rowid > ? order by rowid limit 1");
  bool reachedEnd = false;
  IsReadable([&] {
    int64_t last = backwards ? Limits::max() : Limits::min();
    for (DataTable rows; !(rows = from.ExecuteQuery(next, {last})).empty();) {
      DataRow& row = rows.front();
      const int64_t id = row.front().AsInt64();
      if (backwards ? id >= last : id <= last) return;  // damage can lead in circles
      last = id;
      row.erase(row.begin());
      std::string insert = "insert or ignore into " + table + " values (?";
      for (size_t i = 1; i < row.size(); ++i) insert += ", ?";
      to.ExecuteUpdate(insert + ")", row);
    }
    reachedEnd = true;
  });
  return reachedEnd;
}

// A damaged page ends the way through a table, so the rows behind it are reached from the other end.
void CopyTables(const fs::path& damaged, const fs::path& mended) {
  SqliteDatabase to(mended);
  Transaction together(to);
  IsReadable([&] {
    SqliteDatabase from(damaged);
    for (const DataRow& row : from.ExecuteQuery(
             "select name, sql from sqlite_master where type = 'table' and name not like 'sqlite_%'")) {
      const std::string table = "\"" + row[0].AsText().value_or("") + "\"";
      to.ExecuteUpdate(row[1].AsText().value_or(""));
      if (!CopyRows(from, to, table, false)) CopyRows(from, to, table, true);
    }
  });
  together.Commit();
}

fs::path PlaceForCopy(const fs::path& file) {
  fs::path place = file.string() + ".damaged";
  for (int number = 2; fs::exists(place) && number <= MostCopies; ++number)
    place = file.string() + ".damaged" + std::to_string(number);
  return place;
}

}  // namespace

void RepairDatabase(const fs::path& file) {
  if (!fs::exists(file) || IsWhole(file)) return;
  const fs::path mended = file.string() + ".mended";
  fs::remove(mended);
  CopyTables(file, mended);

  const fs::path kept = PlaceForCopy(file);
  const auto journalOf = [](const fs::path& database) { return database.string() + "-wal"; };
  std::error_code ignored;
  fs::copy_file(file, kept, fs::copy_options::overwrite_existing, ignored);
  fs::copy_file(journalOf(file), journalOf(kept), fs::copy_options::overwrite_existing, ignored);
  fs::remove(journalOf(file));  // what it holds would be written into the new file
  fs::rename(mended, file);
}

}  // namespace game
