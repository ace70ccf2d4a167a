#pragma once

#include <cstdint>

#include "common/Value.h"

namespace qel {

// A clock may be set back by days, and forward again, and nothing that a day brings comes twice. So a secret keeps
// which moments there were already: numbers that grow with time, such as days or seconds.

/// Up to where everything was dealt with. `moment` or more means that nothing is due: it was there before, or one of
/// the next `near` was. Else it is the latest one before; 0 when there is none.
std::int64_t livedUpTo(const Value& lived, std::int64_t moment, std::int64_t near);

/// Now it was there. Those of long ago are forgotten.
void markLived(Value& lived, std::int64_t moment);

}  // namespace qel
