#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/Picture.h"
#include "engine/TextStyle.h"

namespace qel {

/// Font files, letter shapes and their measures. Needs no graphics card. Faces are numbered; 1 em is the size of a
/// style.
namespace Fonts {

struct Measures {
  // Of the line above its baseline, in em.
  float ascent;
  // Below it
  float descent;
};
/// Capitals stand in the middle of ascent and descent, so that a text centred by its box looks centred.
Measures measures(Font font);

struct ShapedGlyph {
  std::uint16_t face;
  std::uint32_t glyph;
  // The byte of the text where its character begins.
  std::uint32_t at;
  // In em, like the offsets.
  float advance;
  float dx, dy;
};
/// What the font lacks comes from the Chinese font, then from any other that is there. In the order of the text, also
/// where that reads leftwards.
std::vector<ShapedGlyph> shape(Font font, std::string_view text);

/// Some font has it.
bool canShow(char32_t letter);

/// Letters of Hebrew, Arabic and their kin.
bool readsLeftwards(char32_t letter);

/// One letter as pixels. Kept as long as anybody holds it and until collect() after that.
struct GlyphImage {
  // Null for a space.
  std::shared_ptr<Texture> texture;
  // From the pen on the baseline to the picture's corner, in pixels.
  float left, bottom;
};
struct GlyphLook {
  std::uint16_t face;
  std::uint32_t glyph;
  // of 1 em
  float pixels;
  // Grown by this many pixels.
  float outline = 0;
  float blur = 0;
  // Quarters of a pixel to the right.
  std::uint8_t phase = 0;
  bool slanted = false;
};
std::shared_ptr<const GlyphImage> image(const GlyphLook& look);

void collect();

}  // namespace Fonts
}  // namespace qel
