/*
 * Compares the steps that a hero could take now by the combat that each would add, and returns the
 * largest. Levels, quality, stars, skills and the entrances of other features all pass through
 * HeroAdvice::offer, so they compete on the same number. Nothing is spent or changed here.
 */
#include "qel/gameplay/hero/controller/BestAdvice.h"

#include "qel/base/Client.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/skill/Skill.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/hero/view/HeroPageHost.h"

namespace qel {

HeroAdvice bestAdvice(Client& client, const Hero& hero, HeroPageHost& screen) {
  World& world = client.world();
  const HeroSystem& heroes = client.get<HeroSystem>();
  const HeroGrowth growth(world);
  const std::int64_t now = HeroNumbers::of(hero).combat;
  HeroAdvice best;
  // Works out the hero's combat as if `change` were already made, and takes off today's.
  const auto gainOf = [&](const Value& change) { return HeroNumbers::with(hero, change).combat - now; };
  const auto offer = [&](const char* what, StrengthenViewType page, const Value& change) {
    // The advice keeps a reference to `screen`, so it must not be opened after the screen is gone.
    best.offer({heroes.text(what), gainOf(change), [&screen, page] { screen.openTab(page); }});
  };

  if (heroes.hasRedPointByLevel(hero.getId()))
    offer("Hero_Advice_Level", StrengthenViewType::kLevel, Value::map({{"level", hero.getLevel() + 1}}));
  if (heroes.hasRedPointByQuality(hero.getId()))
    offer("Hero_Advice_Quality", StrengthenViewType::kEvolution,
          Value::map({{"quality", growth.nextQuality(hero.getQuality())}}));
  if (heroes.hasRedPointByStar(hero.getId()))
    offer("Hero_Advice_Star", StrengthenViewType::kStar, Value::map({{"star", hero.getStar() + 1}}));
  if (SystemKeeper(world).isUnlock("Hero_Skill"))
    for (const Skill* skill : hero.getSkillList().getStrengthenSkills()) {
      const std::string& slot = skill->getSlotId();
      const bool isNew = skill->getLock();
      const GrowthStep step = isNew ? growth.skillUnlock(hero, slot) : growth.skillStep(hero, slot);
      // Skills are checked against the bag here, where the steps above rely on red points.
      if (!step.possible(world.get<Bag>())) continue;
      const Value learned = Value::map({{"lock", static_cast<int>(SkillLockState::kUnLock)}});
      const Value raised = Value::map({{"level", skill->getLevel() + 1}});
      // The change is nested by slot: raising a skill from level 3 gives "skills", then the slot,
      // then "level" 4. A locked skill changes its lock instead.
      best.offer({skill->getName(), gainOf(Value::map({{"skills", Value::map({{slot, isNew ? learned : raised}})}})),
                  [&screen, slot] { screen.openSkill(slot); }});
    }
  for (const HeroEntrance& entrance : client.get<HeroEntrances>().all())
    if (entrance.advice && SystemKeeper(world).isUnlock(entrance.unlock)) best.offer(entrance.advice(hero.getId()));
  // Offers replace only a smaller gain, so ties keep the earlier one, and without any gain this is
  // still the empty advice with 0.
  return best;
}

}  // namespace qel
