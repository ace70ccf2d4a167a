#include "engine/ImageFile.h"

#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <fstream>

#include "common/File.h"

namespace qel {
namespace {

// The most pixels on a side. A larger image is a mistake or an attack.
constexpr int kLargest = 8192;

struct DecodedSurface {
  SDL_Surface* at;
  ~DecodedSurface() { SDL_FreeSurface(at); }
};

/// What the head of a PNG says; nothing for all other files.
std::optional<Size> pngSize(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  std::array<unsigned char, 24> head{};
  if (!file.read(reinterpret_cast<char*>(head.data()), head.size())) return {};
  if (std::memcmp(head.data(), "\x89PNG\r\n\x1a\n", 8) != 0) return {};
  const auto number = [&](std::size_t at) {
    return static_cast<float>(static_cast<std::uint32_t>(head[at]) << 24 | head[at + 1] << 16 | head[at + 2] << 8 |
                              head[at + 3]);
  };
  return Size{number(16), number(20)};
}

}  // namespace

std::optional<Bitmap> readImage(const std::string& path) {
  if (const auto size = pngSize(path); size && (size->width > kLargest || size->height > kLargest)) return {};
  const DecodedSurface decoded{IMG_Load(path.c_str())};
  if (!decoded.at || decoded.at->w <= 0 || decoded.at->h <= 0 || decoded.at->w > kLargest || decoded.at->h > kLargest)
    return {};
  const DecodedSurface plain{SDL_ConvertSurfaceFormat(decoded.at, SDL_PIXELFORMAT_RGBA32, 0)};
  if (!plain.at) return {};
  Bitmap bitmap(plain.at->w, plain.at->h);
  const std::size_t row = static_cast<std::size_t>(bitmap.width) * 4;
  for (int y = 0; y < bitmap.height; ++y)
    std::memcpy(&bitmap.pixels[static_cast<std::size_t>(y) * row],
                static_cast<const std::uint8_t*>(plain.at->pixels) + static_cast<std::ptrdiff_t>(y) * plain.at->pitch,
                row);
  for (std::size_t i = 0; i < bitmap.pixels.size(); i += 4) {
    const unsigned alpha = bitmap.pixels[i + 3];
    if (alpha == 255) continue;
    for (std::size_t c = i; c < i + 3; ++c)
      bitmap.pixels[c] = static_cast<std::uint8_t>((bitmap.pixels[c] * alpha + 127) / 255);
  }
  return bitmap;
}

std::optional<Size> imageSize(const std::string& path) {
  if (const auto size = pngSize(path)) return size;
  const DecodedSurface decoded{IMG_Load(path.c_str())};
  if (!decoded.at) return {};
  return Size{static_cast<float>(decoded.at->w), static_cast<float>(decoded.at->h)};
}

bool writePng(const std::string& path, const Bitmap& bitmap) {
  Bitmap straight = bitmap;
  for (std::size_t i = 0; i < straight.pixels.size(); i += 4) {
    const unsigned alpha = straight.pixels[i + 3];
    if (alpha == 255 || alpha == 0) continue;
    for (std::size_t c = i; c < i + 3; ++c)
      straight.pixels[c] = static_cast<std::uint8_t>(std::min(255u, (straight.pixels[c] * 255 + alpha / 2) / alpha));
  }
  const DecodedSurface surface{SDL_CreateRGBSurfaceWithFormatFrom(
      straight.pixels.data(), straight.width, straight.height, 32, straight.width * 4, SDL_PIXELFORMAT_RGBA32)};
  return surface.at && IMG_SavePNG(surface.at, path.c_str()) == 0;
}

}  // namespace qel
