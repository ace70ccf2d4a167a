/*
 * Finds the numbers of the star conditions that a battle meets.
 */
#include "qel/gameplay/stage/model/StageResult.h"

namespace qel {

std::set<int> starsMet(const Value& conditions, bool won, int deaths) {
  std::set<int> met;
  int number = 0;
  for (const Value& condition : conditions.items()) {
    ++number;
    // With `value` 2, one defeated hero still earns the star, two don't.
    if (condition["type"].view() == "Death" ? deaths < condition["value"].number() : won) met.insert(number);
  }
  return met;
}

int earnedStars(const Value& conditions, int deaths) {
  return static_cast<int>(starsMet(conditions, true, deaths).size());
}

}  // namespace qel
