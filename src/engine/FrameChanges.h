#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/DrawList.h"

namespace qel {

/// Compares each frame with the one before, so that only what has changed is drawn again. A still screen costs nothing,
/// and one on which only lanterns swing costs little. That counts where there is no graphics card.
class FrameChanges {
 public:
  /// In pixels, from the lower left. `right` and `top` lie just outside.
  struct Area {
    int left, bottom, right, top;
  };

  /// The areas to draw again; none when nothing has changed, a single one when most has.
  const std::vector<Area>& find(const DrawList& list, int width, int height);
  /// Makes the next frame be drawn as a whole, because what is on the screen no longer counts.
  void forget() { _known = false; }

 private:
  void markTiles(const DrawList::Corner* quad, const Area& clip);
  void collectAreas();

  bool _known = false;
  int _width = 0, _height = 0;
  std::vector<DrawList::Corner> _corners;
  std::vector<DrawList::Step> _steps;
  std::vector<Look> _looks;
  int _columns = 0, _rows = 0;
  // 1 for each tile of the screen in which something has changed.
  std::vector<std::uint8_t> _tiles;
  std::vector<Area> _areas;
};

}  // namespace qel
