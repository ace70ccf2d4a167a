#pragma once

#include <vector>

#include "common/Value.h"
#include "engine/Picture.h"

namespace qel {

/// A closed outline as the art data writes it: corners cut by their radius and joined by a curve, or an ellipse.
/// y runs downwards here, as in all art data.
struct Outline {
  struct Corner {
    float x, y, cut;
  };
  struct Ellipse {
    float x = 0, y = 0, rx = 0, ry = 0, turn = 0;
  };
  std::vector<Corner> corners;
  Ellipse ellipse;  // used when there are no corners

  static Outline rectangle(const Rect& area, float cut);
  /// A part of the art data: its "p", "b" or "e".
  static Outline read(const Value& part);
  Rect bounds() const;
  Outline moved(float dx, float dy) const;
  Outline grown(float by) const;
};

/// How a piece of paper is lit: its shadow below, its bright cut edge above, its face between two colours.
struct PaperLook {
  float shadowDrop = 2.2f;
  Color shadow = Color::hex(0x0D0626, 76.5f);
  float edgeRise = 1.3f;
  float edgeShare = 0.68f;
  Color edge = Color::hex(0xFFEBC2);
  float light = 0.08f;  // of the edge colour at the top of the face
  float dark = 0.20f;   // of darkTo at its foot
  Color darkTo = Color::hex(0x1A0D40);
};

/// Paints outlines with smooth edges into a bitmap, without the graphics card. What it makes is baked into the atlas.
class Canvas {
 public:
  /// `area` in art pixels (y downwards) becomes a bitmap of area x scale.
  Canvas(const Rect& area, float scale);

  void fill(const Outline& shape, Color color) { fill(shape, color, color); }
  /// A gradient over the height of the shape.
  void fill(const Outline& shape, Color top, Color bottom);
  void stroke(const Outline& shape, float width, Color color);
  /// The shape blurred by `radius`: soft shadows and glows.
  void blur(const Outline& shape, float radius, Color color);
  /// Shadow, lit edge and face.
  void paper(const Outline& shape, Color color, const PaperLook& look = {});

  Bitmap take();

 private:
  Rect _area;
  float _scale;
  Bitmap _bitmap;
};

}  // namespace qel
