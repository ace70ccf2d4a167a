#include "qel/gameplay/common/TimeAgo.h"

#include "config/Strings.h"
#include "legs/TimeUtil.h"

namespace qel {

std::string timeAgo(World& world, std::int64_t timestamp) {
  const std::int64_t minutes = (world.get<TimeUtil>().now() - timestamp) / 60;
  const Strings& strings = world.strings();
  if (minutes <= 5) return strings.get("Time_Just_Now");
  if (minutes < 60) return strings.get("Arean_Text105", Value::map({{"minute", minutes}}));
  if (minutes < 60 * 24)
    return strings.get(minutes % 60 ? "Arean_Text125" : "Arean_Text104",
                       Value::map({{"hour", minutes / 60}, {"minute", minutes % 60}}));
  return strings.get("Arean_Text106", Value::map({{"day", minutes / 60 / 24}}));
}

}  // namespace qel
