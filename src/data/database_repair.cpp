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

constexpr const char* EveryTable =
    "select name, sql from sqlite_master where type = 'table' and name not like 'sqlite_%'";

// A file that was cut down to nothing is a whole database without tables.
bool IsWhole(const fs::path& file) {
  bool isWhole = false;
  IsReadable([&] {
    SqliteDatabase database(file);
    isWhole = database.ExecuteQuery("pragma integrity_check(1)") == DataTable{{"ok"}} &&
              !(fs::exists(CopyOfDatabase(file)) && database.ExecuteQuery(EveryTable).empty());
  });
  return isWhole;
}

std::string Quoted(const DbValue& name) { return "\"" + name.AsText().value_or("") + "\""; }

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

// A damaged page ends the way through a table, so the rows behind it are reached from the other end. Gives
// the tables that are all there.
std::set<std::string> CopyTables(const fs::path& damaged, SqliteDatabase& to) {
  std::set<std::string> whole;
  IsReadable([&] {
    SqliteDatabase from(damaged);
    for (const DataRow& row : from.ExecuteQuery(EveryTable)) {
      const std::string table = Quoted(row[0]);
      to.ExecuteUpdate(row[1].AsText().value_or(""));
      if (CopyRows(from, to, table, false))
        whole.insert(table);
      else
        CopyRows(from, to, table, true);
    }
  });
  return whole;
}

// Balances belong together: with some of today and some of then, what was bought in between would be paid for
// and be there all the same. And what the server has confirmed since then isn't to be given again.
void CompleteFromCopy(const fs::path& copy, SqliteDatabase& to, const std::set<std::string>& whole) {
  if (!fs::exists(copy)) return;
  IsReadable([&] {
    SqliteDatabase from(copy);
    const std::string values = "\"simple_sync_properties\"", balances = "\"Inventory\"";
    for (const DataRow& row : from.ExecuteQuery(EveryTable)) {
      const std::string table = Quoted(row[0]);
      if (whole.contains(table)) continue;
      if (to.ExecuteQuery("select 1 from sqlite_master where name = ?", {row[0]}).empty())
        to.ExecuteUpdate(row[1].AsText().value_or(""));
      if (table == balances) to.ExecuteUpdate("delete from " + table);
      CopyRows(from, to, table, false);
      if (table == values) to.ExecuteUpdate("delete from " + table + " where pkey = ?", {KeyPaidGoods});
    }
  });
}

fs::path PlaceForCopy(const fs::path& file) {
  fs::path place = file.string() + ".damaged";
  for (int number = 2; fs::exists(place) && number <= MostCopies; ++number)
    place = file.string() + ".damaged" + std::to_string(number);
  return place;
}

}  // namespace

fs::path CopyOfDatabase(const fs::path& file) { return file.string() + ".copy"; }

void RepairDatabase(const fs::path& file) {
  if (!fs::exists(file) || IsWhole(file)) return;
  const fs::path mended = file.string() + ".mended";
  fs::remove(mended);
  {
    SqliteDatabase to(mended);
    Transaction together(to);
    CompleteFromCopy(CopyOfDatabase(file), to, CopyTables(file, to));
    together.Commit();
  }

  const fs::path kept = PlaceForCopy(file);
  const auto journalOf = [](const fs::path& database) { return database.string() + "-wal"; };
  std::error_code ignored;
  fs::copy_file(file, kept, fs::copy_options::overwrite_existing, ignored);
  fs::copy_file(journalOf(file), journalOf(kept), fs::copy_options::overwrite_existing, ignored);
  fs::remove(journalOf(file));  // what it holds would be written into the new file
  fs::rename(mended, file);
}

}  // namespace game
