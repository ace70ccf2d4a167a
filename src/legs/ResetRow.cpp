/*
 * Binds ResetRow to the table "Reset" through its static kTable.
 */
#include "legs/ResetRow.h"

namespace qel {

const RowKind ResetRow::kTable = readRows<ResetRow>("Reset");

}  // namespace qel
