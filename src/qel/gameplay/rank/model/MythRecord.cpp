/*
 * Reads score, floor and dp on top of the common fields; MythSingleLineRecord uses take() again
 * for its nested map.
 */
#include "qel/gameplay/rank/model/MythRecord.h"

namespace qel {

void MythRecord::synchronize(const Value& row) {
  BaseRankRecord::synchronize(row);
  _total.take(row);
}

void MythRecord::Numbers::take(const Value& row) {
  if (row.contains("score")) score = row["score"].number();
  if (row.contains("floor")) floor = row["floor"].asInt();
  if (row.contains("dp")) dp = row["dp"].number();
}

}  // namespace qel
