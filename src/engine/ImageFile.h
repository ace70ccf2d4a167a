#pragma once

#include <optional>
#include <string>

#include "engine/Picture.h"

namespace qel {

/// A PNG or JPEG. Nothing when the file is missing, broken or unreasonably large.
std::optional<Bitmap> readImage(const std::string& path);

/// The size in pixels that the file names; nothing is decoded.
std::optional<Size> imageSize(const std::string& path);

bool writePng(const std::string& path, const Bitmap& bitmap);

}  // namespace qel
