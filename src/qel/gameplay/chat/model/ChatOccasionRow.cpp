/*
 * Ties the row type to its table by name.
 */
#include "qel/gameplay/chat/model/ChatOccasionRow.h"

namespace qel {

const RowKind ChatOccasionRow::kTable = readRows<ChatOccasionRow>("ChatOccasion");

}  // namespace qel
