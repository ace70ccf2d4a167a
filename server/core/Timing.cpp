#include "server/core/Timing.h"

#include <algorithm>
#include <limits>
#include <memory>
#include <utility>
#include <vector>

#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"
#include "server/core/Lived.h"
#include "server/core/Server.h"

namespace qel {
namespace {

// A player's secret: when resets were checked, in server seconds.
constexpr const char* kChecked = "core.resets";

class Resets {
 public:
  explicit Resets(Server& server) : _server(server) {
    server.onEveryRequest([this](PlayerData& player) { check(player); });
    server.onPoll([this] {
      const std::int64_t latest = latestDue();
      if (std::exchange(_polled, latest) == latest) return;
      _server.forEverybody([this](PlayerData& player) { check(player); });
    });
  }
  void add(std::string rule, std::function<void(PlayerData&)> reset) {
    _resets.emplace_back(std::move(rule), std::move(reset));
  }
  void runAll(PlayerData& player) const {
    for (const auto& [rule, reset] : _resets) reset(player);
  }

 private:
  std::int64_t next(std::size_t reset, std::int64_t after) const {
    World& world = _server.world();
    const auto& row = world.config().row<ResetRow>(_resets[reset].first);
    return world.get<TimeUtil>().getNextRefreshTime(after, row.resetSystem);
  }

  /// A time since which no reset was due for anybody. Nearly always check() needs nothing else.
  std::int64_t latestDue() {
    const std::int64_t now = _server.world().get<TimeUtil>().now();
    if (now >= _latest && now < _next) return _latest;
    _next = std::numeric_limits<std::int64_t>::max();
    for (std::size_t i = 0; i < _resets.size(); ++i)
      if (const std::int64_t due = next(i, now); due != 0) _next = std::min(_next, due);
    return _latest = now;
  }

  /// Whether a reset is due for a player who was `checked` at these times. It isn't when the present day, week or month
  /// has had it already, even if the clock showed a later hour then.
  bool isDue(std::size_t reset, const Value& checked, std::int64_t now) const {
    const std::int64_t ends = next(reset, now);
    if (ends == 0) return false;
    const std::int64_t before = livedUpTo(checked, now, ends - now - 1);
    return before != 0 && before < now && next(reset, before) <= now;
  }

  void check(PlayerData& player) {
    const Value& checked = std::as_const(player).secret(kChecked);
    const std::int64_t last = lastLived(checked);
    if (last >= latestDue() && last <= _next) return;
    const std::int64_t now = _server.world().get<TimeUtil>().now();
    if (now < last && last - now < kClockCorrection) return;
    std::vector<std::size_t> due;
    for (std::size_t i = 0; i < _resets.size(); ++i)
      if (isDue(i, checked, now)) due.push_back(i);
    markLived(player.secret(kChecked), now);
    for (const std::size_t i : due) _resets[i].second(player);
  }

  std::vector<std::pair<std::string, std::function<void(PlayerData&)>>> _resets;
  Server& _server;
  // In server seconds: the last result of latestDue(), when the next reset is due, and the result that the last poll
  // saw.
  std::int64_t _latest = 0, _next = 0, _polled = 0;
};

}  // namespace

void resetBy(Server& server, std::string rule, std::function<void(PlayerData&)> reset) {
  server.get<Resets>().add(std::move(rule), std::move(reset));
}

void resetAll(Server& server, PlayerData& player) { server.get<Resets>().runAll(player); }

void resetBy(Server& server, std::string rule, std::string path) {
  resetBy(server, rule, [rule, path = std::move(path)](PlayerData& player) {
    const auto& row = player.world().config().row<ResetRow>(rule);
    if (!player.at(path).isNull()) player.set(path, row.resetValue());
  });
}

void every(Server& server, std::string name, std::int64_t seconds, std::int64_t offset,
           std::function<void(std::int64_t times)> work) {
  const auto lastChecked = std::make_shared<std::int64_t>(0);
  const std::string key = "core.every." + std::move(name);
  server.canBeginAnew([&key](std::string_view secret) { return secret == key; });
  server.onPoll([=, &server, work = std::move(work)] {
    const auto& time = server.world().get<TimeUtil>();
    const std::int64_t now = time.now();
    if (now == *lastChecked) return;
    // Once a second is enough, also when the work fails.
    *lastChecked = now;

    const std::int64_t start = TimeUtil::kResetSeconds + offset - time.getRemoteZoneDiff();
    // When the work was due last.
    const std::int64_t due = now - ((now - start) % seconds + seconds) % seconds;
    const std::int64_t before = livedUpTo(std::as_const(server).secret(key), due, TimeUtil::kDaySeconds - 1);
    if (before >= due) return;
    markLived(server.secret(key), due);
    if (before != 0) work((due - before) / seconds);
  });
}

}  // namespace qel
