// Base classes of stored records and their tables.
#pragma once

#include <concepts>
#include <optional>
#include <variant>
#include <vector>

#include "data/db_table.h"

namespace game {

// Base class of all stored records. A record without an id isn't stored yet.
struct Entity {
  std::optional<int64_t> Id;
};

// A column and the field that holds its value.
template <class T>
struct Column : TableColumn {
  using Member = std::variant<int T::*, int64_t T::*, std::string T::*>;
  Column(std::string_view name, std::string_view type, Member field, std::string_view typeInOldTables = {})
      : TableColumn{name, type, typeInOldTables}, Field(field) {}
  Member Field;
};

// Base class of tables. Converts records into rows and back, using the list of columns.
template <std::derived_from<Entity> T>
class GenericDao {
 public:
  // Inserts a new record and sets its id.
  void CreateEntity(T& entity) { entity.Id = _table.Insert(ToRow(entity)); }
  // Updates the record's row. If there is none, inserts one with a new id.
  void CreateOrUpdate(T& entity) {
    if (entity.Id && _table.Update(ToRow(entity))) return;
    entity.Id.reset();
    CreateEntity(entity);
  }
  // Updates the record's row. Does nothing if the row has been deleted.
  void UpdateEntity(const T& entity) { _table.Update(ToRow(entity)); }
  void DeleteEntity(int64_t id) { _table.Delete("where id = ?", {id}); }
  void RemoveAll() { _table.Delete(); }

  std::optional<T> FindByPrimaryKey(int64_t id) const { return FindFirst("where id = ?", {id}); }
  std::vector<T> FindAll() const { return Find(""); }
  int CountAll() const { return _table.Count(); }

 protected:
  static constexpr std::string_view AutoIncrement = "INTEGER NOT NULL PRIMARY KEY AUTOINCREMENT";
  static constexpr std::string_view GivenId = "INTEGER NOT NULL PRIMARY KEY";

  GenericDao(std::string_view name, std::string_view idType, std::vector<Column<T>> columns)
      : _columns(std::move(columns)), _table(name, idType, {_columns.begin(), _columns.end()}) {}

  // Returns the records selected by a clause ("where type = ? order by id").
  std::vector<T> Find(std::string_view clause, std::initializer_list<DbValue> parameters = {}) const {
    std::vector<T> found;
    for (const DataRow& row : _table.Select(clause, parameters)) found.push_back(FromRow(row));
    return found;
  }
  std::optional<T> FindFirst(std::string_view clause, std::initializer_list<DbValue> parameters = {}) const {
    const DataTable rows = _table.Select(clause, parameters);
    return rows.empty() ? std::nullopt : std::optional(FromRow(rows.front()));
  }

  DbTable& Rows() { return _table; }
  const DbTable& Rows() const { return _table; }

 private:
  DataRow ToRow(const T& entity) const {
    DataRow row{entity.Id};
    for (const Column<T>& column : _columns)
      std::visit([&](auto field) { row.emplace_back(entity.*field); }, column.Field);
    return row;
  }
  T FromRow(const DataRow& row) const {
    T entity;
    entity.Id = row[0].AsInt64();
    for (size_t i = 0; i < _columns.size(); ++i)
      std::visit([&](auto field) { row[i + 1].Read(entity.*field); }, _columns[i].Field);
    return entity;
  }

  std::vector<Column<T>> _columns;
  DbTable _table;
};

}  // namespace game
