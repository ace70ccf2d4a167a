#pragma once

#include <string>
#include <string_view>

#include "common/Number.h"
#include "legs/TimeUtil.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

/// Warnings that the player does not want to see again today, by their keys.
inline bool isSilentToday(Client& client, std::string_view key) {
  const auto& time = client.world().get<TimeUtil>();
  return time.isSameDay(client.get<CustomDataSystem>().getValue(PrefixType::kGlobal, key).integer(), time.now());
}
inline void silenceToday(Client& client, std::string_view key) {
  client.get<CustomDataSystem>().setValue(PrefixType::kGlobal, key, client.world().get<TimeUtil>().now());
}

/// What the player was shown on this device today, by its key: entrances, posters, offers.
inline bool hasSeenToday(Client& client, std::string_view key) {
  const auto& time = client.world().get<TimeUtil>();
  const auto last = parseNumber(notesOf(client).text(key));
  return last && time.isSameDay(Value(*last).integer(), time.now());
}
inline void markSeenToday(Client& client, std::string_view key) {
  notesOf(client).set(key, std::to_string(client.world().get<TimeUtil>().now()));
}

}  // namespace qel
