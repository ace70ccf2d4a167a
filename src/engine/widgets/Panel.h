#pragma once

#include <string>
#include <string_view>

#include "engine/Skin.h"

namespace qel {

/// A container. With a look it is a sheet of paper: "night", "lit", "plum", "slot", "tag", "ribbon" or "line", and
/// besides that "alert", "hung", "pinned" or "flat". It can cut off what sticks out.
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
  /// True when the nearest paper behind this one is lit.
  bool liesOnLit() const;
  void drawSheet(Renderer& renderer, const Transform& world, const Look& look, std::uint32_t cut);

  enum class Sheet : std::uint8_t { None, Night, Lit, Plum, Slot, Tag, Ribbon, Line };
  std::string _look;
  Sheet _sheet = Sheet::None;
  bool _alert = false, _hung = false, _pinned = false, _flat = false, _clips = false;
};

}  // namespace qel
