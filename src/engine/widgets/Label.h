#pragma once

#include <string>
#include <string_view>

#include "engine/Node.h"

namespace qel {

enum class Font { Text, Title, Number };
enum class Align { Left, Center, Right };

struct TextStyle {
  Font font = Font::Text;
  float size = 22;
  Color color = Color::hex(0xFFF4DE);
  Color outline;
  float outlineWidth = 0;
  Color shadow;
  Vec2 shadowOffset;
  float shadowBlur = 0;
  Color gradientTop, gradientBottom;
  bool gradient = false;
};

/// A text in one style. Its size is right at once after every change, also without a graphics card.
class Label : public Node {
 public:
  explicit Label(std::string_view text = {}, TextStyle style = {});

  void setText(std::string_view text);
  const std::string& text() const { return _text; }
  void setStyle(const TextStyle& style);
  const TextStyle& style() const { return _style; }
  /// Breaks lines at this width; 0 never does.
  void setWrapWidth(float width);
  /// Makes the letters smaller until the text fits into this size; {0, 0} never does.
  void setFit(Size size);
  void setAlign(Align align);
  /// Of the text as it stands, without the padding that setSize may add.
  Size textSize() const;
  float lineHeight() const;
  /// How many characters show, for texts that are written out; -1 shows all.
  void setVisibleCharacters(int count);

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  void layOut();
  std::string _text;
  TextStyle _style;
  float _wrapWidth = 0;
  Size _fit;
  Align _align = Align::Left;
  int _visibleCharacters = -1;
  struct Lines;
  std::shared_ptr<const Lines> _lines;
};

}  // namespace qel
