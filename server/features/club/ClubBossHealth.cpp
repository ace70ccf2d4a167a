#include "server/features/club/ClubBossHealth.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "legs/TimeUtil.h"
#include "server/features/club/Club.h"

namespace qel {

void ClubBossHealth::grow(ClubBossRecord& giant, double damage, double neighbours) const {
  const double share = _rules["Neighbours"].number() * neighbours;
  const double people = damage * _rules["Fights"].number(1);
  giant.hp = giant.hpMax = std::max(1.0, floorFixed(people / std::max(1 - share, 0.1)));
  giant.paper = floorFixed(giant.hpMax * share);
  giant.paperTaken = 0;
  giant.held = 0;
}

double ClubBossHealth::neighboursBlow(ClubBossRecord& giant, std::int64_t now, std::int64_t awake) const {
  constexpr double kDay = TimeUtil::kDaySeconds, kAwake = kDay - TimeUtil::kResetSeconds;
  const double passed = static_cast<double>(awake) / (_rules["NeighboursDays"].number(1) * kAwake);
  // After some days neighbours help more and more, because the strongest players may have left or stay away.
  const double waited = static_cast<double>(now - giant.since) / kDay - _rules["PatienceDays"].number();
  const double helped = std::clamp(waited / _rules["HelpDays"].number(1), 0.0, 1.0);
  const double left = std::ceil((giant.hpMax - giant.paper) * (1 - helped));
  const double due =
      std::max(floorFixed(giant.paper * std::min(passed, 1.0)) - giant.paperTaken, helped > 0 ? giant.hp - left : 0.0);
  const double least = std::ceil(giant.hpMax * _rules["LastBlow"].number());
  if (giant.held == 0 && passed >= 1 && giant.hp - due <= least) giant.held = now;
  // When no real player deals the last blow within some hours, a neighbour does.
  const bool open = giant.paper > 0 && giant.held != 0 && now - giant.held >= 3600 * _rules["LastBlowHours"].integer();
  return std::max(open ? giant.hp : std::min(due, giant.hp - least), 0.0);
}

std::int64_t ClubBossHealth::awakeBetween(std::int64_t from, std::int64_t until) {
  constexpr std::int64_t kNight = TimeUtil::kResetSeconds, kDay = TimeUtil::kDaySeconds;
  const auto awakeUntil = [](std::int64_t time) {
    return time / kDay * (kDay - kNight) + std::max<std::int64_t>(time % kDay - kNight, 0);
  };
  return awakeUntil(until) - awakeUntil(from);
}

}  // namespace qel
