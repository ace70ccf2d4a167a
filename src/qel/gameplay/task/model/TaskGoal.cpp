#include "qel/gameplay/task/model/TaskGoal.h"

#include <algorithm>

#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

namespace {

template <class Test>
double heroesThat(World& world, Test test) {
  const auto& heroes = world.get<HeroList>().getHeros();
  return static_cast<double>(
      std::count_if(heroes.begin(), heroes.end(), [&](const auto& one) { return test(*one.second); }));
}

double passedPoints(World& world, std::string_view mapId) {
  const BaseStageMap* map = world.get<Stages>().getMapById(mapId);
  return map ? map->getPassPointCount() : 0;
}

/// Goals that can be seen from what the player has. Those for heroes name first how far, then how many.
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
    {"Condi_CommonStage",  // {map, point}
     [](World& world, const Value& condition) -> double {
       return world.get<Stages>().isPass(condition["params"].at(1).view());
     }},
    {"Condi_StageMap",  // {map}: how many of its points were won
     [](World& world, const Value& condition) { return passedPoints(world, condition["params"].at(0).view()); }},
};

}  // namespace

double TaskGoal::target() const {
  const Value& factors = _condition["factor1"];
  return factors.size() == 0 ? 0 : factors.at(factors.size() - 1).number();
}

bool TaskGoal::counts(std::string_view deed, const std::vector<std::string_view>& with) const {
  const auto& wanted = _condition["params"].items();
  return _condition["conditionType"].view() == deed && std::all_of(wanted.begin(), wanted.end(), [&](const Value& one) {
           return std::find(with.begin(), with.end(), one.text()) != with.end();  // a floor stands there as a number
         });
}

std::optional<double> TaskGoal::measure(World& world) const {
  for (const Measure& known : kMeasures)
    if (known.kind == _condition["conditionType"].view()) return known.measure(world, _condition);
  return std::nullopt;
}

}  // namespace qel
