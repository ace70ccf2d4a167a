// Fresh sheets: growth taken back, its materials returned.
#include "qel/gameplay/develop/model/hero/Reborn.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

void undo(PlayerData& player, const Hero& hero, std::string_view type, int equipType) {
  const std::string id = hero.getId();
  if (type == HeroRebornType::kHeroExp) {
    for (const auto& [field, start] : {std::pair<const char*, int>{"level", 1}, {"exp", 0}, {"expPool", 0}})
      player.set(heroPath(id, field), start);
  } else if (type == HeroRebornType::kHeroQuality) {
    player.set(heroPath(id, "quality"), hero.getConfig()["BaseQuality"].integer(10));
  } else if (type == HeroRebornType::kHeroSkill) {
    for (const Skill* skill : hero.getSkillList().getStrengthenSkills())
      if (skill->getLevel() > 1) player.set(heroPath(id, "skills." + skill->getSlotId() + ".level"), 1);
  } else if (type == HeroRebornType::kEquipStar) {
    const HeroEquip& equip = *hero.getEquipByPos(equipType);
    player.set(heroPath(id, "equips." + equip.getId() + ".star"), 0);
    holdBackRefined(player, equip);
  } else {
    for (const auto& equip : hero.getEquips()) {
      const std::string path = heroPath(id, "equips." + equip->getId() + ".");
      player.set(path + "level", 1);
      player.set(path + "quality", equip->getConfig()["InitialQuality"]);
      player.set(path + "qualityId", equip->getConfig()["EquiplQualityId"]);
      holdBackRefined(player, *equip);
    }
  }
}

}  // namespace

int payToGrow(PlayerData& player, const Hero& hero, std::string_view type, const GrowthStep& step) {
  return payToGrow(player, hero, type, step, step.costs);
}

int payToGrow(PlayerData& player, const Hero& hero, std::string_view type, const GrowthStep& step,
              const Amounts& worth) {
  const Amounts before = Reborn(player.world()).rewards(hero, type);
  if (const int code = pay(player, step)) return code;
  Amounts sum = before;
  sum.insert(sum.end(), worth.begin(), worth.end());
  Value paid = Value::map();
  for (const Amount& one : merged(sum)) paid.set(one.id, one.amount);
  player.set(heroPath(hero.getId(), "paid." + std::string(type)), paid);
  return 0;
}

void reborn(Server& server) {
  for (const auto& [opcode, kind] : {std::pair{kHeroExpReborn, HeroRebornType::kHeroExp},
                                     {kHeroQualityReborn, HeroRebornType::kHeroQuality},
                                     {kHeroSkillReborn, HeroRebornType::kHeroSkill},
                                     {kEquipQualityReborn, HeroRebornType::kEquipQuality},
                                     {kEquipStarReborn, HeroRebornType::kEquipStar}}) {
    const std::string type(kind);
    handleHero(server, opcode, [type](Request request, Hero& hero) -> Answer {
      const int equipType = timesOf(request.params, "equipType", 4);
      if (!equipType) return Answer::refuse(kBadRequest);
      const Reborn rules(request.player.world());
      const Amounts back = rules.rewards(hero, type, equipType);
      if (const int code = pay(request.player, rules.step(hero, type, equipType))) return Answer::refuse(code);
      undo(request.player, hero, type, equipType);
      request.player.remove(heroPath(hero.getId(), "paid." + type));
      request.player.add(kDevelop + "reborn." + type + ".times", 1);
      return Value::map({{"reward", give(request.player, back)}});
    });
  }
}

}  // namespace qel::develop
