/*
 * Turns text into placed glyphs, and glyphs into pixels: HarfBuzz does the shaping, FreeType the
 * outlines and the painting. shape() cuts a text into runs of one face and one direction and
 * returns glyphs measured in em. A glyph's face and number, together with a size in pixels, make a
 * GlyphLook, which image() paints once and then keeps in a map. The faces are loaded at first use
 * and stay until the program ends. Faces, shaping buffer and map are shared without a lock, so
 * calls must not overlap.
 */
#include "engine/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H
#include <hb-ot.h>
#include <hb.h>

#include <array>
#include <cmath>
#include <cstdlib>
#include <stdexcept>
#include <unordered_map>

#include "common/File.h"
#include "common/Log.h"
#include "common/Utf8.h"
#include "engine/Texture.h"
#include "engine/art/Coverage.h"

namespace qel::Fonts {
namespace {

// In em
constexpr float kLineHeight = 1.24f;
// In pixels. No screen shows larger letters; only a wrong layout has them.
constexpr FT_Pos kLargestLetter = 4096;

// Both handles are opened from the same file, so a glyph number from HarfBuzz also fits FreeType.
// Neither is freed, which lets copies of a Face share them.
struct Face {
  FT_Face ft = nullptr;
  hb_font_t* hb = nullptr;
  float unitsPerEm = 1000;
  // The height of capital letters, in em
  float capitals = 0.72f;
};

FT_Library library() {
  // If this throws, the static stays unset and the next call tries again.
  static FT_Library freetype = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made) != 0) throw std::runtime_error("The font library doesn't start");
    return made;
  }();
  return freetype;
}

bool load(Face& face, const std::string& path) {
  // Index 0, here and in hb_face_create(), picks the same face of a collection such as the .ttc
  // file. With different ones the glyph numbers would not match.
  if (FT_New_Face(library(), path.c_str(), 0, &face.ft) != 0) return false;
  hb_blob_t* blob = hb_blob_create_from_file(path.c_str());
  hb_face_t* shapes = hb_face_create(blob, 0);
  face.unitsPerEm = static_cast<float>(hb_face_get_upem(shapes));
  face.hb = hb_font_create(shapes);
  // With the font's own units as the scale, HarfBuzz answers in these units, and dividing by
  // unitsPerEm gives em.
  hb_font_set_scale(face.hb, static_cast<int>(face.unitsPerEm), static_cast<int>(face.unitsPerEm));
  hb_ot_font_set_funcs(face.hb);
  // Drops only this function's references; the font holds its face, and the face its blob.
  hb_face_destroy(shapes);
  hb_blob_destroy(blob);
  hb_glyph_extents_t extents;
  hb_codepoint_t glyph;
  // The top of an H is the height of capitals: 1440 of 2000 units make 0.72 em. A font without an
  // H keeps the default.
  if (hb_font_get_nominal_glyph(face.hb, 'H', &glyph) && hb_font_get_glyph_extents(face.hb, glyph, &extents))
    face.capitals = static_cast<float>(extents.y_bearing) / face.unitsPerEm;
  return true;
}

/// One face for each Font, then those for letters that these lack. The first face that is installed replaces missing
/// ones.
struct Faces {
  static constexpr std::size_t kFonts = 3;
  static constexpr std::uint16_t kPlain = 0, kChinese = 3, kRest = 4;
  std::array<Face, kFonts + 2> all;

  Faces() {
    constexpr std::array<const char*, kFonts + 2> kFiles = {"lato/Lato-Bold.ttf", "averia-gwf/AveriaSerifGWF-Bold.ttf",
                                                            "lato/Lato-Black.ttf", "wqy/wqy-microhei.ttc",
                                                            "dejavu/DejaVuSans-Bold.ttf"};
    for (std::size_t i = 0; i < all.size(); ++i) {
      // The program's own data folder goes first; the system's folder is tried only if loading
      // from there fails.
      const bool found = load(all[i], dataPath("fonts/" + std::string(kFiles[i]))) ||
                         load(all[i], "/usr/share/fonts/truetype/" + std::string(kFiles[i]));
      // The last face, number 4, may be absent without a warning.
      if (!found && i <= kFonts) Log("engine").warn("The font {} is missing", kFiles[i]);
    }
    Face* any = nullptr;
    for (Face& face : all)
      if (face.ft && !any) any = &face;
    if (!any) throw std::runtime_error("No font is installed: tools/setup.sh installs them");
    // Fills each gap with a copy, so that every number below all.size() leads to a usable face and
    // no caller has to check for null.
    for (Face& face : all)
      if (!face.ft) face = *any;
  }
};

