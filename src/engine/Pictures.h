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
/// `height` in design pixels.
Picture icon(std::string_view id, float height = 64);
/// Keeps a picture made by us. `scale` is how many pixels of the bitmap make one design pixel.
Picture bake(std::string_view key, Size size, float scale, const std::function<Bitmap()>& paint);
/// The same, painted at the scale of the screen, and again when that changes: the sharpest there is. A large one is
/// painted in the worker.
Picture bake(std::string_view key, Size size, const std::function<Bitmap(float scale)>& paint);
/// A file that can be tiled: it goes on at its edges. Its area may be larger than the picture.
Picture pattern(std::string_view name);
/// A file or an art entry stands behind the name; false when it would only be drawn by its kind.
bool exists(std::string_view name);
/// Loads ahead in the worker; the callback comes at the start of a later frame, with false for a broken file.
void prepare(std::string_view name, std::function<void(bool)> done = {});
/// The same for what is drawn already, as a sketch or for another size of the window.
void prepare(const std::shared_ptr<Texture>& texture, float scale);
/// The worker still paints what nobody has drawn so far: a closed curtain waits for it.
bool arePainting();
/// Hands over what the worker has done. Every stage does it at the start of its frames.
void deliver();
/// Gives back what nobody shows any more, and didn't the last time either. Runs with every change of scene, and at times
/// after popups.
void collect();
/// How many pixels of the screen make one design pixel.
void setScreenScale(float scale);

}  // namespace Pictures
}  // namespace qel
