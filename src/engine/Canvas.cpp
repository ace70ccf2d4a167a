/*
 * Paints vector shapes into a bitmap in software, with soft edges and colours stored multiplied by
 * their alpha. An Outline goes through flatten(), which applies _transform, the area's origin and
 * the scale and yields a polygon in bitmap pixels. The shape-drawing methods then begin _coverage
 * over the area concerned, add polygons to it and blend a colour through it with an Ink; glow()
 * and picture() do without coverage and blend pixel by pixel. _coverage is scratch space shared by
 * the methods, so each use has to run in the order begin, add, read. Coordinates count downwards,
 * and later calls paint over earlier ones.
 */
#include "engine/Canvas.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numbers>

#include "common/Number.h"

namespace qel {

namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr Color kLight = Color::hex(0xFFEBC2);

// The cross product. Its sign tells which way b is turned from a: (1, 0) and (0, 1) give 1, which
// is clockwise on screen as y runs down.
float turnOf(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

/// Twice the area, with a sign that tells which way the polygon runs.
float signedArea(const std::vector<Vec2>& points) {
  // Adds up the cross products of neighbouring corners, beginning with the side from the last
  // point to the first. A square of side 2 from the origin gives 0 + 0 + 4 + 4 = 8 when it runs
  // clockwise on screen, and -8 the other way. The list must not be empty because of back().
  float sum = 0;
  Vec2 last = points.back();
  for (const Vec2 next : points) {
    sum += turnOf(last, next);
    last = next;
  }
  return sum;
}

/// The vector that leads from a line to another one beside it, `by` pixels away.
Vec2 aside(Vec2 from, Vec2 to, float by) {
  // Turns the way by a quarter and gives it the length `by`. A side that runs right by 10 with
  // `by` 2 gives (0, -2), so for a polygon with positive area the result points outwards. Points
  // that coincide have no direction and give a zero vector, which the callers test for and skip.
  const Vec2 way = to - from;
  const float length = way.length();
  return length < 1e-4f ? Vec2{} : Vec2{way.y / length * by, -way.x / length * by};
}

/// The bend between two sides of a line or a shape, as a fan of triangles.
struct Bend {
  // The order of the fields matters, since they are initialised in it and `steps` is calculated
  // from `turn`. Longer spokes and wider bends get more steps: a quarter turn at a radius of 16
  // pixels gives int(1.57 * 4) + 1 = 7.
  Vec2 first;
  float turn;
  int steps;

  Bend(Vec2 from, Vec2 to)
      : first(from),
        turn(std::atan2(turnOf(from, to), from.x * to.x + from.y * to.y)),
        steps(std::clamp(static_cast<int>(std::abs(turn) * std::sqrt(from.length())) + 1, 1, 16)) {}
  // Rotates the first spoke by its share of the turn. Step 0 gives the first spoke itself, and the
  // last step gives the direction of the second one.
  Vec2 spoke(int step) const {
    const float angle = turn * static_cast<float>(step) / static_cast<float>(steps);
    const float cosine = std::cos(angle), sine = std::sin(angle);
    return {first.x * cosine - first.y * sine, first.x * sine + first.y * cosine};
  }
};

/// The polygon grown by `by` on every side, with round corners. In a dent the border goes back to the old corner; what
/// the border encloses twice there counts once.
std::vector<Vec2> around(const std::vector<Vec2>& points, float by) {
  // Expects the orientation that flatten() ensures. With the other one, aside() would point
  // inwards and dents would be taken for corners.
  std::vector<Vec2> border;
  border.reserve(4 * points.size());
  Vec2 last;
  // Looks backwards for the last side that has a length, so that the first corner knows the side
  // before it even when the closing points coincide.
  for (std::size_t i = points.size(); i > 0 && last == Vec2{}; --i)
    last = aside(points[i - 1], points[i % points.size()], by);
  for (std::size_t i = 0; i < points.size(); ++i) {
    const Vec2 from = points[i], to = points[(i + 1) % points.size()];
    const Vec2 out = aside(from, to, by);
    if (out == Vec2{}) continue;
    const Bend bend(last, out);
    // A negative turn is a dent, where the border visits the old corner between the two shifted
    // sides. At an outward corner only the spokes in between are added, because the ends of the
    // shifted sides already are the first and last spoke.
    if (bend.turn < 0) border.push_back(from);
    for (int step = 1; step < bend.steps && bend.turn > 0; ++step) border.push_back(from + bend.spoke(step));
    border.push_back(from + out);
    border.push_back(to + out);
    last = out;
  }
  return border;
}

// Divides by 255 with rounding but without a division, for products of two bytes. For 200 * 128 =
// 25600 it calculates (25728 + 100) >> 8 = 100.
std::uint32_t divide255(std::uint32_t x) { return (x + 128 + ((x + 128) >> 8)) >> 8; }

/// Two channels of a pixel, 16 bits each. Both are calculated at once and without a branch, so that the compiler can
/// handle many pixels at once.
constexpr std::uint32_t kPair = 0x00FF00FF;

// The same as divide255() for both halves of the word. A half holds at most 255 * 255 = 65025, and
// the additions bring it to 65407 at most, so nothing carries over into its neighbour. The masks
// remove the bits that a shift moves from the upper half into the lower one.
std::uint32_t dividePair255(std::uint32_t pair) {
  pair += 0x00800080;
  return (pair + (pair >> 8 & kPair)) >> 8 & kPair;
}

// Copies the bytes, as a pointer to bytes may not simply be read as one to a 32-bit word. The
// masks and shifts take the first byte, red, for the lowest bits and alpha for the highest, which
// is the order on little-endian machines.
std::uint32_t readPixel(const std::uint8_t* pixel) {
  std::uint32_t word;
  std::memcpy(&word, pixel, sizeof word);
  return word;
}

void writePixel(std::uint8_t* pixel, std::uint32_t redAndBlue, std::uint32_t greenAndAlpha) {
  const std::uint32_t word = redAndBlue | greenAndAlpha << 8;
  std::memcpy(pixel, &word, sizeof word);
}

template <class Map>
auto* pixelAt(Map& bitmap, int x, int y) {
  // Widens y before the multiplication, so that the offset isn't calculated in int. There is no
  // check of the bounds: callers crop x and y to the bitmap first.
  return bitmap.pixels.data() + (static_cast<std::ptrdiff_t>(y) * bitmap.width + x) * 4;
}

/// A colour, prepared for blending it over many pixels.
class Ink {
 public:
  // The place of alpha holds 255 instead of the colour's own alpha. put() multiplies all four
  // channels by the effective alpha, which turns that 255 into the alpha itself and the colour
  // into its premultiplied form.
  explicit Ink(Color color)
      : _redAndBlue(whole(color.r) | whole(color.b) << 16),
        _greenAndAlpha(whole(color.g) | 255 << 16),
        _alpha(whole(color.a)) {}

  // Coverage must be 255 at most, or `rest` would wrap around. As both weights add up to 255, the
  // sum of the products still fits into 16 bits. Red 200 with alpha 128 and full coverage over an
  // empty pixel gives red 100 and alpha 128.
  void put(std::uint8_t* pixel, std::uint32_t coverage) const {
    const std::uint32_t alpha = divide255(_alpha * coverage), rest = 255 - alpha, under = readPixel(pixel);
    writePixel(pixel, dividePair255(_redAndBlue * alpha + (under & kPair) * rest),
               dividePair255(_greenAndAlpha * alpha + (under >> 8 & kPair) * rest));
  }
  void put(std::uint8_t* pixels, const std::uint8_t* coverage, int count) const {
    for (int x = 0; x < count; ++x) put(pixels + 4 * x, coverage[x]);
  }

 private:
  // Rounds to the nearest whole number. The clamp keeps a channel from spilling into the one
  // packed beside it.
  static std::uint32_t whole(float channel) {
    return static_cast<std::uint32_t>(std::clamp(channel, 0.0f, 255.0f) + 0.5f);
  }
  std::uint32_t _redAndBlue, _greenAndAlpha, _alpha;
};

}  // namespace

// --- Outline

Outline Outline::rectangle(const Rect& area, float cut) {
  return {
      {{area.x, area.y, cut}, {area.right(), area.y, cut}, {area.right(), area.top(), cut}, {area.x, area.top(), cut}},
      {}};
}

Outline Outline::star(Vec2 center, int points, float outer, float inner, float cut, float turn) {
  Outline star;
  for (int i = 0; i < 2 * points; ++i) {
    // Outer and inner corners take turns, half a point apart: with 5 points there are 10 corners,
    // 36 degrees from each other. At a turn of 0 the first one lies straight above the center.
    const float angle = (turn / 180 + static_cast<float>(i) / static_cast<float>(points)) * kPi;
    const float radius = i % 2 ? inner : outer;
    star.corners.push_back({center.x + radius * std::sin(angle), center.y - radius * std::cos(angle), cut});
  }
  return star;
}

Outline Outline::read(const Value& part) {
  const auto number = [](const Value& list, std::size_t i) { return static_cast<float>(list.at(i).number()); };
  // The keys are tried in this order: "b" is a box, "e" an ellipse, and otherwise "p" lists
  // corners.
  if (const Value* box = part.find("b")) {
    return rectangle({number(*box, 0), number(*box, 1), number(*box, 2), number(*box, 3)}, number(*box, 4));
  }
  Outline outline;
  if (const Value* e = part.find("e")) {
    outline.ellipse = {number(*e, 0), number(*e, 1), number(*e, 2), number(*e, 3), number(*e, 4)};
    return outline;
  }
  const Value& corners = part["p"];
  // The list is flat, with x, y and cut for each corner. An incomplete group at its end is left
  // out.
  for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
    outline.corners.push_back({number(corners, i), number(corners, i + 1), number(corners, i + 2)});
  }
  return outline;
}

