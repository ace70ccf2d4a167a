#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

#include "engine/Geometry.h"
#include "engine/Picture.h"

namespace qel {

/// Erase takes away what is below; Invert turns it into its negative where white is drawn.
enum class Blend : std::uint32_t { Normal, Add, Multiply, Screen, Erase, Invert };

/// How a node is drawn: its own colours, grey and blending, combined with those of all its parents.
struct Look {
  ColorTransform colors;
  // How grey the node is, from 0 to 1: 1 is without any colour.
  float gray = 0;
  Blend blend = Blend::Normal;
};

struct Vertex {
  // In the space that the `transform` of mesh() leads from.
  Vec2 at;
  // In the units of Picture::area.
  Vec2 texture;
  Color color;
};

/// One letter of a text: a whole texture, drawn between two colours.
struct GlyphQuad {
  const Texture* texture;
  Rect area;
  Color top, bottom;
};

/// Collects triangles and draws them in few calls. Nodes use it inside draw(); nothing else does.
class Renderer {
 public:
  virtual ~Renderer() = default;

  virtual void picture(const Picture& picture, const Rect& area, const Transform& transform, const Look& look) = 0;
  /// Triangles: every three indexes make one. Without a texture the colours alone count.
  virtual void mesh(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices,
                    std::span<const std::uint16_t> indexes, const Transform& transform, const Look& look) = 0;

  /// The letters of a text, in fewer steps than one picture each.
  virtual void glyphs(const GlyphQuad* quads, std::size_t count, const Transform& transform, const Look& look) = 0;

  /// How many pixels of the screen make one design pixel.
  virtual float pixelScale() const = 0;
  /// The part of the screen, in design pixels, outside which nothing shows that is drawn now.
  virtual Rect visibleArea() const = 0;

  /// What is drawn between beginMask and useMask becomes a mask. It cuts what is drawn between useMask and endMask; an
  /// inverted one cuts away what lies inside. Masks nest.
  virtual void beginMask(bool inverted) = 0;
  virtual void useMask() = 0;
  virtual void endMask() = 0;
  /// A rectangle that cuts until popClip, cheaper than a mask. Clips nest; a turned rectangle cuts by its bounds.
  virtual void pushClip(const Rect& area, const Transform& transform) = 0;
  virtual void popClip() = 0;

  /// backdropEnds() marks the end of a backdrop: scenery, or the shade of a popup. What is later drawn between
  /// beginBehind and endBehind goes directly in front of that backdrop and behind all else. Threads are drawn so,
  /// because they must not cross the papers above.
  virtual void backdropEnds() = 0;
  virtual void beginBehind() = 0;
  virtual void endBehind() = 0;
};

}  // namespace qel
