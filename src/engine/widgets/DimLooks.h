#pragma once

#include "engine/Renderer.h"

namespace qel {

/// The look of pictures on buttons and cards that are off: bluish grey.
inline Look dimDisabled(Look look) {
  look.gray = 1;
  look.colors = look.colors * ColorTransform{{0.55f, 0.53f, 0.85f, 1}, {}};
  return look;
}

/// The look of other nodes on a button that is off. It makes dark texts lighter, because they couldn't be read on the
/// dark paper.
inline Look dimDisabledContent(Look look) {
  look.gray = 1;
  look.colors = look.colors * ColorTransform{{0.36f, 0.36f, 0.4f, 1}, {0.36f, 0.34f, 0.46f, 0}};
  return look;
}

/// The look of pictures on things that are still closed: dim, but in their own colours, so that the player wishes for
/// them.
inline constexpr ColorTransform kClosed{{0.62f, 0.6f, 0.8f, 1}, {}};
inline Look dimClosed(Look look) {
  look.colors = look.colors * kClosed;
  return look;
}

}  // namespace qel
