// Skill levels and Tricks.
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "server/features/develop/Develop.h"

namespace qel::develop {
namespace {

std::string skillPath(const Hero& hero, std::string_view slot, const char* field) {
  return heroPath(hero.getId(), "skills." + std::string(slot) + "." + field);
}

/// {heroId, slotId, upTimes}
Answer raise(Request request, Hero& hero) {
  const std::string slot = request.params["slotId"].text();
  const int times = timesOf(request.params, "upTimes", 100);
  if (const int code = payToGrow(request.player, hero, HeroRebornType::kHeroSkill,
                                 HeroGrowth(request.player.world()).skillStep(hero, slot, times)))
    return Answer::refuse(code);
  request.player.set(skillPath(hero, slot, "level"), hero.getSkillList().getSkillBySlotId(slot)->getLevel() + times);
  request.player.did({DeedKind::kSkillLevel, static_cast<double>(times), {hero.getId()}});
  return {};
}

/// {heroId, slotId}
Answer unlock(Request request, Hero& hero) {
  const std::string slot = request.params["slotId"].text();
  if (const int code = pay(request.player, HeroGrowth(request.player.world()).skillUnlock(hero, slot)))
    return Answer::refuse(code);
  request.player.set(skillPath(hero, slot, "lock"), static_cast<int>(SkillLockState::kUnLock));
  return {};
}

/// {heroId, upTimes}: each skill by so many levels; the lowest first, as far as gold and Tricks go.
Answer raiseAll(Request request, Hero& hero) {
  const HeroGrowth::QuickSkills quick =
      HeroGrowth(request.player.world()).quickSkills(hero, countOf(request.params["upTimes"], 1000));
  if (quick.levels.empty()) return Answer::refuse(kNotEnough);
  if (const int code = payToGrow(request.player, hero, HeroRebornType::kHeroSkill, {quick.costs}))
    return Answer::refuse(code);
  double raised = 0;
  for (const auto& [slot, level] : quick.levels) {
    raised += level - hero.getSkillList().getSkillBySlotId(slot)->getLevel();
    request.player.set(skillPath(hero, slot, "level"), level);
  }
  request.player.did({DeedKind::kSkillLevel, raised, {hero.getId()}});
  return {};
}

Answer buySkillPoints(Request request) {
  const Purchases::Offer offer = Purchases(request.player.world()).skillPoints();
  if (const int code = pay(request.player, offer.step)) return Answer::refuse(code);
  request.player.add(kPlayer + "timeRecord." + std::string(TimeRecordType::kBuySkillPoint) + ".time", 1);
  give(request.player, Amounts{{std::string(CurrencyIdKind::kSkillPoint), offer.amount}});
  return {};
}

}  // namespace

void skills(Server& server) {
  handleHero(server, kHeroSkillUp, raise);
  handleHero(server, kUnLockHeroSkill, unlock);
  handleHero(server, kHeroSkillQuickLvUp, raiseAll);
  handleHero(server, kHeroVelarSkillUp,
             [](Request, Hero&) { return Answer::refuse(kAlreadyDone); });  // it follows the stars
  server.handle(kBuySkillPoint, buySkillPoints);
}

}  // namespace qel::develop
