/*
 * Ties ActivityRow to the table "Activity" through its static kTable.
 */
#include "qel/gameplay/activity/model/ActivityRow.h"

namespace qel {

const RowKind ActivityRow::kTable = readRows<ActivityRow>("Activity");

}  // namespace qel
