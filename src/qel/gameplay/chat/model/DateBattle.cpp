/*
 * Fills the duel state from a record and leaves the set of unseen invitations alone. Rewards are
 * looked up by text key: index 2 reads "2".
 */
#include "qel/gameplay/chat/model/DateBattle.h"

#include "common/Fields.h"

namespace qel {

void DateBattle::sync(const Value& data) {
  fields::Reader take{data};
  take("times", _times);
  take("maxTimes", _maxTimes);
  take("messageId", _messageId);
  take("sendTime", _sendTime);
  take("cost", _cost);
  take("rewards", _rewards);
}

int DateBattle::getRewardRecords(int index) const { return _rewards[std::to_string(index)].asInt(); }

}  // namespace qel
