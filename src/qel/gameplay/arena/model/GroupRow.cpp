/*
 * Reads the "Group" table into GroupRow's columns for typed lookups.
 */
#include "qel/gameplay/arena/model/GroupRow.h"

namespace qel {

const RowKind GroupRow::kTable = readRows<GroupRow>("Group");

}  // namespace qel