Rect Outline::bounds() const {
  // An outline without corners is an ellipse. Its turned radii combine to the half width and half
  // height: rx 10 and ry 4 at 90 degrees give 4 and 10.
  if (corners.empty()) {
    const float turn = ellipse.turn / 180 * kPi;
    const float x = std::hypot(ellipse.rx * std::cos(turn), ellipse.ry * std::sin(turn));
    const float y = std::hypot(ellipse.rx * std::sin(turn), ellipse.ry * std::cos(turn));
    return {ellipse.x - x, ellipse.y - y, 2 * x, 2 * y};
  }
  // Cuts are ignored, as they only take away from the corners. The box is therefore never too
  // small, but may be larger than the rounded shape.
  float left = corners[0].x, right = left, top = corners[0].y, bottom = top;
  for (const Corner& corner : corners) {
    left = std::min(left, corner.x);
    right = std::max(right, corner.x);
    top = std::min(top, corner.y);
    bottom = std::max(bottom, corner.y);
  }
  return {left, top, right - left, bottom - top};
}

Outline Outline::moved(float dx, float dy) const {
  Outline copy = *this;
  for (Corner& corner : copy.corners) {
    corner.x += dx;
    corner.y += dy;
  }
  // Both forms are moved without asking which one is in use; the other has no effect.
  copy.ellipse.x += dx;
  copy.ellipse.y += dy;
  return copy;
}

