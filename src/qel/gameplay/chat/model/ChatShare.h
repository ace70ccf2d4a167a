#pragma once

#include <map>
#include <string>

#include "common/Fields.h"
#include "common/Value.h"

namespace qel {

/// How often the player may still share heroes, teams, souls and fights today, each counted by itself.
class ChatShare {
 public:
  struct Times {
    int times = 0, maxTimes = 0;
    int getRemainTimes() const { return times; }
    int getMaxTimes() const { return maxTimes; }
    FIELDS(times, maxTimes)
  };
  void sync(const Value& data);
  /// Null for what can't be shown.
  const Times* getShareData(int messageType) const;

 private:
  std::map<std::string, Times> _times;
};

}  // namespace qel
