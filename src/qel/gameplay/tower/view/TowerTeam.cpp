/*
 * Turns the state of the tower and the player's heroes into what the team views show. towerTeam()
 * gives the widget a list of ids and a function, and the widget gets each face through
 * towerFace(). The bonus text is built separately from the floor's "Restrain" pair: the sect
 * first, then its bonus as a fraction.
 */
#include "qel/gameplay/tower/view/TowerTeam.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/sect/api.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"
#include "qel/gameplay/tower/model/InfiniteTower.h"

namespace qel {

BattleFace towerFace(World& world, const std::string& heroId) {
  const Hero* hero = world.get<HeroList>().getHeroById(heroId);
  const std::string& school = world.config().row<HeroBaseRow>(heroId).sectType;
  // Only heroes of the floor's sect have a sign.
  const bool helps = world.get<InfiniteTower>().getFloor().point["Restrain"].at(0).view() == school;
  // An id that isn't among the player's heroes still gets a face, with quality 10, level 0 and no
  // stars.
  return {.hero = heroId,
          .quality = hero ? hero->getQuality() : 10,
          .hp = static_cast<double>(world.get<InfiniteTower>().getHp(heroId)),
          .sign = helps ? sectIcon(school) : std::string(),
          .level = hero ? hero->getLevel() : 0,
          .star = hero ? hero->getStar() : 0};
}

BattleTeamWidget::Data towerTeam(World& world, std::function<void()> changed) {
  std::vector<std::pair<double, std::string>> heroes;
  for (const auto& [id, hero] : world.get<HeroList>().getHeros()) heroes.emplace_back(hero->getCombat(), id);
  // Pairs compare by strength first, so heroes of equal strength are ordered by id, and the order
  // doesn't change between openings.
  std::ranges::sort(heroes, std::ranges::greater());
  // The face function keeps a reference to the world, which must outlive the data. It reads health
  // and level when it is called, not now.
  BattleTeamWidget::Data data{.face = [&world](const std::string& id) { return towerFace(world, id); },
                              .changed = std::move(changed),
                              .waves = towerLayout(world, world.get<InfiniteTower>().getFloor()).waves(),
                              .showHp = false,
                              .showLevels = true};
  for (auto& [strength, id] : heroes) data.heroes.push_back(std::move(id));
  return data;
}

std::string towerLeader(World& world) { return PlayerLooks(world).getHeroOfHead(world.get<Player>().getHeadId()); }

std::string describeBuff(World& world, const Team& team) {
  const InfiniteTower& tower = world.get<InfiniteTower>();
  const Value& restrain = tower.getFloor().point["Restrain"];
  // This check must come before at(0) and at(1) are read below.
  if (!restrain.isList()) return {};
  const Strings& strings = world.strings();
  const std::string school = strings.get(world.config().constant("Arti_Range_Text")[restrain.at(0).view()].view());
  // Fractions become percentages here: a bonus of 0.2 is shown as 20.
  return strings.get("Infinite_Tower_UI_3", Value::map({{"name", school}, {"num", restrain.at(1).number() * 100}})) +
         "\n" + strings.get("Infinite_Tower_UI_4", Value::map({{"num", tower.getTeamBuffNum(team) * 100}}));
}

}  // namespace qel
