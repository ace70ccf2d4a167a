/*
 * Tells for one condition of a task whether a deed counts for it, how far the player is if that
 * can be read from what he has, and whether his present level still lets him reach it. Tables
 * keyed by the condition's type or by the deed drive all three, so a new goal is mostly a new row.
 * A TaskGoal only refers to its condition, which has to outlive it.
 */
#include "qel/gameplay/task/model/TaskGoal.h"

#include <algorithm>

#include "legs/World.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/Skill.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/minigame/model/ClubMiniGameList.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"
#include "qel/gameplay/minigame/model/MiniGameConfig.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

namespace {

template <class Test>
double heroesThat(World& world, Test test) {
  const auto& heroes = world.get<HeroList>().getHeros();
  return static_cast<double>(std::ranges::count_if(heroes, [&](const auto& one) { return test(*one.second); }));
}

double passedPoints(World& world, std::string_view mapId) {
  const BaseStageMap* map = world.get<Stages>().getMapById(mapId);
  return map ? map->getPassPointCount() : 0;
}

/// The mini game that the condition names, while its activity is open; null otherwise.
const MiniGameActivity* openMiniGame(World& world, const Value& condition) {
  // The first activity with the right type ends the search. If it is no MiniGameActivity the cast
  // gives null, and the scores then read 0, as they do when the activity is missing from the list.
  for (const BaseActivity* activity : world.get<ActivityList>().getActivitysByType("MINIGAME"))
    if (activity->getActivityConfig()["MiniGameConfig"]["type"].view() == condition["params"].at(0).view())
      return dynamic_cast<const MiniGameActivity*>(activity);
  return nullptr;
}

/// The goals that are measured. For goals about heroes, "factor1" has the value to reach first, then the number of
/// heroes.
struct Measure {
  std::string_view kind;
  double (*measure)(World&, const Value& condition);
};
constexpr Measure kMeasures[] = {
    {"PlayerLevelReach", [](World& world, const Value&) -> double { return world.get<Player>().getLevel(); }},
    {"HeroNumReach", [](World& world, const Value&) -> double { return world.get<HeroList>().getHeroCount(); }},
    {"Condi_QualityCollect",
     [](World& world, const Value& condition) {
       const auto wanted = condition["factor1"].at(0).integer();
       return heroesThat(world, [&](const Hero& hero) { return hero.getQuality() >= wanted; });
     }},
    {"Condi_StarCollect",
     [](World& world, const Value& condition) {
       const auto wanted = condition["factor1"].at(0).integer();
       return heroesThat(world, [&](const Hero& hero) { return hero.getStar() >= wanted; });
     }},
    // "params": [map, point]
    {"Condi_CommonStage",
     [](World& world, const Value& condition) -> double {
       // Passed is 1 and not passed is 0, so a factor1 of [1] asks for the pass.
       return world.get<Stages>().isPass(condition["params"].at(1).view());
     }},
    // "params": [map]. Counts the points of the map that were won.
    {"Condi_StageMap",
     [](World& world, const Value& condition) { return passedPoints(world, condition["params"].at(0).view()); }},
    // "params": [MiniGameType]
    {"Condi_MiniGameBest",
     [](World& world, const Value& condition) -> double {
       const MiniGameActivity* game = openMiniGame(world, condition);
       return game ? game->getHistoryHighestScore() : 0;
     }},
    {"Condi_MiniGameTotal",
     [](World& world, const Value& condition) -> double {
       const MiniGameActivity* game = openMiniGame(world, condition);
       return game ? game->getTotalScore() : 0;
     }},
    // Today's best score in the club's game MiniGameType::kPlaneWar.
    {"Condi_ClubPlaneScore",
     [](World& world, const Value&) -> double {
       const auto* game =
           dynamic_cast<ClubPlaneGame*>(world.get<ClubMiniGameList>().getGameByType(MiniGameType::kPlaneWar));
       return game ? game->getDailyHighScore() : 0;
     }},
};

const Measure* measureOf(const Value& condition) {
  const std::string_view kind = condition["conditionType"].view();
  const auto found = std::find_if(std::begin(kMeasures), std::end(kMeasures),
                                  [&](const Measure& measure) { return measure.kind == kind; });
  return found == std::end(kMeasures) ? nullptr : found;
}

/// A kind of growth that the player's level limits, and how many more steps a hero can take in it.
struct Growth {
  std::string_view deed;
  int (*stepsLeft)(World&, const Hero&);
};
constexpr Growth kGrowths[] = {
    {DeedKind::kHeroLevel,
     [](World& world, const Hero& hero) {
       // Special experience items may have raised the hero above the limit.
       return std::max(HeroGrowth(world).levelLimit(false) - hero.getLevel(), 0);
     }},
    {DeedKind::kHeroQuality,
     [](World& world, const Hero& hero) {
       const HeroGrowth growth(world);
       // A hero above the limit is measured by his own level, which may already allow further
       // steps.
       const int limit = std::max(growth.levelLimit(false), hero.getLevel());
       int left = 0, quality = hero.getQuality();
       // Walks up from the hero's quality until there is no next one or the level for the step is
       // out of reach. If leaving quality 1 needs level 10 and leaving 2 needs level 20, a limit
       // of 15 gives one step.
       for (; growth.nextQuality(quality) > 0 && growth.levelForQuality(quality) <= limit; ++left)
         quality = growth.nextQuality(quality);
       return left;
     }},
    {DeedKind::kSkillLevel,
     [](World& world, const Hero& hero) {
       const int limit = std::max(HeroGrowth(world).levelLimit(false), hero.getLevel());
       // Each skill is cut off at 0 on its own, so one above the limit takes nothing from the
       // others: with limit 30, skills at 25 and 34 leave 5 steps, not 1.
       int left = 0;
       // A hero who was reborn may have skills above the limit of his level.
       for (const Skill* skill : hero.getSkillList().getStrengthenSkills())
         if (!skill->getLock()) left += std::max(limit - skill->getLevel(), 0);
       return left;
     }},
    {DeedKind::kEquipLevel,
     [](World& world, const Hero& hero) {
       int left = 0;
       for (const auto& equip : hero.getEquips()) left += EquipGrowth(world).levelLimit(*equip) - equip->getLevel();
       return left;
     }},
};

/// The types of some conditions differ from the DeedKind that they count. `with` is "" when it doesn't matter with what
/// the deed was done.
struct OtherName {
  std::string_view goal, deed, with;
};
// counts() stops at the first row with the asked goal, so a goal may stand here only once.
// Condi_GoldDraw, for example, counts a kDraw deed only if `with` contains "GOLD".
constexpr OtherName kOtherNames[] = {{"Condi_CommonStageTimes", DeedKind::kWinStage, StageType::kNormal},
                                     {"Condi_DiamondDraw", DeedKind::kDraw, "DIAMOND"},
                                     {"Condi_GoldDraw", DeedKind::kDraw, "GOLD"},
                                     {"Condi_IR_VigourCount", DeedKind::kSpend, CurrencyIdKind::kVigour},
                                     {"Condi_HkillLevelUp", DeedKind::kSkillLevel, ""}};

}  // namespace