Outline Outline::grown(float by) const {
  Outline copy = *this;
  copy.ellipse.rx += by;
  copy.ellipse.ry += by;
  if (corners.empty()) return copy;

  std::vector<Vec2> points;
  for (const Corner& corner : corners) points.push_back({corner.x, corner.y});
  // Corners may run either way here, unlike after flatten(), so the sign makes the normals point
  // outwards in both cases.
  const float side = signedArea(points) < 0 ? -1.0f : 1.0f;
  const std::size_t count = points.size();
  const auto normal = [&](Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    // The lower limit prevents a division by zero when two corners coincide.
    const float length = std::max(way.length(), 1e-6f);
    return Vec2{way.y / length * side, -way.x / length * side};
  };
  // Moves each corner along the sum of its sides' normals, far enough that both sides shift by
  // `by`. At a right angle the squared length of the sum is 2, so growing by 3 gives a reach of 3
  // and moves the corner by 3 on both axes. Normals are taken from `points`, which keeps the old
  // places while the copy changes.
  for (std::size_t i = 0; i < count; ++i) {
    const Vec2 before = normal(points[(i + count - 1) % count], points[i]);
    const Vec2 after = normal(points[i], points[(i + 1) % count]);
    const Vec2 sum = before + after;
    // The limit keeps sharp corners from moving far away.
    const float reach = 2 * by / std::max(sum.x * sum.x + sum.y * sum.y, 0.5f);
    copy.corners[i].x += sum.x * reach;
    copy.corners[i].y += sum.y * reach;
    // Rounding grows along with the shape, and a sharp corner stays sharp. When shrinking, the cut
    // ends at 0: a cut of 5 with `by` -8 becomes 0.
    if (corners[i].cut > 0) copy.corners[i].cut = std::max(0.0f, corners[i].cut + by);
  }
  return copy;
}

