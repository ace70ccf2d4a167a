/*
 * Turns spans of styled text into placed glyphs, draws them and answers questions about points and
 * carets. Shaping comes first and does not depend on the options. Breaking into lines then gives
 * each item its place across, and placing gives the lines their heights, so these two steps run in
 * this order again whenever the options change. Items stay in text order throughout, even where
 * words read leftwards. Drawing builds quads from the items and keeps them until scale, place or
 * visible part call for new ones.
 */
#include "engine/TextLayout.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "common/Utf8.h"
#include "engine/Texture.h"

namespace qel {
namespace {

// Stands as the letter of an item that is a picture. It lies outside the range of isIdeograph, so
// mayBreak has to ask for it separately.
constexpr char32_t kPicture = 0xFFFC;

bool isBlank(char32_t letter) { return letter == ' ' || letter == '\t' || letter == 0x3000; }

// A rough range that also takes in kana, Hangul and full-width signs. It includes the wide blank
// 0x3000 too, which is why mayBreak asks for blanks first.
bool isIdeograph(char32_t letter) { return letter >= 0x2E80 && letter < 0xFFF0; }

bool oneOf(char32_t letter, std::u32string_view set) { return set.find(letter) != std::u32string_view::npos; }

/// Whether a line may end between two letters.
bool mayBreak(char32_t before, char32_t after) {
  // Blanks stay at the end of their line.
  if (isBlank(after)) return false;
  // A blank after was refused above, so of several blanks in a row only the last allows a break
  // behind it.
  if (isBlank(before) || before == kPicture || after == kPicture) return true;
  // Names such as "8-8" stay in one line.
  if (before == '-') return after < '0' || after > '9';
  if (!isIdeograph(before) && !isIdeograph(after)) return false;
  // Closing signs may not begin a line and opening ones may not end it.
  return !oneOf(after, U"，。、！？：；）」』】》…,.!?:;)%") && !oneOf(before, U"（「『【《(");
}

Color gradientAt(const TextStyle& style, float share) {
  // The lower limit prevents a division by zero: when both ends of the gradient are equal, it
  // becomes a hard edge. From 0.25 to 0.75, a share of 0.5 mixes both colours evenly.
  const float span = std::max(style.gradientTo - style.gradientFrom, 1e-3f);
  return style.gradientTop.mixed(style.gradientBottom, std::clamp((share - style.gradientFrom) / span, 0.0f, 1.0f));
}

}  // namespace

TextLayout::TextLayout(std::vector<TextSpan> spans, const Options& options)
    : _spans(std::move(spans)), _options(options) {
  shapeAll();
  breakLines(options);
  place(options);
}

// Switches to other options without shaping again. Up to four earlier arrangements are kept with
// their quads, and the oldest goes first. The present one has to be stored under its old options
// before _options changes.
void TextLayout::arrange(const Options& options) {
  if (options == _options) return;
  constexpr std::size_t kRemembered = 4;
  if (_others.size() == kRemembered) _others.erase(_others.begin());
  _others.push_back({_options, std::move(_items), std::move(_lines), _size, std::move(_drawn)});
  _options = options;
  const auto known = std::ranges::find_if(_others, [&](const auto& a) { return a.options == options; });
  if (known != _others.end()) {
    _items = std::move(known->items);
    _lines = std::move(known->lines);
    _drawn = std::move(known->drawn);
    _size = known->size;
    _others.erase(known);
    return;
  }
  // The items were moved into the newest entry just now, so they are copied back from there. Their
  // old x does no harm, since breakLines sets it anew. The size must start at zero, because place
  // only ever widens it.
  _items = _others.back().items;
  _lines.clear();
  _size = {};
  _drawn = {};
  breakLines(options);
  place(options);
}

void TextLayout::shapeAll() {
  for (std::size_t s = 0; s < _spans.size(); ++s) {
    const TextSpan& span = _spans[s];
    // Items keep the number of their span in 16 bits, so a text may have at most 65536 spans.
    const auto number = static_cast<std::uint16_t>(s);
    const TextStyle& style = span.style;
    if (style.underlined || span.picture) _plain = false;
    // How far ink may lie from the origin of its glyph, taken as the largest value of all spans.
    // Size 20, outline 2, blur 4 and a shadow offset of (3, 4) give 40 + 2 + 4 + 5 = 51. Too small
    // a value would make letters vanish at the edge of the visible part.
    _reach = std::max(_reach, 2 * std::max(style.size, span.picture.size.height) + style.outlineWidth +
                                  style.shadowBlur + style.shadowOffset.length());
    if (span.picture) {
      _items.push_back(
          {.advance = span.picture.size.width, .span = number, .character = _characters++, .letter = kPicture});
      continue;
    }
    const std::string_view text = span.text;
    // Runs once more when start equals the size, so a text that ends with a line feed still leaves
    // the loop through the break below.
    for (std::size_t start = 0; start <= text.size();) {
      const std::size_t end = std::min(text.find('\n', start), text.size());
      const std::string_view part = text.substr(start, end - start);
      // Bytes whose characters are counted.
      std::size_t read = 0;
      for (const Fonts::ShapedGlyph& glyph : Fonts::shape(span.style.font, part)) {
        Item item{.dx = glyph.dx * span.style.size,
                  .dy = glyph.dy * span.style.size,
                  .glyph = glyph.glyph,
                  .face = glyph.face,
                  .span = number};
        item.advance = glyph.advance * span.style.size + span.style.letterSpacing;
        // Several letters may have become one glyph, and one letter several glyphs.
        while (read < part.size() && read <= glyph.at) {
          // The last letter read stays with the glyph. If "fix" is shaped with one glyph for "fi",
          // that glyph reads only "f" and is character 0; the next one reads "i" and "x" and is
          // character 2. A further glyph for the same letter reads nothing: its letter stays as it
          // was and it shares the character before. This needs glyphs in text order.
          item.letter = nextCharacter(part, read);
          ++_characters;
        }
        item.character = _characters - 1;
        _items.push_back(item);
      }
      while (read < part.size()) nextCharacter(part, read), ++_characters;
      if (end == text.size()) break;
      // A line feed counts as a character and gets its own item, at which breakLines ends the
      // line. The item itself belongs to no line.
      _items.push_back({.span = number, .character = _characters++, .letter = '\n'});
      start = end + 1;
    }
  }
}

// Fills each line as far as it goes, then returns to the last place where it may end. The items
// behind that place are measured again from the start of the next line.
void TextLayout::breakLines(const Options& options) {
  Line line;
  // Where the next letter goes.
  float x = 0;
  // The last item before which this line may end; the line's first item when there is none yet.
  std::size_t lastBreak = 0;
  const auto finish = [&](std::size_t last, std::size_t next) {
    line.last = last;
    line.width = 0;
    // Blanks at the end do not count, or centred lines would stand off the middle. The width must
    // be taken before leftward words are placed, as afterwards the last item need not be the
    // rightmost.
    for (std::size_t i = last; i > line.first; --i)
      if (!isBlank(_items[i - 1].letter)) {
        line.width = _items[i - 1].x + _items[i - 1].advance;
        break;
      }
    placeLeftwardWords(line);
    _lines.push_back(line);
    line = {.first = next, .character = next < _items.size() ? _items[next].character : _characters};
    x = 0;
    lastBreak = next;
  };
  for (std::size_t i = 0; i < _items.size(); ++i) {
    Item& item = _items[i];
    if (item.letter == '\n') {
      finish(i, i + 1);
      continue;
    }
    if (i > line.first && mayBreak(_items[i - 1].letter, item.letter)) lastBreak = i;
    // The small allowance keeps rounding from breaking a text that fits exactly. Blanks may hang
    // over the edge, and a wrap width of 0 or less never breaks a line.
    const bool over = options.wrapWidth > 0 && x + item.advance > options.wrapWidth + 0.01f && !isBlank(item.letter);
    // The first item of a line stays even when it is too wide; otherwise the loop would never get
    // past it.
    if (over && i > line.first) {
      // A word longer than the line is cut.
      const std::size_t end = lastBreak > line.first ? lastBreak : i;
      finish(end, end);
      i = end - 1;
      continue;
    }
    item.x = x;
    x += item.advance;
  }
  // Adds the last line even when it is empty, so there is always at least one. lineAt and caret
  // rely on that.
  finish(_items.size(), _items.size());
}

void TextLayout::placeLeftwardWords(const Line& line) {
  const auto mirror = [this](std::size_t first, std::size_t last) {
    // Swaps the places within a run and keeps its outer edges. Advances of 10 and 20 at x 0 and 10
    // have ends 30, so they move to 20 and 0.
    const float ends = _items[first].x + _items[last - 1].x + _items[last - 1].advance;
    for (std::size_t i = first; i < last; ++i) _items[i].x = ends - _items[i].x - _items[i].advance;
  };
  const auto isDigit = [](char32_t letter) { return letter >= '0' && letter <= '9'; };
  for (std::size_t i = line.first; i < line.last; ++i) {
    if (!Fonts::readsLeftwards(_items[i].letter)) continue;
    // Blanks, signs and numbers between words that read leftwards go with them.
    std::size_t end = i + 1;
    for (std::size_t next = end; next < line.last; ++next) {
      const char32_t letter = _items[next].letter;
      // Other signs and blanks are passed over and join only if a leftward letter or a digit
      // follows, so a comma behind the last word stays outside. A glyph without a letter of its
      // own stays with the one before it. A picture or a letter of another script ends the run.
      if (Fonts::readsLeftwards(letter) || isDigit(letter) || (letter == 0 && end == next))
        end = next + 1;
      else if (letter == kPicture || letter >= 0x00C0 || ((letter | 0x20) >= 'a' && (letter | 0x20) <= 'z'))
        break;
    }
    mirror(i, end);
    // Numbers still read rightwards.
    for (std::size_t first = i; first < end; ++first) {
      std::size_t last = first;
      while (last < end && isDigit(_items[last].letter)) ++last;
      if (last == first) continue;
      // After mirroring, the last digit stands leftmost, so the number is laid out again from
      // there. With advances of 10, "12" mirrored to 30 and 20 ends at 20 and 30.
      float x = _items[last - 1].x;
      for (std::size_t digit = first; digit < last; ++digit) {
        _items[digit].x = x;
        x += _items[digit].advance;
      }
      first = last;
    }
    i = end - 1;
  }
}

void TextLayout::place(const Options& options) {
  // Counts downwards from the top of the text.
  float y = 0;
  for (std::size_t l = 0; l < _lines.size(); ++l) {
    Line& line = _lines[l];
    float above = 0, below = 0, spacing = 0;
    const auto reserve = [&](const TextSpan& span) {
      const Fonts::Measures measures = Fonts::measures(span.style.font);
      spacing = std::max(spacing, span.style.lineSpacing);
      // Spacing starts at 0, where the maximum would swallow a negative value, so that is taken
      // while spacing is still 0. A span with -2 followed by one with 3 gives 3.
      if (span.style.lineSpacing < 0 && spacing == 0) spacing = span.style.lineSpacing;
      above = std::max(above, measures.ascent * span.style.size);
      below = std::max(below, measures.descent * span.style.size);
      if (!span.picture) return;
      // Pictures stand a little below the baseline, so that their middle is that of the letters.
      const float height = span.picture.size.height, capitals = (measures.ascent - measures.descent) * span.style.size;
      // With a height of 40 and capitals of 10, the picture reaches 25 above the baseline and 15
      // below, so its middle is 5 above, like that of the capitals.
      above = std::max(above, (height + capitals) / 2);
      below = std::max(below, (height - capitals) / 2);
    };
    for (std::size_t i = line.first; i < line.last; ++i)
      if (i == line.first || _items[i].span != _items[i - 1].span) reserve(_spans[_items[i].span]);
    // An empty line has no letters to measure, so it takes its height from the line feed that ends
    // it, else from the last item or the first span.
    if (line.first == line.last && !_spans.empty())
      reserve(_spans[line.first < _items.size() ? _items[line.first].span : _items.empty() ? 0 : _items.back().span]);
    if (l > 0) y += spacing;
    line.top = y;
    line.baseline = y + above;
    y += above + below;
    line.bottom = y;
    _size.width = std::max(_size.width, line.width);
  }
  _size.height = y;
  // Needs the final size, hence a second pass. Heights now count upwards from the bottom of the
  // text, and lines are aligned within the widest line, not within the wrap width.
  for (Line& line : _lines) {
    line.left =
        options.align == Align::Left ? 0 : (_size.width - line.width) * (options.align == Align::Center ? 0.5f : 1.0f);
    line.top = _size.height - line.top;
    line.baseline = _size.height - line.baseline;
    line.bottom = _size.height - line.bottom;
  }
}

template <class Draw>
void TextLayout::forItemsIn(const Rect& part, int visible, const Draw& draw) const {
  const Rect near = part.grown(_reach);
  for (const Line& line : _lines)
    for (std::size_t i = line.first; i < line.last; ++i) {
      const Item& item = _items[i];
      // Characters never decrease from item to item, so everything after this one is hidden too. A
      // negative count shows all.
      if (visible >= 0 && item.character >= visible) return;
      const float x = line.left + item.x + item.dx, y = line.baseline + item.dy;
      if (x < near.right() && x + item.advance > near.x && y > near.y && y < near.top()) draw(line, item);
    }
}

void TextLayout::buildQuads(const Transform& transform, float scale, bool snapped, int visible, const Rect& part) {
  _drawn.quads.clear();
  _drawn.images.clear();
  const auto letter = [&](const Line& line, const Item& item, const TextStyle& style, float grow, float blur,
                          Vec2 offset, Color top, Color bottom) {
    Fonts::GlyphLook look{item.face, item.glyph, style.size * scale, grow * scale, blur * scale, 0, style.slanted};
    Vec2 pen{line.left + item.x + item.dx + offset.x, line.baseline + item.dy + offset.y};
    if (snapped) {
      // Letters lie on whole pixels upwards and on quarters across, so they are sharp and stand at even distances.
      const float across = std::round((transform.tx / transform.a + pen.x) * scale * 4) / 4;
      const float whole = static_cast<float>(floorFixed(across));
      look.phase = static_cast<std::uint8_t>((across - whole) * 4);
      pen = {whole / scale - transform.tx / transform.a,
             std::round((transform.ty / transform.d + pen.y) * scale) / scale - transform.ty / transform.d};
    }
    auto image = Fonts::image(look);
    if (!image->texture) return;
    const Size pixels = image->texture->size();
    const Rect area{pen.x + image->left / scale, pen.y + image->bottom / scale, pixels.width / scale,
                    pixels.height / scale};
    if (style.gradient && grow == 0 && blur == 0) {
      // Measured over the line, not the glyph, so that tall and small letters share one gradient.
      const float height = line.top - line.bottom;
      top = gradientAt(style, (line.top - area.top()) / height);
      bottom = gradientAt(style, (line.top - area.y) / height);
    }
    // The quad holds a bare pointer to the texture, so the image is kept beside it for as long as
    // the quads are.
    _drawn.quads.push_back({image->texture.get(), area, top, bottom});
    _drawn.images.push_back(std::move(image));
  };
  const auto forAll = [&](const auto& draw) {
    forItemsIn(part, visible, [&](const Line& line, const Item& item) {
      if (item.letter != kPicture) draw(line, item, _spans[item.span].style);
    });
  };
  // First all shadows are drawn, then all outlines, then all letters, so that no outline covers the letter before it.
  forAll([&](const Line& line, const Item& item, const TextStyle& style) {
    if (style.shadow.a > 0 && (style.shadowBlur > 0 || style.shadowOffset != Vec2{}))
      letter(line, item, style, style.outlineWidth, style.shadowBlur, style.shadowOffset, style.shadow, style.shadow);
  });
  forAll([&](const Line& line, const Item& item, const TextStyle& style) {
    if (style.outlineWidth > 0 && style.outline.a > 0)
      letter(line, item, style, style.outlineWidth, 0, {}, style.outline, style.outline);
  });
  forAll([&](const Line& line, const Item& item, const TextStyle& style) {
    letter(line, item, style, 0, 0, {}, style.color, style.color);
  });
}

void TextLayout::draw(Renderer& renderer, const Transform& transform, const Look& look, int visible) {
  const float screenScale = renderer.pixelScale();
  // Pixels for one unit of the layout, also under rotation. The check below keeps zero away from
  // the logarithm and from the inverse transform.
  const float shown = std::sqrt(std::abs(transform.a * transform.d - transform.b * transform.c)) * screenScale;
  if (shown < 1e-3f) return;
  // Letters are painted for the size at which they are shown. While that size changes, letters are stretched that were
  // painted at the nearest of a few sizes, each twice as large as the one before.
  const bool steady = _lastScale == 0 || std::abs(shown / _lastScale - 1) < 1e-4f;
  _lastScale = shown;
  // With a screen scale of 1, letters shown at 3 are painted at 4, since the logarithm 1.58 rounds
  // to 2.
  const float scale = steady ? shown : screenScale * std::exp2(std::round(std::log2(shown / screenScale)));
  const bool upright = transform.b == 0 && transform.c == 0 && transform.a > 0 && transform.d > 0;
  const bool snapped = steady && upright && std::abs(transform.a - transform.d) < 1e-4f * transform.a;

  // Only letters in sight are painted: those of a long notice would fill the memory.
  const Rect sight = transform.inverse().bounds(renderer.visibleArea());
  const Rect whole = Rect{0, 0, _size.width, _size.height}.grown(_reach);
  if (!whole.meets(sight)) return;
  // The offset matters only to snapped letters, whose quads are fitted to whole pixels. Otherwise
  // the renderer moves the same quads.
  if (_drawn.scale != scale || _drawn.visible != visible || _drawn.snapped != snapped ||
      !_drawn.part.covers(whole.overlap(sight)) ||
      (snapped && (_drawn.x != transform.tx || _drawn.y != transform.ty))) {
    // With some room around, so that a text which moves a little needs no new quads.
    constexpr float kRoom = 60;
    _drawn.part = sight.grown(kRoom);
    buildQuads(transform, scale, snapped, visible, _drawn.part);
    _drawn.scale = scale;
    _drawn.visible = visible;
    _drawn.snapped = snapped;
    _drawn.x = transform.tx;
    _drawn.y = transform.ty;
  }
  renderer.glyphs(_drawn.quads.data(), _drawn.quads.size(), transform, look);
  if (_plain) return;
  forItemsIn(_drawn.part, visible, [&](const Line& line, const Item& item) {
    const TextSpan& span = _spans[item.span];
    if (span.picture) {
      const Fonts::Measures measures = Fonts::measures(span.style.font);
      const float middle = line.baseline + (measures.ascent - measures.descent) * span.style.size / 2;
      const Size size = span.picture.size;
      renderer.picture(span.picture, {line.left + item.x, middle - size.height / 2, size.width, size.height}, transform,
                       look);
    } else if (span.style.underlined) {
      // Each item draws its own piece of the line. The piece leaves out dx, so that neighbouring
      // pieces meet without gaps.
      const float thick = std::max(1.0f, span.style.size / 14), y = line.baseline - span.style.size * 0.14f;
      const float x = line.left + item.x;
      const Color color = span.style.color;
      const Vertex corners[] = {{{x, y}, {}, color},
                                {{x + item.advance, y}, {}, color},
                                {{x + item.advance, y - thick}, {}, color},
                                {{x, y - thick}, {}, color}};
      constexpr std::uint16_t kTwoTriangles[] = {0, 1, 2, 0, 2, 3};
      renderer.mesh(nullptr, corners, kTwoTriangles, transform, look);
    }
  });
}

// A point above the text gets the first line, one below it the last.
const TextLayout::Line& TextLayout::lineAt(float y) const {
  for (const Line& line : _lines)
    if (y >= line.bottom) return line;
  return _lines.back();
}

// Unlike lineAt, this takes only points within a line and an item; others get the empty string.
// That one is static, so the returned reference stays valid.
const std::string& TextLayout::linkAt(Vec2 point) const {
  static const std::string kNone;
  for (const Line& line : _lines) {
    if (point.y < line.bottom || point.y >= line.top) continue;
    for (std::size_t i = line.first; i < line.last; ++i) {
      const float left = line.left + _items[i].x;
      if (point.x >= left && point.x < left + _items[i].advance) return _spans[_items[i].span].link;
    }
  }
  return kNone;
}

// At a break, the later line wins, so a caret before its first character stands there. A character
// inside a joined glyph gets the place of the next item. Before a leftward letter, the caret
// stands at its right edge.
Vec2 TextLayout::caret(int character) const {
  const Line* line = &_lines.front();
  for (const Line& next : _lines)
    if (next.character <= character) line = &next;
  for (std::size_t i = line->first; i < line->last; ++i)
    if (_items[i].character >= character) {
      const float before = Fonts::readsLeftwards(_items[i].letter) ? _items[i].advance : 0;
      return {line->left + _items[i].x + before, line->bottom};
    }
  const float end = line->first == line->last ? 0 : _items[line->last - 1].x + _items[line->last - 1].advance;
  return {line->left + end, line->bottom};
}

int TextLayout::characterAt(Vec2 point) const {
  const Line& line = lineAt(point.y);
  for (std::size_t i = line.first; i < line.last; ++i) {
    const float inside = point.x - line.left - _items[i].x;
    // In a leftward letter the left half means the place behind it: character 5 with an advance of
    // 10 gives 6 at 2 and 5 at 8.
    if (Fonts::readsLeftwards(_items[i].letter) && inside >= 0 && inside < _items[i].advance)
      return _items[i].character + (inside < _items[i].advance / 2 ? 1 : 0);
  }
  for (std::size_t i = line.first; i < line.last; ++i)
    if (point.x < line.left + _items[i].x + _items[i].advance / 2) return _items[i].character;
  if (line.last == line.first) return line.character;
  const Item& last = _items[line.last - 1];
  // Behind the blank at which a line was broken, a caret would stand in the next line.
  const bool broken = &line != &_lines.back() && (&line)[1].character == last.character + 1;
  return last.character + (broken && isBlank(last.letter) ? 0 : 1);
}

}  // namespace qel
