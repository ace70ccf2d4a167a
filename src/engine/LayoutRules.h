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
  // Stands for an edge or a point that the file doesn't give.
  static constexpr float kNone = std::numeric_limits<float>::quiet_NaN();

  // --- how the node places its children
  Flow flow = Flow::Free;
  // Children that code adds are lined up, too.
  bool takesAdded = false;
  Alignment alignX = Alignment::Center;
  Alignment alignY = Alignment::Center;
  // The columns of a grid; 0 for as many as fit.
  int columns = 4;
  float gap = 12;
  struct Padding {
    float left = 0, top = 0, right = 0, bottom = 0;
    float width() const { return left + right; }
    float height() const { return top + bottom; }
  } padding;

  // --- how the node itself is placed
  Length width;
  Length height;
  // The node's share of the room that its row or column has left over; 0 takes none of that.
  float grow = 0;
  Alignment selfAlign = Alignment::Unset;
  float scale = 1;
  // For a "space", which keeps others apart: its length along the row or column. Below 0 for all other nodes.
  float space = -1;
  // For a list that is as high as its rows: its largest height; with more rows it scrolls. 0 for other nodes.
  float most = 0;
  // For a text: the most lines that it may have. Its letters shrink until it fits. 0 for any number.
  int lines = 0;
  bool paddingSet = false;
  // The node is placed by `at` and its edges, even inside a row, column or grid.
  bool free = false;
  // The node fills its parent; in the file `at: "fill"`.
  bool fill = false;
  // Where the node stands in the room that its parent has left over, in shares: {0, 0} is the lower left corner.
  Vec2 at{0.5f, 0.5f};
  // The point of the parent at which the middle of the node stands, in place of `at`.
  Vec2 point{kNone, kNone};
  float left = kNone, right = kNone, top = kNone, bottom = kNone;
  // Pixels by which the node is moved from where the other rules place it.
  Vec2 shift;
  // The node may be wider than its parent, as the content of a scroll view is.
  bool endless = false;
  // The node is a picture that must not be stretched.
  bool keepsShape = false;

  /// Copies the rules for the node's own place, not those for its children.
  void placeLike(const LayoutRules& other) {
    grow = other.grow, selfAlign = other.selfAlign, scale = other.scale;
    free = other.free, fill = other.fill, at = other.at, point = other.point;
    left = other.left, right = other.right, top = other.top, bottom = other.bottom, shift = other.shift;
  }
};

}  // namespace qel
