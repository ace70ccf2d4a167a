#pragma once

#include "qel/gameplay/rank/model/BaseRankRecord.h"

namespace qel {

/// A row in a ranking of the Moth Map.
class MythRecord : public BaseRankRecord {
 public:
  void synchronize(const Value& row) override;
  double getMythScore() const { return _total.score; }
  int getFloor() const { return _total.floor; }
  double getDp() const { return _total.dp; }

 protected:
  struct Numbers {
    double score = 0, dp = 0;
    int floor = 0;
    /// Fields that `row` lacks stay as they were.
    void take(const Value& row);
  };

 private:
  Numbers _total;
};

}  // namespace qel
