/*
 * Turns the fights of a contest into reports for players, and keeps a short list of the day's best
 * fights. noteBestFight puts players' fights into a server secret, and bestFightsOfDay adds
 * exhibition fights between neighbours to it, worked out on the first request of a day.
 * arenaReports and findReport read that list together with the player's own reports. The secret
 * carries its day number, and the first write on another day starts it afresh, hearts included.
 */
#include "server/features/arena/ArenaReports.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/setting/model/PlayerHeadRow.h"
#include "server/core/Server.h"
#include "server/neighbours/Contest.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

// Waves are numbered from 1 and substitutes get wave 0. A hero with no entry in `left` counts as
// 1.
std::vector<ArenaReport::Hero> arenaHeroes(const Value& team, const Value& left) {
  std::vector<ArenaReport::Hero> heroes;
  const auto add = [&](const Value& formation, int wave) {
    for (const Value& entry : formation.items()) {
      auto hero = readFields<ArenaReport::Hero>(entry["fighter"]);
      hero.wave = wave;
      hero.pos = entry["pos"].asInt();
      hero.left = left[hero.id].number(1);
      heroes.push_back(hero);
    }
  };
  for (std::size_t wave = 0; wave < team["waves"].size(); ++wave)
    add(team["waves"].at(wave)["formation"], static_cast<int>(wave) + 1);
  add(team["substitutes"], 0);
  return heroes;
}

// Starts from the resident's general data; for a player, a motto or portrait set for this arena
// replaces it unless empty.
ArenaReport::Side arenaSide(Server& server, std::string_view roleId, std::string_view path, const Value& team) {
  const Resident one = server.get<Neighbours>().resident(roleId);
  ArenaReport::Side side;
  side.rid = one.roleId, side.nickname = one.name, side.club = one.club, side.level = one.level,
  side.combat = one.combat;
  side.headImg = one.head;
  side.headFrame = one.headFrame;
  side.declareText = one.slogan;
  side.isNeighbour = one.isNeighbour;
  if (!one.isNeighbour) {
    side.vip = server.read(roleId, "player.vipLevel").asInt();
    const Value own = server.read(roleId, "player." + std::string(path));
    if (const std::string words = own["declareText"].text(); !words.empty()) side.declareText = words;
    if (const std::string head = own["headImg"].text(); !head.empty()) side.headImg = head;
  }
  // Must follow the choice of portrait above, because the hero is looked up by the final headImg.
  side.hero = server.world().config().row<PlayerHeadRow>(side.headImg).heroBelong;
  // With a team at hand, its own combat replaces the resident's.
  if (team.isMap()) {
    side.heroes = arenaHeroes(team);
    side.combat = team["combat"].number();
  }
  return side;
}

ArenaReport arenaReport(Server& server, const ContestFight& fight, std::string_view path) {
  ArenaReport report;
  report.reportId = std::to_string(fight.id);
  report.time = fight.time / 1000;
  report.won = fight.won;
  report.isWipe = fight.attackers.isNull();
  const auto side = [&](std::string_view roleId, const Value& team) {
    ArenaReport::Side side = arenaSide(server, roleId, path);
    const Value& left = fight.left[roleId];
    side.hp = left["hp"].number();
    side.hpMax = left["hpMax"].number();
    side.heroes = arenaHeroes(team, left["heroes"]);
    if (team.has("combat")) side.combat = team["combat"].number();
    return side;
  };
  report.attacker = side(fight.attacker, fight.attackers);
  report.attacker.before = fight.before;
  report.attacker.rank = fight.place;
  report.defender = side(fight.defender, fight.defenders);
  report.defender.before = fight.rivalBefore;
  // When the attacker ends on the defender's old place, the two have swapped. From 8 against 5, a
  // win gives place 5, so the defender gets 8; after a loss the attacker's place is 8 and the
  // defender keeps 5.
  report.defender.rank = fight.place == fight.rivalBefore ? fight.before : fight.rivalBefore;
  return report;
}

namespace {

// The most fights in the list of the day's best ones.
constexpr std::size_t kBestFights = 5;

/// The server's secret with the best fights of a day: {day, people: fights, town: fights, hearts: {id: number}}.
std::string bestFightsKey(const Contest& contest) { return contest.rules().id + ".great"; }

/// The number of today's game day, counted from the day on which the neighbours began to play.
std::int64_t today(Server& server) {
  const auto& time = server.world().get<TimeUtil>();
  return time.daysBetween(server.get<Neighbours>().began(), time.now());
}

// Gives today's record for writing. A record of another day is replaced whole, so its fights and
// hearts go together.
Value& editBestFights(Server& server, const Contest& contest) {
  Value& stored = server.secret(bestFightsKey(contest));
  if (!stored.isMap() || stored["day"].integer(-1) != today(server))
    stored = Value::map({{"day", today(server)}, {"hearts", Value::map()}});
  return stored;
}

/// Fights among the first neighbours. They change no places, so only those are shown that the defender has won.
std::vector<ContestFight> neighbourFights(Server& server, Contest& contest) {
  constexpr int kTries = 15;
  std::vector<ContestFight> fights;
  // Stops before the last place, since each step needs the pair `place` and `place + 1`.
  for (int place = 1; place <= kTries && place < contest.size() && fights.size() < kBestFights; ++place) {
    const std::vector<std::string> two = contest.places(place, place + 1);
    if (!Neighbours::isNeighbour(two[0]) || !Neighbours::isNeighbour(two[1])) continue;
    // The lower of the two places attacks the higher.
    ContestFight fight = contest.exhibition(two[1], two[0]);
    if (fight.won) continue;
    // The id has the day in it, so a list that was opened yesterday never plays another fight.
    fight.id = -(today(server) * 100 + std::ssize(fights) + 1);
    // The id counts the fights kept before this push: on day 12 the first two get -1201 and -1202.
    fights.push_back(std::move(fight));
  }
  return fights;
}

}  // namespace

