/*
 * Joins the server's messages into one run of frames and inputs without gaps, and condenses a
 * battle's state into a number. A message that begins beyond the last known frame waits in a list
 * until another one has closed the gap.
 */
#include "qel/battle/interactor/LiveFeed.h"

#include <algorithm>

#include "common/Number.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/Unit.h"

namespace qel {

bool LiveFeed::syncFrameEvent(LiveFrames frames) {
  if (frames.from > _lastKnownFrame) {
    _early.push_back(std::move(frames));
    return false;
  }
  take(frames);
  // The list is emptied first, so that messages which are still too early can go back into it
  // during the loop.
  for (const LiveFrames& early : std::exchange(_early, {})) {
    if (early.from > _lastKnownFrame)
      _early.push_back(early);
    else
      take(early);
  }
  return _early.empty();
}

void LiveFeed::take(const LiveFrames& frames) {
  _lead = frames.lead;
  _disconnected = frames.disconnected;
  _refusals.insert(_refusals.end(), frames.refusals.begin(), frames.refusals.end());
  if (_over || (frames.to <= _lastKnownFrame && !frames.over)) return;
  // Messages may overlap: with frame 10 known, one from 8 to 12 adds only its inputs from frame 10
  // on.
  for (const RecordedInput& one : frames.inputs)
    if (one.frame >= _lastKnownFrame) _inputs.push_back(one);
  _lastKnownFrame = std::max(_lastKnownFrame, frames.to);
  _over = frames.over;
}

bool LiveFeed::isDisconnected(std::string_view rid) const {
  return std::ranges::find(_disconnected, rid) != _disconnected.end();
}

double checksumOf(const BattleSimulator& battle) {
  // The number of states that the battle's random generator can have.
  constexpr double kStates = 65536;
  double health = 0;
  for (const auto& unit : battle.battle().allUnits()) health += unit->health.hp;
  return static_cast<double>(battle.battle().random.getRandomseed()) + kStates * floorFixed(health);
}

}  // namespace qel
