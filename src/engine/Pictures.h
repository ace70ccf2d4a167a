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
/// Paints a picture and keeps it under its key. `scale` is how many pixels of the bitmap make one design pixel.
Picture bake(std::string_view key, Size size, float scale, const std::function<Bitmap()>& paint);
/// As above, but painted at the scale of the screen, and again when that changes, so it is always sharp. The worker
/// paints large pictures.
Picture bake(std::string_view key, Size size, const std::function<Bitmap(float scale)>& paint);
/// A picture file that can be tiled: the pattern goes on at its edges, so Picture::area may be larger than the file.
Picture pattern(std::string_view name);
/// True when a file or an art entry stands behind the name. False when get() would only draw something by the name's
/// kind.
bool exists(std::string_view name);
/// Loads ahead in the worker; the callback comes at the start of a later frame, with false for a broken file.
void prepare(std::string_view name, std::function<void(bool)> done = {});
/// Lets the worker paint a texture that is already shown, but as a sketch or for another size of the window.
void prepare(const std::shared_ptr<Texture>& texture, float scale);
/// True while the worker paints pictures of which there isn't even a sketch. Closed curtains wait until then.
bool arePainting();
/// Gives textures the pixels that the worker has painted. Every stage calls it at the start of its frames.
void deliver();
/// Frees the pictures that nobody holds now and nobody held at the last call. Called at every change of scene, and at
/// times after popups.
void freeUnused();
/// How many pixels of the screen make one design pixel.
void setScreenScale(float scale);

}  // namespace Pictures
}  // namespace qel
