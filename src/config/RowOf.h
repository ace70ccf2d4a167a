#pragma once

#include <cstddef>
#include <string_view>

#include "common/Value.h"

namespace qel {

/// The name of a table as a template argument: RowOf<"Item">.
template <std::size_t Size>
struct TableName {
  char text[Size] = {};
  consteval TableName(const char (&name)[Size]) {
    for (std::size_t i = 0; i < Size; ++i) text[i] = name[i];
  }
  constexpr operator std::string_view() const { return {text, Size - 1}; }
};

namespace columns {

struct Table {
  std::string_view name;
  // The names of the columns, each with a space before and after it.
  std::string_view columns;
};
inline constexpr Table kTables[] = {
#include "config/columns.inc"
};

// These functions have no definition. The compiler names them in its error message when a table or column is misspelt.
void thereIsNoSuchTable();
void theTableHasNoSuchColumn();

consteval std::string_view of(std::string_view table) {
  for (const Table& known : kTables)
    if (known.name == table) return known.columns;
  thereIsNoSuchTable();
  return {};
}

}  // namespace columns

/// A column that the table has; one that it lacks doesn't compile.
template <TableName Table>
class ColumnOf {
 public:
  consteval ColumnOf(const char* name) : _name(known(name)) {}
  constexpr operator std::string_view() const { return _name; }

 private:
  static consteval std::string_view known(std::string_view name) {
    constexpr std::string_view kColumns = columns::of(Table);
    for (std::size_t at = kColumns.find(name); at != std::string_view::npos; at = kColumns.find(name, at + 1))
      if (kColumns[at - 1] == ' ' && kColumns[at + name.size()] == ' ') return name;
    columns::theTableHasNoSuchColumn();
    return {};
  }

  std::string_view _name;
};

/// A record of this table, or null. Its columns are read by name:
///
///   const auto item = config.row<"Item">(id);
///   item["Quality"].integer()
///
/// Convert it to a Value where the column's name is only known at run time, or for rows of several tables.
template <TableName Table>
class RowOf {
 public:
  /// Stands for a row that doesn't exist: isNull() is true.
  RowOf() : _record(&kNone) {}
  explicit RowOf(const Value& record) : _record(&record) {}

  const Value& operator[](ColumnOf<Table> column) const { return (*_record)[column]; }
  bool has(ColumnOf<Table> column) const { return _record->has(column); }
  bool contains(ColumnOf<Table> column) const { return _record->contains(column); }
  bool isNull() const { return _record->isNull(); }
  bool isMap() const { return _record->isMap(); }
  bool present() const { return _record->present(); }

  const Value& record() const { return *_record; }
  operator const Value&() const { return *_record; }

 private:
  inline static const Value kNone;
  const Value* _record;
};

}  // namespace qel
