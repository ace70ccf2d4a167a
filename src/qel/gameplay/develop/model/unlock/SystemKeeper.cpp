/*
 * Tests the player's progress against conditions from the config tables and puts into words what
 * is missing. isConditionReached goes through the parts of a condition and stops at the first that
 * fails, so its texts name that one alone. isUnlock adds the name of the function and the level to
 * this result. The state is read anew on each call, so an answer holds only for the moment it is
 * given.
 */
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/unlock/UnlockSystemRow.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {
namespace {

template <class Test>
bool anyHero(World& world, Test test) {
  const auto& heroes = world.get<HeroList>().getHeros();
  return std::ranges::any_of(heroes, [&](const auto& entry) { return test(*entry.second); });
}

/// At least the number, or within the range. A range of one number admits that one alone.
bool reaches(std::int64_t number, const Value& wanted) {
  // A plain 11 admits 11 and above; [20, 199] admits both ends and all between. The lower bound
  // doubles as the default for a missing upper one.
  if (!wanted.isList()) return number >= wanted.integer();
  const std::int64_t least = wanted.at(0).integer();
  return number >= least && number <= wanted.at(1).integer(least);
}

bool holds(World& world, std::string_view kind, const Value& wanted) {
  const Player& player = world.get<Player>();
  if (kind == "LEVEL") return reaches(player.getLevel(), wanted);
  if (kind == "STAGE") return world.get<Stages>().isPass(wanted.text());
  if (kind == "VIP") return reaches(player.getVipLevel(), wanted);
  // Unlike the level and VIP checks, this takes only a minimum and no range.
  if (kind == "PAY") return player.getPaid() >= wanted.integer();
  if (kind == "REGISTER") {
    const TimeUtil& time = world.get<TimeUtil>();
    // The creation time is divided by 1000 to bring it to the unit of now().
    return reaches(time.daysBetween(player.getCreateTime() / 1000, time.now()), wanted);
  }
  if (kind == "HEROID") return world.get<HeroList>().hasHero(wanted.text());
  // Quality and stars are tested separately, so a condition with both can be met by two different
  // heroes. A player without heroes meets neither.
  if (kind == "QUALITY") return anyHero(world, [&](const Hero& hero) { return reaches(hero.getQuality(), wanted); });
  if (kind == "STAR") return anyHero(world, [&](const Hero& hero) { return reaches(hero.getStar(), wanted); });
  // An unknown kind counts as not reached.
  return false;
}

std::string inWords(World& world, std::string_view kind, const Value& condition) {
  const Strings& strings = world.strings();
  // A range is shown by its lower end: [20, 199] reads as 20, also for a player who is above the
  // range.
  const Value& wanted = condition.isList() ? condition.at(0) : condition;
  if (kind == "LEVEL") return strings.get("UnlockTip_Level", Value::map({{"uLevel", wanted}}));
  if (kind == "STAGE") {
    const BaseStagePoint* point = world.get<Stages>().getPointById(wanted.text());
    return strings.get("UnlockTip_Stage",
                       Value::map({{"Stage", point ? world.get<Stages>().pointNumber(*point) : wanted.text()}}));
  }
  Value shown = wanted;
  if (kind == "HEROID") shown = strings.get(wanted.text() + "_Name");
  // Integer division groups qualities by tens, so 30 and 35 both use the text "Quality_3".
  if (kind == "QUALITY") shown = strings.get("Quality_" + std::to_string(wanted.integer() / 10));
  // The text key is built from the kind, so a new kind in `holds` also needs a text "UnlockTip_"
  // with its name.
  return strings.get("UnlockTip_" + std::string(kind), Value::map({{"value", shown}}));
}

/// What is missing, for a small tag; "" for conditions that are too long for one.
std::string inBrief(World& world, std::string_view kind, const Value& condition) {
  const Value& wanted = condition.isList() ? condition.at(0) : condition;
  if (kind == "LEVEL") return world.strings().get("UnlockTag_Level", Value::map({{"level", wanted}}));
  const BaseStagePoint* point = kind == "STAGE" ? world.get<Stages>().getPointById(wanted.text()) : nullptr;
  // Ends here for kinds other than level and stage, and also for a stage id that isn't found.
  if (!point) return {};
  const std::string number = std::to_string(point->getOwner().getIndex()) + "-" + std::to_string(point->getIndex());
  return world.strings().get("UnlockTag_Stage", Value::map({{"stage", number}}));
}

}  // namespace

const RowKind UnlockSystemRow::kTable = readRows<UnlockSystemRow>("UnlockSystem");

// An empty condition has no part that could fail, so it counts as reached.
SystemKeeper::Reached SystemKeeper::isConditionReached(const Value& condition) const {
  for (const auto& [kind, wanted] : condition.members())
    if (!holds(_world, kind, wanted)) return {false, inWords(_world, kind, wanted), inBrief(_world, kind, wanted)};
  return {};
}

SystemKeeper::Unlock SystemKeeper::isUnlock(std::string_view functionKey, std::string_view nameKey) const {
  const UnlockSystemRow& row = _world.config().row<UnlockSystemRow>(functionKey);
  const Reached reached = isConditionReached(row.condition);
  if (reached) return {};
  const Value name = Value::map({{"name", _world.strings().get(nameKey.empty() ? row.name : nameKey)}});
  // The level comes from the row even if another part of the condition failed. The order of the
  // values has to match the fields of Unlock.
  return {false, reached.tip + _world.strings().get("UnlockTips_1", name), getUnlockLevel(functionKey), reached.tip,
          reached.brief};
}

bool SystemKeeper::canShow(std::string_view functionKey) const {
  // No row has HideLocked yet.
  const auto row = _world.config().row<"UnlockSystem">(functionKey);
  return !row.has("HideLocked") || isUnlock(functionKey);
}

int SystemKeeper::getUnlockLevel(std::string_view functionKey) const {
  return _world.config().row<UnlockSystemRow>(functionKey).condition["LEVEL"].asInt();
}

// Compares for equality, so it finds what this very level opens, not what was open before. Only
// the level part is looked at: a function that also needs a stage is listed although it may stay
// locked.
std::vector<std::string> SystemKeeper::getUnlockSystemsByLevel(int level) const {
  std::vector<std::string> keys;
  for (const std::string& key : _world.config().getKeysOfTable("UnlockSystem"))
    if (getUnlockLevel(key) == level) keys.push_back(key);
  return keys;
}

}  // namespace qel
