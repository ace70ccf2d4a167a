#pragma once

#include <vector>

#include "common/Value.h"
#include "engine/Picture.h"
#include "engine/art/Coverage.h"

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
  // Used when there are no corners.
  Ellipse ellipse;

  static Outline rectangle(const Rect& area, float cut);
  static Outline oval(Vec2 center, float rx, float ry, float turn = 0) {
    return {{}, {center.x, center.y, rx, ry, turn}};
  }
  /// `points` on the outer radius and as many on the inner one between them; the first stands up, turned by `turn`.
  static Outline star(Vec2 center, int points, float outer, float inner, float cut = 1, float turn = 0);
  /// A part of the art data: its "p", "b" or "e".
  static Outline read(const Value& part);

  Rect bounds() const;
  Outline moved(float dx, float dy) const;
  /// Every side moved outwards by so much; only for shapes without sharp dents.
  Outline grown(float by) const;
};

/// How a piece of paper is lit: its shadow below, its bright cut edge above, its face between two colours.
struct PaperLook {
  float shadowDrop = 2.2f;
  Color shadow = Color::hex(0x0D0626, 76.5f);
  float edgeRise = 1.3f;
  float edgeShare = 0.68f;
  Color edge = Color::hex(0xFFEBC2);
  // of #FFEBC2 at the top of the face.
  float light = 0.08f;
  // Of darkTo at its foot.
  float dark = 0.20f;
  Color darkTo = Color::hex(0x1A0D40);
};

/// Paints outlines with smooth edges into a bitmap, without the graphics card. What it makes is baked into the atlas.
class Canvas {
 public:
  /// `area` in art pixels (y downwards) becomes a bitmap of area x scale.
  explicit Canvas(const Rect& area, float scale = 1);

  /// Where the shapes that follow stand. Gradients, shadows and lit edges stay upright whatever the turn.
  void setTransform(const Transform& transform) { _transform = transform; }

  void fill(const Outline& shape, Color color) { fill(shape, color, color); }
  /// A gradient over the height of the shape.
  void fill(const Outline& shape, Color top, Color bottom);
  /// The same gradient between two heights of the area, for shapes that share it.
  void fill(const Outline& shape, Color top, Color bottom, float topY, float bottomY);
  void stroke(const Outline& shape, float width, Color color);
  /// An open line with flat ends.
  void line(const std::vector<Vec2>& points, float width, Color color);
  /// The shape and all that lies up to `grow` around it.
  void silhouette(const Outline& shape, float grow, Color color) { silhouette(Shapes{flatten(shape)}, grow, color); }
  /// Several shapes as one, so that a transparent colour does not double where they overlap.
  using Shapes = std::vector<std::vector<Vec2>>;
  void gather(Shapes& shapes, const Outline& shape) const { shapes.push_back(flatten(shape)); }
  void silhouette(const Shapes& shapes, float grow, Color color, Vec2 shift = {});
  /// The shape blurred by `radius`: soft shadows and glows.
  void blur(const Outline& shape, float radius, Color color);
  /// A round light, strongest in the middle.
  void glow(Vec2 center, float rx, float ry, Color color);
  /// Shadow, lit edge and face.
  void paper(const Outline& shape, Color color, const PaperLook& look = {});
  /// The same with a face between two colours of its own.
  void paper(const Outline& shape, Color top, Color bottom, Color edge, const PaperLook& look = {});
  /// Another bitmap, pixel by pixel, its top left corner at `corner` of the area.
  void picture(const Bitmap& picture, Vec2 corner, float opacity = 1);
  /// Cuts away what lies outside the shape.
  void clip(const Outline& shape);

  const Rect& area() const { return _area; }
  Bitmap take() { return std::move(_bitmap); }

 private:
  std::vector<Vec2> flatten(const Outline& shape) const;
  bool begin(const std::vector<Vec2>& points, float margin) { return begin(Shapes{points}, margin); }
  bool begin(const Shapes& shapes, float margin);
  void addLine(const std::vector<Vec2>& points, float width, bool closed);
  void paint(Color top, Color bottom, float topY, float bottomY);

  Rect _area;
  float _scale;
  Transform _transform;
  Bitmap _bitmap;
  Coverage _coverage;
};

}  // namespace qel
