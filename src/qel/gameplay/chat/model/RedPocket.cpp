#include "qel/gameplay/chat/model/RedPocket.h"

#include <algorithm>

namespace qel {

int RedPocket::getLeftOpenTimes() const {
  // A closed red pocket ends early: with a total of 10 and 4 receivers it gives 0, not 6.
  if (_params["closed"].present()) return 0;
  return std::max(_params["total"].asInt() - static_cast<int>(getReceivers().size()), 0);
}

const Value& RedPocket::getSelfReward(std::string_view roleId) const {
  // Static, so that the returned reference stays valid after the call.
  static const Value kNothing;
  for (const Value& receiver : getReceivers().items())
    if (receiver["rid"].view() == roleId) return receiver["rewards"];
  return kNothing;
}

}  // namespace qel
