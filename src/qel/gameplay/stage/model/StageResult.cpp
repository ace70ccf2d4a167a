#include "qel/gameplay/stage/model/StageResult.h"

namespace qel {

int earnedStars(const Value& conditions, int deaths) {
  int stars = 0;
  for (const Value& condition : conditions.items())
    if (condition["type"].view() != "Death" || deaths < condition["value"].number()) ++stars;
  return stars;
}

}  // namespace qel