// --- Canvas

Canvas::Canvas(const Rect& area, float scale)
    : _area(area),
      _scale(scale),
      _bitmap(std::max(1, static_cast<int>(std::ceil(area.width * scale - 1e-3f))),
              std::max(1, static_cast<int>(std::ceil(area.height * scale - 1e-3f)))) {}

/// The shape as a polygon in pixels of the bitmap, always turning the same way.
std::vector<Vec2> Canvas::flatten(const Outline& shape) const {
  // The average enlargement by scale and transform. It only decides how finely curves are divided;
  // the points themselves are placed exactly at the end.
  const float size = _scale * std::sqrt(std::abs(_transform.a * _transform.d - _transform.b * _transform.c));
  std::vector<Vec2> points;
  if (shape.corners.empty()) {
    const Outline::Ellipse& e = shape.ellipse;
    if (e.rx <= 0 || e.ry <= 0) return points;
    // The number of points grows with the root of the larger radius: 16 pixels give 5 * 4 + 8 =
    // 28.
    const int count = std::clamp(static_cast<int>(5 * std::sqrt(std::max(e.rx, e.ry) * size)) + 8, 8, 160);
    const float cosine = std::cos(e.turn / 180 * kPi), sine = std::sin(e.turn / 180 * kPi);
    points.reserve(static_cast<std::size_t>(count));
    for (int i = 0; i < count; ++i) {
      const float angle = 2 * kPi * static_cast<float>(i) / static_cast<float>(count);
      const float x = e.rx * std::cos(angle), y = e.ry * std::sin(angle);
      points.push_back({e.x + x * cosine - y * sine, e.y + x * sine + y * cosine});
    }
  } else {
    const std::size_t count = shape.corners.size();
    points.reserve(count * 4);
    for (std::size_t i = 0; i < count; ++i) {
      const Outline::Corner& corner = shape.corners[i];
      const Vec2 at{corner.x, corner.y};
      if (corner.cut <= 0) {
        points.push_back(at);
        continue;
      }
      const Outline::Corner& last = shape.corners[(i + count - 1) % count];
      const Outline::Corner& next = shape.corners[(i + 1) % count];
      const Vec2 back = Vec2{last.x, last.y} - at;
      const Vec2 on = Vec2{next.x, next.y} - at;
      const float before = back.length(), after = on.length();
      // Takes at most half of the shorter side, so that the cuts at both ends of a side can't
      // overlap. A cut of 10 between sides of 12 and 40 becomes 6. If a neighbour lies on the
      // corner itself, the cut is 0, and the check below avoids dividing by that side's length.
      const float cut = std::min(corner.cut, std::min(before, after) / 2);
      if (cut <= 0) {
        points.push_back(at);
        continue;
      }
      const Vec2 from = at + back * (cut / before);
      const Vec2 to = at + on * (cut / after);
      const int steps = std::clamp(static_cast<int>(1.6f * std::sqrt(cut * size)) + 1, 1, 24);
      for (int step = 0; step <= steps; ++step) {
        const float t = static_cast<float>(step) / static_cast<float>(steps);
        // A quadratic curve with the corner as its control point. It begins and ends on the two
        // sides and runs along them there, so no kink shows.
        points.push_back(from * ((1 - t) * (1 - t)) + at * (2 * t * (1 - t)) + to * (t * t));
      }
    }
  }
  for (Vec2& point : points) {
    const Vec2 placed = _transform(point);
    point = {(placed.x - _area.x) * _scale, (placed.y - _area.y) * _scale};
  }
  // Fewer than three points enclose nothing. The reversal also undoes what a mirroring transform
  // does to the direction; around() depends on it to know the outside.
  if (points.size() < 3) points.clear();
  if (!points.empty() && signedArea(points) < 0) std::ranges::reverse(points);
  return points;
}

