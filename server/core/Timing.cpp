#include "server/core/Timing.h"

#include <memory>
#include <utility>
#include <vector>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "server/core/Server.h"

namespace qel {
namespace {

constexpr const char* kChecked = "core.resets";  // when a reset was last due: the player's server seconds

class Resets {
 public:
  explicit Resets(Server& server) {
    server.onLogin([this](PlayerData& player) { check(player); });
    server.onRequest([this](PlayerData& player, int) {
      check(player);
      return 0;
    });
    server.onPoll([this, &server] {
      const std::int64_t now = server.world().get<TimeUtil>().now();
      if (std::exchange(_polled, now) == now) return;
      for (PlayerData* player : server.online()) check(*player);
    });
  }
  void add(std::string rule, std::function<void(PlayerData&)> reset) {
    _resets.emplace_back(std::move(rule), std::move(reset));
  }

 private:
  void check(PlayerData& player) {
    const auto& time = player.world().get<TimeUtil>();
    const std::int64_t now = time.now(), before = std::as_const(player).secret(kChecked).integer();
    std::vector<std::size_t> due;
    for (std::size_t i = 0; before != 0 && i < _resets.size(); ++i) {
      const Value& row = player.world().config().getRecordById("Reset", _resets[i].first);
      const std::int64_t next = time.getNextRefreshTime(before, row["ResetSystem"]);
      if (next != 0 && next <= now) due.push_back(i);
    }
    // Later resets count from here; nothing has to be remembered as long as none was due.
    if (before == 0 || now < before || !due.empty()) player.secret(kChecked) = now;
    for (const std::size_t i : due) _resets[i].second(player);
  }

  std::vector<std::pair<std::string, std::function<void(PlayerData&)>>> _resets;
  std::int64_t _polled = 0;
};

}  // namespace

void resetBy(Server& server, std::string rule, std::function<void(PlayerData&)> reset) {
  server.get<Resets>().add(std::move(rule), std::move(reset));
}

void resetBy(Server& server, std::string rule, std::string path) {
  resetBy(server, rule, [rule, path = std::move(path)](PlayerData& player) {
    const Value& row = player.world().config().getRecordById("Reset", rule);
    if (!player.at(path).isNull()) player.set(path, row["ResetSystem"]["setValue"].integer());
  });
}

void every(Server& server, std::string name, std::int64_t seconds, std::int64_t offset,
           std::function<void(std::int64_t times)> work) {
  const auto notBefore = std::make_shared<std::int64_t>(0);
  server.onPoll([=, &server, key = "core.every." + name, work = std::move(work)] {
    const auto& time = server.world().get<TimeUtil>();
    const std::int64_t now = time.now();
    if (now == *notBefore) return;
    *notBefore = now;  // one look a second, also when the work fails

    const std::int64_t start = TimeUtil::kResetSeconds + offset - time.getRemoteZoneDiff();
    const std::int64_t due = now - ((now - start) % seconds + seconds) % seconds;  // the last time that it was
    const std::int64_t before = std::as_const(server).secret(key).integer();
    if (before == due || (before > due && before - due < TimeUtil::kDaySeconds)) return;
    server.secret(key) = due;
    if (before != 0 && before < due) work((due - before) / seconds);
  });
}

}  // namespace qel
