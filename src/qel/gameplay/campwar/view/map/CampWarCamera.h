#pragma once

#include <functional>

#include "engine/Geometry.h"

namespace qel {

class Node;
struct CampWarMapContext;

/// Decides which part of the hall's picture is on the screen, and how large. Whatever it looks at, the corners of the
/// screen stay within the diamond that the picture is.
class CampWarCamera {
 public:
  /// `content` holds the picture; its parent is the screen.
  CampWarCamera(const CampWarMapContext& context, Node& content) : _context(context), _content(content) {}

  float scale() const;
  /// The pixel of the picture in the middle of the screen.
  Vec2 eye() const;
  void lookAtByPixel(Vec2 point);
  /// Zooms out until more than the hall is visible.
  void addInnerScale();
  /// Zooms, with the middle of the hall in the middle of the screen.
  void changeInnerScale(float scale, float seconds = 0);
  /// Zooms around a point of the screen, which stays where it is.
  void changeInnerScaleByWorldPos(Vec2 worldPos, float scale);
  /// Moves to the seats beside the player's home.
  void lookAtLeftBottom(std::function<void()> callback = {});
  /// Moves to a point of the picture and to another scale at the same time.
  void moveTo(Vec2 eye, float scale, float seconds, std::function<void()> callback = {});

  static constexpr float kMoveTime = 0.3f;

 private:
  Size screen() const;
  Vec2 clamp(Vec2 eye, float scale) const;

  const CampWarMapContext& _context;
  Node& _content;
};

}  // namespace qel
