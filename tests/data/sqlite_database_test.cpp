#include "data/sqlite_database.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "data/transaction.h"
#include "support/expect_failures.h"
#include "support/full_disk.h"
#include "support/power_cut.h"
#include "support/temporary_folder.h"

namespace game {
namespace {

namespace fs = std::filesystem;

TEST(SqliteDatabase, StoresValuesOfAllTypes) {
  const support::TemporaryFolder folder;
  const std::string text = "'; DROP TABLE x; --\"";
  const int64_t big = (int64_t{1} << 32) + 1;
  constexpr double fraction = 1.23456, storedFraction = 1.2346;  // only four decimal places are kept
  {
    SqliteDatabase database(folder.Path() / "game.db");
    database.ExecuteUpdate("create table x (a text, b integer, c real, d text)");
    database.ExecuteUpdate("insert into x values (?, ?, ?, ?)", {text, big, fraction, std::nullopt});
  }
  SqliteDatabase database(folder.Path() / "game.db");
  const DataTable found = database.ExecuteQuery("select * from x where a = ?", {text});
  ASSERT_EQ(found.size(), 1u);
  EXPECT_EQ(found[0], (DataRow{text, big, storedFraction, std::nullopt}));
}

TEST(SqliteDatabase, ReopensAfterClose) {
  const support::TemporaryFolder folder;
  SqliteDatabase onDisk(folder.Path() / "game.db"), inMemory;
  for (SqliteDatabase* database : {&onDisk, &inMemory}) {
    database->ExecuteUpdate("create table x (a)");
    database->Close();
    EXPECT_EQ(database->ExecuteUpdate("insert into x values (1)"), 1);
  }
}

TEST(SqliteDatabase, CanWaitOnceForSeveralChanges) {
  const support::TemporaryFolder folder, copy;
  const support::PowerCut disk;
  SqliteDatabase database(folder.Path() / "game.db");
  database.ExecuteUpdate("create table x (a)");
  const auto insert = [&] { database.ExecuteUpdate("insert into x values (1)"); };
  insert();
  const int before = disk.SyncCount();
  {
    const JointDiskWait wait(database);
    for (int i = 0; i < 3; ++i) insert();
    EXPECT_EQ(disk.SyncCount(), before);
  }
  disk.CopySyncedFiles(folder.Path(), copy.Path());
  {
    const JointDiskWait withoutChanges(database);
  }
  EXPECT_EQ(disk.SyncCount(), before + 1);
  insert();
  EXPECT_EQ(disk.SyncCount(), before + 2) << "later changes must wait for the disk again";
  SqliteDatabase afterPowerCut(copy.Path() / "game.db");
  EXPECT_EQ(afterPowerCut.ExecuteQuery("select * from x").size(), 4u);
}

TEST(SqliteDatabase, WaitsForEachChangeIfItCannotWaitOnce) {
  const support::TemporaryFolder folder;
  const support::PowerCut disk;
  SqliteDatabase database(folder.Path() / "game.db");
  database.ExecuteUpdate("create table x (a)");
  const auto insert = [&] { database.ExecuteUpdate("insert into x values (1)"); };
  insert();
  int before = disk.SyncCount();
  {
    Transaction changes(database);
    const JointDiskWait insideTransaction(database);
    insert();
    changes.Commit();
    EXPECT_EQ(disk.SyncCount(), before + 1);
  }
  database.Close();
  const JointDiskWait whileClosed(database);
  insert();
  before = disk.SyncCount();
  insert();
  EXPECT_EQ(disk.SyncCount(), before + 1);
}

// The disk may have lost a part of the journal for good. SQLite ignores everything behind that part.
TEST(SqliteDatabase, StartsANewJournalAfterAFailedWait) {
  const support::TemporaryFolder folder, copy;
  support::PowerCut disk;
  SqliteDatabase database(folder.Path() / "game.db");
  database.ExecuteUpdate("create table x (a)");
  int reloads = 0;
  database.CacheInvalidated.Subscribe([&] { ++reloads; });
  support::ExpectFailures(1);
  {
    const JointDiskWait wait(database);
    database.ExecuteUpdate("insert into x values (1)");
    disk.FailNextSync();
  }
  EXPECT_EQ(reloads, 1) << "a later reload could undo a change that isn't stored yet";
  EXPECT_EQ(std::filesystem::file_size(folder.Path() / "game.db-wal"), 0u);
  disk.CopySyncedFiles(folder.Path(), copy.Path());
  SqliteDatabase afterPowerCut(copy.Path() / "game.db");
  EXPECT_EQ(afterPowerCut.ExecuteQuery("select * from x").size(), 1u);
}

TEST(SqliteDatabase, IsReadableOnlyByTheOwner) {
  const support::TemporaryFolder folder;
  SqliteDatabase database(folder.Path() / "game.db");
  database.ExecuteUpdate("create table x (a)");
  for (const auto& file : fs::directory_iterator(folder.Path()))
    EXPECT_EQ(file.status().permissions(), fs::perms::owner_read | fs::perms::owner_write) << file;
}

TEST(SqliteDatabase, ReportsTheFailedStatementButNoValues) {
  SqliteDatabase database;
  database.ExecuteUpdate("create table x (a unique)");
  database.ExecuteUpdate("insert into x values (?)", {"secret"});
  for (const char* sql : {"insert into x values (?)", "insert into y values (?)"}) {
    try {
      database.ExecuteUpdate(sql, {"secret"});
      ADD_FAILURE() << sql;
    } catch (const SqliteException& error) {
      EXPECT_NE(std::string(error.what()).find(sql), std::string::npos);
      EXPECT_EQ(std::string(error.what()).find("secret"), std::string::npos);
    }
  }
}

TEST(Transaction, StoresAllOrNothing) {
  SqliteDatabase database;
  database.ExecuteUpdate("create table x (a)");
  int rollbacks = 0;
  database.CacheInvalidated.Subscribe([&] { ++rollbacks; });
  const auto insert = [&] { database.ExecuteUpdate("insert into x values (1)"); };
  const auto count = [&] { return database.ExecuteQuery("select count(*) from x")[0][0].AsInt(); };
  {
    Transaction outer(database);
    insert();
    {
      Transaction dropped(database), inside(database);
      insert();
      inside.Commit();
    }
    EXPECT_EQ(count(), 1);
    {
      Transaction kept(database);
      insert();
      kept.Commit();
    }
    outer.Commit();
  }
  EXPECT_EQ(count(), 2);
  EXPECT_EQ(rollbacks, 1);
  {
    Transaction dropped(database);
    insert();
  }
  EXPECT_EQ(count(), 2);
}

TEST(Transaction, ReportsOnlyStoredChanges) {
  SqliteDatabase database;
  std::vector<std::string> reports;
  const auto report = [&](const char* name) {
    database.AfterCommit([&reports, name] { reports.push_back(name); });
  };
  // Makes a change in a transaction. `more`: further changes before the transaction ends.
  const auto change = [&](
                          const char* name, bool commits, const std::function<void()>& more = [] {}) {
    Transaction changes(database);
    report(name);
    more();
    if (commits) changes.Commit();
  };
  using Reports = std::vector<std::string>;
  change("outer", true, [&] {
    change("inner", true);
    change("undone", false);
    report("last");
    EXPECT_EQ(reports, Reports());
  });
  EXPECT_EQ(reports, (Reports{"outer", "inner", "last"}));
  reports.clear();
  change("undone", false, [&] { change("undone with it", true); });
  report("without a transaction");
  EXPECT_EQ(reports, Reports{"without a transaction"});
}

// A failed save must neither store half of the changes nor block later saves.
TEST(Transaction, LosesOnlyTheFailedChangesOnAFullDisk) {
  const support::TemporaryFolder folder;
  support::FullDisk disk;
  SqliteDatabase database(folder.Path() / "game.db");
  database.ExecuteUpdate("create table x (a)");
  const auto count = [&] { return database.ExecuteQuery("select count(*) from x")[0][0].AsInt(); };
  const auto insert = [&] { database.ExecuteUpdate("insert into x values (zeroblob(10000))"); };
  // Inserts more than SQLite keeps in memory, so that it notices the full disk during the transaction.
  const auto insertMany = [&] {
    for (int i = 0; i < 500; ++i) insert();
  };
  database.ExecuteQuery("pragma cache_size = 10");

  const std::function<void()> saves[] = {
      insert,
      [&] {
        Transaction transaction(database);
        insert();
        transaction.Commit();
      },
      [&] {
        Transaction outer(database);
        insert();
        {
          Transaction inner(database);
          EXPECT_THROW(insertMany(), SqliteException);
        }
        EXPECT_THROW(insert(), SqliteException) << "no change may be stored without the earlier ones";
        EXPECT_THROW(Transaction another(database), SqliteException);
        outer.Commit();
      },
  };
  int stored = 0;
  for (const auto& save : saves) {
    disk.IsFull = true;
    EXPECT_THROW(save(), SqliteException);
    EXPECT_EQ(count(), stored);
    disk.IsFull = false;
    Transaction transaction(database);
    insert();
    transaction.Commit();
    EXPECT_EQ(count(), ++stored);
  }
}

}  // namespace
}  // namespace game
