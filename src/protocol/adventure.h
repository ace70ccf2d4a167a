#pragma once

#include <string>
#include <string_view>

#include "protocol/develop.h"
#include "protocol/fight.h"

/// What client and server say to each other about the Road Show.
///
///   player.saStages {
///     point    the stop where the player's heroes are
///     stars    {point id: how many of its boss's three fights are won}
///     load     {item id: {amount, time}}   goods on the cart at that time; what has come since is computed
///     taken    when the cart was last unloaded
///     rack     how many times the cart's roof was made larger
///     here     since when the screen is open, 0 while it is closed; this earns a bonus for some time of each day
///     today    seconds of that time that were used up before `here`
///     enemy    {number, hp, seed, strikes, helps, time}   the enemy on the road, with the number of hits by the player
///              (strikes) and of automatic hits by the heroes (helps). After a limited number of automatic hits the
///              next enemy comes and takes over the hp that are left
///     flair    hits by the player since the last unique skill
///     boxes    {slot from 0: {quality, endTime}}
///     waiting  [quality]: boxes that wait for a free slot, the best first; at most as many as there are slots
///     bought   {currency: times today}}
///
/// All times are seconds of the server's clock, only the enemy's is in milliseconds. The enemy's seed decides the
/// damage of every hit, so clients report only how many hits there were.
namespace qel::protocol::adventure {

inline std::string roadPath(std::string_view field) { return "player.saStages." + std::string(field); }

using develop::Given;

inline constexpr Ask<Nothing, Given> kBuyVitality{10114}, kBuyVigour{10115};

/// The player has opened the Road Show's screen.
inline constexpr Ask<> kEnterAdventureStage{10441};
inline constexpr Ask<> kLeaveAdventureStage{10442};

// --- the cart and its stops

/// Unloads the cart.
inline constexpr Ask<Nothing, Given> kObtainAdventureReward{10430};
/// Buys a larger roof, so that the cart fills for longer.
inline constexpr Ask<> kBuyAdventureRewardMax{10444};

struct RoadStop {
  std::string pointId;
  FIELDS(pointId)
};
inline constexpr Ask<RoadStop> kChangeAdventurePoint{10431};

// --- the enemy on the road

struct ReportedHits {
  // Hits by the player, and automatic hits by the heroes.
  std::optional<Whole<0, 1000>> beats, helps;
  FIELDS(beats, helps)
};
struct EnemyRewards {
  Written<std::vector<Reward>> rewards;
  // Boxes that beaten enemies have left, and how many boxes were lost because there was no room.
  int boxes = 0, lost = 0;
  // Only in answers to kWipeOneFinishAdEnemy: how many enemies were beaten.
  std::optional<int> enemyNum;
  // Only in answers to kUniqueSkillDamage.
  std::optional<int> damage;
  FIELDS(rewards, boxes, lost, enemyNum, damage)
};
inline constexpr Ask<ReportedHits, EnemyRewards> kFinishAdEnemy{10434};
/// Hits enemies until all vigour is spent.
inline constexpr Ask<Nothing, EnemyRewards> kWipeOneFinishAdEnemy{10436};
inline constexpr Ask<Nothing, EnemyRewards> kUniqueSkillDamage{10445};

// --- the boxes on the cart

struct BoxSlot {
  // The slot of a box, from 0.
  int positionId = 0;
  FIELDS(positionId)
};
/// The first request opens a box whose time is up, the second one opens a box earlier, for diamonds.
inline constexpr Ask<BoxSlot, Given> kObtainAdBoxReward{10437}, kUnlockAdBoxReward{10439};
/// Puts the best waiting box into this free slot.
inline constexpr Ask<BoxSlot> kChangeAdBoxRewardIndex{10438};
/// Throws the box of this slot away.
inline constexpr Ask<BoxSlot> kCloseAdBoxReward{10440};

// --- the bosses

/// The answer also has {weakness}: the share by which tired heroes do less damage.
inline constexpr Ask<RoadStop, BegunFight> kEnterAdventureBattle{10428};
struct FinishedBoss : FightEnd {
  // How many of the boss's fights are won by now; 0 after a defeat.
  int stars = 0;
  Written<std::vector<Reward>> rewards;
  template <class F>
  void fields(F& f) {
    FightEnd::fields(f);
    f("stars", stars), f("rewards", rewards);
  }
};
inline constexpr Ask<FightReport, FinishedBoss> kFinishAdventureBattle{10429};
inline constexpr Ask<> kLeaveAdventureBattle{10432};
/// Beats a boss without a fight, once all three of its fights are won.
inline constexpr Ask<RoadStop, Given> kWipeAdventureStage{10446};

}  // namespace qel::protocol::adventure
