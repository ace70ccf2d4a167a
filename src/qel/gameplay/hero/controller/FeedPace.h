#pragma once

#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

/// How fast a held finger feeds: the more it has fed, the faster, as a row of "ExpConsume" says for the hero's level.
class FeedPace {
 public:
  FeedPace(RowOf<"ExpConsume"> row, int level);
  /// Seconds until the next batch, once so many were fed.
  double interval(int count) const;
  /// How many go at once.
  int batch(int count) const;
  /// From here on the interval is another.
  bool isThreshold(int count) const;

 private:
  std::vector<int> _thresholds;
  std::vector<double> _intervals;
  std::vector<int> _batches;
};

}  // namespace qel
