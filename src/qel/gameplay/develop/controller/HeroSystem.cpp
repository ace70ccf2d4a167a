/*
 * Answers what screens ask about heroes (names, show data, red points) and sends the player's hero
 * requests. The queries are const: they read the player's heroes and bag, the tables and, for one
 * hint, the local storage, while HeroGrowth, SystemKeeper and SkillAdvice work out growth, unlocks
 * and skill advice. Requests go through DevelopService::ask with a bound handler, which reports by
 * an event, a callback or both. The handlers here change no hero themselves; they only tell others
 * that an answer came.
 */
#include "qel/gameplay/develop/HeroSystem.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/base/Events.h"
#include "qel/base/Then.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/QualityName.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/skill/SkillSlots.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/spstage/model/SpStages.h"
#include "qel/utils/LocalStorage.h"

namespace qel {
namespace {

using namespace protocol::develop;

/// Set in the local storage once the player has used exp items. The role id follows the key.
const std::string kExpItemsSeen = "StrenthenView_Level";

}  // namespace

// Falls back to the first owned hero when the wished one is not owned. The result is empty only if
// the player owns no hero at all, so callers have to expect an empty id.
std::string HeroSystem::getOwnHero(std::string_view wished) const {
  if (hasHero(wished)) return std::string(wished);
  const std::vector<std::string> own = getOwnHeroIds();
  return own.empty() ? std::string() : own.front();
}

HeroName HeroSystem::getHeroName(std::string_view heroId, int quality) const {
  // Quality 0 stands for "not given": an owned hero then uses its current quality, any other the
  // base quality of its row.
  if (quality == 0) {
    const Hero* hero = getHeroById(heroId);
    quality = hero ? hero->getQuality() : world().config().row<HeroBaseRow>(heroId).baseQuality;
  }
  // Ten quality points make one color, held within 1 to 6: quality 35 gives color 3, quality 5
  // gives 0 and is raised to 1, quality 70 gives 7 and is lowered to 6.
  const int color = std::clamp(quality / 10, 1, 6);
  return {text(std::string(heroId) + "_Name"), GameStyle::getColor(color), color};
}

std::string HeroSystem::getQualityName(int quality) const { return qualityName(world(), quality); }

// Fills the data in layers: first what the id alone gives, then the values of the table, then
// those of the owned hero. An opponent without a row keeps just id, name and model.
HeroShowData HeroSystem::getHeroShowData(std::string_view heroId) const {
  const auto config = world().config().row<"HeroBase">(heroId);
  HeroShowData data;
  data.id = heroId;
  data.name = text(data.id + "_Name");
  data.modelId = "Model_" + data.id;
  // A hero without a row is only met as an opponent.
  if (config.isNull()) return data;
  data.roleDesc = text(config["RoleDesc"].text());
  data.shortDesc = text(config["ShortDesc"].text());
  data.type = config["Type"].text();
  data.sectType = config["SectType"].text();
  data.namePic = config["NamePic"].text();
  data.rarity = config["Rarity"].asInt();
  data.quality = config["BaseQuality"].asInt(10);
  data.star = config["BaseStar"].asInt(1);
  // Must come after the table values, because the hero's current rarity, quality and star replace
  // the base ones. The early return keeps the preview skills below from being added to the real
  // ones.
  if (const Hero* hero = getHeroById(heroId)) {
    data.owned = true;
    data.rarity = hero->getRareity();
    data.quality = hero->getQuality();
    data.star = hero->getStar();
    data.level = hero->getLevel();
    data.combat = hero->getCombat();
    for (const Skill* skill : hero->getSkillList().getStrengthenSkills())
      data.skills.push_back({skill->getSkillId(), skill->getSlotId(), skill->getLevel(), skill->getLock()});
    return data;
  }
  const SkillSlots slots(world().config());
  // A hero that is not owned is shown with its starting skills, each at level 1 and without a
  // lock.
  data.skills.push_back({config["UniqueSkill"].text(), slots.firstOfKind(SkillSlotType::kUnique), 1, false});
  // The kind names both the table column and the group of slots, and the two are matched by index:
  // the second entry of the column goes to the second slot of that kind.
  for (std::string_view kind : {SkillSlotType::kSkill, SkillSlotType::kPassive}) {
    const std::vector<std::string> ids = slots.ofKind(kind);
    for (std::size_t i = 0; i < ids.size(); ++i)
      data.skills.push_back({config.record()[kind].at(i).text(), ids[i], 1, false});
  }
  return data;
}

std::int64_t HeroSystem::getNeedExpByLevel(int level) const { return HeroGrowth(world()).needExp(level); }
std::int64_t HeroSystem::getItemExtraExp(std::int64_t exp) const { return HeroGrowth(world()).extraExp(exp); }

// Tries out spending all exp in the bag on this hero, up to the level limit, and compares levels.
// If a hero of level 20 would reach 21 the point shows; if it would only gain part of a level it
// does not.
bool HeroSystem::hasRedPointByLevel(std::string_view heroId) const {
  const Hero* hero = getHeroById(heroId);
  if (!hero || !SystemKeeper(world()).isUnlock("Hero_LevelUp")) return false;
  const HeroGrowth growth(world());
  return growth.afterExp(*hero, growth.expInBag(), growth.levelLimit(false)).level > hero->getLevel();
}

// Shows once the exp stage is passed and until the flag in the local storage is set. The flag
// belongs to the role and not to a hero, so closing the hint on one hero closes it for the others
// too.
bool HeroSystem::hasRedPointBySpStageInLevelView(std::string_view heroId) const {
  if (!SpStages(world()).isPassed("StageSp_Exp") || client().storage().boolean(kExpItemsSeen + client().noteId()))
    return false;
  const Hero* hero = getHeroById(heroId);
  const HeroGrowth growth(world());
  // Tries out a single point of exp and asks for an empty pool afterwards. The hero is tested
  // first because afterExp takes it by reference.
  return hero && growth.afterExp(*hero, 1, growth.levelLimit(false)).pool == 0;
}

void HeroSystem::closeRedPointBySpStageInLevelView(std::string_view heroId) {
  // Nothing is stored or dispatched unless the hint shows now. Since the stored flag turns the
  // query above false, a second call ends here and sends no further refresh.
  if (!hasRedPointBySpStageInLevelView(heroId)) return;
  client().storage().set(kExpItemsSeen + client().noteId(), true);
  dispatch(EVT_REDPOINT_REFRESH);
}

// Needs an owned hero, the unlocked system and a next step that the bag makes possible. The null
// test has to stay first, as qualityStep dereferences the hero.
bool HeroSystem::hasRedPointByQuality(std::string_view heroId) const {
  const Hero* hero = getHeroById(heroId);
  return hero && SystemKeeper(world()).isUnlock("Hero_Quality") &&
         HeroGrowth(world()).qualityStep(*hero).possible(world().get<Bag>());
}

bool HeroSystem::hasRedPointByStar(std::string_view heroId) const {
  const Hero* hero = getHeroById(heroId);
  return hero && SystemKeeper(world()).isUnlock("Hero_StarUp") &&
         HeroGrowth(world()).starStep(*hero).possible(world().get<Bag>());
}

bool HeroSystem::hasRedPointBySkill(std::string_view heroId) const {
  if (!SystemKeeper(world()).isUnlock("Hero_Skill")) return false;
  const SkillAdvice advice = adviseSkills(heroId);
  // One advised slot is enough for the point. Screens that mark single slots can take the same
  // advice from adviseSkills, so both agree.
  return std::ranges::find(advice.slots, true) != advice.slots.end();
}

SkillAdvice HeroSystem::adviseSkills(std::string_view heroId) const {
  const Hero* hero = getHeroById(heroId);
  if (!hero) return {};
  ConfigReader& config = world().config();
  const Bag& bag = world().get<Bag>();
  std::vector<SkillAdvice::SkillState> skills;
  // Follows the configured show order but skips slots in which the hero has no skill. The list can
  // thus be shorter than the constant: with the second of four slots missing, the third slot's
  // skill stands at index 1.
  for (const Value& slot : config.constant("Hero_SkillShowPosition").items())
    if (const Skill* skill = hero->getSkillList().getSkillBySlotId(slot.view()))
      skills.push_back(
          {skill->getLockState(), skill->getLevel(), HeroGrowth(world()).skillGold(hero->getId(), skill->getLevel())});
  return SkillAdvice::of(skills, {.heroLevel = hero->getLevel(),
                                  .playerLevel = world().get<Player>().getLevel(),
                                  .points = bag.count(CurrencyIdKind::kSkillPoint),
                                  .gold = bag.count(CurrencyIdKind::kGold),
                                  .gap = config.constant("Hero_SkillOneKeyUp").asInt(),
                                  .enoughPoints = config.constant("Hero_SkillPoint_Reddot").integer(),
                                  .lastPlayerLevel = config.constant("Hero_Skillupgrade_Reddot").asInt()});
}

bool HeroSystem::hasRedPointByRelationId(std::string_view heroId, std::string_view relationId) const {
  const Hero* hero = getHeroById(heroId);
  if (!hero || !SystemKeeper(world()).isUnlock("Hero_Relation")) return false;
  // The first piece of equipment with this relation decides; later ones are not looked at.
  for (const auto& equip : hero->getEquips())
    if (equip->getRelationId() == relationId)
      return get<EquipSystem>().hasSingleEquipRedPointByHeroId(heroId, equip->getId());
  return false;
}

// Leaves out the relation and the exp stage hints, which have to be asked for separately.
bool HeroSystem::hasRedPoint(std::string_view heroId) const {
  return hasRedPointByLevel(heroId) || hasRedPointByQuality(heroId) || hasRedPointByStar(heroId) ||
         hasRedPointBySkill(heroId);
}

// Looks at the heroes in the waves of the main team, not at its support or at heroes outside the
// team. Only when none of them has a point does it go through the hero table for one that can be
// composed.
bool HeroSystem::hasAnyRedPoint() const {
  for (const Team::Places& wave : world().get<TeamBook>().activeTeam(TeamType::kMain).getWaves())
    for (const auto& [place, id] : wave)
      if (hasRedPoint(id)) return true;
  const auto& all = world().config().getKeysOfTable("HeroBase");
  return std::ranges::any_of(all, [this](const std::string& id) { return canCompose(id); });
}

bool HeroSystem::canCompose(std::string_view heroId) const {
  // An owned hero never counts as composable, even if the bag covers the cost again.
  return !hasHero(heroId) && world().get<Bag>().covers({HeroGrowth(world()).composeCost(heroId)});
}

void HeroSystem::useExpItems(const std::string& heroId, const Amounts& items, StrengCostExpItemType kind,
                             std::function<void()> answered) {
  ExpItemsForHero used{heroId, {}};
  for (const Amount& item : items) used.items.push_back({item.id, item.amount});
  get<DevelopService>().ask(kind == StrengCostExpItemType::kNormal ? kUseCommonExpItems : kUseSpExpItems, used,
                            bind([=, this](const Nothing&) {
                              if (answered) answered();
                              dispatch(EVT_HEROLEVELUP_SUCC, {heroId});
                            }),
                            answered);
}

void HeroSystem::requestHeroEvolutionUp(const std::string& heroId) {
  get<DevelopService>().ask(kHeroEvolutionUp, {heroId},
                            bind([=, this](const Nothing&) { dispatch(EVT_HEROEVOLUTIONLUP_SUCC, {heroId}); }));
}

void HeroSystem::requestHeroStarUp(const std::string& heroId) {
  get<DevelopService>().ask(kNewHeroStarUp, {heroId},
                            bind([=, this](const Nothing&) { dispatch(EVT_HEROSTARUP_SUCC, {heroId}); }));
}

void HeroSystem::requestStarUpLock(const std::vector<std::string>& itemIds, std::function<void()> done) {
  // Sends no event; done is the only notice the caller gets.
  get<DevelopService>().ask(kStarUpLock, {itemIds}, bind(then(std::move(done))));
}

void HeroSystem::requestHeroSkillUp(const std::string& heroId, const std::string& slotId, int upTimes) {
  // The event names hero and slot but not upTimes, so listeners have to read the new level from
  // the skill.
  get<DevelopService>().ask(kHeroSkillUp, {heroId, slotId, upTimes}, bind([=, this](const Nothing&) {
                              dispatch(EVT_HEROSKILLUP_SUCC, {heroId, slotId});
                            }));
}

void HeroSystem::requestUnLockHeroSkill(const std::string& heroId, const std::string& slotId,
                                        std::function<void()> done) {
  // The event goes out before done, the other way round than in useExpItems; done may be left
  // empty.
  get<DevelopService>().ask(kUnLockHeroSkill, {heroId, slotId}, bind([=, this, done = std::move(done)](const Nothing&) {
                              dispatch(EVT_HEROSKILLUNLOCK_SUCC, {heroId, slotId});
                              if (done) done();
                            }));
}

// One request covers the skills of the hero together, so its event carries no slot.
void HeroSystem::heroSkillQuickLvUp(const std::string& heroId, int upTimes) {
  get<DevelopService>().ask(kHeroSkillQuickLvUp, {heroId, upTimes},
                            bind([=, this](const Nothing&) { dispatch(EVT_HEROSKILLQUICKUP_SUCC, {heroId}); }));
}

void HeroSystem::requestBuySkillPoint() {
  get<DevelopService>().ask(kBuySkillPoint, {}, bind([this](const Nothing&) { dispatch(EVT_BUYSKILLPOINT_SUCC); }));
}

void HeroSystem::requestUpInnerAttributePoint(const std::string& heroId, int index, std::function<void()> answered) {
  get<DevelopService>().ask(kUpInnerAttributePoint, {heroId, index}, bind([=, this](const Nothing&) {
                              // The caller's callback comes first and the event second, as in
                              // useExpItems.
                              answered();
                              dispatch(EVT_HEROINNERATTRIBUTEPOINT_SUCC, {heroId});
                            }),
                            answered);
}

void HeroSystem::requestUpInnerAttribute(const std::string& heroId, std::function<void()> answered) {
  get<DevelopService>().ask(kUpInnerAttribute, {heroId}, bind([=, this](const Nothing&) {
                              answered();
                              dispatch(EVT_HEROINNERATTRIBUTEPAGE_SUCC, {heroId});
                            }),
                            answered);
}

}  // namespace qel
