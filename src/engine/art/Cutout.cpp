/*
 * Paints named pieces of scenery from the art data: paintCutout() stretches the canvas from the
 * piece's own size to the wanted one, then draws its parts in the order of the data, later ones on
 * top.
 */
#include "engine/art/Cutout.h"

#include <algorithm>

#include "engine/Canvas.h"
#include "engine/art/Art.h"
#include "engine/art/Icons.h"

namespace qel::art {

namespace {

// Without a number the colour stays opaque.
Color withStrength(Color color, const Value& strength) {
  return color.withAlpha(255 * static_cast<float>(std::clamp(strength.number(1), 0.0, 1.0)));
}

// "l" wins over "f", and "d" counts only together with "f". A lone last number in "l" is dropped.
void draw(Canvas& canvas, const Value& part) {
  const Value& colors = data("icons")["colours"];
  const Color ink = withStrength(color(part["c"].view(), colors), part["o"]);
  if (const Value* thread = part.find("l")) {
    std::vector<Vec2> points;
    for (std::size_t i = 0; i + 1 < thread->size(); i += 2)
      points.push_back({number(*thread, i), number(*thread, i + 1)});
    canvas.line(points, static_cast<float>(part["w"].number(1.6)), ink);
  } else if (!part.has("f")) {
    canvas.paper(Outline::read(part), ink, iconPaper(1));
  } else if (part.has("d")) {
    // The second colour may have its own strength, otherwise it shares that of the first.
    const Value& strength = part.contains("od") ? part["od"] : part["o"];
    canvas.fill(Outline::read(part), ink, withStrength(color(part["d"].view(), colors), strength));
  } else {
    canvas.fill(Outline::read(part), ink);
  }
}

}  // namespace

Size cutoutSize(std::string_view name) {
  const Value& size = data("cutouts")[name]["size"];
  return {number(size, 0), number(size, 1)};
}

Bitmap paintCutout(std::string_view name, Size size, float scale) {
  constexpr float kAround = kCutoutMargin;
  Canvas canvas({-kAround, -kAround, size.width + 2 * kAround, size.height + 2 * kAround}, scale);
  const Size own = cutoutSize(name);
  // Width and height stretch separately: 50 by 50 painted at 100 by 50 gives factors 2 and 1. The
  // lower limit of 1 avoids dividing by zero for unknown names.
  canvas.setTransform({size.width / std::max(own.width, 1.0f), 0, 0, size.height / std::max(own.height, 1.0f), 0, 0});
  for (const Value& part : data("cutouts")[name]["parts"].items()) draw(canvas, part);
  return canvas.take();
}

}  // namespace qel::art
