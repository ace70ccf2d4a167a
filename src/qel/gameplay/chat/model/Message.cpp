#include "qel/gameplay/chat/model/Message.h"

#include <algorithm>

#include "common/Fields.h"

namespace qel {

void Message::sync(const Value& record, int roomType) {
  _roomType = roomType;
  fields::Reader take{record};
  take("id", _id), take("type", _type), take("channelIds", _channelIds), take("sender", _sender), take("time", _time);
  take("content", _content), take("params", _params), take("battleStatus", _battleStatus);
}

int RedPocket::getLeftOpenTimes() const {
  if (_params["closed"].present()) return 0;
  return std::max(static_cast<int>(_params["total"].integer()) - static_cast<int>(getReceivers().size()), 0);
}

const Value& RedPocket::getSelfReward(std::string_view roleId) const {
  static const Value kNothing;
  for (const Value& receiver : getReceivers().items())
    if (receiver["rid"].view() == roleId) return receiver["rewards"];
  return kNothing;
}

}  // namespace qel