double TaskGoal::target() const {
  const Value& factors = _condition["factor1"];
  // The target is the last number: [3] gives 3, and [4, 10] gives 10, with the 4 left for
  // measure() to read as the value that a hero needs.
  return factors.size() == 0 ? 0 : factors.at(factors.size() - 1).number();
}

bool TaskGoal::counts(std::string_view deed, const std::vector<std::string_view>& with) const {
  const auto did = [&with](std::string_view one) { return std::ranges::find(with, one) != with.end(); };
  const std::string_view asked = _condition["conditionType"].view();
  // For a goal with another name the table decides alone, and the condition's params aren't read.
  for (const OtherName& name : kOtherNames)
    if (name.goal == asked) return name.deed == deed && (name.with.empty() || did(name.with));
  // Each param must be in `with`, in whatever order, and extra entries there do no harm. Without
  // params, a deed of that kind counts whatever it was done with.
  const auto& wanted = _condition["params"].items();
  return asked == deed && std::ranges::all_of(wanted, [&](const Value& one) {
           // Some params are numbers, such as a floor.
           return did(one.text());
         });
}

bool TaskGoal::isMeasured() const { return measureOf(_condition) != nullptr; }

std::optional<double> TaskGoal::measure(World& world) const {
  const Measure* known = measureOf(_condition);
  return known ? std::optional(known->measure(world, _condition)) : std::nullopt;
}

bool TaskGoal::isInReach(World& world, double done) const {
  // With an empty `with`, a goal under the deed's own name matches only if it has no params. A
  // goal that matches no growth isn't limited by the level, so it counts as reachable.
  const auto growth = std::ranges::find_if(kGrowths, [this](const Growth& one) { return counts(one.deed, {}); });
  if (growth == std::end(kGrowths)) return true;
  // Adds what all heroes can still gain. With 5 done, a target of 20 and two heroes with 6 and 4
  // steps left, 15 is too few and the goal is out of reach.
  for (const auto& [id, hero] : world.get<HeroList>().getHeros()) done += growth->stepsLeft(world, *hero);
  return done >= target();
}

}  // namespace qel
