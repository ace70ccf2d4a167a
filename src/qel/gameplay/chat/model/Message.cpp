/*
 * Copies a record into the message; the room type comes from the caller instead. Syncing again
 * updates the same object.
 */
#include "qel/gameplay/chat/model/Message.h"

#include "common/Fields.h"

namespace qel {

void Message::sync(const Value& record, int roomType) {
  _roomType = roomType;
  fields::Reader take{record};
  take("id", _id);
  take("type", _type);
  take("channelIds", _channelIds);
  take("sender", _sender);
  take("time", _time);
  take("content", _content);
  take("params", _params);
  take("battleStatus", _battleStatus);
}

}  // namespace qel
