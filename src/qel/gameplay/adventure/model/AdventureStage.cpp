/*
 * Works out the state of the Road Show by joining the player's "saStages" data with the tables at
 * each call. The order of the stops comes from getPointIds, and the visible road, the next stop
 * and the stops' numbers build on it. For the goods, `rateOf` and `watch` give speed and bonus
 * time, `loadNow` grows the stored amount up to now, and the amounts, waiting times and fullness
 * start from that. Nothing is written here: settledLoad only returns what the caller has to store.
 */
#include "qel/gameplay/adventure/model/AdventureStage.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "common/Random.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/GameConfigs.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

const Value& AdventureStage::data() const { return _world.get<PlayerSync>().part("saStages"); }
const Value& AdventureStage::constant(std::string_view name) const {
  return _world.config().constant("Adventure_" + std::string(name));
}
std::int64_t AdventureStage::now() const { return _world.get<TimeUtil>().now(); }

// --- the stops

std::vector<std::string> AdventureStage::getPointIds() const {
  std::vector<std::string> ids;
  // The order of the maps' keys, and within a map the order of "SubPoint", is the order of the
  // road. getNumber and getAdventureShowPointList depend on it.
  for (const std::string& map : _world.config().getKeysOfTable("StageAdventureMap"))
    for (const Value& id : _world.config().row<"StageAdventureMap">(map)["SubPoint"].items()) ids.push_back(id.text());
  return ids;
}

RowOf<"StageAdventurePoint"> AdventureStage::getPointConfig(std::string_view pointId) const {
  return _world.config().row<"StageAdventurePoint">(pointId);
}

int AdventureStage::getNumber(std::string_view pointId) const {
  const std::vector<std::string> ids = getPointIds();
  const auto found = std::ranges::find(ids, pointId);
  return found == ids.end() ? 0 : static_cast<int>(found - ids.begin()) + 1;
}

std::string AdventureStage::getMapName(std::string_view pointId) const {
  const auto map = _world.config().row<"StageAdventureMap">(getPointConfig(pointId)["Map"].view());
  return _world.strings().get(map["Name"].view());
}

std::string AdventureStage::getAdventurePoint() const {
  const std::string point = data()["point"].text();
  // The fallback needs at least one stop in the tables, because front() of an empty list is
  // undefined.
  return point.empty() ? getPointIds().front() : point;
}

int AdventureStage::getStarCount(std::string_view pointId) const { return data()["stars"][pointId].asInt(); }

std::string AdventureStage::whyClosed(std::string_view pointId) const {
  const auto point = getPointConfig(pointId);
  const Value& condition = point["UnlockCondition"];
  // The stars at the stop before are checked first, so their text wins when the level is too low
  // as well. A stop without a "prePoint" depends on the level alone.
  const std::string before = point["prePoint"].text();
  if (!before.empty() && getStarCount(before) < condition["preStar"].integer())
    return _world.strings().get("Adventure_BeatBefore", Value::map({{"num", getNumber(before)}}));
  if (_world.get<Player>().getLevel() < condition["level"].integer())
    return _world.strings().get("STAGE_NO_OPEN_NOTICE01", Value::map({{"level", condition["level"]}}));
  return {};
}

std::vector<std::string> AdventureStage::getAdventureShowPointList() const {
  std::vector<std::string> shown;
  for (const std::string& id : getPointIds()) {
    shown.push_back(id);
    // The stop is added before this check, so the list can end with one closed stop. Stops after
    // it stay hidden even if their own conditions are met.
    if (!whyClosed(id).empty()) break;
  }
  return shown;
}

std::string AdventureStage::whyRoadEnds() const {
  const std::vector<std::string> shown = getAdventureShowPointList();
  const auto here = std::ranges::find(shown, getAdventurePoint());
  // The text is also empty when the present stop is the last one shown or isn't in the list, so an
  // empty text alone doesn't prove that another stop follows.
  return here == shown.end() || here + 1 == shown.end() ? std::string() : whyClosed(*(here + 1));
}

