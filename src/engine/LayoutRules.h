#pragma once

#include <cstdint>
#include <limits>

#include "engine/Geometry.h"

namespace qel {

/// How a layout file wants one node placed, and its children lined up. Shared by all copies of the node.
struct LayoutRules {
  enum class Flow : std::uint8_t { Free, Row, Column, Grid };
  /// In reading order: Start is left or top.
  enum class Alignment : std::uint8_t { Unset, Start, Center, End, Fill, Spread };
  /// Pixels, or a share of the parent; without a value it is what the content needs.
  struct Length {
    float value = -1;
    bool share = false;
    explicit operator bool() const { return value >= 0; }
    float of(float parent) const { return share ? value * parent : value; }
  };
  static constexpr float kNone = std::numeric_limits<float>::quiet_NaN();

  // its children
  Flow flow = Flow::Free;
  // Also lines up children that code adds.
  bool takesAdded = false;
  Alignment alignX = Alignment::Center;
  Alignment alignY = Alignment::Center;
  int columns = 4;
  float gap = 12;
  struct Padding {
    float left = 0, top = 0, right = 0, bottom = 0;
    float width() const { return left + right; }
    float height() const { return top + bottom; }
  } padding;

  // itself
  Length width;
  Length height;
  float grow = 0;
  Alignment selfAlign = Alignment::Unset;
  float scale = 1;
  // Of emptiness: its length along the row or column, and nothing across.
  float space = -1;
  // Of a list that is as high as its rows: it never grows beyond this, and scrolls; 0 for others.
  float most = 0;
  // Of a text, at most: the letters shrink until it fits; 0 for any.
  int lines = 0;
  bool paddingSet = false;
  // Stands by `at` and edges, also in a row.
  bool free = false;
  // at: "fill"
  bool fill = false;
  // Shares of the room that is left.
  Vec2 at{0.5f, 0.5f};
  Vec2 point{kNone, kNone};
  float left = kNone, right = kNone, top = kNone, bottom = kNone;
  Vec2 shift;
  // May be wider than its parent: what a window moves.
  bool endless = false;
  // A picture that must not be stretched.
  bool keepsShape = false;

  /// Takes over where a node stands, not how it lines up its children.
  void placeLike(const LayoutRules& other) {
    grow = other.grow, selfAlign = other.selfAlign, scale = other.scale;
    free = other.free, fill = other.fill, at = other.at, point = other.point;
    left = other.left, right = other.right, top = other.top, bottom = other.bottom, shift = other.shift;
  }
};

}  // namespace qel
