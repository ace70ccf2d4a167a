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
  // How far a line reaches above its baseline, in em.
  float ascent;
  // How far a line reaches below its baseline, in em.
  float descent;
};
/// Capitals stand in the middle of ascent and descent, so that a text centred by its box looks centred.
Measures measures(Font font);

struct ShapedGlyph {
  std::uint16_t face;
  std::uint32_t glyph;
  // The byte of the text at which the glyph's character begins.
  std::uint32_t at;
  // In em, as dx and dy, which move the glyph away from the pen.
  float advance;
  float dx, dy;
};
/// Turns a text into glyphs, in the order in which it is read, also where it reads leftwards. Letters that the font
/// lacks come from the other fonts.
std::vector<ShapedGlyph> shape(Font font, std::string_view text);

/// True when some font has the letter.
bool canShow(char32_t letter);

/// True for letters of Hebrew, Arabic and their kin.
bool readsLeftwards(char32_t letter);

/// The pixels of one letter. They are kept as long as anybody holds them, and until freeUnused() after that.
struct GlyphImage {
  // Null for a space.
  std::shared_ptr<Texture> texture;
  // From the pen on the baseline to the picture's corner, in pixels.
  float left, bottom;
};
struct GlyphLook {
  std::uint16_t face;
  std::uint32_t glyph;
  // The size of 1 em.
  float pixels;
  // The letter is grown by this many pixels on every side.
  float outline = 0;
  float blur = 0;
  // How far the letter is moved to the right, in quarters of a pixel.
  std::uint8_t phase = 0;
  bool slanted = false;
};
std::shared_ptr<const GlyphImage> image(const GlyphLook& look);

/// Frees the images that nobody holds any more.
void freeUnused();
/// As freeUnused(), but only once many letters were painted. Every stage calls it at the start of its frames, for
/// somebody who scrolls through a very long text.
void freeUnusedIfMany();

}  // namespace Fonts
}  // namespace qel