/// Prepares _coverage for the shapes and a margin in pixels around them. False when nothing of that lies in the bitmap.
bool Canvas::coverShapes(const Shapes& shapes, float margin) {
  // Without points, `low` stays beyond `high`, and the bounds come out reversed.
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const std::vector<Vec2>& points : shapes) {
    for (const Vec2 point : points) {
      low = {std::min(low.x, point.x), std::min(low.y, point.y)};
      high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
  }
  // Clamps before converting, since a float outside the range of int has no defined conversion. It
  // also crops the area to the bitmap, so that paint() needs no checks of its own.
  const auto pixel = [](float at, int end) { return static_cast<int>(std::clamp(at, 0.0f, static_cast<float>(end))); };
  _coverage.begin(pixel(static_cast<float>(floorFixed(low.x - margin)), _bitmap.width),
                  pixel(static_cast<float>(floorFixed(low.y - margin)), _bitmap.height),
                  pixel(std::ceil(high.x + margin), _bitmap.width), pixel(std::ceil(high.y + margin), _bitmap.height));
  return !_coverage.empty();
}

/// Paints what _coverage holds. The gradient runs from `topY` to `bottomY`, in pixels of the bitmap.
void Canvas::paint(Color top, Color bottom, float topY, float bottomY) {
  // A plain colour needs one Ink for all rows; a gradient gets a new one per row, taken at the
  // row's middle. Between 10 and 20, row 12 gets a share of (12.5 - 10) / 10 = 0.25. The minimum
  // height avoids a division by zero.
  const bool flat = top == bottom;
  const float height = std::max(bottomY - topY, 1e-3f);
  Ink ink(top);
  for (int y = _coverage.top(); y < _coverage.bottom(); ++y) {
    if (!flat) ink = Ink(top.mixed(bottom, std::clamp((static_cast<float>(y) + 0.5f - topY) / height, 0.0f, 1.0f)));
    ink.put(pixelAt(_bitmap, _coverage.left(), y), _coverage.row(y), _coverage.right() - _coverage.left());
  }
}

void Canvas::fill(const Outline& shape, Color top, Color bottom) {
  const std::vector<Vec2> points = flatten(shape);
  if (!coverShapes(points, 0)) return;
  _coverage.add(points.data(), points.size());
  // The gradient spans the whole shape, including what lies outside the bitmap, so cropping
  // doesn't change its colours.
  const auto [low, high] = std::minmax_element(points.begin(), points.end(), [](Vec2 a, Vec2 b) { return a.y < b.y; });
  paint(top, bottom, low->y, high->y);
}

void Canvas::fill(const Outline& shape, Color top, Color bottom, float topY, float bottomY) {
  const std::vector<Vec2> points = flatten(shape);
  if (!coverShapes(points, 0)) return;
  _coverage.add(points.data(), points.size());
  // The two heights are in the canvas's units and don't go through _transform, so the gradient
  // stays in place when a transform moves the shape.
  paint(top, bottom, (topY - _area.y) * _scale, (bottomY - _area.y) * _scale);
}

