/*
 * Joins the JSON files of the feature folders into tables and finds their records by id, by
 * reference or as typed rows. The constructor only notes which files belong to which table; load()
 * joins them on first use, and rowsOf() builds typed rows from the joined records. Parsed files
 * are kept once for the whole process, while joined tables, typed rows and derived data belong to
 * one ConfigReader, and setField() keeps these three in step. The plain getters answer a missing
 * record with null, where their `require` twins throw.
 */
#include "config/ConfigReader.h"

#include <algorithm>
#include <stdexcept>

#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"

namespace qel {
namespace {

const Value kNothing;
const Log kLog("config");

/// The folders of all features, in the order of features.inc, then all other folders.
std::vector<std::string> featureFolders(const std::string& folder) {
  std::vector<std::string> names = {
#define FEATURE(name) #name,
#include "features.inc"
#undef FEATURE
  };
  for (const std::string& name : listFolder(folder))
    if (std::ranges::find(names, name) == names.end()) names.push_back(name);
  return names;
}

/// Each file is parsed once and then shared by all readers. Null when it can't be read at the moment; the next call
/// tries again.
const Value* parsedFile(const std::string& path) {
  // The nodes of a std::map don't move, so the pointers returned stay valid while further files
  // are added.
  static std::map<std::string, Value> files;
  if (const auto known = files.find(path); known != files.end()) return &known->second;
  const std::optional<std::string> text = readFile(path);
  if (!text) {
    kLog.error("{}: can't be read", path);
    return nullptr;
  }
  JsonResult result = parseFrozenJson(*text);
  if (!result) kLog.error("{}: {}", path, result.error);
  if (result && !result.value.isMap()) kLog.error("{}: not a map of records", path);
  // A file whose value is no map is kept as null: its fault is logged once, load() takes it for a
  // file without rows, and requireTables() rejects it.
  return &files.emplace(path, result.value.isMap() ? std::move(result.value) : Value()).first->second;
}

std::string quoted(std::string_view text) { return "\"" + std::string(text) + "\""; }

}  // namespace

ConfigReader::ConfigReader(std::string folder) : _folder(folder.empty() ? dataPath("config") : std::move(folder)) {
  constexpr std::string_view kEnding = ".json";
  for (const std::string& feature : featureFolders(_folder)) {
    for (const std::string& file : listFolder(_folder + "/" + feature)) {
      if (!file.ends_with(kEnding)) continue;
      // An "Item.json" in two features gives one table "Item" with two files, in the order of the
      // folders.
      _tables[file.substr(0, file.size() - kEnding.size())].files.push_back(_folder + "/" + feature + "/" + file);
    }
  }
}

int ConfigReader::getConfigVersion() const { return _tables.empty() ? -1 : 1; }

ConfigReader::Table* ConfigReader::load(std::string_view name) {
  const auto found = _tables.find(name);
  if (found == _tables.end()) return nullptr;
  Table& table = found->second;
  if (table.loaded) return &table;
  std::vector<const Value*> parts;
  // All files are fetched before the table is touched. If one can't be read, the table stays
  // unloaded and the next call tries again, so nobody gets half a table.
  for (const std::string& file : table.files)
    if (!parts.emplace_back(parsedFile(file))) return nullptr;
  table.loaded = true;
  table.records = Value::map();
  for (std::size_t part = 0; part < parts.size(); ++part) {
    const std::string& file = table.files[part];
    for (const auto& [id, record] : parts[part]->members()) {
      if (table.records.contains(id)) {
        kLog.error("{}: the id {} stands in an earlier file, too", file, id);
        continue;
      }
      // A record that is a map goes on sharing its block with the parsed file; its content isn't
      // copied.
      table.records.set(id, record);
      table.keys.emplace_back(id);
    }
  }
  return &table;
}

const Value& ConfigReader::getDataTable(std::string_view table) {
  const Table* found = load(table);
  return found ? found->records : kNothing;
}

const Value& ConfigReader::getRecordById(std::string_view table, std::string_view id) {
  return getDataTable(table)[id];
}

const Value& ConfigReader::requireRecordById(std::string_view table, std::string_view id) {
  const Value& record = getRecordById(table, id);
  if (record.isNull())
    throw std::runtime_error("[ConfigReader] No record: (table=" + quoted(table) + ", id=" + quoted(id) + ")");
  return record;
}

const Value& ConfigReader::getRecordByRef(std::string_view reference) {
  // "Item::IM_Cocoa2" is split at 4 into "Item" and, from 6 on, "IM_Cocoa2". A further "::" would
  // belong to the id.
  const std::size_t colons = reference.find("::");
  if (colons == std::string_view::npos) return kNothing;
  return getRecordById(reference.substr(0, colons), reference.substr(colons + 2));
}

const Value& ConfigReader::requireRecordByRef(std::string_view reference) {
  const Value& record = getRecordByRef(reference);
  if (record.isNull()) throw std::runtime_error("[ConfigReader] No record: (ref=" + quoted(reference) + ")");
  return record;
}

const Value& ConfigReader::getDataByNameIdAndKey(std::string_view table, std::string_view id, std::string_view key) {
  const Value& record = getRecordById(table, id);
  // A missing record passes and gives null below; only a record of another kind, such as a number,
  // is an error.
  if (!record.isNull() && !record.isMap()) throw std::logic_error("record is NOT table");
  return record[key];
}

const Value& ConfigReader::requireDataByNameIdAndKey(std::string_view table, std::string_view id,
                                                     std::string_view key) {
  const Value& field = getDataByNameIdAndKey(table, id, key);
  if (field.isNull())
    throw std::runtime_error("[ConfigReader] No record field: (table=" + quoted(table) + ", id=" + quoted(id) +
                             ", key=" + quoted(key) + ")");
  return field;
}

const std::vector<std::string>& ConfigReader::getKeysOfTable(std::string_view table) {
  static const std::vector<std::string> none;
  const Table* found = load(table);
  return found ? found->keys : none;
}

void ConfigReader::setField(std::string_view table, std::string_view id, std::string_view key, Value value) {
  // References from derived() end here, even if the call throws afterwards.
  _derived.clear();
  Table* found = load(table);
  if (!found || !found->records.contains(id))
    throw std::logic_error("No record to change: " + std::string(table) + "::" + std::string(id));
  // At its first change the record still shares its block with the parsed file, so set() copies
  // it, and other readers keep the old value.
  found->records.edit(id).set(key, std::move(value));
  // Typed rows that were already built are read again into the same memory, so pointers from
  // find() stay valid and see the change. The id is sure to be in byId, which was filled from the
  // keys of the same table.
  for (const RowKind* kind : RowKind::all())
    if (kind->table == table && kind->number < _typed.size() && _typed[kind->number])
      readRow(*kind, id, _typed[kind->number]->byId.find(id)->second);
}

ConfigReader::TypedTable& ConfigReader::rowsOf(const RowKind& kind) {
  if (_typed.size() <= kind.number) _typed.resize(RowKind::all().size());
  std::unique_ptr<TypedTable>& typed = _typed[kind.number];
  if (typed) return *typed;
  if (!load(kind.table)) {
    // Not kept in _typed, because the file may be readable the next time.
    static std::map<std::size_t, TypedTable> empty;
    TypedTable& none = empty[kind.number];
    if (!none.rows) none.rows = kind.make(0);
    return none;
  }
  typed = std::make_unique<TypedTable>();
  const std::vector<std::string>& ids = getKeysOfTable(kind.table);
  // All rows are made at once, because byId points to them and a growing vector would move them.
  typed->rows = kind.make(ids.size());
  for (std::size_t i = 0; i < ids.size(); ++i) {
    void* row = kind.at(typed->rows.get(), i);
    typed->byId.emplace(ids[i], row);
    readRow(kind, ids[i], row);
  }
  return *typed;
}

const void* ConfigReader::findRow(const RowKind& kind, std::string_view id) {
  const TypedTable& typed = rowsOf(kind);
  const auto found = typed.byId.find(id);
  return found == typed.byId.end() ? nullptr : found->second;
}

void ConfigReader::readRow(const RowKind& kind, std::string_view id, void* row) {
  // Faults are only logged; the row stays in the table.
  for (const std::string& fault : kind.read(row, getRecordById(kind.table, id)))
    kLog.error("{}: row {}: {}", kind.table, id, fault);
}

void ConfigReader::requireTables() const {
  for (const auto& [name, table] : _tables)
    for (const std::string& file : table.files) {
      // Asks parsedFile() directly, because load() treats a file kept as null like an empty one.
      const Value* records = parsedFile(file);
      if (!records || !records->isMap()) throw std::runtime_error("The table " + file + " can't be read");
      // Without the constants, rules would divide by zero or wait forever.
      if (name == "ConfigValue" && records->empty()) throw std::runtime_error("There are no constants in " + file);
    }
}

std::vector<std::string> ConfigReader::tables() const {
  std::vector<std::string> names;
  for (const auto& [name, table] : _tables) names.push_back(name);
  return names;
}

}  // namespace qel
