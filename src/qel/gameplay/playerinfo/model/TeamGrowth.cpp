/*
 * Measures how far a team has come in one way to grow, as a single number. Two tables tie the name
 * of a way to a function: one for what belongs to the whole player, one for what belongs to a
 * hero. teamGrowth looks in the player's table first and otherwise adds up the hero's measure over
 * the team. Everything is read from the World and nothing is changed.
 */
#include "qel/gameplay/playerinfo/model/TeamGrowth.h"

#include <algorithm>
#include <iterator>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/artifact/model/ArtifactList.h"
#include "qel/gameplay/autochess/model/AutoChess.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/sect/SectList.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"

namespace qel {
namespace {

// Adds up `measure` over a container of pointers or similar handles: each item is dereferenced
// without a check, so none may be null. An empty container gives 0.
template <class Items, class Measure>
double sum(const Items& items, Measure measure) {
  double all = 0;
  for (const auto& item : items) all += measure(*item);
  return all;
}

// A slot whose soul id isn't found in the bag, such as an empty one, counts 0.
template <class Measure>
double sumOfSouls(World& world, const Hero& hero, Measure measure) {
  return sum(hero.getSoulSlotArray(), [&](const HeroSoulSlot& slot) -> double {
    const HeroSoulItem* soul = world.get<HeroSoulBag>().getSoulById(slot.getSoulId());
    return soul ? measure(*soul) : 0;
  });
}

// The measures are lambdas without captures, which turn into plain function pointers. That lets
// the table be constexpr, and it is why the World is passed in.
struct HeroMeasure {
  std::string_view way;
  double (*measure)(World&, const Hero&);
};
// Each entry measures a single hero. With the offset for rarities, heroes of rarity 11 and 13 give
// 1 + 3 = 4 for the team.
constexpr HeroMeasure kHeroMeasures[] = {
    // Rarities begin at 11.
    {"HeroRarity", [](World&, const Hero& hero) -> double { return hero.getRareity() - 10; }},
    {"HeroStar", [](World&, const Hero& hero) -> double { return hero.getStar(); }},
    {"HeroQuality", [](World&, const Hero& hero) -> double { return hero.getQuality(); }},
    {"SkillLevel",
     [](World&, const Hero& hero) {
       return sum(hero.getSkillList().getSkills(), [](const auto& skill) -> double { return skill.getLevel(); });
     }},
    {"EquipLevel",
     [](World&, const Hero& hero) {
       return sum(hero.getEquips(), [](const HeroEquip& piece) -> double { return piece.getLevel(); });
     }},
    {"EquipStar",
     [](World&, const Hero& hero) {
       return sum(hero.getEquips(), [](const HeroEquip& piece) -> double { return piece.getStar(); });
     }},
    {"EquipEvolve",
     [](World&, const Hero& hero) {
       return sum(hero.getEquips(), [](const HeroEquip& piece) -> double { return piece.getEvolve(); });
     }},
    {"SoulStar",
     [](World& world, const Hero& hero) {
       // The stars come from the soul's config row, whereas the level below belongs to the soul
       // itself.
       return sumOfSouls(world, hero, [](const HeroSoulItem& soul) { return soul.getConfig()["Star"].number(); });
     }},
    {"SoulLevel",
     [](World& world, const Hero& hero) {
       return sumOfSouls(world, hero, [](const HeroSoulItem& soul) -> double { return soul.getLevel(); });
     }},
    {"HeroEquipRefine",
     [](World&, const Hero& hero) {
       // Counts refine slots that hold an attribute, whatever its value: two pieces with 2 and 1
       // such slots give 3.
       return sum(hero.getEquips(), [](const HeroEquip& piece) {
         return sum(piece.getRefineSlotList(),
                    [](const EquipRefineSlot& slot) -> double { return slot.getAttribute().present(); });
       });
     }},
};

// These measures take no hero, because their progress is shared by the whole account.
struct PlayerMeasure {
  std::string_view way;
  double (*measure)(World&);
};
constexpr PlayerMeasure kPlayerMeasures[] = {
    {"Artifact",
     [](World& world) {
       return sum(world.get<ArtifactList>().getList(), [](const Artifact& artifact) {
         return sum(artifact.getPointArray(), [](const ArtifactPoint& point) -> double { return point.getLevel(); });
       });
     }},
    {"Sect",
     [](World& world) {
       return sum(world.get<SectList>().getSects(), [](const Sect& sect) {
         // A sect gives the level of its catalog plus those of its postures: catalog 5 with
         // postures 2 and 3 makes 10.
         return sect.catalog.getLevel() +
                sum(sect.postures, [](const SectPosture& posture) -> double { return posture.getLevel(); });
       });
     }},
    {"AutoChess",
     [](World& world) {
       const auto& cards = world.get<AutoChess>();
       double all = 0;
       // A card adds the number of its best quality once, however many copies there are: four
       // copies at best quality 3 add 3. Without a copy at that quality it adds nothing.
       for (const auto& [id, owned] : cards.getCardsMap())
         if (const int best = cards.getBestQuality(id); cards.getCount({id, best}) > 0) all += best;
       return all;
     }},
};

}  // namespace

double teamGrowth(World& world, const std::vector<std::string>& heroes, std::string_view way) {
  // A match here returns at once, so `heroes` has no influence on these ways.
  for (const PlayerMeasure& one : kPlayerMeasures)
    if (one.way == way) return one.measure(world);
  for (const HeroMeasure& one : kHeroMeasures) {
    if (one.way != way) continue;
    double all = 0;
    // Ids that the player's hero list doesn't know are skipped. An id that is listed twice counts
    // twice.
    for (const std::string& id : heroes)
      if (const Hero* hero = world.get<HeroList>().getHeroById(id)) all += one.measure(world, *hero);
    return all;
  }
  // A way that neither table knows gives 0, the same as no progress.
  return 0;
}

}  // namespace qel
