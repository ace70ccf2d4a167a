#pragma once

#include "engine/Node.h"

namespace qel {

/// Darkens what lies behind the shade and keeps touches and keys from it, as long as the shade can be seen.
class Shade : public Node {
 public:
  /// `darkness` from 0 to 100.
  explicit Shade(float darkness = 62) : _darkness(darkness) {}
  void setDarkness(float darkness) { _darkness = darkness; }
  /// Sets another colour than the dark blue of the skin.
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

}  // namespace qel
