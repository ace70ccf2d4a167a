#include "server/features/club/ClubBossHost.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/club/model/ClubBossRules.h"
#include "qel/gameplay/club/model/ClubTechnology.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/core/Server.h"
#include "server/features/club/ClubBossHealth.h"
#include "server/features/club/ClubBossRace.h"
#include "server/features/club/ClubFacts.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;

/// Whether texts call the boss "she". The boss is the first enemy of its army.
bool isShe(World& world, std::string_view point) {
  const auto army = world.config().row<"StageArmy">(ClubBossRules(world).getPoint(point)["StageArmy"].at(0).view());
  return world.config().row<"StageEnemy">(army["enemies"].at(0)["id"].view())["Sex"].integer(1) == 0;
}

std::string nameOf(World& world, std::string_view point) {
  return world.strings().get(ClubBossRules(world).getPoint(point)["EnemyName"].view());
}

/// How many quarters of the boss's health are left, rounded up.
int quartersOf(const ClubBossRecord& boss) {
  constexpr int kQuarter = kFullBossHealth / 4;
  return (boss.hpPct() + kQuarter - 1) / kQuarter;
}

}  // namespace

ClubBossHost::ClubBossHost(Server& server) : _server(server) {
  auto& clubs = server.get<Clubs>();
  clubs.onClubDay([this](Club& club) {
    club.boss.cameToday.clear();
    // A boss comes even when no member asks for it.
    if (club.boss.point.empty()) bringUpToDate(club);
    if (club.boss.point.empty()) return;
    for (const auto& [rid, member] : club.members)
      if (comesToday(club, rid)) ++club.week[ClubDeed::kFight][rid];
  });
  clubs.onLeaving([this](PlayerData& player, Club& club) {
    mailRewardsLeft(player, club);
    const auto stays = [&](const auto& one) {
      return !Neighbours::isNeighbour(one.first) && one.first != player.roleId();
    };
    if (std::ranges::any_of(club.members, stays)) return;
    _server.get<ClubBossRace>().leaveRace(club.id);
    // The next player who joins gets a boss of fitting health.
    club.boss = {};
  });
  clubs.onJoined([this](PlayerData& player, Club& club) {
    // A new member gets no rewards for what the club had reached before. They are marked as taken before and after
    // bringUpToDate(), because it may end the round, and the end of a round mails all rewards that are not marked.
    markRewardsTaken(player, club);
    bringUpToDate(club);
    markRewardsTaken(player, club);
  });
}

// --- the present boss

void ClubBossHost::bringUpToDate(Club& club) {
  auto& clubs = _server.get<Clubs>();
  const auto& time = _server.world().get<TimeUtil>();
  const std::int64_t now = time.now();
  ClubBossRecord& boss = club.boss;
  if (boss.point.empty()) {
    const ClubBossRules rules(_server.world());
    // The boss's health follows from the strength of active players, so without any of them no boss comes.
    if (combatOfPeople(club) <= 0 || technologyOf(_server, club).getClubLevel() < rules.getOpenLevel()) return;
    const std::vector<std::string> points = rules.getClubBossPoint();
    auto next = std::ranges::find_if(points, [&](const auto& point) { return !boss.defeated.contains(point); });
    if (next == points.end()) {
      endRound(club);
      next = points.begin();
    }
    if (boss.defeated.empty()) boss.roundSince = now;
    bringBoss(club, *next);
    return clubs.keep(club);
  }
  const std::int64_t zone = time.getRemoteZoneDiff(), held = boss.lastBlowSince;
  const double blow = ClubBossHealth(_server.world().config().constant("ClubBoss_Health"))
                          .neighboursDamage(boss, now, ClubBossHealth::awakeBetween(boss.since + zone, now + zone));
  if (blow > 0) {
    boss.neighboursDealt += blow;
    hit(club, "", blow);
  }
  if (blow > 0 || boss.lastBlowSince != held) clubs.keep(club);
}

double ClubBossHost::combatOfPeople(const Club& club) const {
  // Days
  constexpr int kSeenLately = 3;
  const auto& town = _server.get<Neighbours>();
  double combat = 0;
  for (const auto& [rid, member] : club.members)
    if (!Neighbours::isNeighbour(rid) && town.daysAway(rid) < kSeenLately) combat += town.combat(rid);
  return combat;
}

/// The new boss has as much health as active players deal in some days, and more for the neighbours.
void ClubBossHost::bringBoss(Club& club, const std::string& point) {
  ClubBossRecord& boss = club.boss;
  boss.point = point;
  boss.since = _server.world().get<TimeUtil>().now();
  boss.damage.clear();
  const double damage = ClubBossRules(_server.world()).getPoint(point)["FightDamage"].number(1);
  const auto members = static_cast<double>(club.members.size());
  ClubBossHealth(_server.world().config().constant("ClubBoss_Health"))
      .setHealth(boss, combatOfPeople(club) * damage, (members - countPeople(club)) / members);
  auto& race = _server.get<ClubBossRace>();
  race.findRival(club);
  race.storeProgress(club, hitters(club, point));
  _server.get<Clubs>().note(club, "Club_News_GiantNew", Value::map({{"giant", nameOf(_server.world(), point)}}));
}

