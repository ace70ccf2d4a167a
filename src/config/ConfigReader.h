#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "common/Value.h"

namespace qel {

/// Finds records of the config tables. A table is read on first use and kept; readers share its records.
///
/// Tables lie in data/config/<feature>/<Table>.json, each a map from id to record. A table may have a file in several
/// features, each bringing its own rows.
class ConfigReader {
 public:
  /// `folder` holds one folder a feature; the default is what we ship.
  explicit ConfigReader(std::string folder = {});

  /// -1 when there are no tables at all.
  int getConfigVersion() const;
  /// The whole table, or null.
  const Value& getDataTable(std::string_view table);
  /// The record, or null. Ids are texts: "12" is the id of level 12.
  const Value& getRecordById(std::string_view table, std::string_view id);
  const Value& requireRecordById(std::string_view table, std::string_view id);
  /// "Item::IM_Cocoa2" names a record of another table.
  const Value& getRecordByRef(std::string_view reference);
  const Value& requireRecordByRef(std::string_view reference);
  const Value& getDataByNameIdAndKey(std::string_view table, std::string_view id, std::string_view key);
  const Value& requireDataByNameIdAndKey(std::string_view table, std::string_view id, std::string_view key);
  /// The ids of a table, feature by feature; empty for an unknown one.
  const std::vector<std::string>& getKeysOfTable(std::string_view table);

  /// A game constant: the field "content" of its row in ConfigValue.
  const Value& constant(std::string_view name) { return getDataByNameIdAndKey("ConfigValue", name, "content"); }

  /// Changes one field for every reader of this run; records already handed out show it, too.
  void setField(std::string_view table, std::string_view id, std::string_view key, Value value);

  /// What was worked out from the tables alone, at some cost: kept here, it serves all who read the same tables.
  ///
  ///   double& strength = config.derived<HeroStrengths>()[heroId];
  template <class Kept>
  Kept& derived() {
    std::shared_ptr<void>& kept = _derived[typeid(Kept)];
    if (!kept) kept = std::make_shared<Kept>();
    return *static_cast<Kept*>(kept.get());
  }

  /// Every table there is, by name.
  std::vector<std::string> tables() const;

 private:
  struct Table {
    std::vector<std::string> files;
    bool loaded = false;
    Value records;
    std::vector<std::string> keys;
  };
  Table* load(std::string_view name);

  std::string _folder;
  std::map<std::string, Table, std::less<>> _tables;
  std::map<std::type_index, std::shared_ptr<void>> _derived;
};

}  // namespace qel
