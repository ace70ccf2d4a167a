/*
 * Describes conditions, decides whether they are reached, and stores the progress of tasks from
 * the server. A check joins two registries: a value function measures the player, and an algorithm
 * compares the result with the condition's factor. The config row of the condition's type names
 * both by key, so new kinds can be registered from outside. The constructor registers the basic
 * ones, then subscribes to the updates that fill the task lists.
 */
#include "qel/gameplay/condition/model/Conditionkeeper.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/condition/model/ConditionText.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

namespace qel {

namespace {

// Gives the highest measure of all heroes, such as 5 for stars 3, 5 and 4, and 0 when there are
// none.
template <class Measure>
double bestHero(World& world, Measure measure) {
  double best = 0;
  for (const auto& [id, hero] : world.get<HeroList>().getHeros()) best = std::max<double>(best, measure(*hero));
  return best;
}

}  // namespace

Conditionkeeper::Conditionkeeper(World& world) : _world(world) {
  registerConditionValueFunc("PlayerLevel", [](World& w) { return w.get<Player>().getLevel(); });
  registerConditionValueFunc("VipLevel", [](World& w) { return w.get<Player>().getVipLevel(); });
  registerConditionValueFunc("HeroCount", [](World& w) { return w.get<HeroList>().getHeroCount(); });
  registerConditionValueFunc("BestQuality",
                             [](World& w) { return bestHero(w, [](const Hero& h) { return h.getQuality(); }); });
  registerConditionValueFunc("BestStar",
                             [](World& w) { return bestHero(w, [](const Hero& h) { return h.getStar(); }); });
  // Without a value the goal counts as not reached. With factor1 [30], a value of 30 passes and 29
  // doesn't.
  registerAlgorlthm("AtLeast", [](std::optional<double> value, const Value& factor1) {
    return value && *value >= factor1.at(0).number();
  });
  _synced = world.get<PlayerSync>().onChange("develop.developTaskCenter",
                                             [this](const Value& center) { syncDevelopConditions(center); });
}

// A key that is already registered gets the new function in place of the old one.
void Conditionkeeper::registerConditionValueFunc(std::string key, ValueFunction function) {
  _values.insert_or_assign(std::move(key), std::move(function));
}

void Conditionkeeper::registerAlgorlthm(std::string key, Algorithm algorithm) {
  _algorithms.insert_or_assign(std::move(key), std::move(algorithm));
}

void Conditionkeeper::syncDevelopConditions(const Value& center) {
  _conditions.synchronize(center["sectPosLvUp"]["tasks"]);
  _potentialTasks.synchronize(center["potentialBreakUnlock"]["tasks"]);
  // Has to follow synchronize(): a task that is both listed and finished in one update would
  // otherwise be put back into the list.
  for (const Value& finished : center["potentialBreakUnlock"]["finishedPotentialTaskIds"].items())
    _potentialTasks.remove(finished.text());
  // These tasks share a list with those of "sectPosLvUp", and the suffix keeps equal keys apart.
  _conditions.synchronize(center["sectMannerLvUp"]["tasks"], "_manner");
}

// A type without a row gives "", and a row whose text is missing leaves an empty wording.
std::string Conditionkeeper::getConditionDesc(const Value& condition) const {
  const auto type = _world.config().row<"ConditionType">(condition["conditionType"].view());
  if (!type.isMap()) return {};
  return conditionText(_world, _world.strings().find(type["EffectDesc"].view()).value_or(""), condition);
}

// Measures at the moment of the call, so nothing has to be refreshed when the player changes. An
// unknown algorithm means not reached; an unknown value function is passed on as nullopt, and the
// algorithm decides what that means.
bool Conditionkeeper::isConditionReach(const Value& condition) const {
  const auto type = _world.config().row<"ConditionTypeClient">(condition["conditionType"].view());
  const auto value = _values.find(type["ConditionType1"].view());
  const auto algorithm = _algorithms.find(type["AchieveType1"].view());
  if (algorithm == _algorithms.end()) return false;
  return algorithm->second(value == _values.end() ? std::nullopt : std::optional(value->second(_world)),
                           condition["factor1"]);
}

}  // namespace qel
