/*
 * Reads PNG and JPEG files into bitmaps whose colours are multiplied by their alpha, and writes
 * such bitmaps as PNG with that undone. Before anything is decoded, the size is read straight from
 * the bytes and checked against a limit; imageSize() stops there, while readImage() goes on to
 * SDL_image.
 */
#include "engine/ImageFile.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>

#include "common/File.h"

namespace qel {
namespace {

// The most pixels on a side. A larger image is a mistake or an attack.
constexpr int kLargest = 8192;

struct DecodedSurface {
  SDL_Surface* at;
  ~DecodedSurface() { SDL_FreeSurface(at); }
};

// Both formats store numbers with the highest byte first. The cast keeps bytes from 0x80 up from
// turning negative.
std::uint32_t numberAt(std::string_view file, std::size_t at, int bytes) {
  std::uint32_t number = 0;
  for (const char byte : file.substr(at, static_cast<std::size_t>(bytes)))
    number = number << 8 | static_cast<unsigned char>(byte);
  return number;
}

bool isPng(std::string_view file) { return file.starts_with("\x89PNG\r\n\x1a\n"); }

/// The size that a PNG names. Nothing when it breaks off, which the decoder doesn't notice: it would read on for
/// minutes.
std::optional<Size> pngSize(std::string_view file) {
  constexpr std::size_t kSignature = 8, kAroundChunk = 12;
  // `at` never passes the end, because a chunk is checked against the rest of the file before it
  // is skipped; otherwise the subtraction would wrap around.
  for (std::size_t at = kSignature; file.size() - at >= kAroundChunk;) {
    const std::size_t length = numberAt(file, at, 4);
    if (length > file.size() - at - kAroundChunk) return {};
    // At least one chunk must come before the end. The first one has its data at 8 + 8 = 16, where
    // the width stands, followed by the height.
    if (file.substr(at + 4, 4) == "IEND" && at > kSignature)
      return Size{static_cast<float>(numberAt(file, 16, 4)), static_cast<float>(numberAt(file, 20, 4))};
    at += kAroundChunk + length;
  }
  return {};
}

/// The size that a JPEG names, in the segment that begins its picture.
std::optional<Size> jpegSize(std::string_view file) {
  for (std::size_t at = 2; at + 9 <= file.size() && file[at] == '\xFF';) {
    const std::uint32_t kind = numberAt(file, at + 1, 1);
    // Any number of these may stand before a segment.
    if (kind == 0xFF) {
      ++at;
      continue;
    }
    // The kinds C0 to CF begin a picture, except these three. The height stands before the width.
    if (kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC)
      return Size{static_cast<float>(numberAt(file, at + 7, 2)), static_cast<float>(numberAt(file, at + 5, 2))};
    // The length counts its own two bytes but not the two of the marker.
    at += 2 + numberAt(file, at + 2, 2);
  }
  return {};
}

/// The size of a PNG or JPEG that may be decoded.
std::optional<Size> sizeIn(std::string_view file) {
  const auto size = isPng(file) ? pngSize(file) : file.starts_with("\xFF\xD8\xFF") ? jpegSize(file) : std::nullopt;
  const bool usable =
      size && std::min(size->width, size->height) > 0 && std::max(size->width, size->height) <= kLargest;
  return usable ? size : std::nullopt;
}

}  // namespace

std::optional<Bitmap> readImage(const std::string& path) {
  const std::string file = readFile(path).value_or("");
  if (!sizeIn(file)) return {};
  SDL_RWops* const bytes = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
  const DecodedSurface decoded{isPng(file) ? IMG_LoadPNG_RW(bytes) : IMG_LoadJPG_RW(bytes)};
  // The loaders leave the stream open. It only points into `file`, which must live until here.
  SDL_RWclose(bytes);
  if (!decoded.at) return {};
  const DecodedSurface plain{SDL_ConvertSurfaceFormat(decoded.at, SDL_PIXELFORMAT_RGBA32, 0)};
  if (!plain.at) return {};
  Bitmap bitmap(plain.at->w, plain.at->h);
  const std::size_t row = static_cast<std::size_t>(bitmap.width) * 4;
  // Copied row by row, since the surface may have padding after each row.
  for (int y = 0; y < bitmap.height; ++y)
    std::memcpy(&bitmap.pixels[static_cast<std::size_t>(y) * row],
                static_cast<const std::uint8_t*>(plain.at->pixels) + static_cast<std::ptrdiff_t>(y) * plain.at->pitch,
                row);
  // Multiplies with rounding: 200 at alpha 128 becomes (25600 + 127) / 255 = 100.
  for (std::size_t i = 0; i < bitmap.pixels.size(); i += 4) {
    const unsigned alpha = bitmap.pixels[i + 3];
    if (alpha == 255) continue;
    for (std::size_t c = i; c < i + 3; ++c)
      bitmap.pixels[c] = static_cast<std::uint8_t>((bitmap.pixels[c] * alpha + 127) / 255);
  }
  return bitmap;
}

std::optional<Size> imageSize(const std::string& path) { return sizeIn(readFile(path).value_or("")); }

bool writePng(const std::string& path, const Bitmap& bitmap) {
  Bitmap straight = bitmap;
  for (std::size_t i = 0; i < straight.pixels.size(); i += 4) {
    const unsigned alpha = straight.pixels[i + 3];
    // Nothing to undo at 255, and 0 can't be divided by.
    if (alpha == 255 || alpha == 0) continue;
    for (std::size_t c = i; c < i + 3; ++c)
      straight.pixels[c] = static_cast<std::uint8_t>(std::min(255u, (straight.pixels[c] * 255 + alpha / 2) / alpha));
  }
  // The surface borrows the pixels of `straight`, which is declared earlier and so outlives it.
  const DecodedSurface surface{SDL_CreateRGBSurfaceWithFormatFrom(
      straight.pixels.data(), straight.width, straight.height, 32, straight.width * 4, SDL_PIXELFORMAT_RGBA32)};
  return surface.at && IMG_SavePNG(surface.at, path.c_str()) == 0;
}

}  // namespace qel
