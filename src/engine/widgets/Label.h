#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/Node.h"
#include "engine/TextStyle.h"

namespace qel {

class TextLayout;

/// A text in one style. Its size is right at once after every change, also without a graphics card.
class Label final : public Node {
 public:
  explicit Label(std::string_view text = {}, TextStyle style = {});
  ~Label() override;

  void setText(std::string_view text);
  const std::string& text() const { return _text; }
  std::string shownText() const override { return _text; }
  void setStyle(const TextStyle& style);
  const TextStyle& style() const { return _style; }
  /// Breaks lines at this width; 0 never does.
  void setWrapWidth(float width);
  /// Makes the letters smaller until the text fits into this size; {0, 0} never does.
  void setFit(Size size);
  Size fit() const { return _fit; }
  void setAlign(Align align);
  /// Gives the label a box of its own in which the text is aligned, halfway up; {0, 0} goes back to the text's size.
  Node& setSize(Size size) override;
  /// The size of the text, without the room that setSize() may add.
  Size textSize() const;
  float lineHeight() const;
  /// How many characters show, for texts that are written out; -1 shows all.
  void setVisibleCharacters(int count) { _visibleCharacters = count; }
  int characters() const;

  /// For edit boxes, in this node's space: the foot of the caret before a character, and the character at a point.
  Vec2 caret(int character) const;
  int characterAt(Vec2 point) const;

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  void layOut();
  Vec2 textOrigin() const;

  std::string _text;
  TextStyle _style;
  float _wrapWidth = 0;
  Size _fit;
  Size _box;
  Align _align = Align::Left;
  int _visibleCharacters = -1;
  std::unique_ptr<TextLayout> _layout;
};

}  // namespace qel