/// A band along the points, made of one piece a side and a fan in each bend; all pieces turn the same way and unite.
void Canvas::addLine(const std::vector<Vec2>& points, float width, bool closed) {
  // The width is in bitmap pixels, and there must be at least one point. An open line starts
  // without a previous side, so it gets no fan at its first point, and both ends are cut off flat.
  const float half = width / 2;
  const std::size_t count = points.size();
  Vec2 last = closed ? aside(points[count - 1], points[0], half) : Vec2{};
  for (std::size_t i = 0; i < (closed ? count : count - 1); ++i) {
    const Vec2 from = points[i], to = points[(i + 1) % count];
    const Vec2 out = aside(from, to, half);
    if (out == Vec2{}) continue;
    const Vec2 band[4] = {from + out, to + out, to - out, from - out};
    _coverage.add(band, 4);
    if (last != Vec2{}) {
      const Bend bend(last, out);
      // The gap between two pieces is on the outer side of the bend.
      const float outer = bend.turn > 0 ? 1.0f : -1.0f;
      Vec2 before = from + last * outer;
      // Fills the gap with thin triangles from the corner. Nearly straight joints are skipped, as
      // they leave no gap to speak of.
      for (int step = 1; step <= bend.steps && std::abs(bend.turn) > 1e-3f; ++step) {
        const Vec2 after = from + bend.spoke(step) * outer;
        // In a bend to the other side the spokes run backwards, so two corners are swapped to give
        // the wedge the same direction as the bands.
        const Vec2 wedge[3] = {from, outer > 0 ? before : after, outer > 0 ? after : before};
        _coverage.add(wedge, 3);
        before = after;
      }
    }
    last = out;
  }
}

void Canvas::stroke(const Outline& shape, float width, Color color) {
  const std::vector<Vec2> points = flatten(shape);
  // Half of the line lies outside the shape, so the area needs that margin and a pixel for the
  // soft edge: width 3 at scale 2 gives 4 pixels. The width follows the scale but not _transform,
  // so an enlarged shape keeps its line width.
  if (!coverShapes(points, width * _scale / 2 + 1)) return;
  addLine(points, width * _scale, true);
  paint(color, color, 0, 0);
}

void Canvas::line(const std::vector<Vec2>& points, float width, Color color) {
  if (points.size() < 2) return;
  std::vector<Vec2> placed;
  for (const Vec2 point : points) {
    const Vec2 at = _transform(point);
    placed.push_back({(at.x - _area.x) * _scale, (at.y - _area.y) * _scale});
  }
  if (!coverShapes(placed, width * _scale / 2 + 1)) return;
  addLine(placed, width * _scale, false);
  paint(color, color, 0, 0);
}

// The shapes are already in bitmap pixels, as flatten() returns them, while `grow` and `shift` are
// in the canvas's units and get scaled here. All shapes go into one coverage that is painted once,
// so a translucent colour doesn't get stronger where they overlap.
void Canvas::silhouette(const Shapes& shapes, float grow, Color color, Vec2 shift) {
  Shapes moved = shapes;
  for (std::vector<Vec2>& points : moved) {
    for (Vec2& point : points) point = point + shift * _scale;
  }
  if (!coverShapes(moved, grow * _scale + 1)) return;
  for (const std::vector<Vec2>& points : moved) {
    if (points.empty()) continue;
    const std::vector<Vec2> border = grow > 0 ? around(points, grow * _scale) : points;
    _coverage.add(border.data(), border.size());
  }
  paint(color, color, 0, 0);
}

