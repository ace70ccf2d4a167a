#include "qel/gameplay/rank/model/MythRecord.h"

namespace qel {
namespace {

void takeNumbers(const Value& from, double& score, int& floor, double& dp) {
  if (from.contains("score")) score = from["score"].number();
  if (from.contains("floor")) floor = static_cast<int>(from["floor"].integer());
  if (from.contains("dp")) dp = from["dp"].number();
}

}  // namespace

void MythRecord::synchronize(const Value& row) {
  BaseRankRecord::synchronize(row);
  takeNumbers(row, _score, _floor, _dp);
}

void MythSingleLineRecord::synchronize(const Value& row, std::string_view lineName) {
  MythRecord::synchronize(row);
  takeNumbers(row[lineName], _singleLineScore, _singleLineFloor, _singleLineDp);
}

}  // namespace qel
