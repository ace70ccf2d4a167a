/*
 * Decides which ways of growing the player is shown, and fills in what the views need for each
 * entry. The groups and entries come from the config through beStrongGroups(), and whyClosed()
 * tells whether an entry is locked. The full list keeps locked entries together with their reason,
 * while the recommendations drop them. Two tables keyed by entry id then filter the
 * recommendations: kConditions asks other systems whether there is something to do, and kAdvice
 * ties an entry to a way from growthWays() and its hero.
 */
#include <algorithm>

#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/artifact/api.h"
#include "qel/gameplay/develop/SectSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/Skill.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/strong/api.h"
#include "qel/gameplay/strong/model/GrowthWays.h"
#include "qel/gameplay/task/model/TaskListModel.h"
#include "qel/gameplay/tower/model/InfiniteTower.h"

namespace qel {

namespace {

/// Whether the player can buy equipment levels for a hero. If not, the equipment needs a better quality first.
bool equipMayLevel(World& world, const Hero& hero) {
  // One piece that can go above its present level is enough. A hero without pieces gives false.
  const auto& pieces = hero.getEquips();
  return std::ranges::any_of(pieces, [growth = EquipGrowth(world)](const auto& piece) {
    return growth.allLevels(*piece).level > piece->getLevel();
  });
}
// The exact opposite of equipMayLevel(), so a given hero fits one of the two equipment entries and
// never both. A hero without equipment lands here.
bool equipNeedsQuality(World& world, const Hero& hero) { return !equipMayLevel(world, hero); }

/// The entry that recommends a way to grow, and a condition for the hero who would gain most.
struct Advice {
  std::string_view entry;
  GrowthWay::Kind kind;
  // Null means that the way alone is enough, even if its hero isn't found.
  bool (*fits)(World&, const Hero&) = nullptr;
};
constexpr Advice kAdvice[] = {{"List_Rec_HeroLv", GrowthWay::Kind::Level},
                              {"List_Rec_HeroQuality", GrowthWay::Kind::Quality},
                              {"List_Rec_HeroSkillLv", GrowthWay::Kind::Skill},
                              {"List_Rec_HeroEquipLev", GrowthWay::Kind::Equip, equipMayLevel},
                              {"List_Rec_HeroEquipQuality", GrowthWay::Kind::Equip, equipNeedsQuality}};

bool entranceHasNew(Client& client, std::string_view id) {
  const auto& home = client.get<HomeEntrances>();
  const auto all = home.all();
  return std::ranges::any_of(
      all, [&](const HomeEntrance* entrance) { return entrance->id == id && home.hasNew(*entrance); });
}

bool artifactsCanGrow(Client& client) {
  const auto& artifacts = client.get<ArtifactSystem>();
  const auto& all = artifacts.getArtifactList();
  return std::ranges::any_of(
      all, [&](const auto& artifact) { return artifacts.checkLevelUpRedPointById(artifact->getId()); });
}

bool arenaFightsAreLeft(Client& client) {
  const AnyArena& arena = arenaOf(client, ArenaSystemType::kArena);
  return !arena.isResting() && arena.getChallengeTime() > 0;
}

/// Conditions of the other entries. An entry is only recommended when its condition is true.
constexpr std::pair<std::string_view, bool (*)(Client&)> kConditions[] = {
    {"List_Rec_Artifact", artifactsCanGrow},
    {"List_Rec_Sect", [](Client& client) { return client.get<SectSystem>().hasRedPoint(); }},
    {"List_Rec_Sweep", [](Client& client) { return canSweep(client.world()); }},
    {"List_Rec_DailyTask",
     [](Client& client) { return client.world().get<TaskListModel>().getUnFinishedDailyTaskCount() > 0; }},
    {"List_Rec_Tower",
     [](Client& client) {
       // False only when the tower has been begun today and is over. A tower not begun today
       // counts even if isOver() is true.
       const auto& tower = client.world().get<InfiniteTower>();
       return !tower.hasBegunToday() || !tower.isOver();
     }},
    {"List_Rec_Arena", arenaFightsAreLeft},
    {"List_Rec_Bag", [](Client& client) { return entranceHasNew(client, "bag"); }}};

// Gives the tip of the first locked function in the entry's list. Empty text means open, also for
// an entry that lists no functions, so a locked function needs a tip that isn't empty.
std::string whyClosed(World& world, const BeStrongItem& item) {
  for (const Value& function : item.getUnlock().items())
    if (const auto unlock = SystemKeeper(world).isUnlock(function.view()); !unlock) return unlock.tip;
  return {};
}

}  // namespace

void StrongSystem::tryEnter() {
  if (const auto unlock = SystemKeeper(world()).isUnlock("BeStronger_System"); !unlock) return showTip(unlock.tip);
  push(kStrongView);
}

std::vector<BeStrong> StrongSystem::getShowDefaultItems() const {
  std::vector<BeStrong> groups = beStrongGroups(world(), "WAY");
  for (BeStrong& group : groups)
    for (BeStrongItem& item : group.getItems()) {
      item.closed = whyClosed(world(), item);
      item.estProgress = growthShare(world(), item.getEstimate());
    }
  return groups;
}

std::vector<BeStrongItem> StrongSystem::getShowRecommendItems() const {
  const auto ways = growthWays(world(), TeamType::kMain, GameEnvType::kNormal);
  std::vector<BeStrongItem> items;
  for (BeStrong& group : beStrongGroups(world(), "RECOMMEND"))
    for (BeStrongItem& item : group.getItems()) {
      if (!whyClosed(world(), item).empty()) continue;
      // An entry that is in neither table passes both lookups, so being unlocked is enough for it.
      const auto waits = std::find_if(std::begin(kConditions), std::end(kConditions),
                                      [&](const auto& one) { return one.first == item.getId(); });
      if (waits != std::end(kConditions) && !waits->second(client())) continue;
      const auto advice = std::find_if(std::begin(kAdvice), std::end(kAdvice),
                                       [&](const Advice& one) { return one.entry == item.getId(); });
      if (advice != std::end(kAdvice)) {
        // Takes only the first way of this kind. If its hero fails `fits` below, the entry is
        // dropped and no other hero is tried.
        const auto way = std::ranges::find_if(ways, [&](const GrowthWay& one) { return one.kind == advice->kind; });
        // The player can't pay for anything in this way.
        if (way == ways.end()) continue;
        const Hero* hero = world().get<HeroList>().getHeroById(way->heroId);
        if (advice->fits && (!hero || !advice->fits(world(), *hero))) continue;
        item.gain = way->gain;
        item.heroId = way->heroId;
        item.gotoParam = Value::map({{"id", way->heroId}});
      }
      item.estProgress = growthShare(world(), item.getEstimate());
      items.push_back(item);
    }
  // The gain is negated so that the largest comes first; with equal gains, entries that aren't
  // ahead go before those that are. For example, gains of 0 (ahead), 5 and 0 (not ahead) end up as
  // 5, 0 (not ahead), 0 (ahead). Other ties keep the order of the groups and their lists.
  std::ranges::stable_sort(items, [](const BeStrongItem& one, const BeStrongItem& other) {
    return std::pair(-one.gain, one.isAhead()) < std::pair(-other.gain, other.isAhead());
  });
  return items;
}

}  // namespace qel
