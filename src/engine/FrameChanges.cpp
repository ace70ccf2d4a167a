/*
 * Finds the rectangles of the screen that differ between two frames. find() compares the new draw
 * list with the stored one; if size, steps and looks agree, it marks the tiles under each changed
 * quad, and collectAreas() turns the tiles into a short list of areas. Otherwise the whole frame
 * is the answer. Each call stores its frame for the next comparison, so it must see every frame in
 * turn, or forget() must be called. The returned list is overwritten by the next call.
 */
#include "engine/FrameChanges.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>

namespace qel {
namespace {

// Pixels on a side of a tile
constexpr int kTile = 32;
// Each area goes through the whole list of steps once more.
constexpr std::size_t kMostAreas = 16;

using Area = FrameChanges::Area;

// The smallest area around both, including room that neither covers.
Area joined(const Area& a, const Area& b) {
  return {std::min(a.left, b.left), std::min(a.bottom, b.bottom), std::max(a.right, b.right), std::max(a.top, b.top)};
}

/// Looks can be compared as memory, because they are numbers without gaps between them.
bool sameLooks(const std::vector<Look>& a, const std::vector<Look>& b) {
  // Empty vectors may have null data, which memcmp must not get.
  return a.size() == b.size() && (a.empty() || std::memcmp(a.data(), b.data(), a.size() * sizeof(Look)) == 0);
}

int pixels(const Area& area) { return (area.right - area.left) * (area.top - area.bottom); }

}  // namespace

const std::vector<Area>& FrameChanges::find(const DrawList& list, int width, int height) {
  const auto corners = list.corners();
  // Where steps or numbers of corners differ, nothing tells which old corner belongs to which new one.
  const bool alike = _known && _width == width && _height == height && _corners.size() == corners.size() &&
                     _steps == list.steps() && sameLooks(_looks, list.looks());
  _areas.clear();
  if (alike) {
    // Rounded up, so a width of 100 has 4 columns, the last only 4 pixels wide.
    _columns = (width + kTile - 1) / kTile;
    _rows = (height + kTile - 1) / kTile;
    _tiles.assign(static_cast<std::size_t>(_columns * _rows), 0);
    Area clip{0, 0, width, height};
    // A clip holds for the draw steps after it, until the next one. As old and new steps are
    // equal, one clip serves both frames.
    for (const DrawList::Step& step : _steps) {
      if (step.kind == DrawList::Step::Kind::Clip)
        clip = {step.clip[0], step.clip[1], step.clip[0] + step.clip[2], step.clip[1] + step.clip[3]};
      if (step.kind != DrawList::Step::Kind::Draw || step.count == 0) continue;
      constexpr std::size_t kQuad = 4 * sizeof(DrawList::Corner);
      const DrawList::Corner *before = &_corners[step.first * 4], *now = &corners[step.first * 4];
      // Compares the whole step at once, which spares the walk through its quads when nothing
      // moved.
      if (std::memcmp(before, now, step.count * kQuad) == 0) continue;
      for (std::uint32_t i = 0; i < step.count; ++i, before += 4, now += 4) {
        if (std::memcmp(before, now, kQuad) == 0) continue;
        // The old place needs drawing too, or the quad would leave a copy of itself behind.
        markTiles(before, clip);
        markTiles(now, clip);
      }
    }
    collectAreas();
  } else {
    _areas.push_back({0, 0, width, height});
    _steps = list.steps();
    _looks = list.looks();
  }
  // Steps and looks are stored only when they may differ; corners change even between frames that
  // are alike.
  _corners.assign(corners.begin(), corners.end());
  _width = width;
  _height = height;
  _known = true;
  return _areas;
}

void FrameChanges::markTiles(const DrawList::Corner* quad, const Area& clip) {
  // A turned quad is taken as the upright box around it.
  const auto [left, right] = std::minmax({quad[0].x, quad[1].x, quad[2].x, quad[3].x});
  const auto [bottom, top] = std::minmax({quad[0].y, quad[1].y, quad[2].y, quad[3].y});
  const auto tile = [](float edge, int least, int most) {
    return static_cast<int>(std::clamp(edge, static_cast<float>(least), static_cast<float>(most))) / kTile;
  };
  // An empty clip shows nothing, and clamp needs its lower limit not to exceed the upper one.
  if (clip.right <= clip.left || clip.top <= clip.bottom) return;
  // One pixel more on each side: a quad from 33 to 63 reaches 32 and 64 and marks columns 1 and 2.
  // Clamping keeps the tile numbers inside _tiles, so a clip has to lie within the frame. A quad
  // beyond the clip marks tiles at its edge, which costs only some extra drawing.
  const int firstColumn = tile(left - 1, clip.left, clip.right - 1),
            lastColumn = tile(right + 1, clip.left, clip.right - 1);
  const int firstRow = tile(bottom - 1, clip.bottom, clip.top - 1), lastRow = tile(top + 1, clip.bottom, clip.top - 1);
  for (int row = firstRow; row <= lastRow; ++row)
    std::memset(&_tiles[static_cast<std::size_t>(row * _columns + firstColumn)], 1,
                static_cast<std::size_t>(lastColumn - firstColumn + 1));
}

void FrameChanges::collectAreas() {
  for (int row = 0; row < _rows; ++row)
    for (int column = 0; column < _columns; ++column) {
      const auto changed = [&](int at) { return _tiles[static_cast<std::size_t>(row * _columns + at)] != 0; };
      if (!changed(column)) continue;
      const int first = column;
      while (column < _columns && changed(column)) ++column;
      // Tiles at the right and upper edge may stick out of the frame, so they are cut to its size.
      const Area run{first * kTile, row * kTile, std::min(column * kTile, _width),
                     std::min((row + 1) * kTile, _height)};
      // The same tiles as in the row below become one area with them.
      const auto below = std::ranges::find_if(_areas, [&](const Area& area) {
        return area.top == run.bottom && area.left == run.left && area.right == run.right;
      });
      if (below != _areas.end())
        below->top = run.top;
      else
        _areas.push_back(run);
    }
  while (_areas.size() > kMostAreas) {
    // Joins the two areas that have the least unchanged room between them.
    std::size_t first = 0, second = 1;
    // Two single tiles with one tile between them cost 96 * 32 - 2 * 1024 = 1024 extra pixels.
    int least = std::numeric_limits<int>::max();
    for (std::size_t a = 0; a < _areas.size(); ++a)
      for (std::size_t b = a + 1; b < _areas.size(); ++b)
        if (const int more = pixels(joined(_areas[a], _areas[b])) - pixels(_areas[a]) - pixels(_areas[b]);
            more < least) {
          least = more;
          first = a;
          second = b;
        }
    _areas[first] = joined(_areas[first], _areas[second]);
    // `second` is always the larger index, so erasing it leaves `first` in place.
    _areas.erase(_areas.begin() + static_cast<std::ptrdiff_t>(second));
  }
  // Joined areas can overlap others; shared pixels then count twice, and the whole frame is chosen
  // a little sooner.
  int changed = 0;
  for (const Area& area : _areas) changed += pixels(area);
  // At 800 by 600 the limit is 360000 pixels.
  if (changed > _width * _height * 3 / 4) _areas = {{0, 0, _width, _height}};
}

}  // namespace qel
