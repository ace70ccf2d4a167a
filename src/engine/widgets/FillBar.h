#pragma once

#include "engine/Action.h"
#include "engine/widgets/Bar.h"

namespace qel {

/// Runs a Bar from one percentage to another, for bars that shall be seen filling or running out.
inline Action fillBar(float seconds, float from, float to) {
  return progress(
      seconds, [from, to](Node& bar, float share) { static_cast<Bar&>(bar).setPercent(from + (to - from) * share); });
}

}  // namespace qel
