#pragma once

#include <cstdint>
#include <set>
#include <string>

#include "common/Value.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// The player's duels by invitation: how many are left today, and the player's invitation that waits. Also counts the
/// invitations of others that the player has not seen.
class DateBattle {
 public:
  void sync(const Value& data);

  int getRemainBattleTimes() const { return _times; }
  int getMaxBattleTimes() const { return _maxTimes; }
  /// The message of the player's invitation that waits; 0 for none.
  std::int64_t getMessageId() const { return _messageId; }
  /// When the player's invitation was sent, in server seconds.
  std::int64_t getDateSendTime() const { return _sendTime; }
  const Amount& getCostData() const { return _cost; }
  /// The reward for one of today's duels, counted from 1: 0 none yet, 1 the winner's, 2 the loser's.
  int getRewardRecords(int index) const;
  /// Invitations that the player has not looked at.
  int getHomeDateBattleMapCount() const { return static_cast<int>(_new.size()); }
  void clearHomeDateBattleMap() { _new.clear(); }
  /// Marks the invitation in a message as new, or as seen.
  void setNew(std::int64_t message, bool isNew) {
    if (isNew)
      _new.insert(message);
    else
      _new.erase(message);
  }

 private:
  int _times = 0, _maxTimes = 0;
  std::int64_t _messageId = 0, _sendTime = 0;
  Amount _cost;
  Value _rewards;
  // The messages with invitations that the player has not seen.
  std::set<std::int64_t> _new;
};

}  // namespace qel
