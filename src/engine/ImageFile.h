#pragma once

#include <optional>
#include <string>

#include "engine/Picture.h"

namespace qel {

/// PNG, JPEG and whatever else the decoder knows. Nothing when the file is missing, broken or unreasonably large.
std::optional<Bitmap> readImage(const std::string& path);

/// The size of an image in pixels. Of a PNG only the head is read.
std::optional<Size> imageSize(const std::string& path);

bool writePng(const std::string& path, const Bitmap& bitmap);

}  // namespace qel
