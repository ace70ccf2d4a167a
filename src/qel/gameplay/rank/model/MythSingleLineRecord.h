#pragma once

#include <string_view>

#include "qel/gameplay/rank/model/MythRecord.h"

namespace qel {

/// A row in the ranking of a single map of the mode `myth`. Requests and fields call such a map a line.
class MythSingleLineRecord : public MythRecord {
 public:
  using MythRecord::synchronize;
  void synchronize(const Value& row, std::string_view lineName) {
    MythRecord::synchronize(row);
    _line.take(row[lineName]);
  }
  double getSingleLineScore() const { return _line.score; }
  int getSingleLineFloor() const { return _line.floor; }
  double getSingleLineDp() const { return _line.dp; }

 private:
  Numbers _line;
};

}  // namespace qel
