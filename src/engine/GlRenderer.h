#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/DrawList.h"

namespace qel {

/// Draws what a DrawList collects with OpenGL ES 3. Needs a current context all its life.
class GlRenderer {
 public:
  using Paint = std::function<void(Renderer&)>;

  GlRenderer();
  ~GlRenderer();
  GlRenderer(const GlRenderer&) = delete;
  GlRenderer& operator=(const GlRenderer&) = delete;

  struct Area {
    int x = 0, y = 0, width = 0, height = 0;  // in pixels, from the lower left
    bool operator==(const Area&) const = default;
  };
  /// Shows `visible` design pixels on an area of the window; the rest of it becomes black.
  void draw(Size visible, Area area, const Paint& paint);
  /// What draw() has left there.
  Bitmap read(Area area);
  /// Draws beside the window, on a transparent ground. `scale` is how many pixels make one design pixel.
  Bitmap capture(Size visible, float scale, const Paint& paint);

 private:
  struct Program;
  struct Canvas;
  void upload();
  void execute(const Canvas& canvas);
  void execute(const DrawList::Step& step, const Area& area, int& depth, unsigned& wanted);

  std::shared_ptr<Atlas> _atlas;
  DrawList _list;
  std::unique_ptr<Program> _program;
  std::unique_ptr<Canvas> _canvas;
  struct PageTexture {
    unsigned name = 0;
    int width = 0, height = 0;
  };
  std::vector<PageTexture> _pages;
  unsigned _corners = 0, _indexes = 0, _layout = 0;
  std::size_t _quads = 0;  // for which there are indexes
  bool _masking = false;
};

}  // namespace qel
