#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace qel {

/// A point or a distance, in design pixels from the bottom left, y upward.
struct Vec2 {
  float x = 0;
  float y = 0;
  Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  Vec2 operator*(float k) const { return {x * k, y * k}; }
  bool operator==(const Vec2&) const = default;
  float length() const { return std::sqrt(x * x + y * y); }
  /// The angle between two directions, from 0 to pi.
  static float radian(Vec2 a, Vec2 b) { return std::atan2(std::abs(a.x * b.y - a.y * b.x), a.x * b.x + a.y * b.y); }
  /// The angle between two directions in degrees, negative where `b` ends lower than `a`. With {1, 0} as `a` it is the
  /// direction of `b`.
  static float angle(Vec2 a, Vec2 b) {
    return radian(a, b) * 180 / std::numbers::pi_v<float> * (a.y > b.y ? -1.0f : 1.0f);
  }
};

struct Size {
  float width = 0;
  float height = 0;
  bool operator==(const Size&) const = default;
};

struct Rect {
  float x = 0;
  float y = 0;
  float width = 0;
  float height = 0;
  bool operator==(const Rect&) const = default;
  bool contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
  Vec2 center() const { return {x + width / 2, y + height / 2}; }
  Size size() const { return {width, height}; }
  float right() const { return x + width; }
  float top() const { return y + height; }
  float squarePixels() const { return width * height; }
  /// The rectangle with every side moved outwards by `by`.
  Rect grown(float by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }
  /// Whether all of the other rectangle lies in this one.
  bool covers(const Rect& o) const { return o.x >= x && o.y >= y && o.right() <= right() && o.top() <= top(); }
  /// Whether two rectangles overlap. Edges that only touch don't count.
  bool meets(const Rect& o) const { return x < o.right() && o.x < right() && y < o.top() && o.y < top(); }
  /// The part that both rectangles cover; it has no size where they don't meet.
  Rect overlap(const Rect& o) const {
    const float left = std::max(x, o.x), bottom = std::max(y, o.y);
    return {left, bottom, std::max(0.0f, std::min(right(), o.right()) - left),
            std::max(0.0f, std::min(top(), o.top()) - bottom)};
  }
};

/// Moves, turns, scales and skews points: x' = a x + c y + tx, y' = b x + d y + ty.
struct Transform {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  /// The smallest upright rectangle around a transformed one.
  Rect bounds(const Rect& area) const {
    const Transform& to = *this;
    const Vec2 corners[] = {to({area.x, area.y}), to({area.right(), area.y}), to({area.x, area.top()}),
                            to({area.right(), area.top()})};
    Vec2 low = corners[0], high = corners[0];
    for (const Vec2 corner : corners) {
      low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
      high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
  }
  /// Both together: first `inner`, then this one.
  Transform operator*(const Transform& inner) const {
    return {a * inner.a + c * inner.b, b * inner.a + d * inner.b,        a * inner.c + c * inner.d,
            b * inner.c + d * inner.d, a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
  }
  /// Leads back. A transform that scales to nothing has no inverse; points then go to the origin.
  Transform inverse() const {
    const float det = a * d - b * c;
    if (std::abs(det) < 1e-12f) return {0, 0, 0, 0, 0, 0};
    const float k = 1 / det;
    return {d * k, -b * k, -c * k, a * k, (c * ty - d * tx) * k, (b * tx - a * ty) * k};
  }
};

/// A colour; each channel goes from 0 to 255 and may be a fraction.
struct Color {
  float r = 255, g = 255, b = 255, a = 255;
  bool operator==(const Color&) const = default;

  /// The colour of a number such as 0xFFC24A: two digits each for red, green and blue.
  static constexpr Color hex(std::uint32_t rgb, float alpha = 255) {
    return {static_cast<float>(rgb >> 16 & 255), static_cast<float>(rgb >> 8 & 255), static_cast<float>(rgb & 255),
            alpha};
  }
  Color mixed(Color other, float share) const {
    return {r + (other.r - r) * share, g + (other.g - g) * share, b + (other.b - b) * share, a + (other.a - a) * share};
  }
  Color withAlpha(float alpha) const { return {r, g, b, alpha}; }
};

/// What is done to a node's colours, and to those of its children: channel x mults + offsets, in shares of 1.
struct ColorTransform {
  struct Channels {
    float x = 0, y = 0, z = 0, w = 0;
    bool operator==(const Channels&) const = default;
  };
  Channels mults{1, 1, 1, 1};
  Channels offsets;
  bool operator==(const ColorTransform&) const = default;
  bool isIdentity() const { return *this == ColorTransform{}; }
  /// Both together: first `inner`, then this one.
  ColorTransform operator*(const ColorTransform& inner) const {
    const auto joined = [](float mult, float offset, float innerOffset) { return innerOffset * mult + offset; };
    return {{mults.x * inner.mults.x, mults.y * inner.mults.y, mults.z * inner.mults.z, mults.w * inner.mults.w},
            {joined(mults.x, offsets.x, inner.offsets.x), joined(mults.y, offsets.y, inner.offsets.y),
             joined(mults.z, offsets.z, inner.offsets.z), joined(mults.w, offsets.w, inner.offsets.w)}};
  }
};

}  // namespace qel
