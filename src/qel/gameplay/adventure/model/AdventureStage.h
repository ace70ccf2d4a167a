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

/// One blow on whoever blocks the road.
struct AdventureHit {
  int damage = 0;
  bool critical = false;
};

/// A box on the cart's rack. It opens by itself when its time has come.
struct AdventureBox {
  // From 0
  int slot = 0;
  // 1 to 5; 0 for an empty place.
  int quality = 0;
  std::int64_t endTime = 0;
  bool readyAt(std::int64_t now) const { return quality > 0 && endTime <= now; }
};

/// What the bubble over its entrance at home tells.
enum class AdventureBubbleType { kBox = 1, kVigour = 3, kReward = 4, kGold = 5 };

/// The Road Show: the stops of its way and their bosses, the cart that fills while nobody is there, who blocks the
/// road, and the boxes on the rack. A view of the player's data and the tables; everything is worked out when it is
/// asked for.
class AdventureStage {
 public:
  explicit AdventureStage(World& world) : _world(world) {}

  // --- the way
  /// All stops, first to last.
  std::vector<std::string> getPointIds() const;
  RowOf<"StageAdventurePoint"> getPointConfig(std::string_view pointId) const;
  /// From 1; 0 for an unknown one.
  int getNumber(std::string_view pointId) const;
  std::string getMapName(std::string_view pointId) const;
  /// Where the company stands; the first stop before it has set out.
  std::string getAdventurePoint() const;
  int getStarCount(std::string_view pointId) const;
  bool isAllPass(std::string_view pointId) const { return getStarCount(pointId) >= kStars; }
  /// What is missing; "" for an open stop.
  std::string whyClosed(std::string_view pointId) const;
  /// Every open stop, and the one after the last of them.
  std::vector<std::string> getAdventureShowPointList() const;
  /// Why the road ends where the company stands; "" when it goes on.
  std::string whyRoadEnds() const;
  /// The last open one whose boss was never beaten; "" for none.
  std::string getStageNewOpenPointId() const;

  // --- its bosses
  static constexpr int kStars = 3;
  /// Which of the boss's fights comes next: 1 to 3. Each wants a team of its own.
  int getBattleIndex(std::string_view pointId) const;
  /// The three teams share the company: nobody stands in two.
  Team getTeam(int battleIndex) const;
  double getTeamBattle(int battleIndex) const;
  /// By how much a tired company hits softer, as a share.
  double getWeakness() const;

  // --- the cart
  struct Row {
    std::string id;
    std::int64_t amount = 0, maxAmount = 0;
  };
  /// In the order in which screens show them.
  std::vector<Row> getAdventureCanGetRewards() const;
  /// What would be earned in an hour at a stop.
  Amounts hourlyAt(std::string_view pointId) const;
  /// Until there is something to unload; 0 when there is.
  std::int64_t secondsToGoods() const;
  /// Until the last kind of goods is full; 0 when it is.
  std::int64_t secondsToFull() const;
  /// Of all that it holds, from 0 to 1.
  double fullness() const;
  /// As it is to be written down before anything changes that it depends on.
  Value settledLoad() const;
  /// Seconds for which the bonus of being here still runs; 0 when it does not.
  std::int64_t checkHasOnlineBuff() const;
  /// Seconds of it that were used today, up to now.
  std::int64_t watchedToday() const;

  // --- who blocks the road
  RowOf<"StageAdventureEnemy"> getEnemyConfig() const;
  const Value& getEnemy() const;
  std::string getEnemyModel() const;
  /// Every blow of an enemy's is settled from its first moment: the player's own, and those of the company by itself.
  AdventureHit handHit(const Value& enemy, int number) const { return hit(enemy, number, "HitOnce", 1); }
  AdventureHit hangUpHit(const Value& enemy, int number) const { return hit(enemy, number, "HangUpOnce", 2); }
  /// How often the company may still strike it by itself. Then it makes way, and the next one has the health it had
  /// left.
  int hangUpHitsLeft(const Value& enemy) const;
  int uniqueDamage() const;
  /// Strikes since the last Showpiece, and how many it takes.
  std::pair<int, int> getFlair() const;

  // --- the rack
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
  /// A higher roof: more seconds for the cart.
  std::optional<Offer> roofOffer() const;

  // --- home
  struct Bubble {
    AdventureBubbleType type = AdventureBubbleType::kGold;
    // Of a box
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
  /// Until so much of it lies there, without what watching adds.
  std::int64_t secondsTo(double amount, std::size_t item) const;
  const Value& constant(std::string_view name) const;
  std::int64_t now() const;

  World& _world;
};

}  // namespace qel
