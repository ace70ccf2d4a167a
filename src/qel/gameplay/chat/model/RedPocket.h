#pragma once

#include <string_view>

#include "qel/gameplay/chat/model/Message.h"

namespace qel {

/// What the message of a red pocket tells: who has sent it, who has opened it, and what each of them got.
class RedPocket {
 public:
  explicit RedPocket(const Message& message) : _params(message.getParams()) {}

  /// How many players can still open the red pocket.
  int getLeftOpenTimes() const;
  /// Null while the player has not opened it.
  const Value& getSelfReward(std::string_view roleId) const;
  /// {nickname, headImg, headFrame, clubName}
  const Value& getSenderInfo() const { return _params["senderInfo"]; }
  /// [{rid, nickname, rewards, time (ms)}], in the order in which players have opened it.
  const Value& getReceivers() const { return _params["opened"]; }
  /// The number of the player who got most, from 1, among the receivers; 0 while nobody has opened the red pocket.
  int getBestIndex() const { return _params["bestIndex"].asInt(); }

 private:
  const Value& _params;
};

}  // namespace qel
