/*
 * Moves a row or column of equal sprites by one shared offset, _moved, and cuts them off at the
 * widget's edges. update() changes the offset and placeCopies() derives all positions from it, so
 * no sprite has to be moved from one end to the other. The children must be the copies and nothing
 * else.
 */
#include "qel/base/widgets/LoopWidget.h"

#include <cmath>

#include "engine/Renderer.h"
#include "engine/widgets/Sprite.h"

namespace qel {

namespace {

bool isAcross(LoopDir direction) { return direction == LoopDir::kLeft || direction == LoopDir::kRight; }
bool isForward(LoopDir direction) { return direction == LoopDir::kRight || direction == LoopDir::kUp; }

}  // namespace

LoopWidget::LoopWidget(const Config& config) : _config(config) {
  setAnchor({0, 0}).setSize(config.size);
  setTouchable(false);
  // Without a positive interval there are no copies, and update() stops early too, so nothing
  // divides by zero.
  if (config.interval <= 0) return;
  // One copy more than fit, and one for the gap that the first leaves.
  const float length = isAcross(config.loopDir) ? config.size.width : config.size.height;
  // A width of 960 with an interval of 400 gives 3 + 2 = 5 copies.
  const int copies = static_cast<int>(std::ceil(length / config.interval)) + 2;
  for (int i = 0; i < copies; ++i) make<Sprite>(config.res).setAnchor({0, 0});
  placeCopies();
}

void LoopWidget::reverse() {
  switch (_config.loopDir) {
    case LoopDir::kLeft:
      _config.loopDir = LoopDir::kRight;
      break;
    case LoopDir::kRight:
      _config.loopDir = LoopDir::kLeft;
      break;
    case LoopDir::kUp:
      _config.loopDir = LoopDir::kDown;
      break;
    case LoopDir::kDown:
      _config.loopDir = LoopDir::kUp;
      break;
  }
}

void LoopWidget::update(float seconds) {
  if (!_playing || _config.interval <= 0) return;
  const float way = seconds * _config.speed * (isForward(_config.loopDir) ? 1 : -1);
  _moved = std::fmod(_moved + way, _config.interval);
  placeCopies();
}

void LoopWidget::placeCopies() {
  const bool across = isAcross(_config.loopDir);
  // The first copy begins outside the window, wherever startPos lies.
  float at = std::fmod((across ? _config.startPos.x : _config.startPos.y) + _moved, _config.interval);
  // fmod keeps the sign, so `at` may lie on either side of 0. With an interval of 100, a start of
  // 30 and 90 moved, 120 becomes 20 and then -80.
  if (at > 0) at -= _config.interval;
  for (const auto& copy : children()) {
    copy->setPosition(across ? Vec2{at, _config.startPos.y} : Vec2{_config.startPos.x, at});
    at += _config.interval;
  }
}

void LoopWidget::drawTree(Renderer& renderer, const Transform& world, const Look& look) {
  renderer.pushClip({0, 0, size().width, size().height}, world);
  Node::drawTree(renderer, world, look);
  renderer.popClip();
}

}  // namespace qel
