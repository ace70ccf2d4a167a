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

  /// Shows `visible` design pixels on the whole of the window, which has `width` x `height` real ones.
  void draw(Size visible, int width, int height, const Paint& paint);
  /// What draw() has left in the window.
  Bitmap read(int width, int height);
  /// Draws beside the window, on a transparent ground. `scale` is how many pixels make one design pixel.
  Bitmap capture(Size visible, float scale, const Paint& paint);

  /// Of the last frame.
  int drawCalls() const { return _drawCalls; }

 private:
  struct Program;
  void upload();
  void execute(int width, int height);
  void execute(const DrawList::Step& step, int& depth, unsigned& wanted);

  std::shared_ptr<Atlas> _atlas;
  DrawList _list;
  std::unique_ptr<Program> _program;
  struct PageTexture {
    unsigned name = 0;
    int width = 0, height = 0;
  };
  std::vector<PageTexture> _pages;
  unsigned _corners = 0, _indexes = 0, _layout = 0;
  std::size_t _quads = 0;  // for which there are indexes
  int _drawCalls = 0;
  bool _masking = false;
};

}  // namespace qel
