/*
 * Limits the fights at a point by two counters from the server, used fights and bought resets,
 * which sync replaces only when the data names them.
 */
#include "qel/gameplay/stage/model/EliteStagePoint.h"

#include "config/ConfigReader.h"
#include "legs/ResetRow.h"

namespace qel {

int EliteStagePoint::getChallengeTimes() const {
  const double daily = _world.config().row<ResetRow>("EliteStage_FreeTimes").resetValue();
  // Never below 0: with 3 daily fights and 5 used, 3 - 5 = -2 becomes 0.
  return std::max(0, static_cast<int>(daily) - _usedTimes);
}

const Value& EliteStagePoint::getResetPrice() const {
  // The number of resets is the position in the price list, so after 2 purchases position 2 holds
  // the third price.
  return _world.config().constant("BuyEliteTimes_Cost").at(static_cast<std::size_t>(_resetTimes));
}

bool EliteStagePoint::canWipeOnce() const {
  return isPass() && getStarCount() >= _world.config().constant("Stage_Sweep_Stars").number() &&
         getChallengeTimes() > 0;
}

void EliteStagePoint::sync(const Value& data) {
  BaseStagePoint::sync(data);
  if (data.has("times")) _usedTimes = data["times"].asInt();
  if (data.has("resetTimes")) _resetTimes = data["resetTimes"].asInt();
}

}  // namespace qel
