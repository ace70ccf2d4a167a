#pragma once

#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

/// How fast a hero gets exp items while the player holds an item down: the more were given, the faster. A row of the
/// table "ExpConsume" has the numbers for each level of the hero.
class FeedPace {
 public:
  FeedPace(RowOf<"ExpConsume"> row, int level);
  /// Seconds until the next batch, after `count` items.
  double interval(int count) const;
  /// How many items the next batch has.
  int batch(int count) const;
  /// Whether another interval begins at `count`.
  bool isThreshold(int count) const;

 private:
  // The numbers of items after which the hero gets them faster.
  std::vector<int> _thresholds;
  // Seconds between two batches, before the first threshold, before the second one and so on.
  std::vector<double> _intervals;
  // How many items a batch has, in the same order.
  std::vector<int> _batches;
};

}  // namespace qel
