#pragma once

#include <string_view>

#include "engine/widgets/Label.h"

namespace qel {

/// A paper tab, tucked behind its card. The open one is lit and stands further out.
class Tab : public Node {
 public:
  /// Above a card, at its left side, standing on the foot of the screen, or on the card itself, with all of it in
  /// sight.
  enum class Side : std::uint8_t { Top, Left, Bottom, Free };
  static Side sideNamed(std::string_view look);
  explicit Tab(std::string_view text = {}, Side side = Side::Top);

  void setOpen(bool open);
  bool open() const { return _open; }
  /// Off, it looks asleep; taps are told all the same, so that somebody can say why.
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
  struct Empty {};
  explicit Tab(Empty) {}
  /// Its picture stands beside its name, not above it.
  bool isFlat() const { return _side == Side::Top || _side == Side::Free; }
  void placeContent();
  void dressCaption();
  Side _side = Side::Top;
  bool _open = false;
  bool _enabled = true;
  // How far it stands out, 1 is open.
  float _out = 0;
  Label* _caption = nullptr;
  Picture _picture;
};

}  // namespace qel
