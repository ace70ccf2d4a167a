// Resets, which take back a hero's growth and return its materials.
#include "qel/gameplay/develop/model/hero/Reborn.h"

#include "qel/gameplay/develop/model/Paid.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

// Sets each innermost value by its own path, so fields that the values don't name stay: {a: {b:
// 2}} sets path.a.b and leaves path.a.c alone. An empty map changes nothing.
void setAll(PlayerData& player, const std::string& path, const Value& values) {
  for (const auto& [field, value] : values.members()) {
    const std::string place = path + "." + std::string(field);
    value.isMap() ? setAll(player, place, value) : player.set(place, value);
  }
}

}  // namespace

int payToGrow(PlayerData& player, const Hero& hero, std::string_view type, const GrowthStep& step) {
  return payToGrow(player, hero, type, step, step.costs);
}

// Pays the step and adds its worth to the record of what a reset gives back. The worth may differ
// from the costs: giveExp() pays nothing but records items.
int payToGrow(PlayerData& player, const Hero& hero, std::string_view type, const GrowthStep& step, const Amounts& worth,
              int equipType) {
  // What a reset would return so far, read before anything changes. The new record replaces the
  // old one, so it must hold this plus the worth: 3 of an item earlier and 2 now make 5.
  Amounts paid = Reborn(player.world()).rewards(hero, type, equipType);
  if (const int code = pay(player, step)) return code;
  paid.insert(paid.end(), worth.begin(), worth.end());
  player.set(heroPath(hero.getId(), "paid." + paidName(type, equipType)), writePaid(paid));
  return 0;
}

void reborn(Server& server) {
  for (const auto& [ask, kind] : {std::pair{kHeroExpReborn, HeroRebornType::kHeroExp},
                                  {kHeroQualityReborn, HeroRebornType::kHeroQuality},
                                  {kHeroSkillReborn, HeroRebornType::kHeroSkill},
                                  {kEquipQualityReborn, HeroRebornType::kEquipQuality},
                                  {kEquipStarReborn, HeroRebornType::kEquipStar}}) {
    const std::string type(kind);
    handleHero(server, ask, [type](PlayerData& player, Hero& hero, const HeroReset& asked) -> AnswerTo<GivenBack> {
      const int equipType = static_cast<int>(asked.equipType.value_or(1));
      const Reborn rules(player.world());
      // Must be read before the changes and the removal below, which take away what it is worked
      // out from.
      const Amounts back = rules.rewards(hero, type, equipType);
      if (const int code = pay(player, rules.step(hero, type, equipType))) return code;
      setAll(player, heroPath(hero.getId()), rules.resetChanges(hero, type, equipType));
      for (const auto& equip : hero.getEquips()) refreshRebornLocks(player, *equip);
      // Without this, the next payToGrow() would build on materials that were already returned.
      player.remove(heroPath(hero.getId(), "paid." + paidName(type, equipType)));
      player.add(kDevelop + "reborn." + type + ".times", 1);
      return GivenBack{give(player, back)};
    });
  }
}

}  // namespace qel::develop
