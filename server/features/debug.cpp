#include "protocol/debug.h"

#include <algorithm>

#include "legs/TimeUtil.h"
#include "server/core/DebugClock.h"
#include "server/core/Timing.h"
#include "server/features/debug/DebugOperations.h"

namespace qel::features {

namespace {

/// Sets everybody's clock to "time", in seconds since 1970; 0 means the real time. With "changeType" 1 the clock moves
/// on by that many seconds instead.
std::string moveClock(Server& server, const Value& values) {
  // The years 2000 and 2100.
  constexpr std::int64_t kFirst = 946'684'800, kLast = 4'102'444'800;
  const auto& time = server.world().get<TimeUtil>();
  const std::int64_t real = server.world().clock().wallMillis() / 1000;
  const std::int64_t typed = std::clamp(values["time"].integer(), -kLast, kLast);
  const std::int64_t wanted = values["changeType"].integer() == 1 ? time.now() + typed : typed == 0 ? real : typed;
  server.get<DebugClock>().setOffset((std::clamp(wanted, kFirst, kLast) - real) * 1000);
  return time.remoteDate("%Y-%m-%d %H:%M:%S", time.now());
}

}  // namespace

void debug(Server& server) {
  auto& operations = server.get<DebugOperations>();
  server.handle(protocol::debug::kDebugOperation, [&](Request request) { return operations.run(request); });
  operations.add(451, [&server](PlayerData&, const Value& values) { return moveClock(server, values); });
  operations.add(453, [&server](PlayerData& player, const Value&) -> std::string {
    resetAll(server, player);
    server.get<DebugClock>().beginDay(player);
    return {};
  });
}

}  // namespace qel::features
