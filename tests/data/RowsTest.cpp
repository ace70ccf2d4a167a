#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "common/File.h"
#include "config/ConfigReader.h"
#include "support/SourceFolder.h"

namespace qel {
namespace {

/// A column that is misspelt in a table or in its struct would read as nothing.
TEST(Rows, TablesAndTheirStructsKnowTheSameColumns) {
  ConfigReader config;
  ASSERT_FALSE(RowKind::all().empty());
  for (const RowKind* kind : RowKind::all()) {
    const std::vector<std::string>& ids = config.getKeysOfTable(kind->table);
    EXPECT_FALSE(ids.empty()) << "no table " << kind->table;
    const std::shared_ptr<void> rows = kind->make(1);
    for (const std::string& id : ids)
      for (const std::string& fault : kind->read(kind->at(rows.get(), 0), config.getRecordById(kind->table, id)))
        ADD_FAILURE() << kind->table << " " << id << ": " << fault;
    for (const std::string& column : kind->columns())
      EXPECT_TRUE(std::ranges::any_of(
          ids, [&](const std::string& id) { return config.getRecordById(kind->table, id).contains(column); }))
          << kind->table << " has no column " << column;
  }
}

/// The compiler takes the names of columns from the list in columns.inc. It also has columns that none of our rows use,
/// because tables may have them. After adding a column to a table run
///
///     RENEW_COLUMNS=1 test-data --gtest_filter='Rows*'
TEST(Rows, TheListOfColumnsIsComplete) {
  const bool renew = std::getenv("RENEW_COLUMNS");
  ConfigReader config;
  std::string list;
  for (const std::string& table : config.tables()) {
    std::string columns = " ";
    for (const columns::Table& known : columns::kTables)
      if (known.name == table) columns = known.columns;
    const std::string before = columns;
    for (const std::string& id : config.getKeysOfTable(table))
      for (const auto& [column, value] : config.getRecordById(table, id).members())
        if (columns.find(' ' + std::string(column) + ' ') == std::string::npos) columns += std::string(column) + ' ';
    if (!renew) EXPECT_EQ(columns, before) << table;
    list += "{\"" + table + "\", \"" + columns + "\"},\n";
  }
  if (renew) writeFile(QEL_SOURCE_FOLDER "/src/config/columns.inc", list);
}

}  // namespace
}  // namespace qel