Faces& faces() {
  static Faces loaded;
  return loaded;
}

/// True when the face can show the letter. Fonts also list letters that they never drew, or only as a hairline.
bool has(std::uint16_t number, char32_t letter) {
  constexpr float kHairline = 0.01f;
  const Face& face = faces().all[number];
  const FT_UInt glyph = FT_Get_Char_Index(face.ft, letter);
  // Glyph 0 is the font's sign for a missing letter.
  if (glyph == 0) return false;
  hb_glyph_extents_t shape;
  // The ink must be wider than a hundredth of an em, so more than 20 units where an em has 2000.
  // Letters that are meant to be blank or unseen pass without ink.
  const bool isDrawn = hb_font_get_glyph_extents(face.hb, glyph, &shape) &&
                       static_cast<float>(shape.width) > kHairline * face.unitsPerEm;
  return isDrawn || looksBlank(letter) || isUnseen(letter);
}

// Tries the preferred face first, then 0, 3 and 4. If none has the letter, the preferred one is
// returned all the same and shows its sign for missing letters. Spaces and control characters are
// not looked up.
std::uint16_t faceFor(char32_t letter, std::uint16_t preferred) {
  if (letter <= ' ') return preferred;
  for (const std::uint16_t face : {preferred, Faces::kPlain, Faces::kChinese, Faces::kRest})
    if (has(face, letter)) return face;
  return preferred;
}

struct GlyphHash {
  // Sizes are rounded to 1/64 here but compared exactly in GlyphEqual. Equal looks thus get equal
  // hashes, while looks that differ by less share a bucket and stay separate entries.
  std::size_t operator()(const GlyphLook& look) const {
    std::size_t hash = look.glyph * 31u + look.face;
    for (const float part : {look.pixels, look.outline, look.blur})
      hash = hash * 1000003u + static_cast<std::size_t>(std::lround(part * 64));
    return (hash * 8 + look.phase) * 2 + (look.slanted ? 1 : 0);
  }
};
struct GlyphEqual {
  bool operator()(const GlyphLook& a, const GlyphLook& b) const {
    return a.glyph == b.glyph && a.face == b.face && a.pixels == b.pixels && a.outline == b.outline &&
           a.blur == b.blur && a.phase == b.phase && a.slanted == b.slanted;
  }
};

std::unordered_map<GlyphLook, std::shared_ptr<const GlyphImage>, GlyphHash, GlyphEqual>& images() {
  static std::unordered_map<GlyphLook, std::shared_ptr<const GlyphImage>, GlyphHash, GlyphEqual> all;
  return all;
}

// The pixels of the images that were made since unused ones were last freed.
std::size_t newPixels = 0;

