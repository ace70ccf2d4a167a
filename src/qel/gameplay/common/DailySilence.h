#pragma once

#include <string_view>

#include "legs/TimeUtil.h"
#include "qel/base/CustomDataSystem.h"

namespace qel {

/// Warnings that the player does not want to see again today, by their keys.
inline bool isSilentToday(Client& client, std::string_view key) {
  const auto& time = client.world().get<TimeUtil>();
  return time.isSameDay(client.get<CustomDataSystem>().getValue(PrefixType::kGlobal, key).integer(), time.now());
}
inline void silenceToday(Client& client, std::string_view key) {
  client.get<CustomDataSystem>().setValue(PrefixType::kGlobal, key, client.world().get<TimeUtil>().now());
}

}  // namespace qel
