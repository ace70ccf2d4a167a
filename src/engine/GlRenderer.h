#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/DrawList.h"
#include "engine/FrameChanges.h"

namespace qel {

/// Draws with OpenGL ES 3 what a DrawList collects. Needs a current GL context all its life.
class GlRenderer {
 public:
  using Paint = std::function<void(Renderer&)>;

  /// `plays` is true for a window in which somebody plays. Without a graphics card, its edges are then not smoothed,
  /// which saves time.
  explicit GlRenderer(bool plays);
  ~GlRenderer();
  GlRenderer(const GlRenderer&) = delete;
  GlRenderer& operator=(const GlRenderer&) = delete;

  struct Area {
    // In pixels, from the lower left.
    int x = 0, y = 0, width = 0, height = 0;
    bool operator==(const Area&) const = default;
  };
  /// Draws `visible` design pixels for an area of the window. False when nothing has changed since the last time.
  bool draw(Size visible, Area area, const Paint& paint,
            DrawList::SlowTextures slowTextures = DrawList::SlowTextures::PaintAtOnce);
  /// Brings what draw() has drawn to the window; the rest of it becomes black.
  void show();
  /// The picture that draw() has drawn last.
  Bitmap read() const;
  /// Draws into a bitmap on a transparent ground. `scale` is how many pixels make one design pixel.
  Bitmap capture(Size visible, float scale, const Paint& paint);

 private:
  struct Program;
  struct Target;
  struct Box;
  /// Uploads new pixels of the atlas. True when there were any.
  bool upload();
  void prepare(const Target& target);
  void execute(const Target& target, const FrameChanges::Area& part);
  DrawList::Step trimmedTo(const FrameChanges::Area& area, DrawList::Step step) const;
  void execute(const DrawList::Step& step, int& depth, unsigned& maskBits);
  static Bitmap read(const Target& target);

  std::shared_ptr<Atlas> _atlas;
  DrawList _list;
  // The area that each step of _list covers.
  std::vector<Box> _boxes;
  std::unique_ptr<Program> _program;
  std::unique_ptr<Target> _target;
  FrameChanges _changes;
  struct PageTexture {
    unsigned name = 0;
    int width = 0, height = 0;
  };
  std::vector<PageTexture> _pages;
  // GL's names for the buffers of corners and indexes, and for the vertex array.
  unsigned _corners = 0, _indexes = 0, _layout = 0;
  // The number of quads for which _indexes is filled.
  std::size_t _quads = 0;
  // The shape of a mask is being drawn, not yet what it cuts.
  bool _masking = false;
  bool _smooth = true;
};

}  // namespace qel
