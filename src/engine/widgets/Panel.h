#pragma once

#include <string>
#include <string_view>

#include "engine/Skin.h"

namespace qel {

/// A container; with a look it is a sheet of paper: "night", "lit", "plum", "slot", "tag", "ribbon", and besides them
/// "alert", "hung", "pinned", "flat". It can cut off what sticks out.
class Panel : public Node {
 public:
  explicit Panel(std::string_view look = {}) { setLook(look); }

  void setLook(std::string_view look);
  const std::string& look() const { return _look; }
  Surface surface() const { return _sheet == Sheet::Lit ? Surface::Lit : Surface::Night; }
  void setClipping(bool clips) { _clips = clips; }

  bool coversTouches() const override { return _sheet != Sheet::None; }
  bool showsChildrenAt(Vec2 point) const override { return !_clips || hits(point); }
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  void drawTree(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  enum class Sheet : std::uint8_t { None, Night, Lit, Plum, Slot, Tag, Ribbon, Line };
  std::string _look;
  Sheet _sheet = Sheet::None;
  bool _alert = false, _hung = false, _pinned = false, _flat = false, _clips = false;
};

/// The grain of the paper, over everything; stands in front of the whole stage.
class Grain : public Node {
 public:
  Grain() { setTouchable(false); }
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;
};

/// Darkens what lies behind and keeps touches and keys from it, as long as it can be seen.
class Shade : public Node {
 public:
  /// `darkness` from 0 to 100.
  explicit Shade(float darkness = 62) : _darkness(darkness) {}
  void setDarkness(float darkness) { _darkness = darkness; }
  /// In place of the night of the skin.
  void setTone(Color tone) { _tone = tone; }

  bool onTouch(const Touch& touch) override;
  bool onHover(bool) override { return true; }
  bool stopsKeys() const override { return true; }
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  float _darkness;
  Color _tone = Color::hex(0x0E0B2B);
};

/// Shows its other children only where its first one is, or, inverted, only where that one is not.
class Mask : public Node {
 public:
  explicit Mask(bool inverted = false) : _inverted(inverted) {}
  /// The shape comes first; what is added later is cut by it.
  explicit Mask(std::unique_ptr<Node> shape, bool inverted = false) : _inverted(inverted) {
    add(std::move(shape), -1000);
  }
  void setInverted(bool inverted) { _inverted = inverted; }

  void drawTree(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  bool _inverted;
};

}  // namespace qel