void Canvas::blur(const Outline& shape, float radius, Color color) {
  const std::vector<Vec2> points = flatten(shape);
  if (points.empty()) return;
  // Three box passes of this width have the spread of a bell curve with half the radius as its deviation.
  const float deviation = radius * _scale / 2;
  // Solves the spread of three passes, ((2 * box + 1)² - 1) / 4, for the box. Radius 8 at scale 1
  // has a deviation of 4, which gives (8.06 - 1) / 2 = 3.53, rounded to 4. A box of 0 would blur
  // nothing, so the shape is filled sharply instead.
  const int box = std::max(0, static_cast<int>(std::lround((std::sqrt(4 * deviation * deviation + 1) - 1) / 2)));
  if (box == 0) return fill(shape, color);
  // Each pass carries colour further by one box, so three reach 3 * box pixels; one more is spare.
  const int margin = 3 * box + 1;

  Vec2 low = points[0], high = points[0];
  for (const Vec2 point : points) {
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
  }
  // Shapes may reach far beyond the bitmap; what lies further off than the blur can't be seen.
  const auto pixel = [&](float at, int end) {
    // The limits also keep the buffer below from growing with a huge shape.
    return static_cast<int>(std::clamp(at, -2.0f * static_cast<float>(margin), static_cast<float>(end + 2 * margin)));
  };
  const int left = pixel(static_cast<float>(floorFixed(low.x)), _bitmap.width) - margin,
            right = pixel(std::ceil(high.x), _bitmap.width) + margin;
  const int top = pixel(static_cast<float>(floorFixed(low.y)), _bitmap.height) - margin,
            bottom = pixel(std::ceil(high.y), _bitmap.height) + margin;
  // This area may extend past the bitmap, unlike that of coverShapes(), because parts of the shape
  // outside still blur into view.
  _coverage.begin(left, top, right, bottom);
  if (_coverage.empty()) return;
  _coverage.add(points.data(), points.size());

  const int width = right - left, height = bottom - top;
  std::vector<float> soft(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
  for (int y = 0; y < height; ++y) {
    const std::uint8_t* row = _coverage.row(top + y);
    std::copy(row, row + width, soft.begin() + static_cast<std::ptrdiff_t>(y) * width);
  }
  qel::blur(soft, width, height, box);
  const Ink ink(color);
  // Only the pixels inside the bitmap are painted; the buffer counts from `left` and `top`, hence
  // the differences in the index.
  for (int y = std::max(0, top); y < std::min(_bitmap.height, bottom); ++y) {
    for (int x = std::max(0, left); x < std::min(_bitmap.width, right); ++x) {
      const float share = soft[static_cast<std::size_t>(y - top) * static_cast<std::size_t>(width) +
                               static_cast<std::size_t>(x - left)];
      // The sums of the blur are floats, so the limit keeps the coverage within the 255 that Ink
      // can take.
      ink.put(pixelAt(_bitmap, x, y), static_cast<std::uint32_t>(std::min(share, 255.0f) + 0.5f));
    }
  }
}

void Canvas::glow(Vec2 center, float rx, float ry, Color color) {
  struct Stop {
    float at, light;
  };
  constexpr Stop kStops[] = {{0, 1}, {0.25f, 0.62f}, {0.55f, 0.22f}, {0.8f, 0.05f}, {1, 0}};
  const Vec2 placed = _transform(center);
  const Vec2 middle{(placed.x - _area.x) * _scale, (placed.y - _area.y) * _scale};
  // Of the transform, only the center's place and the average enlargement count. A rotation
  // doesn't turn the glow.
  const float size = _scale * std::sqrt(std::abs(_transform.a * _transform.d - _transform.b * _transform.c));
  const float width = rx * size, height = ry * size;
  if (width <= 0 || height <= 0) return;
  // The ink is opaque because the colour's alpha is already part of the coverage passed to put(),
  // and would otherwise count twice.
  const Ink ink(color.withAlpha(255));
  const auto pixel = [](float at, int end) { return static_cast<int>(std::clamp(at, 0.0f, static_cast<float>(end))); };
  for (int y = pixel(middle.y - height, _bitmap.height); y < pixel(middle.y + height + 1, _bitmap.height); ++y) {
    for (int x = pixel(middle.x - width, _bitmap.width); x < pixel(middle.x + width + 1, _bitmap.width); ++x) {
      // The distance of the pixel's middle from the center, as a share of the radii: 1 lies on the
      // rim of the ellipse.
      const float away =
          Vec2{(static_cast<float>(x) + 0.5f - middle.x) / width, (static_cast<float>(y) + 0.5f - middle.y) / height}
              .length();
      // Must come before the search for the stop, which relies on a distance below the last stop's
      // 1 to end within the array.
      if (away >= 1) continue;
      const Stop* stop = kStops;
      while (away > stop[1].at) ++stop;
      // Goes evenly from one stop to the next. At 0.4, halfway between 0.25 and 0.55, the light is
      // 0.42, so an alpha of 200 gives 84.
      const float light = stop->light + (stop[1].light - stop->light) * (away - stop->at) / (stop[1].at - stop->at);
      ink.put(pixelAt(_bitmap, x, y), static_cast<std::uint32_t>(light * color.a + 0.5f));
    }
  }
}

void Canvas::paper(const Outline& shape, Color color, const PaperLook& look) {
  paper(shape, color.mixed(kLight, look.light), color.mixed(look.darkTo, look.dark),
        color.mixed(look.edge, look.edgeShare), look);
}

void Canvas::paper(const Outline& shape, Color top, Color bottom, Color edge, const PaperLook& look) {
  const Transform upright = _transform;
  // Each shift starts from the saved transform, so the shifts don't add up. It changes ty alone,
  // so shadow and edge move straight down or up even if the shape is turned.
  const auto shifted = [&](float down) {
    _transform = upright;
    _transform.ty += down;
  };
  // The order makes the layers: the shadow lies lowest, then the edge, of which a strip shows
  // above the sheet, and the sheet comes last. Edge and sheet share the alpha of `top`.
  shifted(look.shadowDrop);
  if (look.shadowDrop > 0) fill(shape, look.shadow);
  shifted(-look.edgeRise);
  if (look.edgeRise > 0) fill(shape, edge.withAlpha(top.a));
  // Besides placing the sheet, this restores _transform for later calls.
  shifted(0);
  fill(shape, top, bottom.withAlpha(top.a));
}

void Canvas::picture(const Bitmap& picture, Vec2 corner, float opacity) {
  // The corner doesn't go through _transform, and pixels are copied one to one. The picture
  // therefore has to be painted at this canvas's scale to appear in its right size.
  const int left = static_cast<int>(std::lround((corner.x - _area.x) * _scale));
  const int top = static_cast<int>(std::lround((corner.y - _area.y) * _scale));
  const auto share = static_cast<std::uint32_t>(std::clamp(opacity, 0.0f, 1.0f) * 255 + 0.5f);
  // Crops the columns on both sides. With `left` -5, a picture 20 wide and a bitmap 10 wide,
  // `first` is 5 and the width min(20, 15) - 5 = 10.
  const int first = std::max(0, -left), width = std::min(picture.width, _bitmap.width - left) - first;
  if (width <= 0) return;
  for (int y = std::max(0, -top); y < std::min(picture.height, _bitmap.height - top); ++y) {
    const std::uint8_t* from = pixelAt(picture, first, y);
    std::uint8_t* to = pixelAt(_bitmap, left + first, y + top);
    for (int x = 0; x < width; ++x) {
      // The picture's channels are already multiplied by their alpha, so they are weighted by the
      // opacity alone, and what lies under by the remainder of alpha times opacity.
      const std::uint32_t over = readPixel(from + 4 * x), under = readPixel(to + 4 * x);
      // No colour is stronger than its alpha, so that the sums fit.
      const std::uint32_t rest = 255 - divide255((over >> 24) * share);
      writePixel(to + 4 * x, dividePair255((over & kPair) * share) + dividePair255((under & kPair) * rest),
                 dividePair255((over >> 8 & kPair) * share) + dividePair255((under >> 8 & kPair) * rest));
    }
  }
}

void Canvas::clip(const Outline& shape) {
  const std::vector<Vec2> points = flatten(shape);
  // Covers the whole bitmap and not just the shape's surroundings, because everything outside the
  // shape has to be erased too.
  _coverage.begin(0, 0, _bitmap.width, _bitmap.height);
  _coverage.add(points.data(), points.size());
  for (int y = 0; y < _bitmap.height; ++y) {
    const std::uint8_t* coverage = _coverage.row(y);
    std::uint8_t* pixel = pixelAt(_bitmap, 0, y);
    for (int x = 0; x < _bitmap.width; ++x, pixel += 4) {
      // Scales the colours together with alpha, so that they stay premultiplied. This affects only
      // what has been painted so far; later calls aren't clipped.
      for (int i = 0; i < 4; ++i) pixel[i] = static_cast<std::uint8_t>(divide255(pixel[i] * coverage[x]));
    }
  }
}

}  // namespace qel
