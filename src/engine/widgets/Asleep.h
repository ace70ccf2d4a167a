#pragma once

#include "engine/Renderer.h"

namespace qel {

/// How pictures look on papers that are off: in the greys of the night.
inline Look asleep(Look look) {
  look.gray = 1;
  look.colors = look.colors * ColorTransform{{0.55f, 0.53f, 0.85f, 1}, {}};
  return look;
}

}  // namespace qel