std::string AdventureStage::getStageNewOpenPointId() const {
  std::string newest;
  for (const std::string& id : getAdventureShowPointList())
    if (whyClosed(id).empty() && getStarCount(id) == 0) newest = id;
  return newest;
}

std::string AdventureStage::getStopAhead() const {
  return isAllPass(getAdventurePoint()) ? getStageNewOpenPointId() : std::string();
}

// --- the stops' bosses

int AdventureStage::getBattleIndex(std::string_view pointId) const {
  // 0 stars give fight 1 and 2 stars give fight 3. With all 3 stars the result stays 3, so it is a
  // valid fight even at a finished stop.
  return std::min(getStarCount(pointId) + 1, kStars);
}

Team AdventureStage::getTeam(int battleIndex) const {
  const Team all = TeamRules(_world).forFight(TeamType::kAdventure);
  Team team;
  // Fights count from 1 and waves from 0. A fight beyond the stored waves leaves the team as it
  // was constructed. `battleIndex` must be at least 1, since 0 would wrap around to a huge index.
  if (battleIndex <= all.getWaveCount()) team.setWaves({all.getWaves()[static_cast<std::size_t>(battleIndex) - 1]});
  return team;
}

double AdventureStage::getTeamBattle(int battleIndex) const {
  return CombatSystem(_world).combatOf(getTeam(battleIndex), GameEnvType::kAdventure);
}

double AdventureStage::getWeakness() const {
  // Each missing point of vitality costs a hundredth: with a "VitalityWeak" of 30 and 18 points
  // left, 12 are missing and the result is 0.12. A stock above the limit gives no bonus.
  const double missing =
      constant("VitalityWeak").number() - static_cast<double>(_world.get<Bag>().count(CurrencyIdKind::kVitality));
  return std::max(missing, 0.0) * 0.01;
}

// --- the cart and its goods

AdventureRate AdventureStage::rateOf(std::size_t item, std::string_view pointId) const {
  // One index reads all these lists, so they have to keep the order of "TimeRewardItem".
  const double output =
      getPointConfig(pointId)["TimeReward"].at(item).number() * constant("TimeRewardShowFactor").at(item).number();
  const std::int64_t seconds = constant("TimeRewardCD").at(item).integer();
  // The room on the cart is measured in seconds of earning, not in goods. With 3600 seconds at
  // first and 2 enlargements of 1800 each, it is 7200. At 5 goods per 60 seconds the cart then
  // holds 600.
  const double stored =
      constant("TimeRewardStore").number() + data()["rack"].number() * constant("RackSeconds").number();
  return {output, seconds, seconds > 0 ? output * stored / static_cast<double>(seconds) : 0,
          constant("OnlineAddition").number()};
}

AdventureWatch AdventureStage::watch() const {
  const std::int64_t here = data()["here"].integer();
  if (here <= 0) return {};
  // `today` holds the bonus seconds used before `here`. With a duration of 1800, 500 used and
  // `here` at 10000, the bonus runs until 11300. Once it is used up, both ends are equal and no
  // cycle earns it.
  const std::int64_t left = constant("OnlineDuration").integer() - data()["today"].integer();
  return {here, here + std::max<std::int64_t>(left, 0)};
}

AdventureLoad AdventureStage::loadNow(std::size_t item) const {
  const Value& known = data()["load"][constant("TimeRewardItem").at(item).view()];
  // Goods without an entry start empty at this very moment. They don't grow from call to call
  // until an entry is stored for them.
  if (known.isNull()) return {0, now()};
  return AdventureLoad{known["amount"].number(), known["time"].integer()}.at(now(), rateOf(item, getAdventurePoint()),
                                                                             watch());
}

std::vector<AdventureStage::Row> AdventureStage::getAdventureCanGetRewards() const {
  std::vector<Row> rows;
  const Value& items = constant("TimeRewardItem");
  for (std::size_t i = 0; i < items.size(); ++i)
    rows.push_back({items.at(i).text(), static_cast<std::int64_t>(floorFixed(loadNow(i).amount)),
                    static_cast<std::int64_t>(floorFixed(rateOf(i, getAdventurePoint()).most))});
  return rows;
}

