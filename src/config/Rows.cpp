/*
 * Registers each RowKind in one shared list and collects the faults of a record's columns.
 */
#include "config/Rows.h"

#include <algorithm>

namespace qel {
namespace {

// Made on first use, so that RowKind constants in other sources can register in whatever order
// they are initialised.
std::vector<const RowKind*>& kinds() {
  static std::vector<const RowKind*> list;
  return list;
}

}  // namespace

RowKind::RowKind(const char* name, Make makeRows, At rowAt, Read readRow, Columns allColumns)
    : table(name), make(makeRows), at(rowAt), read(readRow), columns(allColumns), number(kinds().size()) {
  // `number` was taken before this push, so it is the kind's index in all().
  kinds().push_back(this);
}

const std::vector<const RowKind*>& RowKind::all() { return kinds(); }

std::vector<std::string> rows::Reader::allFaults() const {
  std::vector<std::string> all = faults;
  for (const auto& [name, value] : record.members())
    if (std::ranges::find(columns, name) == columns.end()) all.push_back(std::string(name) + " is not known");
  return all;
}

}  // namespace qel
