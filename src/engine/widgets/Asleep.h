#pragma once

#include "engine/Renderer.h"

namespace qel {

/// How pictures look on papers that are off: in the greys of the night.
inline Look asleep(Look look) {
  look.gray = 1;
  look.colors = look.colors * ColorTransform{{0.55f, 0.53f, 0.85f, 1}, {}};
  return look;
}

/// What else stands on them. Their own texts are light there, but dark ones of a lit button would vanish.
inline Look faded(Look look) {
  look.gray = 1;
  look.colors = look.colors * ColorTransform{{0.36f, 0.36f, 0.4f, 1}, {0.36f, 0.34f, 0.46f, 0}};
  return look;
}

/// How pictures look on what is closed but shall be wished for: dim, in their own colours.
inline constexpr ColorTransform kClosed{{0.62f, 0.6f, 0.8f, 1}, {}};
inline Look dozing(Look look) {
  look.colors = look.colors * kClosed;
  return look;
}

}  // namespace qel
