#pragma once

#include <memory>

#include "engine/Node.h"
#include "engine/Picture.h"

namespace qel {

/// A picture that a finger rubs away to show what lies beneath. Knows how much is gone, also without a graphics card.
class ScratchCover : public Node {
 public:
  /// `brush` is the width of the finger.
  ScratchCover(const Picture& cover, Size size, float brush = 36);

  /// Rubs along a line, in this node's space.
  void rub(Vec2 from, Vec2 to);
  /// The share of the picture that is completely gone, from 0 to 1.
  float cleared() const;
  /// Signals the cleared share after every movement of the finger.
  Signal<float>& rubbed() { return _rubbed; }

  bool onTouch(const Touch& touch) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  struct Pixels {
    Bitmap bitmap;
    float scale = 1;
  };
  std::shared_ptr<Pixels> _pixels;
  Picture _picture;
  float _brush;
  // The number of visible pixels at the beginning
  std::size_t _covered = 0;
  Signal<float> _rubbed;
};

}  // namespace qel
