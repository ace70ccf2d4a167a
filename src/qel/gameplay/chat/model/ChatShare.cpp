/*
 * Keeps share counts by message type, with the number as text: type 3 is found under "3".
 */
#include "qel/gameplay/chat/model/ChatShare.h"

#include "common/Fields.h"

namespace qel {

void ChatShare::sync(const Value& data) {
  // A type that `data` leaves out keeps its counts.
  for (const auto& [type, times] : data.members()) fields::read(times, _times[std::string(type)]);
}

const ChatShare::Times* ChatShare::getShareData(int messageType) const {
  const auto found = _times.find(std::to_string(messageType));
  return found == _times.end() ? nullptr : &found->second;
}

}  // namespace qel
