/*
 * Turns each record into one log line: its kind, then its content as JSON.
 */
#include "qel/base/StatisticSystem.h"

#include "common/Json.h"
#include "common/Log.h"

namespace qel {

void StatisticSystem::send(std::string_view point, std::string_view type) const {
  record(LogType::kClient, Value::map({{"type", type}, {"point", point}}));
}

void StatisticSystem::record(LogType kind, const Value& content) const {
  // Must keep the order of LogType, whose value is the index: kViewStay is 2, so "view".
  constexpr const char* kKinds[] = {"update", "client", "view", "rtpvp"};
  Log("statistics").info("{} {}", kKinds[static_cast<int>(kind)], writeJson(content));
}

}  // namespace qel
