#pragma once

#include <functional>
#include <string_view>

#include "engine/Picture.h"

namespace qel::art {

/// What we draw for the name of a picture that has no file. The size is known before anything is painted.
struct Drawing {
  // In design pixels
  Size size;
  // The art data has an entry for the name. Otherwise the drawing is made up from the name, always the same way.
  bool known = false;
  /// `scale` is how many pixels make one design pixel. May run in the worker.
  std::function<Bitmap(float scale)> paint;
};

/// The drawing for a name, always with a painter. Names may carry folders and an ending:
/// - "asset/heros/Model_H002.png" and whatever else names a model: the figure, feet in the middle of the lower border;
/// - with "head", "portraitpic" or "tx_" in it: the head alone, with its hat;
/// - a file of a "scene" folder, and whatever else names a place: that place;
/// - everything else: an icon or a sign.
Drawing drawingOf(std::string_view name);

}  // namespace qel::art
