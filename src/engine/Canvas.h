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
    // The middle, the radii, and a turn in degrees.
    float x = 0, y = 0, rx = 0, ry = 0, turn = 0;
  };
  std::vector<Corner> corners;
  // The shape when there are no corners.
  Ellipse ellipse;

  static Outline rectangle(const Rect& area, float cut);
  static Outline oval(Vec2 center, float rx, float ry, float turn = 0) {
    return {{}, {center.x, center.y, rx, ry, turn}};
  }
  /// A star with so many `points` on the outer radius and as many dents on the inner one. The first point stands up,
  /// turned by `turn` degrees.
  static Outline star(Vec2 center, int points, float outer, float inner, float cut = 1, float turn = 0);
  /// Reads a part of the art data: a polygon under "p", a box under "b" or an ellipse under "e".
  static Outline read(const Value& part);

  Rect bounds() const;
  Outline moved(float dx, float dy) const;
  /// The outline with every side moved outwards by `by`; only for shapes without sharp dents.
  Outline grown(float by) const;
};

/// How a piece of paper is lit: its shadow below, its bright cut edge above, its face between two colours.
struct PaperLook {
  float shadowDrop = 2.2f;
  Color shadow = Color::hex(0x0D0626, 76.5f);
  float edgeRise = 1.3f;
  // The share of `edge` in the colour of the cut edge.
  float edgeShare = 0.68f;
  Color edge = Color::hex(0xFFEBC2);
  // The share of #FFEBC2 in the colour at the top of the face.
  float light = 0.08f;
  // The share of `darkTo` in the colour at the foot of the face.
  float dark = 0.20f;
  Color darkTo = Color::hex(0x1A0D40);
};

/// Paints outlines with smooth edges into a bitmap, without the graphics card.
class Canvas {
 public:
  /// The bitmap shows `area`, in art pixels (y downwards), with `scale` pixels for each of them.
  explicit Canvas(const Rect& area, float scale = 1);

  /// Places the shapes that follow. Gradients, shadows and lit edges stay upright however the shapes are turned.
  void setTransform(const Transform& transform) { _transform = transform; }

  void fill(const Outline& shape, Color color) { fill(shape, color, color); }
  /// A gradient over the height of the shape.
  void fill(const Outline& shape, Color top, Color bottom);
  /// A gradient between two heights of the area, for several shapes that share it.
  void fill(const Outline& shape, Color top, Color bottom, float topY, float bottomY);
  void stroke(const Outline& shape, float width, Color color);
  /// An open line with flat ends.
  void line(const std::vector<Vec2>& points, float width, Color color);
  /// The shape in one colour, grown by `grow` on every side.
  void silhouette(const Outline& shape, float grow, Color color) { silhouette(Shapes{flatten(shape)}, grow, color); }
  /// Paints several shapes as one, so that a transparent colour does not double where they overlap. gather() adds a
  /// shape to the list.
  using Shapes = std::vector<std::vector<Vec2>>;
  void gather(Shapes& shapes, const Outline& shape) const { shapes.push_back(flatten(shape)); }
  void silhouette(const Shapes& shapes, float grow, Color color, Vec2 shift = {});
  /// The shape blurred by `radius`: soft shadows and glows.
  void blur(const Outline& shape, float radius, Color color);
  /// A round light, strongest in the middle.
  void glow(Vec2 center, float rx, float ry, Color color);
  /// The shape as a piece of paper, with its shadow, lit edge and face.
  void paper(const Outline& shape, Color color, const PaperLook& look = {});
  /// A piece of paper with colours of its own for the edge and for the top and bottom of the face.
  void paper(const Outline& shape, Color top, Color bottom, Color edge, const PaperLook& look = {});
  /// Another bitmap, pixel by pixel, its top left corner at `corner` of the area.
  void picture(const Bitmap& picture, Vec2 corner, float opacity = 1);
  /// Erases everything painted so far that lies outside the shape.
  void clip(const Outline& shape);

  const Rect& area() const { return _area; }
  Bitmap take() { return std::move(_bitmap); }

 private:
  std::vector<Vec2> flatten(const Outline& shape) const;
  bool coverShapes(const std::vector<Vec2>& points, float margin) { return coverShapes(Shapes{points}, margin); }
  bool coverShapes(const Shapes& shapes, float margin);
  void addLine(const std::vector<Vec2>& points, float width, bool closed);
  void paint(Color top, Color bottom, float topY, float bottomY);

  Rect _area;
  float _scale;
  Transform _transform;
  Bitmap _bitmap;
  Coverage _coverage;
};

}  // namespace qel
