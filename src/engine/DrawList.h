#pragma once

#include <cstdint>
#include <vector>

#include "engine/Atlas.h"
#include "engine/Renderer.h"

namespace qel {

/// Collects a frame: corners in pixels of the screen, and the few steps in which they are drawn. A step ends only where
/// the page, the way of blending or an unusual look changes. Needs no graphics card.
class DrawList : public Renderer {
 public:
  struct Corner {
    float x, y;           // in pixels, from the lower left
    std::uint16_t u, v;   // in sixteenths of a texture pixel
    std::uint32_t color;  // premultiplied, red lowest
  };
  struct Step {
    enum class Kind : std::uint8_t { Draw, Clip, BeginMask, UseMask, EndMask };
    Kind kind = Kind::Draw;
    Blend blend = Blend::Normal;
    bool inverted = false;
    int page = 0;
    int look = -1;                       // into looks(); -1 for colours that fit into the corners
    std::uint32_t first = 0, count = 0;  // in quads of four corners
    int clip[4] = {};                    // left, bottom, width, height in pixels
  };

  explicit DrawList(std::shared_ptr<Atlas> atlas) : _atlas(std::move(atlas)) {}

  /// Starts a picture that shows `visible` design pixels on `width` x `height` real ones.
  void begin(Size visible, int width, int height);

  const std::vector<Corner>& corners() const { return _corners; }
  const std::vector<Step>& steps() const { return _steps; }
  const std::vector<Look>& looks() const { return _looks; }

  void picture(const Picture& picture, const Rect& area, const Transform& transform, const Look& look) override;
  void mesh(const std::shared_ptr<Texture>& texture, const Vertex* vertices, std::size_t count,
            const std::uint16_t* indexes, std::size_t indexCount, const Transform& transform,
            const Look& look) override;
  void glyphs(const GlyphQuad* quads, std::size_t count, const Transform& transform, const Look& look) override;
  float pixelScale() const override { return _scale; }
  void beginMask(bool inverted) override;
  void useMask() override;
  void endMask() override;
  void pushClip(const Rect& area, const Transform& transform) override;
  void popClip() override;

 private:
  /// Makes room for a number of quads that are drawn with these settings.
  Corner* add(std::size_t quads, int page, const Look& look);
  void newStep(int page, const Look& look);
  void piece(const Texture::Spot& spot, const Rect& source, const Rect& area, const Transform& transform,
             const Look& look, std::uint32_t color);
  void step(Step::Kind kind, bool inverted = false);
  void clip();

  std::shared_ptr<Atlas> _atlas;
  float _scale = 1;
  int _width = 0, _height = 0;
  std::vector<Corner> _corners;
  std::vector<Step> _steps;
  std::vector<Look> _looks;
  struct Area {
    int left, bottom, right, top;
  };
  std::vector<Area> _clips;
  bool _stepOpen = false;
  int _sharedPage = 0;  // the last one drawn from; shapes without a texture take their white from it
};

}  // namespace qel
