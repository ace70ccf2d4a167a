#pragma once

#include <string>
#include <string_view>

#include "protocol/develop.h"
#include "protocol/fight.h"

/// What client and server say to each other about the Road Show.
///
///   player.saStages {
///     point    where the company stands
///     stars    {point id: how many of its boss's three fights are won}
///     load     {item id: {amount, time}}   what lay on the cart at that second; what came since is worked out
///     taken    when the cart was last unloaded
///     rack     how often its roof was made larger
///     here     since when the player watches, 0 for whoever is away; today: seconds of the bonus for it used before
///     enemy    {number, hp, seed, strikes, helps, time}   who blocks the road, and how often each side has struck
///              the company's own blows are limited; after the last one the next enemy goes on with the hp left
///     flair    strikes since the last Showpiece
///     boxes    {slot from 0: {quality, endTime}}
///     waiting  [quality]: as many again for which there was no place yet, the best first
///     bought   {currency: times today}}
///
/// All times are seconds of the server's clock. Every blow follows from the enemy's seed and its number, so the server
/// only hears how many there were.
namespace qel::protocol::adventure {

inline std::string roadPath(std::string_view field) { return "player.saStages." + std::string(field); }

using develop::Given;

inline constexpr Ask<Nothing, Given> kBuyVitality{10114}, kBuyVigour{10115};

/// The player is here.
inline constexpr Ask<> kEnterAdventureStage{10441};
inline constexpr Ask<> kLeaveAdventureStage{10442};

// --- the cart and the way

/// Unloads the cart.
inline constexpr Ask<Nothing, Given> kObtainAdventureReward{10430};
/// A larger roof.
inline constexpr Ask<> kBuyAdventureRewardMax{10444};

struct RoadStop {
  std::string pointId;
  FIELDS(pointId)
};
inline constexpr Ask<RoadStop> kChangeAdventurePoint{10431};

// --- who blocks the road

struct Struck {
  // The player's blows, and the company's own.
  std::optional<Whole<0, 1000>> beats, helps;
  FIELDS(beats, helps)
};
struct RoadSpoils {
  Written<std::vector<Reward>> rewards;
  // How many were left there, and how many had no room.
  int boxes = 0, lost = 0;
  // Of kWipeOneFinishAdEnemy: how many were beaten.
  std::optional<int> enemyNum;
  // Of kUniqueSkillDamage
  std::optional<int> damage;
  FIELDS(rewards, boxes, lost, enemyNum, damage)
};
inline constexpr Ask<Struck, RoadSpoils> kFinishAdEnemy{10434};
/// Strikes until all vigour is spent.
inline constexpr Ask<Nothing, RoadSpoils> kWipeOneFinishAdEnemy{10436};
inline constexpr Ask<Nothing, RoadSpoils> kUniqueSkillDamage{10445};

// --- the rack

struct RackPlace {
  // From 0
  int positionId = 0;
  FIELDS(positionId)
};
/// A box whose time is up; one before its time, for a price.
inline constexpr Ask<RackPlace, Given> kObtainAdBoxReward{10437}, kUnlockAdBoxReward{10439};
/// The best box that waits goes to this free place.
inline constexpr Ask<RackPlace> kChangeAdBoxRewardIndex{10438};
/// Leaves the box behind.
inline constexpr Ask<RackPlace> kCloseAdBoxReward{10440};

// --- the bosses

/// Adds {weakness}: by how much a tired company hits softer, as a share.
inline constexpr Ask<RoadStop, BegunFight> kEnterAdventureBattle{10428};
struct FinishedBoss : FightEnd {
  // Won there by now; 0 for whoever has lost.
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
/// Beats a boss again that has nothing left to teach.
inline constexpr Ask<RoadStop, Given> kWipeAdventureStage{10446};

}  // namespace qel::protocol::adventure
