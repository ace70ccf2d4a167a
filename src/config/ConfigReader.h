#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"
#include "config/Rows.h"

namespace qel {

/// Finds records of the config tables. A table is read on first use and kept; readers share its records.
///
/// Tables lie in data/config/<feature>/<Table>.json, each a map from id to record. A table may have a file in several
/// features, each bringing its own rows.
class ConfigReader {
 public:
  /// `folder` has one folder for each feature; the default is the shipped game data.
  explicit ConfigReader(std::string folder = {});

  /// -1 when there are no tables at all.
  int getConfigVersion() const;
  /// The whole table, or null.
  const Value& getDataTable(std::string_view table);
  /// The record, or null. Ids are texts, even where they are numbers.
  const Value& getRecordById(std::string_view table, std::string_view id);
  const Value& requireRecordById(std::string_view table, std::string_view id);
  /// The record that a reference such as "Item::IM_Cocoa2" names: table and id.
  const Value& getRecordByRef(std::string_view reference);
  const Value& requireRecordByRef(std::string_view reference);
  const Value& getDataByNameIdAndKey(std::string_view table, std::string_view id, std::string_view key);
  const Value& requireDataByNameIdAndKey(std::string_view table, std::string_view id, std::string_view key);
  /// The ids of a table, feature by feature; empty for an unknown table.
  const std::vector<std::string>& getKeysOfTable(std::string_view table);

  /// Like getRecordById, but with the table's name as a template argument, so that a misspelt column doesn't compile.
  template <TableName Table>
  RowOf<Table> row(std::string_view id) {
    return RowOf<Table>(getRecordById(Table, id));
  }
  template <TableName Table>
  RowOf<Table> requireRow(std::string_view id) {
    return RowOf<Table>(requireRecordById(Table, id));
  }

  /// A game constant: the field "content" of its row in ConfigValue.
  const Value& constant(std::string_view name) { return getDataByNameIdAndKey("ConfigValue", name, "content"); }

  /// The row of a typed table (Rows.h), or null. The pointer stays valid, and the row has the changes of setField().
  template <class Row>
  const Row* find(std::string_view id) {
    return static_cast<const Row*>(findRow(Row::kTable, id));
  }
  /// Like find(), but returns a row with default values for an unknown id.
  template <class Row>
  const Row& row(std::string_view id) {
    static const Row kNone{};
    const Row* found = find<Row>(id);
    return found ? *found : kNone;
  }
  /// All rows of a typed table, in the order of the features; empty for a table that can't be read.
  template <class Row>
  const std::vector<Row>& rows() {
    static const std::vector<Row> kNone;
    const auto* all = static_cast<const std::vector<Row>*>(rowsOf(Row::kTable).rows.get());
    return all ? *all : kNone;
  }

  /// Changes one field for all users of this reader, also in records that were handed out before.
  void setField(std::string_view table, std::string_view id, std::string_view key, Value value);

  /// Keeps something that took long to compute from the tables, for all users of this reader. setField() discards it.
  ///
  ///   double& strength = config.derived<HeroStrengths>()[heroId];
  template <class Kept>
  Kept& derived() {
    std::shared_ptr<void>& kept = _derived[typeid(Kept)];
    if (!kept) kept = std::make_shared<Kept>();
    return *static_cast<Kept*>(kept.get());
  }

  /// Throws with the name of the file when a table can't be read, so that nobody plays with only a part of the rules.
  void requireTables() const;
  /// Every table there is, by name.
  std::vector<std::string> tables() const;

 private:
  struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
  };
  struct Table {
    std::vector<std::string> files;
    bool loaded = false;
    Value records;
    std::vector<std::string> keys;
  };
  struct TypedTable {
    // A std::vector of the row type.
    std::shared_ptr<void> rows;
    std::unordered_map<std::string, void*, TextHash, std::equal_to<>> byId;
  };
  Table* load(std::string_view name);
  TypedTable& rowsOf(const RowKind& kind);
  const void* findRow(const RowKind& kind, std::string_view id);
  void readRow(const RowKind& kind, std::string_view id, void* row);

  std::string _folder;
  std::map<std::string, Table, std::less<>> _tables;
  // The typed tables that were read so far, each at its RowKind::number. Null for the others.
  std::vector<std::unique_ptr<TypedTable>> _typed;
  std::map<std::type_index, std::shared_ptr<void>> _derived;
};

}  // namespace qel