Amounts AdventureStage::hourlyAt(std::string_view pointId) const {
  constexpr double kHour = 3600;
  Amounts hourly;
  const Value& items = constant("TimeRewardItem");
  for (std::size_t i = 0; i < items.size(); ++i) {
    // This is the plain rate of the given stop, without the bonus for an open screen or the limit
    // of the cart: 5 goods per 60 seconds make 300 an hour.
    const AdventureRate rate = rateOf(i, pointId);
    hourly.push_back({items.at(i).text(),
                      static_cast<std::int64_t>(floorFixed(rate.amount * kHour / static_cast<double>(rate.seconds)))});
  }
  return hourly;
}

std::int64_t AdventureStage::secondsTo(double amount, std::size_t item) const {
  const AdventureRate rate = rateOf(item, getAdventurePoint());
  const AdventureLoad load = loadNow(item);
  // Goods come in whole cycles, so the number is rounded up: for 10 goods with 4 on the cart and 3
  // a cycle, it takes 2. The small deduction keeps a rounding error such as 2.0000000001 from
  // costing a third cycle.
  const double cycles = rate.amount > 0 ? std::ceil((amount - load.amount) / rate.amount - 0.000001) : 0;
  // The cycles count from the start of the running one, not from now. If that began 20 seconds
  // ago, 2 cycles of 60 seconds leave 100.
  return cycles > 0 ? load.time + static_cast<std::int64_t>(cycles) * rate.seconds - now() : 0;
}

std::int64_t AdventureStage::secondsToGoods() const {
  // One whole unit of one kind is enough. The first kind gives the starting value, because 0 would
  // win over every real wait.
  std::int64_t shortest = secondsTo(1, 0);
  for (std::size_t i = 1; i < constant("TimeRewardItem").size(); ++i) shortest = std::min(shortest, secondsTo(1, i));
  return shortest;
}

std::int64_t AdventureStage::secondsToFull() const {
  std::int64_t longest = 0;
  for (std::size_t i = 0; i < constant("TimeRewardItem").size(); ++i)
    longest = std::max(longest, secondsTo(rateOf(i, getAdventurePoint()).most, i));
  return longest;
}

double AdventureStage::fullness() const {
  // Each kind weighs the same, whatever its limit: of two kinds, one full and one half full give
  // 0.75. Goods above the limit count as full, and a kind with no room adds nothing but still
  // counts in the divisor.
  double share = 0;
  const std::size_t items = constant("TimeRewardItem").size();
  for (std::size_t i = 0; i < items; ++i)
    if (const double most = rateOf(i, getAdventurePoint()).most; most > 0)
      share += std::min(loadNow(i).amount / most, 1.0) / static_cast<double>(items);
  return share;
}

Value AdventureStage::settledLoad() const {
  Value loads = Value::map();
  const Value& items = constant("TimeRewardItem");
  for (std::size_t i = 0; i < items.size(); ++i) {
    // The load's time is the start of the running cycle, so storing it doesn't lose the part
    // already passed. With a stored time of 100, cycles of 60 seconds and now at 250, two cycles
    // are added and the time becomes 220.
    const AdventureLoad load = loadNow(i);
    // Not later than now, or a clock that was turned back would stop all growth for a while.
    loads.set(items.at(i).view(), Value::map({{"amount", load.amount}, {"time", std::min(load.time, now())}}));
  }
  return loads;
}

std::int64_t AdventureStage::checkHasOnlineBuff() const {
  const AdventureWatch watched = watch();
  // The upper bound matters when the clock is behind `from`: the rest can't exceed the whole
  // window. Without a bonus both ends are 0, and so is the result.
  return std::clamp<std::int64_t>(watched.until - now(), 0, watched.until - watched.from);
}

std::int64_t AdventureStage::watchedToday() const {
  const AdventureWatch watched = watch();
  // With 500 seconds used before, a window from 10000 to 11300 and now at 10200, this gives 700.
  // After the window's end it stays at 1800.
  return data()["today"].integer() + std::clamp<std::int64_t>(now() - watched.from, 0, watched.until - watched.from);
}

// --- the enemy who blocks the road

