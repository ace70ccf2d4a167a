// Skill levels and skill points.
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

// Skills are stored by the slot they sit in, not by an id of the skill.
std::string skillPath(const Hero& hero, std::string_view slot, const char* field) {
  return heroPath(hero.getId(), "skills." + std::string(slot) + "." + field);
}

int raiseHeroSkill(PlayerData& player, Hero& hero, const SkillSteps& asked) {
  // A request that names no number of steps asks for one.
  const int times = static_cast<int>(asked.upTimes.value_or(1));
  // All the steps are priced and paid together, so the player gets the whole number asked for or
  // none.
  if (const int code = payToGrow(player, hero, HeroRebornType::kHeroSkill,
                                 HeroGrowth(player.world()).skillStep(hero, asked.slotId, times)))
    return code;
  // The new level is the present one plus the paid steps: level 4 raised 3 times is stored as 7.
  player.set(skillPath(hero, asked.slotId, "level"),
             hero.getSkillList().getSkillBySlotId(asked.slotId)->getLevel() + times);
  // The deed counts levels, not requests, so three steps at once count as much as three single
  // ones.
  player.did({DeedKind::kSkillLevel, static_cast<double>(times), {hero.getId()}});
  return 0;
}

int unlock(PlayerData& player, Hero& hero, const HeroSlot& asked) {
  // The step carries both the price and the reason for a refusal, and the lock is opened only once
  // pay returns 0.
  if (const int code = pay(player, HeroGrowth(player.world()).skillUnlock(hero, asked.slotId))) return code;
  player.set(skillPath(hero, asked.slotId, "lock"), static_cast<int>(SkillLockState::kUnLock));
  return 0;
}

/// The code that tells why none of a hero's skills can rise.
int refuseAll(PlayerData& player, const Hero& hero) {
  // Looks for the first skill whose next step is allowed. Since raiseAll still found nothing to
  // raise, the price must be what is missing, and the code is that for its costs. When each step
  // is refused, the answer is the level limit.
  for (const Skill* skill : hero.getSkillList().getStrengthenSkills())
    if (const GrowthStep step = HeroGrowth(player.world()).skillStep(hero, skill->getSlotId(), 1); !step.refusal)
      return refuseUnpaid(player, step.costs);
  return kLevelLimit;
}

/// Raises all skills of a hero, the lowest first, as far as gold and skill points go.
int raiseAll(PlayerData& player, Hero& hero, const AllSkillSteps& asked) {
  const HeroGrowth::QuickSkills quick = HeroGrowth(player.world()).quickSkills(hero, static_cast<int>(asked.upTimes));
  if (quick.levels.empty()) return refuseAll(player, hero);
  // One payment covers all slots, before the first level is written, so the skills rise together
  // or not at all.
  if (const int code = payToGrow(player, hero, HeroRebornType::kHeroSkill, {quick.costs})) return code;
  double raised = 0;
  for (const auto& [slot, level] : quick.levels) {
    // quickSkills gives the level to reach, not the steps, so the old level is subtracted, and
    // that before the new one is written. Slots going from 3 to 5 and from 4 to 5 make 3 levels
    // for the deed.
    raised += level - hero.getSkillList().getSkillBySlotId(slot)->getLevel();
    player.set(skillPath(hero, slot, "level"), level);
  }
  player.did({DeedKind::kSkillLevel, raised, {hero.getId()}});
  return 0;
}

int buySkillPoints(PlayerData& player) {
  // The offer is taken once, before the count of purchases goes up, so that the amount given
  // belongs to the price that was paid.
  const Purchases::Offer offer = Purchases(player.world()).skillPoints();
  if (const int code = pay(player, offer.step)) return code;
  player.add(kPlayer + "timeRecord." + std::string(TimeRecordType::kBuySkillPoint) + ".time", 1);
  give(player, Amounts{{std::string(CurrencyIdKind::kSkillPoint), offer.amount}});
  return 0;
}

}  // namespace

void skills(Server& server) {
  // Handlers added with handleHero also receive the hero concerned; buying skill points concerns
  // the player alone and uses the plain form.
  handleHero(server, kHeroSkillUp, raiseHeroSkill);
  handleHero(server, kUnLockHeroSkill, unlock);
  handleHero(server, kHeroSkillQuickLvUp, raiseAll);
  // This skill grows with the stars of the hero, and is never raised by itself.
  handleHero(server, kHeroVelarSkillUp, [](PlayerData&, Hero&) { return int{kAlreadyDone}; });
  server.handle(kBuySkillPoint, buySkillPoints);
}

}  // namespace qel::develop
