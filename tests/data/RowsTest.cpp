#include <gtest/gtest.h>

#include "config/ConfigReader.h"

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

}  // namespace
}  // namespace qel
