#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/Picture.h"

namespace qel {

/// Finds the picture behind a name. Names come from tables and rules ("asset/items/IM_Cocoa2.png"), so they are looked
/// for as a file, then as an entry of the art data, and at last drawn by their kind: nothing is ever missing.
/// Pictures are made when first drawn; their size is known at once, also without a graphics card.
namespace Pictures {

Picture get(std::string_view name);
/// `height` in design pixels; icons are baked for 24, 40 and 64.
Picture icon(std::string_view id, float height = 64);
/// Puts a bitmap made by us into the atlas. `scale` is how many of its pixels make one design pixel.
Picture bake(std::string_view key, Size size, float scale, const std::function<Bitmap()>& paint);
/// A file or an art entry stands behind the name; false when it would only be drawn by its kind.
bool exists(std::string_view name);
/// Loads ahead in the worker; the callback comes at the start of a later frame, with false for a broken file.
void prepare(std::string_view name, std::function<void(bool)> done = {});
/// Gives back what nobody shows any more.
void collect();

}  // namespace Pictures
}  // namespace qel
