#include "server/features/arena/ArenaReports.h"

#include "config/ConfigReader.h"
#include "server/core/Server.h"
#include "server/neighbours/Contest.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

std::vector<ArenaReport::Hero> arenaHeroes(const Value& team, const Value& left) {
  std::vector<ArenaReport::Hero> heroes;
  const auto add = [&](const Value& formation, int wave) {
    for (const Value& entry : formation.items()) {
      auto hero = readFields<ArenaReport::Hero>(entry["fighter"]);
      hero.wave = wave;
      hero.pos = static_cast<int>(entry["pos"].integer());
      hero.left = left[hero.id].number(1);
      heroes.push_back(hero);
    }
  };
  for (std::size_t wave = 0; wave < team["waves"].size(); ++wave)
    add(team["waves"].at(wave)["formation"], static_cast<int>(wave) + 1);
  add(team["substitutes"], 0);
  return heroes;
}

ArenaReport::Side arenaSide(Server& server, std::string_view roleId, std::string_view path) {
  const Resident one = server.get<Neighbours>().resident(roleId);
  ArenaReport::Side side;
  side.rid = one.roleId, side.nickname = one.name, side.club = one.club, side.level = one.level,
  side.combat = one.combat;
  side.headImg = one.head, side.headFrame = one.headFrame;
  side.declareText = one.slogan, side.paper = one.paper;
  if (!one.paper) {
    side.vip = static_cast<int>(server.read(roleId, "player.vipLevel").integer());
    const Value own = server.read(roleId, "player." + std::string(path));
    if (const std::string words = own["declareText"].text(); !words.empty()) side.declareText = words;
    if (const std::string head = own["headImg"].text(); !head.empty()) side.headImg = head;
  }
  side.hero = server.world().config().getDataByNameIdAndKey("PlayerHead", side.headImg, "HeroBelong").text();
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
    side.hp = left["hp"].number(), side.hpMax = left["hpMax"].number();
    side.heroes = arenaHeroes(team, left["heroes"]);
    if (team.has("combat")) side.combat = team["combat"].number();
    return side;
  };
  report.attacker = side(fight.attacker, fight.attackers);
  report.attacker.before = fight.before, report.attacker.rank = fight.place;
  report.defender = side(fight.defender, fight.defenders);
  report.defender.before = fight.rivalBefore;
  report.defender.rank = fight.place == fight.rivalBefore ? fight.before : fight.rivalBefore;
  return report;
}

}  // namespace qel
