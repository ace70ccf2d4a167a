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

/// A box on the cart's rack. Once its time has come, it can be opened for nothing.
struct AdventureBox {
  // The box's place on the rack, from 0.
  int slot = 0;
  // 1 to 5; 0 for an empty place.
  int quality = 0;
  std::int64_t endTime = 0;
  bool readyAt(std::int64_t now) const { return quality > 0 && endTime <= now; }
};

/// What the bubble over the entrance at home tells.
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
  /// What is missing to open the stop; "" for an open one.
  std::string whyClosed(std::string_view pointId) const;
  /// Every open stop, and the one after the last of them.
  std::vector<std::string> getAdventureShowPointList() const;
  /// Why the heroes can't go on to the next stop; "" when they can.
  std::string whyRoadEnds() const;
  /// The last open stop whose boss was never beaten; "" for none.
  std::string getStageNewOpenPointId() const;

  // --- the stops' bosses
  static constexpr int kStars = 3;
  /// Which of the three fights with a stop's boss comes next, from 1. Each needs a team of its own.
  int getBattleIndex(std::string_view pointId) const;
  /// The team for one of a boss's three fights. No hero stands in two of them.
  Team getTeam(int battleIndex) const;
  double getTeamBattle(int battleIndex) const;
  /// By how much a team hits softer because the player lacks vitality, as a share.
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
  /// What lies on the cart, as it has to be saved before anything changes on which its growth depends.
  Value settledLoad() const;
  /// Seconds for which the bonus for watching the cart still runs; 0 when it does not.
  std::int64_t checkHasOnlineBuff() const;
  /// Seconds of that bonus that were used today, up to now.
  std::int64_t watchedToday() const;

  // --- the enemy who blocks the road
  RowOf<"StageAdventureEnemy"> getEnemyConfig() const;
  const Value& getEnemy() const;
  std::string getEnemyModel() const;
  /// What a hit does follows from the enemy's seed and the hit's number alone. playerHit is for the player's own hits,
  /// autoHit for those that the heroes make by themselves.
  AdventureHit playerHit(const Value& enemy, int number) const { return hit(enemy, number, "HitOnce", 1); }
  AdventureHit autoHit(const Value& enemy, int number) const { return hit(enemy, number, "HangUpOnce", 2); }
  /// How often the heroes may still hit the enemy by themselves. Then another one comes, with the health that is left.
  int autoHitsLeft(const Value& enemy) const;
  int uniqueDamage() const;
  /// The player's hits since the last unique skill, and how many it takes.
  std::pair<int, int> getRage() const;

  // --- the rack and its boxes
  std::vector<AdventureBox> getOpenBoxMap() const;
  /// The qualities of boxes that wait for a place, the best first. As many may wait as the rack holds.
  std::vector<int> getWaitingBoxes() const;
  RowOf<"StageAdventureBox"> getBoxConfig(int quality) const;

  // --- prices; nothing when there is no more to buy
  struct Offer {
    std::int64_t price = 0, amount = 0;
  };
  std::optional<Offer> vigourOffer() const { return offer("Vigour", CurrencyIdKind::kVigour); }
  std::optional<Offer> vitalityOffer() const { return offer("Vitality", CurrencyIdKind::kVitality); }
  /// For a higher roof: the cart then holds the goods of more seconds.
  std::optional<Offer> roofOffer() const;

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
  AdventureHit hit(const Value& enemy, int number, std::string_view kind, int series) const;
  std::optional<Offer> offer(std::string_view constant, std::string_view currency) const;
  AdventureRate rateOf(std::size_t item, std::string_view pointId) const;
  AdventureWatch watch() const;
  AdventureLoad loadNow(std::size_t item) const;
  /// Seconds until so much of an item lies on the cart, without the bonus for watching.
  std::int64_t secondsTo(double amount, std::size_t item) const;
  const Value& constant(std::string_view name) const;
  std::int64_t now() const;

  World& _world;
};

}  // namespace qel
