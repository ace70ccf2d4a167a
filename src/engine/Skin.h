#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/Geometry.h"
#include "engine/Renderer.h"
#include "engine/widgets/Label.h"

namespace qel {

/// What a text stands on: dark papers take cream letters, lit paper takes ink.
enum class Surface : std::uint8_t { Night, Lit };

/// How the texts and papers of all screens look. Screens only name roles ("main", "lit", "quiet"); colours and measures
/// are decided here and nowhere else.
namespace Skin {

/// The style that the words of a layout describe: "title", "small quiet", "number 28 gold outlined". Unknown words are
/// ignored.
TextStyle text(std::string_view words, Surface surface = Surface::Night);

struct PaperTones {
  Color top, bottom;
};
/// The two tones of a quality from 1 to 6; others count as 1 or 6.
PaperTones quality(int quality);

/// How the corners of a node's paper are cut by hand, for PaperBrush. Nodes differ, and so do widths.
std::uint32_t cutOf(const std::string& name, float width);

/// A sign of the art data ("back", "tick", "plus") in one colour.
Picture sign(std::string_view name, float height, Color color);

}  // namespace Skin

/// Draws the papers of the skin while a node is drawn. A few white shapes in the atlas are stretched and tinted, so a
/// card costs no picture of its own and its gradient always runs over its whole height.
class PaperBrush {
 public:
  /// `cut` decides how the corners were cut by hand; the same number always cuts alike.
  PaperBrush(Renderer& renderer, const Transform& transform, const Look& look, std::uint32_t cut = 0)
      : _renderer(renderer), _transform(transform), _look(look), _cut(cut) {}

  void fill(const Rect& area, float radius, Color top, Color bottom);
  void fill(const Rect& area, float radius, Color color) { fill(area, radius, color, color); }
  /// The shape with a blurred edge: soft shadows and glows.
  void blur(const Rect& area, float radius, float blur, Color color);
  /// A round light that fades towards its radius.
  void glow(Vec2 middle, float radius, Color color);
  /// A line along the inside of the shape.
  void line(const Rect& area, float radius, float width, Color color);
  /// A trapezoid for tabs: the upper side is narrower by `slant` at both ends.
  void setSlant(float slant) { _slant = slant; }
  /// How many pixels a corner may lie beside its place, to look cut by hand.
  void setWobble(float wobble) { _wobble = wobble; }

 private:
  void stretch(const Picture& picture, float margin, float corner, const Rect& area, Color top, Color bottom);

  Renderer& _renderer;
  const Transform& _transform;
  const Look& _look;
  std::uint32_t _cut;
  float _slant = 0;
  float _wobble = 1.5f;
};

/// The gold pin that holds a paper.
void drawPin(Renderer& renderer, const Transform& transform, const Look& look, Vec2 middle, float radius = 4);
/// Two threads on which a paper hangs. They begin at the height `from` and by default go up beyond the screen.
void drawThreads(Renderer& renderer, const Transform& transform, const Look& look, float left, float right, float from,
                 float length = 900);

}  // namespace qel
