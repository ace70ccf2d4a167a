#pragma once

#include <string>
#include <string_view>

#include "legs/TimeUtil.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

/// Whether the player has chosen not to see the warning with this key again today. silenceToday notes that choice.
inline bool isSilentToday(Client& client, std::string_view key) {
  const auto& time = client.world().get<TimeUtil>();
  return time.isSameDay(client.get<CustomDataSystem>().getValue(PrefixType::kGlobal, key).integer(), time.now());
}
inline void silenceToday(Client& client, std::string_view key) {
  client.get<CustomDataSystem>().setValue(PrefixType::kGlobal, key, client.world().get<TimeUtil>().now());
}

/// Whether the player has seen the thing with this key (an entrance, a popup, an offer) on this device today.
/// markSeenToday notes that.
inline bool hasSeenToday(Client& client, std::string_view key) {
  const auto& time = client.world().get<TimeUtil>();
  return time.isSameDay(notesOf(client).integer(key), time.now());
}
inline void markSeenToday(Client& client, std::string_view key) {
  notesOf(client).set(key, client.world().get<TimeUtil>().now());
}

}  // namespace qel
