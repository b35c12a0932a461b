#include "data/sqlite_database.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "data/transaction.h"
#include "support/temporary_folder.h"

namespace game {
namespace {

namespace fs = std::filesystem;

TEST(SqliteDatabase, KeepsEveryValueAsItWasGiven) {
  const support::TemporaryFolder folder;
  const std::string text = "'; DROP TABLE x; --\"";
  const int64_t big = (int64_t{1} << 32) + 1;
  {
    SqliteDatabase database(folder.Path() / "game.db");
    database.ExecuteUpdate("create table x (a text, b integer, c real, d text)");
    database.ExecuteUpdate("insert into x values (?, ?, ?, ?)", {text, big, 1.23456, std::nullopt});
  }
  SqliteDatabase database(folder.Path() / "game.db");
  const DataTable found = database.ExecuteQuery("select * from x where a = ?", {text});
  ASSERT_EQ(found.size(), 1u);
  EXPECT_EQ(found[0], (DataRow{text, big, 1.2346, std::nullopt}));
}

TEST(SqliteDatabase, OpensAgainAfterClose) {
  const support::TemporaryFolder folder;
  SqliteDatabase onDisk(folder.Path() / "game.db"), inMemory;
  for (SqliteDatabase* database : {&onDisk, &inMemory}) {
    database->ExecuteUpdate("create table x (a)");
    database->Close();
    EXPECT_EQ(database->ExecuteUpdate("insert into x values (1)"), 1);
  }
}

TEST(SqliteDatabase, OnlyTheOwnerCanReadTheFile) {
  const support::TemporaryFolder folder;
  SqliteDatabase database(folder.Path() / "game.db");
  database.ExecuteUpdate("create table x (a)");
  for (const auto& file : fs::directory_iterator(folder.Path()))
    EXPECT_EQ(file.status().permissions(), fs::perms::owner_read | fs::perms::owner_write) << file;
}

TEST(SqliteDatabase, FailuresNameTheStatementButNoValue) {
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
  int takenBack = 0;
  database.RolledBack.Subscribe([&] { ++takenBack; });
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
  EXPECT_EQ(takenBack, 1);
  {
    Transaction dropped(database);
    insert();
  }
  EXPECT_EQ(count(), 2);
}

}  // namespace
}  // namespace game
