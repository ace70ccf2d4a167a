#include "qel/battle/interactor/BattleDirector.h"

#include <algorithm>

#include "qel/battle/core/BattleRules.h"

namespace qel {

namespace {

// The most frames that one update() plays.
constexpr int kMostFrames = 8;

}  // namespace

bool BattleDirector::isOver() const {
  // A recorded battle is over once the frame of its last event has been played.
  return _simulator ? _simulator->result().has_value() : _frame > _records.totalFrames();
}

double BattleDirector::time() const { return (_frame + std::min(_framesDue, 1.0)) / rules::kFramesPerSecond; }

void BattleDirector::update(double seconds) {
  if (_paused || isOver()) return;
  _framesDue = std::min<double>(kMostFrames, _framesDue + seconds * _speed * rules::kFramesPerSecond);
  for (; _framesDue >= 1 && !_paused && !isOver(); _framesDue -= 1) playFrame();
  // When a listener of framePlayed pauses the battle, the frames that were still due are dropped.
  if (_paused) _framesDue = std::min(_framesDue, 1.0);
}

void BattleDirector::skip() {
  while (!isOver()) playFrame();
}

void BattleDirector::playFrame() {
  if (_simulator) _simulator->step();
  ++_frame;
  framePlayed(_frame);
}

}  // namespace qel
