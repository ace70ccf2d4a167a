/*
 * Fills a row's fields from server data through fields::Reader.
 */
#include "qel/gameplay/rank/model/BaseRankRecord.h"

namespace qel {

void BaseRankRecord::synchronize(const Value& row) {
  fields::Reader reader{row};
  _row.fields(reader);
}

}  // namespace qel
