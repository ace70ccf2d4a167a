#include "qel/gameplay/campwar/view/map/CampWarCamera.h"

#include <cmath>
#include <vector>

#include "engine/Action.h"
#include "engine/Node.h"
#include "qel/gameplay/campwar/view/map/CampWarMapContext.h"

namespace qel {
namespace {

// The tag of the action that moves the hall.
constexpr int kMove = 1001;
// The scale of the hall when the screen opens.
constexpr float kInitScale = 0.5f / 0.7f;

}  // namespace

Size CampWarCamera::screen() const { return _content.parent()->size(); }
float CampWarCamera::scale() const { return _content.scale().x; }
Vec2 CampWarCamera::eye() const {
  const Size size = screen();
  return (Vec2{size.width / 2, size.height / 2} - _content.position()) * (1 / scale());
}

/// Moves a point that is to be in the middle of the screen, so that no corner of the screen leaves the diamond of the
/// picture.
Vec2 CampWarCamera::clamp(Vec2 eye, float scale) const {
  const float halfWidth = _context.mapSize.width * scale / 2, halfHeight = _context.mapSize.height * scale / 2;
  const Vec2 corner{screen().width / 2, screen().height / 2};
  Vec2 at = eye * scale - Vec2{halfWidth, halfHeight};
  // Stretched in its height, the diamond is a square. In it each corner that lies outside is moved back straight across
  // the edge.
  const float stretch = halfWidth / halfHeight;
  // The screen is larger than the diamond, so the hall's middle is shown.
  if (corner.x + corner.y * stretch > halfWidth) return {halfWidth, halfHeight};
  for (const Vec2 side : {Vec2{-1, 1}, Vec2{-1, -1}, Vec2{1, 1}, Vec2{1, -1}}) {
    const float out = side.x * (at.x + side.x * corner.x) + side.y * (at.y + side.y * corner.y) * stretch - halfWidth;
    if (out > 0) at = at - Vec2{side.x * out / 2, side.y * out / 2 / stretch};
  }
  return at + Vec2{halfWidth, halfHeight};
}

void CampWarCamera::moveTo(Vec2 eye, float scale, float seconds, std::function<void()> callback) {
  const Vec2 to = Vec2{screen().width / 2, screen().height / 2} - clamp(eye, scale);
  _content.stopActionsByTag(kMove);
  if (seconds <= 0) {
    _content.setScale(scale).setPosition(to);
    if (callback) callback();
    return;
  }
  std::vector<Action> steps;
  steps.push_back(together({scaleTo(seconds, scale), qel::moveTo(seconds, to)}));
  if (callback) steps.push_back(call(std::move(callback)));
  _content.run(sequence(std::move(steps)).tagWith(kMove));
}

void CampWarCamera::lookAtByPixel(Vec2 point) { moveTo(point, scale(), 0); }

void CampWarCamera::addInnerScale() { changeInnerScale(kInitScale); }
void CampWarCamera::changeInnerScale(float scale, float seconds) {
  moveTo({_context.mapSize.width / 2, _context.mapSize.height / 2}, scale, seconds);
}

void CampWarCamera::changeInnerScaleByWorldPos(Vec2 worldPos, float scale) {
  const Vec2 held = _content.fromWorld(worldPos);
  const Vec2 fromMiddle = _content.parent()->fromWorld(worldPos) - Vec2{screen().width / 2, screen().height / 2};
  moveTo(held - fromMiddle * (1 / scale), scale, 0);
}

void CampWarCamera::lookAtLeftBottom(std::function<void()> callback) {
  // The column beside the player's home.
  const float column = _context.dimension() == 7 ? 5 : 8;
  moveTo(_context.getPixelByLogic(column, 2), 1, kMoveTime, std::move(callback));
}

}  // namespace qel
