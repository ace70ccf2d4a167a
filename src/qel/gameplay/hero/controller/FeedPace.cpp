#include "qel/gameplay/hero/controller/FeedPace.h"

#include <algorithm>

namespace qel {

namespace {

/// The list for a hero's level: that of the last entry whose `level` isn't above it.
template <class Number>
std::vector<Number> listFor(const Value& entries, int level, const char* field) {
  const Value* found = nullptr;
  for (const Value& entry : entries.items())
    if (!found || entry["level"].integer() <= level) found = &entry;
  std::vector<Number> list;
  if (found)
    for (const Value& number : (*found)[field].items()) list.push_back(static_cast<Number>(number.number()));
  return list;
}

}  // namespace

FeedPace::FeedPace(RowOf<"ExpConsume"> row, int level)
    : _thresholds(listFor<int>(row["ExpConsumeRate"], level, "count")),
      _intervals(listFor<double>(row["ExpConsumeSpeed"], level, "speed")),
      _batches(listFor<int>(row["ExpConsumeConut"], level, "count")) {
  if (_intervals.empty()) _intervals = {0.2};
  if (_batches.empty()) _batches = {1};
}

namespace {

/// The number for counts below `threshold`; the last number once all thresholds are passed.
template <class Number>
Number valueFor(const std::vector<Number>& numbers, std::vector<int>::const_iterator threshold,
                const std::vector<int>& thresholds) {
  if (threshold == thresholds.end()) return numbers.back();
  return numbers[std::min<std::size_t>(static_cast<std::size_t>(threshold - thresholds.begin()), numbers.size() - 1)];
}

}  // namespace

double FeedPace::interval(int count) const {
  return valueFor(_intervals, std::upper_bound(_thresholds.begin(), _thresholds.end(), count), _thresholds);
}

// At exactly the first threshold, the interval has changed already, but the batch hasn't.
int FeedPace::batch(int count) const {
  if (!_thresholds.empty() && count <= _thresholds.front()) return _batches.front();
  return valueFor(_batches, std::upper_bound(_thresholds.begin(), _thresholds.end(), count), _thresholds);
}

bool FeedPace::isThreshold(int count) const { return std::ranges::find(_thresholds, count) != _thresholds.end(); }

}  // namespace qel
