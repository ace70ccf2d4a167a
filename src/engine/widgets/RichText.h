#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "common/Owner.h"
#include "engine/Action.h"
#include "engine/Node.h"
#include "engine/TextStyle.h"

namespace qel {

class TextLayout;

/// A text with marks, as engine/Markup.h lists them: several styles, pictures and links. Its size is right at once
/// after every change, also without a graphics card.
class RichText final : public Node {
 public:
  explicit RichText(std::string_view markup = {}, TextStyle style = {});
  ~RichText() override;

  void setText(std::string_view markup);
  std::string shownText() const override;
  /// Breaks lines at this width and grows in height; 0 breaks only where the text says so.
  void setWrapWidth(float width);
  void setAlign(Align align);
  /// Gives the text a box of its own, in which it begins at the top; {0, 0} goes back to the text's size.
  Node& setSize(Size size) override;
  Size textSize() const;

  int characters() const;
  /// How many characters show; -1 shows all.
  void setVisibleCharacters(int count) { _visibleCharacters = count; }
  int visibleCharacters() const { return _visibleCharacters; }

  /// Signals that a link was tapped. Without listeners links let touches through.
  Signal<const std::string&>& linkTapped() { return _linkTapped; }

  bool onTouch(const Touch& touch) override;
  bool hits(Vec2 point) const override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  void layOut();
  Vec2 textOrigin() const;

  std::string _markup;
  TextStyle _style;
  float _wrapWidth = 0;
  Align _align = Align::Left;
  Size _box;
  int _visibleCharacters = -1;
  std::unique_ptr<TextLayout> _layout;
  Signal<const std::string&> _linkTapped;
};

/// Writes a label or a rich text out: one more character every `interval` seconds, until `count` show or, when that is
/// negative, all.
Action typeWriter(float interval, int count = -1);

}  // namespace qel
