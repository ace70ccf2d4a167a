/*
 * Compares two player levels and collects what to announce. Functions opened in between come
 * first; if there are none, the locked function with the lowest positive order is named, with the
 * others that share its condition. Further steps in hero growth are collected in both cases.
 */
#include "qel/gameplay/hero/controller/LevelupNews.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/develop/model/unlock/UnlockSystemRow.h"

namespace qel {

namespace {
// Growth in steps that each need a level: the function, the table with the steps, and the column with the level.
struct Steps {
  const char *function, *table, *limit;
};
constexpr Steps kSteps[] = {{"Hero_Quality", "HeroQualityUp", "HeroLevel"},
                            {"Hero_Equip", "HeroEquipQuality", "PlayerLevelLimit"}};
}  // namespace

LevelupNews LevelupNews::between(World& world, int levelBefore, int level) {
  const SystemKeeper keeper(world);
  // Functions whose order is 0 are not announced.
  const auto order = [&](const std::string& key) { return world.config().row<UnlockSystemRow>(key).unlockOrder; };
  LevelupNews news;
  // Each level passed is looked up, without the old one: from 4 to 6, these are 5 and 6.
  for (int reached = levelBefore + 1; reached <= level; ++reached)
    for (const std::string& key : keeper.getUnlockSystemsByLevel(reached))
      if (order(key) > 0 && keeper.isUnlock(key)) news.functions.push_back(key);
  for (const auto& [function, table, limit] : kSteps)
    if (keeper.isUnlock(function) &&
        std::ranges::any_of(world.config().getKeysOfTable(table), [&](const std::string& id) {
          const std::int64_t needed = world.config().getRecordById(table, id)[limit].integer();
          // From level 10 to 12, a step that needs 11 or 12 counts; one that needs 10 was possible
          // before.
          return needed > levelBefore && needed <= level;
        }))
      news.grown.emplace_back(function);
  news.opened = !news.functions.empty();
  if (news.opened) return news;

  std::string next;
  // The lock is asked last, only for keys that would win. On equal orders the earlier key stays.
  for (const std::string& key : world.config().getKeysOfTable("UnlockSystem"))
    if (order(key) > 0 && (next.empty() || order(key) < order(next)) && !keeper.isUnlock(key)) next = key;
  if (next.empty()) return news;
  news.functions = {next};
  news.condition = keeper.isUnlock(next).missing;
  // Functions with the same condition are named together.
  for (const std::string& key : world.config().getKeysOfTable("UnlockSystem"))
    if (order(key) > 0 && key != next && keeper.isUnlock(key).missing == news.condition) news.functions.push_back(key);
  return news;
}

}  // namespace qel