// Keeps the list sorted by the best place a fight was about and no longer than kBestFights. A
// fight that would not get in returns early, without touching the record.
void noteBestFight(Server& server, const Contest& contest, const ContestFight& fight) {
  // A sweep: nobody fought.
  if (fight.attackers.isNull()) return;
  // The better place of the two at stake: an attacker from 8 who loses to 3 has place 8 and
  // rivalBefore 3, so the fight counts as 3.
  const auto bestPlace = [](const ContestFight& one) { return std::min(one.place, one.rivalBefore); };
  const Value& known = std::as_const(server).secret(bestFightsKey(contest));
  // Null until the list is full; then it is the weakest entry, which a new fight has to beat. An
  // equal place is not enough.
  const Value& last = known["people"].at(kBestFights - 1);
  if (known["day"].integer() == today(server) && !last.isNull() &&
      bestPlace(readFields<ContestFight>(last)) <= bestPlace(fight))
    return;
  Value& stored = editBestFights(server, contest);
  auto fights = readFields<std::vector<ContestFight>>(stored["people"]);
  fights.push_back(fight);
  // The new fight was added last and the sort is stable, so among equal places earlier fights stay
  // ahead. Cutting the end afterwards drops the weakest.
  std::ranges::stable_sort(fights,
                           [&](const ContestFight& a, const ContestFight& b) { return bestPlace(a) < bestPlace(b); });
  if (fights.size() > kBestFights) fights.resize(kBestFights);
  stored.set("people", writeFields(fights));
}

// The neighbours' fights are stored even when there are none, so they are played once a day and
// not at every request.
std::vector<ContestFight> bestFightsOfDay(Server& server, Contest& contest) {
  const Value& known = std::as_const(server).secret(bestFightsKey(contest));
  if (!known.has("town") || known["day"].integer() != today(server)) {
    const Value town = writeFields(neighbourFights(server, contest));
    editBestFights(server, contest).set("town", town);
  }
  // Looked up again, since editBestFights may have replaced a record of an earlier day, and its
  // old "people" must not be listed.
  const Value& stored = std::as_const(server).secret(bestFightsKey(contest));
  auto fights = readFields<std::vector<ContestFight>>(stored["people"]);
  for (ContestFight& fight : readFields<std::vector<ContestFight>>(stored["town"])) fights.push_back(std::move(fight));
  return fights;
}

ArenaReportLists arenaReports(Server& server, Contest& contest, PlayerData& player, std::string_view path) {
  ArenaReportLists lists;
  // The player's secret with the id of the last report that was seen.
  const std::string read = contest.rules().id + ".read";
  // Taken before the loop, which raises the stored id as it goes; isNew compares with the mark
  // from the previous visit. Asking for the lists therefore marks the reports as seen.
  const std::int64_t last = std::as_const(player).secret(read).integer();
  for (const ContestFight& fight : contest.reports(player)) {
    lists.own.push_back(arenaReport(server, fight, path));
    lists.own.back().isNew = fight.id > last;
    const std::string& rival = fight.attacker == player.roleId() ? fight.defender : fight.attacker;
    // Only a rival who stands at a better place than the player now is offered, whatever the
    // places were at the time of the fight.
    lists.own.back().inReach =
        contest.isInReach(player, rival) && contest.placeOf(rival) < contest.placeOf(player.roleId());
    if (fight.id > player.secret(read).integer()) player.secret(read) = fight.id;
  }
  for (const ContestFight& fight : bestFightsOfDay(server, contest)) {
    // Players' fights come first in the list, so with three of them at most two neighbours' fights
    // are shown.
    if (lists.great.size() == kBestFights) break;
    lists.great.push_back(arenaReport(server, fight, path));
    const Value& hearts = std::as_const(server).secret(bestFightsKey(contest))["hearts"];
    lists.great.back().hearts = hearts[lists.great.back().reportId].asInt();
  }
  return lists;
}

// Searches the player's own reports before the day's best fights. Ids are compared as text, so a
// malformed one simply finds nothing.
std::optional<ContestFight> findReport(Server& server, Contest& contest, const PlayerData& player,
                                       std::string_view reportId) {
  std::vector<ContestFight> fights = contest.reports(player);
  for (ContestFight& fight : bestFightsOfDay(server, contest)) fights.push_back(std::move(fight));
  for (ContestFight& fight : fights)
    if (std::to_string(fight.id) == reportId) return std::move(fight);
  return std::nullopt;
}

// Searches only the player's own reports and passes over sweeps, which have no attacking team. The
// result is empty when nothing fits; otherwise the attacker's name comes first.
Value shownReport(Server& server, const Contest& contest, const PlayerData& player, std::string_view reportId) {
  const auto& town = server.get<Neighbours>();
  for (const ContestFight& fight : contest.reports(player))
    if (std::to_string(fight.id) == reportId && fight.attackers.present())
      return Value::map(
          {{"names", Value::list({town.resident(fight.attacker).name, town.resident(fight.defender).name})},
           {"won", fight.won},
           {"fight", writeFields(fight)}});
  return {};
}

}  // namespace qel