/// The letter's outline in 1/64 pixels, or null for a space.
FT_Glyph outlineOf(const GlyphLook& look) {
  const Face& face = faces().all[look.face];
  // At 72 dots per inch a point is a pixel, so 18.5 pixels are passed as 1184. The size belongs to
  // the shared FT_Face and must be set again before each load; it is at least one pixel.
  FT_Set_Char_Size(face.ft, 0, std::max(static_cast<FT_F26Dot6>(std::lround(look.pixels * 64)), 64L), 72, 72);
  if (FT_Load_Glyph(face.ft, look.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return nullptr;
  FT_Outline& outline = face.ft->glyph->outline;
  if (face.ft->glyph->format != FT_GLYPH_FORMAT_OUTLINE || outline.n_points == 0) return nullptr;
  // The faces for missing letters are thinner than the others, so a little weight is added.
  if (look.face >= Faces::kFonts) FT_Outline_Embolden(&outline, std::lround(look.pixels * 64 * 0.035f));
  if (look.slanted) {
    // In 16.16 fixed point, 0x3800 is 0.21875: a point 100 pixels above the baseline moves about
    // 22 pixels to the right.
    FT_Matrix lean{0x10000, 0x3800, 0, 0x10000};
    FT_Outline_Transform(&outline, &lean);
  }
  // Phase 3 moves the outline by 48/64, three quarters of a pixel. This has to come before the box
  // is measured in rasterize().
  FT_Outline_Translate(&outline, look.phase * 16, 0);
  FT_Glyph glyph = nullptr;
  // Copies the outline out of the face's slot, which the next load overwrites. The caller owns the
  // copy and must free it.
  if (FT_Get_Glyph(face.ft->glyph, &glyph) != 0) return nullptr;
  if (look.outline > 0) {
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(library(), &stroker);
    FT_Stroker_Set(stroker, std::lround(look.outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // The 0 asks for the outer border, and the 1 frees the old glyph and puts the grown one in its
    // place.
    FT_Glyph_StrokeBorder(&glyph, stroker, 0, 1);
    FT_Stroker_Done(stroker);
  }
  return glyph;
}

struct Letter {
  // From the pen to the lower left corner of the pixels
  int left = 0, bottom = 0;
  // Empty for a space.
  Bitmap pixels;
};

Letter rasterize(const GlyphLook& look) {
  FT_Glyph glyph = outlineOf(look);
  if (!glyph) return {};
  FT_BBox box;
  FT_Glyph_Get_CBox(glyph, FT_GLYPH_BBOX_PIXELS, &box);
  // Checked before any pixels are allocated. It also keeps width * height within an int: at most
  // 4096 + 2 * 4096 = 12288 a side, about 151 million. A letter that is too large comes back
  // empty, like a space.
  if (std::max(box.xMax - box.xMin, box.yMax - box.yMin) > kLargestLetter || look.blur > kLargestLetter) {
    FT_Done_Glyph(glyph);
    return {};
  }
  const int margin = static_cast<int>(std::ceil(look.blur));
  const int width = static_cast<int>(box.xMax - box.xMin) + 2 * margin,
            height = static_cast<int>(box.yMax - box.yMin) + 2 * margin;
  // The blur needs blank room on every side, so the corner moves out by the margin: xMin 2 with
  // margin 3 gives left -1.
  Letter letter{static_cast<int>(box.xMin) - margin, static_cast<int>(box.yMin) - margin, {width, height}};
  std::vector<std::uint8_t> coverage(static_cast<std::size_t>(width * height));
  FT_Bitmap target{};
  target.rows = static_cast<unsigned>(height);
  target.width = static_cast<unsigned>(width);
  target.pitch = width;
  target.buffer = coverage.data();
  target.num_grays = 256;
  target.pixel_mode = FT_PIXEL_MODE_GRAY;
  FT_Outline& outline = reinterpret_cast<FT_OutlineGlyph>(glyph)->outline;
  // Brings the corner of the padded box to 0, 0, because FreeType paints only what lies inside the
  // bitmap. A left of -1 moves the outline one pixel to the right.
  FT_Outline_Translate(&outline, -letter.left * 64, -letter.bottom * 64);
  FT_Outline_Get_Bitmap(library(), &outline, &target);
  FT_Done_Glyph(glyph);

  if (look.blur > 0) {
    std::vector<float> alpha(coverage.begin(), coverage.end());
    // A blur of 6 gives radius 2; small blurs still get 1.
    const int radius = std::max(1, static_cast<int>(std::lround(look.blur / 3)));
    blur(alpha, width, height, radius);
    std::ranges::transform(alpha, coverage.begin(),
                           [](float a) { return static_cast<std::uint8_t>(std::clamp(a + 0.5f, 0.0f, 255.0f)); });
  }
  // All four channels get the coverage, which is white with its alpha multiplied in.
  for (std::size_t i = 0; i < coverage.size(); ++i)
    std::fill_n(letter.pixels.pixels.begin() + static_cast<std::ptrdiff_t>(i * 4), 4, coverage[i]);
  return letter;
}

}  // namespace

// With capitals of 0.72 em the ascent is 0.98 and the descent 0.26. The middle of that box lies
// 0.36 above the baseline, half the height of a capital.
Measures measures(Font font) {
  const float capitals = faces().all[static_cast<std::size_t>(font)].capitals;
  return {(kLineHeight + capitals) / 2, (kLineHeight - capitals) / 2};
}

// faceFor() also returns a face when none has the letter, hence the second look with has().
bool canShow(char32_t letter) { return letter <= ' ' || has(faceFor(letter, 0), letter); }

bool readsLeftwards(char32_t letter) {
  return (letter >= 0x0590 && letter < 0x0900) || (letter >= 0xFB1D && letter < 0xFE00) ||
         (letter >= 0xFE70 && letter < 0xFF00);
}

std::vector<ShapedGlyph> shape(Font font, std::string_view text) {
  std::vector<ShapedGlyph> shaped;
  shaped.reserve(text.size());
  static hb_buffer_t* buffer = hb_buffer_create();
  const auto shapeRun = [&](std::size_t from, std::size_t to, std::uint16_t number, bool leftwards) {
    const Face& face = faces().all[number];
    hb_buffer_clear_contents(buffer);
    // Passes the whole text and marks the run in it. Letters at the run's ends thus see their
    // neighbours, which matters for joined scripts, and clusters count bytes from the start of the
    // text, as ShapedGlyph::at needs.
    hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), static_cast<unsigned>(from),
                       static_cast<int>(to - from));
    hb_buffer_guess_segment_properties(buffer);
    // Must follow the guess, which sets a direction of its own along with script and language.
    hb_buffer_set_direction(buffer, leftwards ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_shape(face.hb, buffer, nullptr, 0);
    // HarfBuzz returns leftward runs in the order seen from left to right; reversing restores the
    // reading order.
    if (leftwards) hb_buffer_reverse(buffer);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    for (unsigned i = 0; i < count; ++i)
      shaped.push_back({number, infos[i].codepoint, infos[i].cluster,
                        static_cast<float>(places[i].x_advance) / face.unitsPerEm,
                        static_cast<float>(places[i].x_offset) / face.unitsPerEm,
                        static_cast<float>(places[i].y_offset) / face.unitsPerEm});
  };
  const auto preferred = static_cast<std::uint16_t>(font);
  std::size_t runStart = 0;
  std::uint16_t runFace = preferred;
  bool runLeftwards = false;
  // Collects letters until face or direction changes, then shapes what came before. "Hi" and a
  // Chinese letter of three bytes give the runs 0 to 2 and 2 to 5. A space counts as rightward in
  // the preferred face, so it splits Hebrew words into separate runs.
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t start = at;
    const char32_t letter = nextCharacter(text, at);
    const std::uint16_t face = faceFor(letter, preferred);
    const bool leftwards = readsLeftwards(letter);
    if (face == runFace && leftwards == runLeftwards) continue;
    // Nothing is pending yet when the very first letter already differs from the starting values.
    if (start > runStart) shapeRun(runStart, start, runFace, runLeftwards);
    runStart = start;
    runFace = face;
    runLeftwards = leftwards;
  }
  if (runStart < text.size()) shapeRun(runStart, text.size(), runFace, runLeftwards);
  return shaped;
}

std::shared_ptr<const GlyphImage> image(const GlyphLook& look) {
  // The reference stays valid while the letter is painted, because rasterize() doesn't touch the
  // map.
  auto& known = images()[look];
  if (known) return known;
  Letter letter = rasterize(look);
  auto made = std::make_shared<GlyphImage>(
      GlyphImage{nullptr, static_cast<float>(letter.left), static_cast<float>(letter.bottom)});
  if (!letter.pixels.empty()) {
    const Size size{static_cast<float>(letter.pixels.width), static_cast<float>(letter.pixels.height)};
    // Four bytes make a pixel.
    newPixels += letter.pixels.pixels.size() / 4;
    // The texture can have its pixels painted again from the look, which is captured by value
    // because the caller's may be gone by then.
    made->texture = std::make_shared<Texture>(size, std::function<Bitmap()>([look] { return rasterize(look).pixels; }));
    // The letter is drawn at once, so the texture gets the pixels that are painted already.
    made->texture->setPrepared(std::move(letter.pixels), 1);
  }
  return known = made;
}

void freeUnused() {
  newPixels = 0;
  // A count of 1 means that only the map still holds the image.
  std::erase_if(images(), [](const auto& entry) { return entry.second.use_count() == 1; });
}

void freeUnusedIfMany() {
  // Two pages of the atlas
  constexpr std::size_t kMany = 8'000'000;
  // Counts what was painted, not what is still held. The count starts anew even if nothing could
  // be freed, so the map isn't searched again every frame.
  if (newPixels > kMany) freeUnused();
}

}  // namespace qel::Fonts
