// One table of the database, row by row.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "data/db_value.h"

namespace game {

class SqliteDatabase;

// What is known of a column besides the field that it is read into.
struct TableColumn {
  std::string_view Name;
  std::string_view Type;
  // Set for columns that came with a later version: how tables of older versions get them.
  std::string_view AddedAs;
};

// Holds the statements for a table whose first column is its primary key "id". Rows are values in the order
// of the columns, the id first.
class DbTable {
 public:
  // Makes the table when it is missing, and adds the columns that an older version didn't have.
  DbTable(std::string_view name, std::string_view idType, const std::vector<TableColumn>& columns);

  // The rows that a clause picks and orders ("where type = ? order by id"); all rows without one.
  DataTable Select(std::string_view clause = {}, std::initializer_list<DbValue> parameters = {}) const;
  // Inserts a row and gives its id; an id that is nothing is given by the database.
  int64_t Insert(const DataRow& row);
  // Changes the row with the row's id. False when there is none.
  bool Update(const DataRow& row);
  // Deletes the rows that a clause picks; all rows without one.
  void Delete(std::string_view clause = {}, std::initializer_list<DbValue> parameters = {});
  // How many rows a clause picks.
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
