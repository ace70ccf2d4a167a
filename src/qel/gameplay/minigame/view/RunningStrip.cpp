/*
 * Scrolls two pictures in turn by keeping one offset and wrapping it at twice their width.
 */
#include "qel/gameplay/minigame/view/RunningStrip.h"

#include <cmath>

namespace qel {

RunningStrip::RunningStrip(Node& panel, bool mirrored)
    : _first(*panel.children().front()), _second(panel.add(_first.clone())), _start(_first.position()) {
  if (mirrored) _second.setScale(Vec2{-1, 1});
  run(0);
}

void RunningStrip::run(float distance) {
  // The pictures overlap, because otherwise their light edges would show.
  constexpr float kOverlap = 3;
  const float width = _first.size().width - kOverlap;
  // With a width of 1000, an offset of 300 puts the pictures at 300 and -700, and 1200 puts them
  // at -800 and 200.
  _offset = std::fmod(_offset + distance, 2 * width);
  if (_offset < 0) _offset += 2 * width;
  _first.setPosition(_start.x + (_offset < width ? _offset : _offset - 2 * width), _start.y);
  _second.setPosition(_start.x + _offset - width, _start.y);
}

}  // namespace qel
