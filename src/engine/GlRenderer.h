#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/DrawList.h"
#include "engine/FrameChanges.h"

namespace qel {

/// Draws what a DrawList collects with OpenGL ES 3. Needs a current context all its life.
class GlRenderer {
 public:
  using Paint = std::function<void(Renderer&)>;

  /// `plays`: somebody plays what it draws. Without a graphics card speed then counts more than the finest edges.
  explicit GlRenderer(bool plays);
  ~GlRenderer();
  GlRenderer(const GlRenderer&) = delete;
  GlRenderer& operator=(const GlRenderer&) = delete;

  struct Area {
    // In pixels, from the lower left.
    int x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Area&) const = default;
  };
  /// Draws `visible` design pixels for an area of the window. False when it looks as it did before.
  bool draw(Size visible, Area area, const Paint& paint, DrawList::Viewer viewer = DrawList::Viewer::Keeps);
  /// Brings what draw() has drawn to the window; the rest of it becomes black.
  void show();
  /// What draw() has drawn.
  Bitmap read() const;
  /// Draws beside the window, on a transparent ground. `scale` is how many pixels make one design pixel.
  Bitmap capture(Size visible, float scale, const Paint& paint);

 private:
  struct Program;
  struct Target;
  struct Box;
  /// True when there was something new.
  bool upload();
  void prepare(const Target& target);
  void execute(const Target& target, const FrameChanges::Area& part);
  DrawList::Step within(const FrameChanges::Area& area, DrawList::Step step) const;
  void execute(const DrawList::Step& step, int& depth, unsigned& wanted);
  static Bitmap read(const Target& target);

  std::shared_ptr<Atlas> _atlas;
  DrawList _list;
  // Of each of its steps.
  std::vector<Box> _boxes;
  std::unique_ptr<Program> _program;
  std::unique_ptr<Target> _target;
  FrameChanges _changes;
  struct PageTexture {
    unsigned name = 0;
    int width = 0, height = 0;
  };
  std::vector<PageTexture> _pages;
  unsigned _corners = 0, _indexes = 0, _layout = 0;
  // For which there are indexes.
  std::size_t _quads = 0;
  bool _masking = false;
  bool _smooth = true;
};

}  // namespace qel