void ClubBossHost::hit(Club& club, const std::string& rid, double damage) {
  ClubBossRecord& boss = club.boss;
  const std::string point = boss.point;
  const int before = quartersOf(boss);
  boss.hp = std::max(boss.hp - damage, 0.0);
  if (!rid.empty()) boss.damage[rid] += damage;
  const ClubBossNow told{point, boss.hpPct()};
  const int quarters = quartersOf(boss);
  if (boss.hp > 0 && before > 2 && quarters <= 2)
    _server.get<Clubs>().note(club, "Club_News_Half", Value::map({{"giant", nameOf(_server.world(), point)}}));
  if (boss.hp <= 0)
    defeat(club, rid);
  else
    _server.get<ClubBossRace>().storeProgress(club, hitters(club, point));
  // Neighbours deal a little damage at almost every request. So members get a push about it only when another quarter
  // of the health is gone.
  if (!rid.empty() || quarters != before) _server.get<Clubs>().tell(club, kPushBossPoint, told, rid);
}

void ClubBossHost::defeat(Club& club, const std::string& last) {
  const auto& town = _server.get<Neighbours>();
  ClubBossRecord& boss = club.boss;
  const std::string point = boss.point;
  boss.defeated[point] = {_server.world().get<TimeUtil>().now(), boss.hpMax, boss.neighboursDealt, boss.damage};
  // The member who is named as the one who has defeated the boss. If neighbours did, it is the most loyal of them.
  std::string hero = last;
  for (const auto& [rid, member] : club.members)
    if (last.empty() && Neighbours::isNeighbour(rid) &&
        (hero.empty() || town.neighbour(rid)->daysOfZeal() > town.neighbour(hero)->daysOfZeal()))
      hero = rid;
  announceDefeat(club, hero);
  ++club.week[ClubDeed::kPass][hero];
  _server.get<ClubBossRace>().endRace(club);

  boss.point.clear();
  _server.get<ClubBossRace>().storeProgress(club, {});
  bringUpToDate(club);
}

void ClubBossHost::announceDefeat(Club& club, const std::string& hero) {
  World& world = _server.world();
  auto& town = _server.get<Neighbours>();
  const std::string& point = club.boss.point;
  const std::string bossName = nameOf(world, point);
  _server.get<Clubs>().note(club, "Club_News_Giant",
                            Value::map({{"giant", bossName}, {"name", town.resident(hero).name}}));
  const Value facts =
      Value::map({{"giant", bossName}, {"giantId", point}, {"club", club.name}, {"she", isShe(world, point) ? 1 : 0}});
  if (Neighbours::isNeighbour(hero))
    town.addNews({.roleId = hero, .occasion = "Giant", .facts = facts});
  else
    town.addNews({.roleId = {}, .occasion = "ThanksGiant", .facts = facts, .room = club.id});
}

void ClubBossHost::endRound(Club& club) {
  for (const auto& [rid, member] : club.members)
    if (PlayerData* person = Neighbours::isNeighbour(rid) ? nullptr : _server.player(rid))
      mailRewardsLeft(*person, club);
  club.boss.defeated.clear();
  club.boss.roundSince = _server.world().get<TimeUtil>().now();
}

std::vector<std::pair<double, std::string>> ClubBossHost::hitters(const Club& club, const std::string& point) const {
  const auto& town = _server.get<Neighbours>();
  const auto fallen = club.boss.defeated.find(point);
  const bool over = fallen != club.boss.defeated.end() && point != club.boss.point;
  // In this round the boss has not come yet.
  if (!over && point != club.boss.point) return {};
  std::vector<std::pair<double, std::string>> order;
  for (const auto& [rid, dealt] : over ? fallen->second.damage : club.boss.damage) order.emplace_back(dealt, rid);
  struct Hitter {
    // A random number from 0 to 1: the lowest hits first.
    double turn;
    // The neighbour's share of the damage, beside the `weight` of the others.
    double weight;
    std::string rid;
    double dealt = 0;
  };
  double all = 0;
  std::vector<Hitter> neighbours;
  for (const auto& [rid, member] : club.members)
    if (const Neighbour* one = town.neighbour(rid)) {
      // Strong and active neighbours deal more.
      neighbours.push_back({one->randomFor(point), town.combat(rid) * one->zeal(town.age()), rid});
      all += neighbours.back().weight;
    }
  std::ranges::sort(neighbours, {}, &Hitter::turn);
  // Neighbours' damage grows evenly, but is shown in whole fights, because a part of one would look too small.
  const double taken = over ? fallen->second.neighboursDealt : club.boss.neighboursDealt;
  const double whole = over ? taken : std::max(taken, club.boss.neighboursShare);
  const int fights = _server.world().config().constant("ClubBoss_Health")["Fights"].asInt(1);
  double told = 0;
  for (int fight = 0; fight < fights; ++fight)
    for (Hitter& one : neighbours) {
      const double blow = all > 0 ? whole / fights * one.weight / all : 0;
      told += blow;
      if (told <= taken + 1) one.dealt += blow;
    }
  if (taken > 0)
    for (const Hitter& one : neighbours) order.emplace_back(floorFixed(one.dealt), one.rid);
  std::ranges::stable_sort(order, [](const auto& a, const auto& b) { return a.first > b.first; });
  return order;
}

