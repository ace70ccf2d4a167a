/*
 * Keeps the cover as pixels in memory and multiplies every stroke out of them. The texture's paint
 * function returns a copy of the same shared pixels, so rub() only has to mark the texture as
 * changed. A touch goes through rub() and cleared() to the listeners, and the cleared share is
 * found by counting pixels against the number at the start.
 */
#include "engine/widgets/ScratchCover.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "engine/Canvas.h"
#include "engine/Renderer.h"
#include "engine/Stage.h"
#include "engine/Texture.h"

namespace qel {
namespace {

/// The picture in the size of the cover. Takes the nearest pixel for each, which is good enough for a scratch card.
Bitmap fitted(const Picture& picture, int width, int height, float scale) {
  Bitmap result(width, height);
  const Bitmap source = picture.texture ? picture.texture->paint(scale) : Bitmap();
  if (source.empty()) return result;
  const float density = picture.texture->density(source, scale);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const auto from = [](float start, float length, int at, int of, int end) {
        // Samples at the middle of each pixel: from 100 pixels to 50, pixel 0 reads 1 and pixel 49
        // reads 99. The clamp keeps rounding from reading outside the source.
        return std::clamp(static_cast<int>(start + length * (static_cast<float>(at) + 0.5f) / static_cast<float>(of)),
                          0, end - 1);
      };
      const int u = from(picture.area.x * density, picture.area.width * density, x, width, source.width);
      const int v = from(picture.area.y * density, picture.area.height * density, y, height, source.height);
      std::copy_n(&source.pixels[static_cast<std::size_t>(v * source.width + u) * 4], 4,
                  &result.pixels[static_cast<std::size_t>(y * width + x) * 4]);
    }
  return result;
}

std::size_t visiblePixels(const Bitmap& bitmap) {
  std::size_t count = 0;
  // Every fourth byte from 3 on is an alpha. A pixel that is only partly faded still counts as
  // visible.
  for (std::size_t i = 3; i < bitmap.pixels.size(); i += 4) count += bitmap.pixels[i] != 0;
  return count;
}

}  // namespace

ScratchCover::ScratchCover(const Picture& cover, Size size, float brush)
    : _pixels(std::make_shared<Pixels>()), _brush(brush) {
  setSize(size);
  _pixels->scale = 1.5f;
  _pixels->bitmap = fitted(cover, static_cast<int>(std::ceil(size.width * _pixels->scale)),
                           static_cast<int>(std::ceil(size.height * _pixels->scale)), _pixels->scale);
  // Must be counted before the first rub, since cleared() measures against it.
  _covered = visiblePixels(_pixels->bitmap);
  _picture.texture = std::make_shared<Texture>(
      size, std::function<Bitmap()>([pixels = _pixels] { return pixels->bitmap; }), _pixels->scale);
  _picture.area = {0, 0, size.width, size.height};
  _picture.size = size;
}

void ScratchCover::rub(Vec2 from, Vec2 to) {
  // The stroke is painted on a canvas of its own, which is only as large as the stroke. There y runs downwards.
  const float height = size().height, half = _brush / 2 + 1;
  from.y = height - from.y;
  to.y = height - to.y;
  const float scale = _pixels->scale;
  // The corner snaps to the pixel grid of the cover, so that stroke and cover pixels match one to
  // one: 10.3 * 1.5 = 15.45 becomes pixel 15, which is 10. The extra 1 in the canvas size makes up
  // for this shift of less than a pixel.
  const float left = static_cast<float>(floorFixed((std::min(from.x, to.x) - half) * scale)) / scale;
  const float top = static_cast<float>(floorFixed((std::min(from.y, to.y) - half) * scale)) / scale;
  Canvas canvas({left, top, std::abs(from.x - to.x) + 2 * half + 1, std::abs(from.y - to.y) + 2 * half + 1}, scale);
  // The ovals round the ends of the line and are the whole stroke when the finger hasn't moved.
  for (const Vec2 end : {from, to}) canvas.fill(Outline::oval(end, _brush / 2, _brush / 2), Color{});
  if (from != to) canvas.line({from, to}, _brush, Color{});
  const Bitmap stroke = canvas.take();

  Bitmap& cover = _pixels->bitmap;
  const int offsetX = static_cast<int>(std::lround(left * scale)), offsetY = static_cast<int>(std::lround(top * scale));
  // Skips what lies outside the cover: with an offset of -5 the stroke is read from 5, which meets
  // cover pixel 0.
  for (int y = std::max(0, -offsetY); y < stroke.height && y + offsetY < cover.height; ++y)
    for (int x = std::max(0, -offsetX); x < stroke.width && x + offsetX < cover.width; ++x) {
      const unsigned keeps = 255u - stroke.pixels[static_cast<std::size_t>(y * stroke.width + x) * 4 + 3];
      std::uint8_t* pixel = &cover.pixels[static_cast<std::size_t>((y + offsetY) * cover.width + x + offsetX) * 4];
      // Colour and alpha shrink together: 200 under a stroke alpha of 128 becomes 200 * 127 / 255
      // = 99. Rounding down lets repeated soft edges reach 0.
      for (int c = 0; c < 4; ++c) pixel[c] = static_cast<std::uint8_t>(pixel[c] * keeps / 255);
    }
  _picture.texture->markChanged();
}

float ScratchCover::cleared() const {
  // A cover without visible pixels counts as gone, which also avoids dividing by zero.
  if (_covered == 0) return 1;
  return 1 - static_cast<float>(visiblePixels(_pixels->bitmap)) / static_cast<float>(_covered);
}

bool ScratchCover::onTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Canceled) return false;
  // Joins the last two places of the finger, so that a quick movement leaves no gaps.
  rub(fromWorld(touch.previous), fromWorld(touch.at));
  _rubbed(cleared());
  return true;
}

void ScratchCover::draw(Renderer& renderer, const Transform& world, const Look& look) {
  renderer.picture(_picture, {0, 0, size().width, size().height}, world, look);
}

}  // namespace qel
