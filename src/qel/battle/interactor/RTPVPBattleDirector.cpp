#include "qel/battle/interactor/RTPVPBattleDirector.h"

#include <algorithm>

#include "qel/battle/core/BattleRules.h"

namespace qel {

namespace {

// A client that is more frames behind than this plays at double speed.
constexpr int kFasterFrom = 4;
// When two waits begin within so many frames, the connection is uneven, and two frames are kept in store.
constexpr int kFrequentWaits = 3 * rules::kFramesPerSecond;

}  // namespace

void RTPVPBattleDirector::update(double seconds) {
  const int behind = _feed->lastKnownFrame() - _simulator.frame();
  if (isOver() || behind > kFarBehind) return;
  if (_isWaiting && behind <= _framesToWaitFor && !_feed->isOver()) return;
  _isWaiting = false;
  _framesDue += seconds * rules::kFramesPerSecond * (behind > kFasterFrom ? 2 : 1);
  for (; _framesDue >= 1 && !isOver() && _simulator.frame() < _feed->lastKnownFrame(); _framesDue -= 1) playNext();
  if (isOver() || _simulator.frame() < _feed->lastKnownFrame()) return;
  if (_feed->isOver()) return endBattle();
  // The next frame is not late yet.
  if (_framesDue < 1) return;
  _framesDue = 0;
  _isWaiting = true;
  _framesToWaitFor = _simulator.frame() - _lastWait < kFrequentWaits ? 2 : 1;
  _lastWait = _simulator.frame();
}

void RTPVPBattleDirector::displayToTheEnd() {
  while (!isOver() && _simulator.frame() < _feed->lastKnownFrame()) playNext();
  if (!isOver() && _feed->isOver()) endBattle();
}

void RTPVPBattleDirector::playNext() {
  const auto& inputs = _feed->inputs();
  for (; _nextInput < inputs.size() && inputs[_nextInput].frame <= _simulator.frame(); ++_nextInput)
    _simulator.input(inputs[_nextInput].input);
  playFrame();
}

/// Ends a battle that a player has left: the server ends it between two frames, so no further frame will come.
void RTPVPBattleDirector::endBattle() {
  const auto& inputs = _feed->inputs();
  for (; _nextInput < inputs.size(); ++_nextInput) _simulator.input(inputs[_nextInput].input);
  framePlayed(frame() + 1);
}

}  // namespace qel
