#pragma once

#include <string_view>

#include "qel/gameplay/chat/model/Message.h"

namespace qel {

/// What a red pocket's message tells: who gave it, who reached in, and what each found.
class RedPocket {
 public:
  explicit RedPocket(const Message& message) : _params(message.getParams()) {}

  int getLeftOpenTimes() const;
  /// Null while the player has not opened it.
  const Value& getSelfReward(std::string_view roleId) const;
  /// {nickname, headImg, headFrame, clubName}
  const Value& getSenderInfo() const { return _params["senderInfo"]; }
  /// [{rid, nickname, rewards, time (ms)}], in the order in which they came.
  const Value& getReceivers() const { return _params["opened"]; }
  /// The luckiest one's place among them, from 1; 0 before the first.
  int getBestIndex() const { return _params["bestIndex"].asInt(); }

 private:
  const Value& _params;
};

}  // namespace qel
