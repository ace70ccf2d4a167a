#pragma once

#include <cstddef>
#include <string_view>

#include "common/Value.h"

namespace qel {

/// A table's name where types stand: RowOf<"Item">.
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
  // Each with a space before and behind it.
  std::string_view columns;
};
inline constexpr Table kTables[] = {
#include "config/columns.inc"
};

// A call of these is what the compiler shows where a name is misspelt.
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
  consteval ColumnOf(const char* name) : _name(name) {
    constexpr std::string_view kColumns = columns::of(Table);
    for (std::size_t at = kColumns.find(_name); at != std::string_view::npos; at = kColumns.find(_name, at + 1))
      if (kColumns[at - 1] == ' ' && kColumns[at + _name.size()] == ' ') return;
    columns::theTableHasNoSuchColumn();
  }
  constexpr operator std::string_view() const { return _name; }

 private:
  std::string_view _name;
};

/// A record of this table, or null. Its columns are read by their names:
///
///   const auto item = config.row<"Item">(id);
///   item["Quality"].integer()
///
/// Where the name of a column is data itself, or rows of several tables come, it is handed on as the Value it is.
template <TableName Table>
class RowOf {
 public:
  /// No row.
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
