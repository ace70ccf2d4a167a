/*
 * Calculates a boss's health when he comes, and the damage that neighbours owe him as time passes.
 * neighboursDamage() only returns the damage: the caller must take it off and add it to
 * neighboursDealt, or it would be due again. It does set lastBlowSince itself, so that change has
 * to be stored even when the damage is 0.
 */
#include "server/features/club/ClubBossHealth.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "legs/TimeUtil.h"
#include "server/features/club/Club.h"

namespace qel {

void ClubBossHealth::setHealth(ClubBossRecord& boss, double damage, double neighbours) const {
  const double share = _rules["Neighbours"].number() * neighbours;
  const double people = damage * _rules["Fights"].number(1);
  // If people deal 3000 and the share is 0.5, the boss gets 6000, of which 3000 is for neighbours.
  // The limit of 0.1 keeps the divisor above zero.
  boss.hp = boss.hpMax = std::max(1.0, floorFixed(people / std::max(1 - share, 0.1)));
  boss.neighboursShare = floorFixed(boss.hpMax * share);
  boss.neighboursDealt = 0;
  boss.lastBlowSince = 0;
}

double ClubBossHealth::neighboursDamage(ClubBossRecord& boss, std::int64_t now, std::int64_t awake) const {
  constexpr double kDay = TimeUtil::kDaySeconds, kAwake = kDay - TimeUtil::kResetSeconds;
  const double passed = static_cast<double>(awake) / (_rules["NeighboursDays"].number(1) * kAwake);
  // After some days neighbours deal more and more damage, because the strongest players may have left or stay away.
  const double waited = static_cast<double>(now - boss.since) / kDay - _rules["PatienceDays"].number();
  const double helped = std::clamp(waited / _rules["HelpDays"].number(1), 0.0, 1.0);
  const double left = std::ceil((boss.hpMax - boss.neighboursShare) * (1 - helped));
  // With a share of 3000, half the time passed and 1000 dealt, 500 is due.
  const double due = std::max(floorFixed(boss.neighboursShare * std::min(passed, 1.0)) - boss.neighboursDealt,
                              helped > 0 ? boss.hp - left : 0.0);
  const double least = std::ceil(boss.hpMax * _rules["LastBlow"].number());
  if (boss.lastBlowSince == 0 && passed >= 1 && boss.hp - due <= least) boss.lastBlowSince = now;
  // When no real player defeats the boss within some hours, a neighbour does.
  const bool open = boss.neighboursShare > 0 && boss.lastBlowSince != 0 &&
                    now - boss.lastBlowSince >= 3600 * _rules["LastBlowHours"].integer();
  // Until the last blow is open, neighbours leave `least` health for a real player.
  return std::max(open ? boss.hp : std::min(due, boss.hp - least), 0.0);
}

std::int64_t ClubBossHealth::awakeBetween(std::int64_t from, std::int64_t until) {
  constexpr std::int64_t kNight = TimeUtil::kResetSeconds, kDay = TimeUtil::kDaySeconds;
  const auto awakeUntil = [](std::int64_t time) {
    // Full days count without their nights, and a moment within a night adds nothing. From 23:00
    // to 06:00 gives two hours.
    return time / kDay * (kDay - kNight) + std::max<std::int64_t>(time % kDay - kNight, 0);
  };
  return awakeUntil(until) - awakeUntil(from);
}

}  // namespace qel
