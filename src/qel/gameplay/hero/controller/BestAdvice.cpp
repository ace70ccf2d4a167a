#include "qel/gameplay/hero/controller/BestAdvice.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/base/Client.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/skill/Skill.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

HeroAdvice bestAdvice(Client& client, const Hero& hero, const std::function<void(StrengthenViewType)>& openPage) {
  World& world = client.world();
  const HeroSystem& heroes = client.get<HeroSystem>();
  const Bag& bag = world.get<Bag>();
  const HeroGrowth growth(world);
  const std::int64_t now = HeroNumbers::of(hero).combat;
  HeroAdvice best;
  const auto offer = [&](const char* what, StrengthenViewType page, const Value& change) {
    best.offer({heroes.text(what), HeroNumbers::with(hero, change).combat - now, [openPage, page] { openPage(page); }});
  };
  const auto open = [&](const char* function) { return static_cast<bool>(SystemKeeper(world).isUnlock(function)); };

  const auto& cocoa = world.config().constant("Hero_ExpItem").items();
  if (open("Hero_LevelUp") && hero.getLevel() < world.get<Player>().getLevel() &&
      std::ranges::any_of(cocoa, [&](const Value& item) { return bag.count(item.view()) > 0; }))
    offer("Hero_Advice_Level", StrengthenViewType::kLevel, Value::map({{"level", hero.getLevel() + 1}}));
  if (open("Hero_Quality") && growth.qualityStep(hero).possible(bag))
    offer("Hero_Advice_Quality", StrengthenViewType::kEvolution,
          Value::map({{"quality", growth.nextQuality(hero.getQuality())}}));
  if (open("Hero_StarUp") && growth.starStep(hero).possible(bag))
    offer("Hero_Advice_Star", StrengthenViewType::kStar, Value::map({{"star", hero.getStar() + 1}}));
  if (open("Hero_Skill") && heroes.hasRedPointBySkill(hero.getId())) {
    const auto skills = hero.getSkillList().getStrengthenSkills();
    const auto lowest = std::ranges::min_element(skills, [](const Skill* a, const Skill* b) {
      return std::pair(a->getLevel() == 0, a->getLevel()) < std::pair(b->getLevel() == 0, b->getLevel());
    });
    if (lowest != skills.end() && (*lowest)->getLevel() > 0)
      offer("Hero_Advice_Skill", StrengthenViewType::kSkill,
            Value::map({{"skills",
                         Value::map({{(*lowest)->getSlotId(), Value::map({{"level", (*lowest)->getLevel() + 1}})}})}}));
  }
  for (const HeroDoor& door : client.get<HeroDoors>().all())
    if (door.advice && open(door.unlock.c_str())) best.offer(door.advice(hero.getId()));
  return best;
}

}  // namespace qel
