#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/Atlas.h"
#include "engine/Renderer.h"

namespace qel {

/// Collects a frame: corners in pixels of the screen, and the few steps in which they are drawn. A new step begins only
/// where the atlas page, the blending or an unusual look changes. Needs no graphics card.
class DrawList final : public Renderer {
 public:
  struct Corner {
    // In pixels, from the lower left.
    float x, y;
    // In sixteenths of a texture pixel.
    std::uint16_t u, v;
    // Premultiplied by alpha; red is the lowest byte.
    std::uint32_t color;
  };
  struct Step {
    enum class Kind : std::uint8_t { Draw, Clip, BeginMask, UseMask, EndMask };
    Kind kind = Kind::Draw;
    Blend blend = Blend::Normal;
    bool inverted = false;
    int page = 0;
    // The index in looks(); -1 when the colours of the corners already hold the whole look.
    int look = -1;
    // The first quad of the step and their number. A quad has four corners.
    std::uint32_t first = 0, count = 0;
    // Left, bottom, width, height in pixels.
    int clip[4] = {};
    bool operator==(const Step&) const = default;
  };

  /// What is drawn in place of a texture that takes long to paint. PaintAtOnce paints it all the same, because the
  /// picture will be kept, as a screenshot is. ShowSketch leaves it to the worker and draws a sketch until then.
  /// ShowNothing, for a stage behind closed curtains, draws nothing until then.
  enum class SlowTextures : std::uint8_t { PaintAtOnce, ShowSketch, ShowNothing };

  explicit DrawList(std::shared_ptr<Atlas> atlas) : _atlas(std::move(atlas)) {}

  /// Starts a picture that shows `visible` design pixels on `width` x `height` real ones.
  void begin(Size visible, int width, int height, SlowTextures slowTextures = SlowTextures::PaintAtOnce);

  std::span<const Corner> corners() const { return {_corners.get(), _used}; }
  const std::vector<Step>& steps() const { return _steps; }
  const std::vector<Look>& looks() const { return _looks; }

  void picture(const Picture& picture, const Rect& area, const Transform& transform, const Look& look) override;
  void mesh(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices,
            std::span<const std::uint16_t> indexes, const Transform& transform, const Look& look) override;
  void glyphs(const GlyphQuad* quads, std::size_t count, const Transform& transform, const Look& look) override;
  float pixelScale() const override { return _scale; }
  Rect visibleArea() const override;
  void beginMask(bool inverted) override;
  void useMask() override;
  void endMask() override;
  void pushClip(const Rect& area, const Transform& transform) override;
  void popClip() override;
  void backdropEnds() override;
  void beginBehind() override;
  void endBehind() override;

 private:
  const Texture::Spot* spotOf(const std::shared_ptr<Texture>& texture);
  /// Makes the next quads be drawn with `look`. Most nodes look like the one before, so the result is kept in _inUse.
  void use(const Look& look);
  /// As use(), for a look that differs from the last one.
  void change(const Look& look);
  /// Makes room for a number of quads on this page that are drawn with the look in use. Returns their first corner.
  Corner* add(std::size_t quads, int page);
  void newStep(int page);
  void grow(std::size_t corners);
  /// Draws the part `source` of a texture.
  void addQuad(const Texture::Spot& spot, const Rect& source, const Rect& area, const Transform& transform,
               std::uint32_t color);
  void nineSlice(const Picture& picture, const Texture::Spot& spot, const Rect& area, const Transform& transform);
  /// Adds a step that draws nothing itself, such as the beginning of a mask.
  void addStep(Step::Kind kind, bool inverted = false);
  /// Adds a step that cuts by the innermost clip.
  void addClipStep();

  std::shared_ptr<Atlas> _atlas;
  float _scale = 1;
  SlowTextures _slowTextures = SlowTextures::PaintAtOnce;
  int _width = 0, _height = 0;
  std::unique_ptr<Corner[]> _corners;
  std::size_t _used = 0, _room = 0;
  // The corners of the last mesh, kept to use their memory again.
  std::vector<Corner> _meshed;
  std::vector<Step> _steps;
  std::vector<Look> _looks;
  struct Area {
    int left, bottom, right, top;
  };
  Area innermostClip() const;
  std::vector<Area> _clips;
  int _masks = 0;
  bool _stepOpen = false;
  // The value of _backdrop and _behind when there is no such step.
  static constexpr std::size_t kNowhere = static_cast<std::size_t>(-1);
  // The step after the last one of the backdrop; kNowhere when the backdrop lies inside a clip or mask.
  std::size_t _backdrop = 0;
  // The first step that endBehind() moves behind the others; kNowhere to leave them where they are.
  std::size_t _behind = kNowhere;

  struct InUse {
    Look look;
    bool known = false;
    // See Step::look.
    int index = -1;
    Blend blend = Blend::Normal;
    std::uint32_t color = 0xFFFFFFFF;
  } _inUse;
  // The last shared page that was drawn from. Shapes without a texture take their white from it.
  int _sharedPage = 0;
};

}  // namespace qel
