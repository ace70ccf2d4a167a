#include "qel/battle/interactor/BattleDirector.h"

#include <algorithm>

#include "qel/battle/core/BattleRules.h"

namespace qel {

namespace {

// In one call
constexpr int kMostFrames = 8;

}  // namespace

bool BattleDirector::isOver() const {
  // The frame in which a battle ends counts, too.
  return _simulator ? _simulator->result().has_value() : _frame > _records.totalFrames();
}

double BattleDirector::time() const { return (_frame + std::min(_framesDue, 1.0)) / rules::kFramesPerSecond; }

void BattleDirector::update(double seconds) {
  if (_paused || isOver()) return;
  _framesDue = std::min<double>(kMostFrames, _framesDue + seconds * _speed * rules::kFramesPerSecond);
  for (; _framesDue >= 1 && !_paused && !isOver(); _framesDue -= 1) playFrame();
  // Whoever stops it in the middle goes on from there: the rest is not made up for.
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
