#pragma once

#include <optional>
#include <string_view>

#include "engine/Picture.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"

namespace qel {

/// A button. Its caption is its child "name", and tapped() signals taps. Its face moves down while a finger presses it.
class Button : public Node {
 public:
  /// How the button looks. A screen has one main button. Back and Close show a sign. Hung is a picture on threads with
  /// its caption on a paper below. Bare shows only what is in the button.
  enum class Style : std::uint8_t { Main, Plain, Quiet, Danger, Back, Close, Hung, Bare };

  explicit Button(std::string_view caption = {}, Style style = Style::Plain);
  static Style styleNamed(std::string_view look);

  Label& caption() { return *_caption; }
  void setText(std::string_view text) { _caption->setText(text); }
  void setStyle(Style style);
  Style style() const { return _style; }
  /// The paper on which texts inside the button stand. surfaceChanged() signals that it may have changed.
  Surface surface() const;
  Signal<>& surfaceChanged() { return _surfaceChanged; }
  /// Shows a picture left of the caption, or alone when there is no caption.
  void setPicture(Picture picture);
  /// A sign of the art data ("plus", "arrow"), in the colour of the button's text.
  void setSign(std::string_view name);

  Node& setGray(bool gray) override;
  /// A disabled button refuses taps, and refused() signals them.
  void setEnabled(bool enabled);
  bool enabled() const { return _enabled; }
  Signal<>& refused() { return _refused; }
  /// The key that presses the button. Unless code sets another one, main buttons have Enter, Back and Close have
  /// Escape. Enter also presses main buttons with another key, and buttons with the space bar.
  void setKey(std::optional<Key> key) { _key = key; }
  bool isPressedBy(Key key) const override;
  /// True when a point of the screen lies on the button, or so close beside it that a finger may have slipped.
  bool isNear(Vec2 at) const;

  void tap() override;
  bool onTouch(const Touch& touch) override;
  bool onKey(Key key) override;
  bool onHover(bool over) override;
  Node& setSize(Size size) override;
  Size naturalSize(float limit) override;
  void laidOut() override;
  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  void drawTree(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  /// Chooses the constructor for clone(), which makes no children, because those of the original are copied.
  struct ForClone {};
  explicit Button(ForClone) {}
  bool isOff() const { return !_enabled || gray(); }
  /// Starts the movement of the face, down or up again.
  void setDown(bool down);
  /// The length of the threads: up to the Hung button above this one, or out of the screen.
  float threadLength() const;
  void drawHung(Renderer& renderer, const Transform& world, const Look& look);
  void placeContent();
  /// Gives the caption the colours that suit the button's style and state.
  void updateColors();
  Size pictureSize() const;

  Style _style = Style::Plain;
  bool _enabled = true;
  bool _down = false;
  bool _hovered = false;
  std::optional<int> _finger;
  std::optional<Key> _key;
  Label* _caption = nullptr;
  Picture _picture;
  Rect _pictureArea;
  // How far the face is pressed; 1 is down.
  float _depth = 0;
  float _depthFrom = 0;
  // Seconds since _depth began to change.
  float _pressTime = 1;
  // Seconds since a refused tap; -1 when the button doesn't shake.
  float _shakeTime = -1;
  float _glowTime = 0;
  Signal<> _refused, _surfaceChanged;
};

}  // namespace qel
