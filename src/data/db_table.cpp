#include "data/db_table.h"

#include "data/database_manager.h"
#include "shell/log_manager.h"

namespace game {
namespace {

// Quotes the name, as some columns are named like SQL keywords.
std::string Quoted(std::string_view name) { return "\"" + std::string(name) + "\""; }

std::string ColumnsAfterId(const std::vector<TableColumn>& columns, std::string_view suffix) {
  std::string list;
  for (const TableColumn& column : columns) list += ", " + Quoted(column.Name) + std::string(suffix);
  return list;
}

std::string PlaceholdersAfterId(size_t count) {
  std::string marks;
  for (size_t i = 0; i < count; ++i) marks += ", ?";
  return marks;
}

}  // namespace

DbTable::DbTable(std::string_view name, std::string_view idType, const std::vector<TableColumn>& columns)
    : _database(*DatabaseManager::Instance()), _name(name) {
  std::string create = "create table if not exists " + _name + " (id " + std::string(idType);
  for (const TableColumn& column : columns)
    create += ", " + Quoted(column.Name) + " " + std::string(column.Type);
  _database.ExecuteUpdate(create + ")");
  AddMissingColumns(columns);

  _select = "select id" + ColumnsAfterId(columns, "") + " from " + _name + " ";
  _insert = "insert into " + _name + " (id" + ColumnsAfterId(columns, "") + ") values (?" +
            PlaceholdersAfterId(columns.size()) + ")";
  _update = "update " + _name + " set id = ?1" + ColumnsAfterId(columns, " = ?") + " where id = ?1";
}

void DbTable::AddMissingColumns(const std::vector<TableColumn>& columns) {
  for (const TableColumn& column : columns) {
    if (column.TypeInOldTables.empty() || HasColumn(column.Name)) continue;
    LogManager::Warning(LogTags::DatabaseManager,
                        "Migrated from old {0} Database. This table has {1} column!", _name, column.Name);
    _database.ExecuteUpdate("alter table " + _name + " add column " + Quoted(column.Name) + " " +
                            std::string(column.TypeInOldTables));
  }
}

bool DbTable::HasColumn(std::string_view column) const {
  return !_database
              .ExecuteQuery("select 1 from pragma_table_info(?) where name = ? collate nocase",
                            {_name, column})
              .empty();
}

DataTable DbTable::Select(std::string_view clause, std::initializer_list<DbValue> parameters) const {
  return _database.ExecuteQuery(_select + std::string(clause), parameters);
}

int64_t DbTable::Insert(const DataRow& row) {
  _database.ExecuteUpdate(_insert, row);
  return _database.LastInsertedId();
}

bool DbTable::Update(const DataRow& row) { return _database.ExecuteUpdate(_update, row) > 0; }

void DbTable::Delete(std::string_view clause, std::initializer_list<DbValue> parameters) {
  _database.ExecuteUpdate("delete from " + _name + " " + std::string(clause), parameters);
}

int DbTable::Count(std::string_view clause, std::initializer_list<DbValue> parameters) const {
  return _database.ExecuteQuery("select count(*) from " + _name + " " + std::string(clause), parameters)[0][0]
      .AsInt();
}

}  // namespace game