RowOf<"StageAdventureEnemy"> AdventureStage::getEnemyConfig() const {
  return _world.config().row<"StageAdventureEnemy">(getPointConfig(getAdventurePoint())["Enemy"].view());
}

const Value& AdventureStage::getEnemy() const { return data()["enemy"]; }

std::string AdventureStage::getEnemyModel() const {
  const Value& models = getPointConfig(getAdventurePoint())["EnemyModel"];
  // A negative number would turn into a huge index, so it counts as 0. The models take turns: with
  // 3 of them, enemy 7 gets the one at index 1.
  const auto number = static_cast<std::size_t>(std::max<std::int64_t>(getEnemy()["number"].integer(), 0));
  return models.empty() ? "Model_M007" : models.at(number % models.size()).text();
}

AdventureHit AdventureStage::hit(const Value& enemy, int number, std::string_view kind, int series) const {
  const auto config = getEnemyConfig();
  const Value& range = config.record()[std::string(kind) + "Hp"];
  const Value& critical = config.record()[std::string(kind) + "Crit"];
  // Hit 2 of the player on an enemy with seed 50 starts from 50 + 20014 + 1 = 20065. The number
  // and order of the draws below are part of the result, including those whose value is dropped.
  // Changing them on one side would make client and server disagree.
  Random random(enemy["seed"].integer() + number * 10'007 + series);
  // The first number is left out, because neighbouring seeds begin alike.
  random.rand();
  const int damage = random.random(range.at(0).asInt(), range.at(1).asInt());
  random.rand();
  const bool hard = random.random(100) <= critical.at(0).number() * 100;
  // Rounded up after the critical factor: 7 damage times 1.5 is 10.5 and becomes 11.
  return {static_cast<int>(std::ceil(damage * (hard ? critical.at(1).number() : 1))), hard};
}

int AdventureStage::autoHitsLeft(const Value& enemy) const {
  // Only the hits in `enemy` itself are taken off. Those that UnreportedHits still holds are not
  // included.
  return static_cast<int>(std::max<std::int64_t>(constant("HangUpHit_Count").integer() - enemy["helps"].integer(), 0));
}

int AdventureStage::uniqueDamage() const {
  // Starts from the top of the range for a player's hit and draws no random number, so the result
  // is the same each time: 12 times 5 gives 60. A fraction is cut off.
  return static_cast<int>(getEnemyConfig()["HitOnceHp"].at(1).number() * constant("UniqueFactor").number());
}

std::pair<int, int> AdventureStage::getRage() const {
  const int most = constant("UniqueStrikes").asInt();
  return {std::min(data()["flair"].asInt(), most), most};
}

// --- the rack and its boxes

std::vector<AdventureBox> AdventureStage::getOpenBoxMap() const {
  std::vector<AdventureBox> boxes;
  for (int slot = 0; slot < constant("BoxSlots").integer(); ++slot) {
    // Empty slots get an entry too, so the list is as long as the rack. boxRoom relies on that.
    const Value& box = data()["boxes"][std::to_string(slot)];
    boxes.push_back({slot, box["quality"].asInt(), box["endTime"].integer()});
  }
  return boxes;
}

std::vector<int> AdventureStage::getWaitingBoxes() const {
  const Value& waiting = data()["waiting"];
  std::vector<int> qualities;
  for (const Value& quality : waiting.items()) qualities.push_back(quality.asInt());
  // Old data of a player holds only one waiting box: its quality, or 0.
  if (waiting.integer() > 0) qualities.push_back(waiting.asInt());
  return qualities;
}

std::int64_t AdventureStage::boxRoom() const {
  const auto rack = getOpenBoxMap();
  // Free slots, plus as many waiting places as the rack has slots, less those taken: with 4 slots,
  // 1 of them free, and 2 boxes waiting, 1 + 4 - 2 = 3.
  return std::ranges::count(rack, 0, &AdventureBox::quality) + std::ssize(rack) - std::ssize(getWaitingBoxes());
}

std::int64_t AdventureStage::boxesForAllVigour() const {
  const auto config = getEnemyConfig();
  const Value &range = config["HitOnceHp"], &critical = config["HitOnceCrit"];
  // The mean of the range, raised by the average gain from critical hits: for 10 to 20 damage and
  // a chance of 0.2 for a factor of 1.5, it is 15 * 1.1 = 16.5.
  const double damage =
      (range.at(0).number() + range.at(1).number()) / 2 * (1 + critical.at(0).number() * (critical.at(1).number() - 1));
  const double health = config["Hp"].number();
  const auto hits = static_cast<double>(_world.get<Bag>().count(CurrencyIdKind::kVigour));
  // Hits already spent on the present enemy count as well. With 10 damage a hit, 100 health of
  // which 40 is left, and 99 vigour, it is (6 + 99) / 10.5 = 10 enemies.
  const double hitsBefore = (health - getEnemy()["hp"].number()) / damage;
  // On average, half of the last hit on an enemy is wasted.
  const double enemies = (hitsBefore + hits) / (health / damage + 0.5);
  const std::int64_t every = std::max<std::int64_t>(constant("BoxEvery").integer(), 1);
  // Enemies beaten since the last box carry over: with a box for every 3, 7 beaten so far and 10
  // to come, (1 + 10) / 3 gives 3 boxes.
  return (data()["beaten"].integer() % every + static_cast<std::int64_t>(enemies)) / every;
}

RowOf<"StageAdventureBox"> AdventureStage::getBoxConfig(int quality) const {
  return _world.config().row<"StageAdventureBox">(std::to_string(quality));
}

// --- prices

std::optional<AdventureStage::Offer> AdventureStage::offer(std::string_view name, std::string_view currency) const {
  // The number of purchases so far is the index of the next price, so after 2 of them the third
  // price applies. The end of the list ends the offer.
  const auto bought = static_cast<std::size_t>(data()["bought"][currency].integer());
  const Value& price = constant(std::string(name) + "Price").at(bought);
  if (price.isNull()) return {};
  return Offer{price.integer(), constant(std::string(name) + "Amount").integer()};
}

std::optional<AdventureStage::Offer> AdventureStage::loadLimitOffer() const {
  const Value& price = constant("RackPrice").at(static_cast<std::size_t>(data()["rack"].integer()));
  if (price.isNull()) return {};
  return Offer{price.integer(), constant("RackSeconds").integer()};
}

// --- for the home screen

bool AdventureStage::isVigourFull() const {
  const Bag& bag = _world.get<Bag>();
  return bag.count(CurrencyIdKind::kVigour) >= bag.recoveryLimit(CurrencyIdKind::kVigour);
}

std::optional<AdventureStage::Bubble> AdventureStage::isShowHomeAdventureBubble() const {
  const bool open = SystemKeeper(_world).isUnlock("Adventure_Stage").unlocked;
  if (!open || _world.get<GameConfigs>().has("closeAdventureStage") || data()["load"].empty()) return {};
  // Qualities of ready boxes start at 1, so 0 can stand for no ready box.
  int best = 0;
  for (const AdventureBox& box : getOpenBoxMap())
    if (box.readyAt(now())) best = std::max(best, box.quality);
  // The order of these checks is the order of importance: a ready box hides full vigour, which
  // hides full goods.
  if (best > 0) return Bubble{AdventureBubbleType::kBox, best};
  if (isVigourFull()) return Bubble{AdventureBubbleType::kVigour};
  const std::vector<Row> rows = getAdventureCanGetRewards();
  // Without the first condition, goods that have no room at this stop would count as full, since 0
  // >= 0.
  const auto full = [](const Row& row) { return row.maxAmount > 0 && row.amount >= row.maxAmount; };
  if (std::ranges::any_of(rows, full)) return Bubble{AdventureBubbleType::kReward};
  const bool some = std::ranges::any_of(rows, [](const Row& row) { return row.amount > 0; });
  // A plain Bubble has the type kGold. It appears only when more than "TimeRewardBubbleCD" seconds
  // have passed since `taken`, so a few new goods don't bring it back at once.
  if (some && now() - data()["taken"].integer() > constant("TimeRewardBubbleCD").integer()) return Bubble{};
  return {};
}

}  // namespace qel
