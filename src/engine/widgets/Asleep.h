#pragma once

#include "engine/Renderer.h"

namespace qel {

/// How pictures look on papers that are off: in the greys of the night.
inline Look asleep(Look look) {
  look.gray = 1;
  look.colors = look.colors * ColorTransform{{0.55f, 0.53f, 0.85f, 1}, {}};
  return look;
}

/// How pictures look on what is closed but shall be wished for: dim, in their own colours.
inline Look dozing(Look look) {
  look.colors = look.colors * ColorTransform{{0.62f, 0.6f, 0.8f, 1}, {}};
  return look;
}

}  // namespace qel
