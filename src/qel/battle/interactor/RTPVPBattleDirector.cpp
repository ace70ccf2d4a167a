#include "qel/battle/interactor/RTPVPBattleDirector.h"

#include <algorithm>

#include "qel/battle/core/BattleRules.h"

namespace qel {

namespace {

// From here on it plays at double speed.
constexpr int kBehind = 4;
// A line that runs dry twice within this time.
constexpr int kUneven = 3 * rules::kFramesPerSecond;

}  // namespace

void RTPVPBattleDirector::update(double seconds) {
  const int behind = _feed->known() - _simulator.frame();
  if (isOver() || behind > kFarBehind) return;
  if (_dry && behind <= _store && !_feed->isOver()) return;
  _dry = false;
  _due += seconds * rules::kFramesPerSecond * (behind > kBehind ? 2 : 1);
  for (; _due >= 1 && !isOver() && _simulator.frame() < _feed->known(); _due -= 1) playNext();
  if (isOver() || _simulator.frame() < _feed->known()) return;
  if (_feed->isOver()) return end();
  // The next frame is not late yet.
  if (_due < 1) return;
  _due = 0;
  _dry = true;
  _store = _simulator.frame() - _lastDry < kUneven ? 2 : 1;
  _lastDry = _simulator.frame();
}

void RTPVPBattleDirector::displayToTheEnd() {
  while (!isOver() && _simulator.frame() < _feed->known()) playNext();
  if (!isOver() && _feed->isOver()) end();
}

void RTPVPBattleDirector::playNext() {
  const auto& inputs = _feed->inputs();
  for (; _next < inputs.size() && inputs[_next].frame <= _simulator.frame(); ++_next)
    _simulator.input(inputs[_next].input);
  playFrame();
}

/// Somebody left between two frames: that ends a battle without another one.
void RTPVPBattleDirector::end() {
  const auto& inputs = _feed->inputs();
  for (; _next < inputs.size(); ++_next) _simulator.input(inputs[_next].input);
  framePlayed(frame() + 1);
}

}  // namespace qel
