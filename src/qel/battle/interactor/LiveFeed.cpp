#include "qel/battle/interactor/LiveFeed.h"

#include <algorithm>

#include "common/Number.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/Unit.h"

namespace qel {

bool LiveFeed::syncFrameEvent(LiveFrames frames) {
  if (frames.from > _known) {
    _early.push_back(std::move(frames));
    return false;
  }
  take(frames);
  for (const LiveFrames& early : std::exchange(_early, {})) {
    if (early.from > _known)
      _early.push_back(early);
    else
      take(early);
  }
  return _early.empty();
}

void LiveFeed::take(const LiveFrames& frames) {
  _lead = frames.lead;
  _loose = frames.loose;
  _refusals.insert(_refusals.end(), frames.no.begin(), frames.no.end());
  if (_over || (frames.to <= _known && !frames.over)) return;
  for (const RecordedInput& one : frames.in)
    if (one.frame >= _known) _inputs.push_back(one);
  _known = std::max(_known, frames.to);
  _over = frames.over;
}

bool LiveFeed::isLoose(std::string_view rid) const { return std::ranges::find(_loose, rid) != _loose.end(); }

double checkOf(const BattleSimulator& battle) {
  // Of the battle's generator.
  constexpr double kStates = 65536;
  double health = 0;
  for (const auto& unit : battle.battle().allUnits()) health += unit->health.hp;
  return static_cast<double>(battle.battle().random.getRandomseed()) + kStates * floorFixed(health);
}

}  // namespace qel
