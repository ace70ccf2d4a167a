/*
 * Turns timestamps and durations into localized text by cutting them into whole minutes, hours and
 * days, and choosing a string key by size.
 */
#include "qel/gameplay/common/TimeAgo.h"

#include <cmath>

#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

std::string timeAgo(World& world, std::int64_t timestamp) {
  // Integer division drops started minutes, and a timestamp ahead of the server's clock gives zero
  // or less, which ends up as "just now".
  const std::int64_t minutes = (world.get<TimeUtil>().now() - timestamp) / 60;
  const Strings& strings = world.strings();
  if (minutes <= 5) return strings.get("Time_Just_Now");
  if (minutes < 60) return strings.get("Arean_Text105", Value::map({{"minute", minutes}}));
  if (minutes < 60 * 24)
    return strings.get(minutes % 60 ? "Arean_Text125" : "Arean_Text104",
                       Value::map({{"hour", minutes / 60}, {"minute", minutes % 60}}));
  return strings.get("Arean_Text106", Value::map({{"day", minutes / 60 / 24}}));
}

std::string timeSpan(World& world, double seconds) {
  // Rounds up, so a remaining wait is never shown too short: 61 seconds give 2 minutes, and 3541
  // seconds give 60, which is written as 1 whole hour.
  const auto minutes = static_cast<std::int64_t>(std::ceil(seconds / 60));
  return world.strings().get(minutes < 60   ? "Item_Minutes"
                             : minutes % 60 ? "Item_Hours"
                                            : "Item_WholeHours",
                             Value::map({{"hours", minutes / 60}, {"minutes", minutes % 60}}));
}

std::string timeUntilHeld(World& world, std::string_view itemId, std::int64_t amount) {
  const double seconds = world.get<Bag>().secondsUntil(itemId, amount);
  return seconds > 0 ? timeSpan(world, seconds) : std::string();
}

}  // namespace qel
