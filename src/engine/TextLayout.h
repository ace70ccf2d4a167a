#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Fonts.h"
#include "engine/Renderer.h"
#include "engine/TextStyle.h"

namespace qel {

/// A stretch of text in one style, or a picture that stands in the line like a letter.
struct TextSpan {
  // "\n" begins a new line.
  std::string text;
  TextStyle style;
  std::string link;
  Picture picture;
};

/// Texts in their final places: shaped, broken into lines, aligned. Knows its size without a graphics card.
class TextLayout {
 public:
  struct Options {
    // 0 breaks only at "\n"
    float wrapWidth = 0;
    Align align = Align::Left;
    bool operator==(const Options&) const = default;
  };

  TextLayout(std::vector<TextSpan> spans, const Options& options);

  /// Breaks and aligns the same texts anew. A layout asks for the same few widths again and again, so the last ones are
  /// remembered.
  void arrange(const Options& options);
  const std::vector<TextSpan>& spans() const { return _spans; }

  Size size() const { return _size; }
  int characters() const { return _characters; }

  /// `visible` characters, or all of them when it is negative. The text's lower left corner lies at the transform's 0,
  /// 0.
  void draw(Renderer& renderer, const Transform& transform, const Look& look, int visible = -1);

  /// The link at a point, or an empty text.
  const std::string& linkAt(Vec2 point) const;
  /// Where a caret before this character stands: the foot of its line.
  Vec2 caret(int character) const;
  /// The character before which a caret set at this point stands.
  int characterAt(Vec2 point) const;

 private:
  struct Item {
    float x = 0, advance = 0;
    // How far the glyph lies from the pen, in design pixels.
    float dx = 0, dy = 0;
    std::uint32_t glyph = 0;
    std::uint16_t face = 0;
    std::uint16_t span = 0;
    int character = 0;
    char32_t letter = 0;
  };
  struct Line {
    // The indexes of the line's items; `last` is the one behind them.
    std::size_t first = 0, last = 0;
    float top = 0, baseline = 0, bottom = 0;
    float left = 0, width = 0;
    // The first character of the line, also when it is empty.
    int character = 0;
  };
  /// The quads of the last drawing. They are used again while text and place stay the same.
  struct Drawn {
    float scale = -1, x = 0, y = 0;
    bool snapped = false;
    int visible = -2;
    // The part of the text that has quads.
    Rect part;
    std::vector<GlyphQuad> quads;
    std::vector<std::shared_ptr<const Fonts::GlyphImage>> images;
  };

  void shapeAll();
  void breakLines(const Options& options);
  /// Moves words of Hebrew or Arabic to their places in a line. Until then all words stand in the order in which they
  /// are read.
  void placeLeftwardWords(const Line& line);
  void place(const Options& options);
  /// Calls draw(line, item) for all items before the character `visible` that may be seen in a part of the text.
  template <class Draw>
  void forItemsIn(const Rect& part, int visible, const Draw& draw) const;
  void buildQuads(const Transform& transform, float scale, bool snapped, int visible, const Rect& part);
  const Line& lineAt(float y) const;

  struct Arranged {
    Options options;
    std::vector<Item> items;
    std::vector<Line> lines;
    Size size;
    Drawn drawn;
  };

  std::vector<TextSpan> _spans;
  Options _options;
  std::vector<Item> _items;
  std::vector<Line> _lines;
  Size _size;
  // Results of arrange() with other options, the newest last.
  std::vector<Arranged> _others;
  int _characters = 0;
  // The text has neither pictures nor underlines.
  bool _plain = true;
  // How far letters may reach beyond their places in the line, with outlines and shadows.
  float _reach = 0;
  float _lastScale = 0;
  Drawn _drawn;
};

}  // namespace qel