bool ClubBossHost::comesToday(const Club& club, const std::string& rid) const {
  const auto& town = _server.get<Neighbours>();
  const Neighbour* one = town.neighbour(rid);
  return one && one->randomFor("giant", club.day) < one->zeal(town.age());
}

std::map<std::string, int> ClubBossHost::cameToday(const Club& club) const {
  const auto& time = _server.world().get<TimeUtil>();
  const std::int64_t now = time.now(), since = std::max(time.dayBegins(now), club.boss.roundSince);
  // Nobody can fight the boss from midnight to 05:00.
  constexpr double kAwake = TimeUtil::kDaySeconds - TimeUtil::kResetSeconds;
  const double passed = static_cast<double>(now - since) / kAwake;
  std::map<std::string, int> came = club.boss.cameToday;
  for (const auto& [rid, member] : club.members)
    if (comesToday(club, rid) && _server.get<Neighbours>().neighbour(rid)->randomFor("giantHour", club.day) < passed)
      came[rid] = 1;
  return came;
}

// --- rewards

ClubBoss ClubBossHost::bossOf(const PlayerData& player, const Club& club) const {
  ClubBoss boss;
  boss.sync(player.at(kInfo));
  boss.currPoint.id = club.boss.point;
  boss.currPoint.hpPct = club.boss.hpPct();
  for (const auto& [point, fallen] : club.boss.defeated) boss.passedPoints.insert(point);
  return boss;
}

Value ClubBossHost::takeRewards(PlayerData& player, const Club& club,
                                const std::function<bool(const std::string&)>& wanted) {
  Value got = Value::list(), taken = player.at(kInfo + ".rewardTaken"),
        first = player.at(kInfo + ".firstPassRewardTaken");
  const ClubBoss boss = bossOf(player, club);
  for (const ClubBossReward& reward : ClubBossRules(player.world()).getAllReward(boss)) {
    if (!wanted(reward.key)) continue;
    taken.push(reward.key);
    const bool ofPoint = reward.key.find('_') == std::string::npos;
    if (ofPoint && !boss.firstPassRewardTaken.contains(reward.key)) first.push(reward.key);
    append(got, give(player, reward.rewardId));
  }
  if (got.empty()) return got;
  player.set(kInfo + ".rewardTaken", taken);
  if (!first.isNull()) player.set(kInfo + ".firstPassRewardTaken", first);
  return writeFields(RewardSystem::mergeRewards({readFields<Rewards>(got)}));
}

void ClubBossHost::mailRewardsLeft(PlayerData& player, const Club& club) {
  const ClubBoss boss = bossOf(player, club);
  Value first = player.at(kInfo + ".firstPassRewardTaken");
  std::map<std::string, std::vector<Rewards>> byPoint;
  for (const ClubBossReward& reward : ClubBossRules(player.world()).getAllReward(boss)) {
    const std::string point = reward.key.substr(0, reward.key.find('_'));
    byPoint[point].push_back(player.world().get<RewardSystem>().getContent(reward.rewardId));
    if (point == reward.key && !boss.firstPassRewardTaken.contains(point)) first.push(point);
  }
  for (const auto& [point, rewards] : byPoint) {
    const char* letter = boss.passedPoints.contains(point) ? "Mail_ClubBoss" : "Mail_ClubBoss_Left";
    sendMail(player, letter, Value::map({{"pointId", point}}), writeFields(RewardSystem::mergeRewards(rewards)));
  }
  if (!first.isNull()) player.set(kInfo + ".firstPassRewardTaken", first);
  player.set(kInfo + ".rewardTaken", Value::list());
}

void ClubBossHost::markRewardsTaken(PlayerData& player, const Club& club) {
  player.set(kInfo + ".rewardTaken", Value::list());
  Value taken = Value::list();
  for (const ClubBossReward& reward : ClubBossRules(_server.world()).getAllReward(bossOf(player, club)))
    taken.push(reward.key);
  player.set(kInfo + ".rewardTaken", taken);
}

}  // namespace qel
