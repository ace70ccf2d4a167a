#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/CheckedFields.h"

/// FIELDS for the rows of a table, whose columns begin with a capital: COLUMNS(id, quickGet) reads "Id" and "QuickGet".
#define COLUMNS(...)                                                                                           \
  template <class F>                                                                                           \
  void fields(F& f) {                                                                                          \
    static constexpr auto kOwnFieldNames = ::qel::fields::splitNames<sizeof #__VA_ARGS__, true>(#__VA_ARGS__); \
    ::qel::fields::visit(f, kOwnFieldNames.text, __VA_ARGS__);                                                 \
  }

namespace qel {

/// How the records of a table become structs. Each struct lists all columns of its table and names the table.
/// ConfigReader finds the rows:
///
///   struct MailTemplateRow {
///     static const RowKind kTable;
///     std::string id, title;
///     int quickGet = 0;
///     COLUMNS(id, title, quickGet)
///   };
///   const RowKind MailTemplateRow::kTable = readRows<MailTemplateRow>("MailTemplate");  // in its source
///
///   config.row<MailTemplateRow>("Mail001").quickGet
///
/// Conditions, costs and lists can stay a Value as long as no code needs their parts.
class RowKind {
 public:
  /// Makes a std::vector of `count` rows with default values.
  using Make = std::shared_ptr<void> (*)(std::size_t count);
  using At = void* (*)(void* rows, std::size_t index);
  /// Reads a record into a row, and returns what is wrong with its columns.
  using Read = std::vector<std::string> (*)(void* row, const Value& record);
  using Columns = std::vector<std::string> (*)();

  RowKind(const char* name, Make makeRows, At rowAt, Read readRow, Columns allColumns);
  RowKind(const RowKind&) = delete;

  const char* const table;
  const Make make;
  const At at;
  const Read read;
  const Columns columns;
  // The number of the typed table, from 0.
  const std::size_t number;

  static const std::vector<const RowKind*>& all();
};

namespace rows {

struct Reader {
  const Value& record;
  std::vector<std::string> columns, faults;
  template <class M>
  void operator()(const char* name, M& member) {
    columns.emplace_back(name);
    const Value* found = record.find(name);
    if (!found || found->isNull()) return;
    if (const std::string fault = checked::read(*found, member); !fault.empty()) faults.push_back(name + fault);
  }
  /// The faults of the columns, and the columns of the record that the struct doesn't have.
  std::vector<std::string> allFaults() const;
};

template <class Row>
std::vector<std::string> read(void* to, const Value& record) {
  Row& row = *static_cast<Row*>(to);
  row = Row();
  Reader reader{record, {}, {}};
  row.fields(reader);
  return reader.allFaults();
}
template <class Row>
std::vector<std::string> columns() {
  Row row;
  const Value none;
  Reader reader{none, {}, {}};
  row.fields(reader);
  return reader.columns;
}

}  // namespace rows

template <class Row>
RowKind readRows(const char* table) {
  return RowKind(
      table, [](std::size_t count) -> std::shared_ptr<void> { return std::make_shared<std::vector<Row>>(count); },
      [](void* rows, std::size_t index) -> void* { return &(*static_cast<std::vector<Row>*>(rows))[index]; },
      &rows::read<Row>, &rows::columns<Row>);
}

}  // namespace qel
