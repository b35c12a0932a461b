// Creates a table in the player's database, and reads and changes its rows.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "data/db_value.h"

namespace game {

class SqliteDatabase;

// Definition of a column other than the primary key "id".
struct TableColumn {
  std::string_view Name;
  std::string_view Type;
  // SQL type for adding the column to a table that an older version has created. Empty if all versions have
  // the column.
  std::string_view TypeInOldTables;
};

// Prepares the statements for a table whose first column is the primary key "id". A row contains the id,
// followed by the other columns in the order of `columns`.
class DbTable {
 public:
  // Creates the table if it doesn't exist, and adds columns that an older version didn't have.
  DbTable(std::string_view name, std::string_view idType, const std::vector<TableColumn>& columns);

  // Returns the rows selected by a clause ("where type = ? order by id"), or all rows.
  DataTable Select(std::string_view clause = {}, std::initializer_list<DbValue> parameters = {}) const;
  // Inserts a row and returns its id. If the id is null, the database assigns one.
  int64_t Insert(const DataRow& row);
  // Updates the row with the same id. Returns false if there is none.
  bool Update(const DataRow& row);
  // Deletes the rows selected by a clause, or all rows.
  void Delete(std::string_view clause = {}, std::initializer_list<DbValue> parameters = {});
  // Returns the number of rows selected by a clause, or of all rows.
  int Count(std::string_view clause = {}, std::initializer_list<DbValue> parameters = {}) const;

  SqliteDatabase& Database() const { return _database; }

 private:
  void AddMissingColumns(const std::vector<TableColumn>& columns);
  bool HasColumn(std::string_view column) const;

  SqliteDatabase& _database;
  const std::string _name;
  std::string _select, _insert, _update;
};

}  // namespace game
