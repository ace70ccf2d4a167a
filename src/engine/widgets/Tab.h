#pragma once

#include <string_view>

#include "engine/widgets/Label.h"

namespace qel {

/// A paper tab whose foot lies behind its card. The open tab is lit and stands further out.
class Tab : public Node {
 public:
  /// Where the tab stands: above a card, at its left side, on the foot of the screen, or on the card itself, where all
  /// of the tab can be seen.
  enum class Side : std::uint8_t { Top, Left, Bottom, Free };
  static Side sideNamed(std::string_view look);
  explicit Tab(std::string_view text = {}, Side side = Side::Top);

  void setOpen(bool open);
  bool open() const { return _open; }
  /// A disabled tab looks dim. It still signals taps, so that code can tell the player why it is closed.
  void setEnabled(bool enabled);
  Label& caption() { return *_caption; }
  void setPicture(Picture picture);

  bool onTouch(const Touch& touch) override;
  Size naturalSize(float limit) override;
  void laidOut() override { placeContent(); }
  Node& setSize(Size size) override;
  void update(float seconds) override;
  void drawTree(Renderer& renderer, const Transform& world, const Look& look) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  /// Chooses the constructor for clone(), which makes no children, because those of the original are copied.
  struct ForClone {};
  explicit Tab(ForClone) {}
  /// True when the tab's picture stands beside its name, not above it.
  bool isFlat() const { return _side == Side::Top || _side == Side::Free; }
  void placeContent();
  void updateCaption();
  Side _side = Side::Top;
  bool _open = false;
  bool _enabled = true;
  // How far the tab stands out; 1 when it is open.
  float _out = 0;
  Label* _caption = nullptr;
  Picture _picture;
};

}  // namespace qel
