#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/adventure/model/AdventureLoad.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/team/Team.h"

namespace qel {

class World;

/// One hit on the enemy who blocks the road.
struct AdventureHit {
  int damage = 0;
  bool critical = false;
};

/// A slot for a box on the cart's rack, and the box in it. From `endTime` on, the box can be opened for free.
struct AdventureBox {
  // The number of the slot, from 0.
  int slot = 0;
  // 1 to 5; 0 for an empty slot.
  int quality = 0;
  // Server seconds.
  std::int64_t endTime = 0;
  bool readyAt(std::int64_t now) const { return quality > 0 && endTime <= now; }
};

/// What the bubble over the Road Show's entrance on the home screen tells.
enum class AdventureBubbleType { kBox = 1, kVigour = 3, kReward = 4, kGold = 5 };

/// The rules of the Road Show: the stops of its way ("points") and their bosses, the cart that fills while nobody is
/// there, the enemy who blocks the road, and the boxes on the cart's rack. This class stores nothing: each call works
/// out its answer from the player's data and the tables.
class AdventureStage {
 public:
  explicit AdventureStage(World& world) : _world(world) {}

  // --- the stops
  /// All stops, first to last.
  std::vector<std::string> getPointIds() const;
  RowOf<"StageAdventurePoint"> getPointConfig(std::string_view pointId) const;
  /// The stop's number, from 1; 0 for an unknown stop.
  int getNumber(std::string_view pointId) const;
  std::string getMapName(std::string_view pointId) const;
  /// The stop where the player's heroes are; the first one before they have set out.
  std::string getAdventurePoint() const;
  int getStarCount(std::string_view pointId) const;
  bool isAllPass(std::string_view pointId) const { return getStarCount(pointId) >= kStars; }
  /// The text that says what is missing to open the stop; "" for an open stop.
  std::string whyClosed(std::string_view pointId) const;
  /// All open stops, and the first closed one.
  std::vector<std::string> getAdventureShowPointList() const;
  /// The text that says why the heroes can't go on to the next stop; "" when they can.
  std::string whyRoadEnds() const;
  /// The last open stop whose boss was never beaten; "" for none.
  std::string getStageNewOpenPointId() const;
  /// The stop to which the heroes should go on, because all fights at theirs are won; "" for none.
  std::string getStopAhead() const;

  // --- the stops' bosses
  static constexpr int kStars = 3;
  /// Which of the three fights with a stop's boss comes next, from 1. Each needs a team of its own.
  int getBattleIndex(std::string_view pointId) const;
  /// The team for one of a boss's three fights. No hero stands in two of them.
  Team getTeam(int battleIndex) const;
  double getTeamBattle(int battleIndex) const;
  /// The share by which heroes do less damage because the player has little vitality.
  double getWeakness() const;

  // --- the cart and its goods
  struct Row {
    std::string id;
    std::int64_t amount = 0, maxAmount = 0;
  };
  /// What lies on the cart, in the order in which screens show it.
  std::vector<Row> getAdventureCanGetRewards() const;
  /// What would be earned in an hour at a stop.
  Amounts hourlyAt(std::string_view pointId) const;
  /// Seconds until there is something to unload; 0 when there is.
  std::int64_t secondsToGoods() const;
  /// Seconds until the last kind of goods is full; 0 when it is.
  std::int64_t secondsToFull() const;
  /// How full the cart is, from 0 to 1.
  double fullness() const;
  /// The goods on the cart now, in the form in which the server stores them: {item id: {amount, time}}. They have to be
  /// stored before anything changes on which their growth depends, for example the stop.
  Value settledLoad() const;
  /// Seconds for which the bonus for an open screen still runs; 0 when there is none.
  std::int64_t checkHasOnlineBuff() const;
  /// How many seconds of today's bonus for an open screen are used up by now.
  std::int64_t watchedToday() const;

  // --- the enemy who blocks the road
  RowOf<"StageAdventureEnemy"> getEnemyConfig() const;
  const Value& getEnemy() const;
  std::string getEnemyModel() const;
  /// The damage of a hit. It follows from the enemy's seed and the hit's number alone, so client and server agree.
  /// playerHit is for hits by the player, autoHit for automatic hits by the heroes. Both are numbered from 0.
  AdventureHit playerHit(const Value& enemy, int number) const { return hit(enemy, number, "HitOnce", 1); }
  AdventureHit autoHit(const Value& enemy, int number) const { return hit(enemy, number, "HangUpOnce", 2); }
  /// How many automatic hits the heroes may still make on this enemy. After them another enemy takes his place, with
  /// the health that he had left.
  int autoHitsLeft(const Value& enemy) const;
  /// The damage of the unique skill.
  int uniqueDamage() const;
  /// The player's hits since the last unique skill, and how many hits the next one needs.
  std::pair<int, int> getRage() const;

  // --- the rack and its boxes
  std::vector<AdventureBox> getOpenBoxMap() const;
  /// The qualities of boxes that wait for a free slot, the best first. As many boxes can wait as there are slots.
  std::vector<int> getWaitingBoxes() const;
  /// How many more boxes can get a slot or wait for one.
  std::int64_t boxRoom() const;
  /// How many boxes the player gets on average when he spends all his vigour on hits.
  std::int64_t boxesForAllVigour() const;
  RowOf<"StageAdventureBox"> getBoxConfig(int quality) const;

  // --- prices; empty when there is no more to buy
  struct Offer {
    // The price is in diamonds.
    std::int64_t price = 0, amount = 0;
  };
  std::optional<Offer> vigourOffer() const { return offer("Vigour", CurrencyIdKind::kVigour); }
  std::optional<Offer> vitalityOffer() const { return offer("Vitality", CurrencyIdKind::kVitality); }
  /// For a larger roof on the cart, which then holds the goods of `amount` more seconds.
  std::optional<Offer> loadLimitOffer() const;

  // --- for the home screen
  struct Bubble {
    AdventureBubbleType type = AdventureBubbleType::kGold;
    // The quality of the box, if the bubble is about one.
    int quality = 0;
  };
  std::optional<Bubble> isShowHomeAdventureBubble() const;
  bool isVigourFull() const;

  const Value& data() const;

 private:
  /// The damage of hit `number` on the enemy. `kind` begins the names of its columns in "StageAdventureEnemy". Hits of
  /// the player and of his heroes have different `series`, so that their random numbers differ.
  AdventureHit hit(const Value& enemy, int number, std::string_view kind, int series) const;
  std::optional<Offer> offer(std::string_view constant, std::string_view currency) const;
  AdventureRate rateOf(std::size_t item, std::string_view pointId) const;
  AdventureWatch watch() const;
  AdventureLoad loadNow(std::size_t item) const;
  /// Seconds until so much of an item lies on the cart, without the bonus for an open screen. `item` is an index of
  /// "TimeRewardItem".
  std::int64_t secondsTo(double amount, std::size_t item) const;
  const Value& constant(std::string_view name) const;
  std::int64_t now() const;

  World& _world;
};

}  // namespace qel
