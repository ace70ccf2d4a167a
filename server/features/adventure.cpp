#include "protocol/adventure.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/battle/extensions/BossBattle.h"
#include "qel/gameplay/adventure/model/AdventureStage.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "server/core/Goods.h"
#include "server/core/Lived.h"
#include "server/core/OpenFight.h"
#include "server/core/Unlocked.h"

namespace qel {
namespace {

using namespace protocol::adventure;
namespace codes = protocol::develop;

AdventureStage stageOf(PlayerData& player) { return AdventureStage(player.world()); }
const Value& constant(PlayerData& player, std::string_view name) {
  return player.world().config().constant("Adventure_" + std::string(name));
}
std::int64_t now(PlayerData& player) { return player.world().get<TimeUtil>().now(); }
Amount of(std::string_view currency, std::int64_t amount) { return {std::string(currency), amount}; }

/// Stores the goods that are on the cart now. Needed before anything changes on which their growth depends.
void writeLoad(PlayerData& player) {
  // After the clock was turned back, the cart doesn't fill once more for the same time.
  const std::int64_t until = filledUntil(player.secret("adventure.filled"), now(player));
  // A copy: the loop changes the original.
  const Value loads = stageOf(player).data()["load"];
  for (const auto& [item, load] : loads.members())
    if (load["time"].integer() < until) player.set(roadPath("load." + std::string(item) + ".time"), until);
  player.set(roadPath("load"), stageOf(player).settledLoad());
}

// --- the enemy who blocks the road

void sendEnemy(PlayerData& player, const Value& hp) {
  const std::int64_t number = stageOf(player).getEnemy()["number"].integer(-1) + 1;
  player.set(roadPath("enemy"), Value::map({{"number", number},
                                            {"hp", hp},
                                            {"seed", player.world().random().random(1, 1 << 30)},
                                            {"strikes", 0},
                                            {"helps", 0},
                                            {"time", player.world().serverMillis()}}));
}
void sendEnemy(PlayerData& player) { sendEnemy(player, stageOf(player).getEnemyConfig()["Hp"]); }

int drawBox(PlayerData& player) {
  const std::vector<std::string>& qualities = player.world().config().getKeysOfTable("StageAdventureBox");
  const auto weight = [&](const std::string& id) {
    return player.world().config().row<"StageAdventureBox">(id)["Weight"].asInt();
  };
  int all = 0;
  for (const std::string& id : qualities) all += weight(id);
  int draw = player.world().random().random(std::max(all, 1));
  for (const std::string& id : qualities)
    if ((draw -= weight(id)) <= 0) return std::stoi(id);
  return 1;
}

/// When a box that gets a slot now can be opened for free, in server seconds.
std::int64_t opensAt(PlayerData& player, int quality) {
  return now(player) + stageOf(player).getBoxConfig(quality)["Seconds"].integer();
}

void putIntoSlot(PlayerData& player, int slot, int quality) {
  player.set(roadPath("boxes." + std::to_string(slot)),
             Value::map({{"quality", quality}, {"endTime", opensAt(player, quality)}}));
}

void storeWaitingBoxes(PlayerData& player, const std::vector<int>& qualities) {
  Value waiting = Value::list();
  for (const int quality : qualities) waiting.push(quality);
  player.set(roadPath("waiting"), waiting);
}

struct HitResult {
  Value rewards = Value::list();
  int beaten = 0, boxes = 0, lost = 0;
  void add(const HitResult& more) {
    append(rewards, more.rewards);
    beaten += more.beaten;
    boxes += more.boxes;
    lost += more.lost;
  }
  EnemyRewards answer() const { return {.rewards = rewards, .boxes = boxes, .lost = lost}; }
};

/// Counts a beaten enemy; each "BoxEvery"th one leaves a box. When all slots are taken and no more boxes can wait, the
/// waiting box of the lowest quality is lost.
void dropBox(PlayerData& player, HitResult& result) {
  const auto beaten = static_cast<std::int64_t>(player.add(roadPath("beaten"), 1));
  if (beaten % std::max<std::int64_t>(constant(player, "BoxEvery").integer(), 1) != 0) return;
  const int quality = drawBox(player);
  result.boxes = 1;
  const std::vector<AdventureBox> rack = stageOf(player).getOpenBoxMap();
  for (const AdventureBox& box : rack)
    if (box.quality == 0) return putIntoSlot(player, box.slot, quality);
  std::vector<int> waiting = stageOf(player).getWaitingBoxes();
  waiting.insert(std::upper_bound(waiting.begin(), waiting.end(), quality, std::greater()), quality);
  if (waiting.size() > rack.size()) waiting.pop_back(), result.lost = 1;
  storeWaitingBoxes(player, waiting);
}

/// Takes `damage` off the enemy's health. If that beats the enemy, gives the reward and sends the next enemy.
HitResult hurt(PlayerData& player, std::int64_t damage) {
  const std::int64_t left = stageOf(player).getEnemy()["hp"].integer() - damage;
  if (left > 0) return player.set(roadPath("enemy.hp"), left), HitResult();
  const std::string reward = stageOf(player).getPointConfig(stageOf(player).getAdventurePoint())["DefeatReward"].text();
  HitResult result{give(player, reward), 1};
  dropBox(player, result);
  sendEnemy(player);
  return result;
}

/// Hits the enemy up to `playerHits` times, until it is beaten. Each hit costs the player one vigour.
HitResult hitByPlayer(PlayerData& player, int playerHits) {
  const Value enemy = stageOf(player).getEnemy();
  const auto first = enemy["strikes"].asInt();
  std::int64_t damage = 0;
  int done = 0;
  while (done < playerHits && damage < enemy["hp"].integer())
    damage += stageOf(player).playerHit(enemy, first + done++).damage;
  if (done == 0 || spend(player, {of(CurrencyIdKind::kVigour, done)})) return {};
  player.set(roadPath("enemy.strikes"), first + done);
  player.add(roadPath("flair"), done);
  player.did({DeedKind::kAdventure, static_cast<double>(done), {"strike"}});
  return hurt(player, damage);
}

/// Makes up to `hits` automatic hits: as many as are possible in the time since the last ones, and as are allowed on
/// one enemy.
HitResult hitByHeroes(PlayerData& player, int hits) {
  const Value enemy = stageOf(player).getEnemy();
  const std::int64_t pause = std::max<std::int64_t>(constant(player, "HangUpSeconds").integer() * 1000, 1);
  const std::int64_t allowed = (player.world().serverMillis() - enemy["time"].integer()) / pause;
  // Data from an earlier version may have more automatic hits than are allowed. Then one more follows, and the enemy is
  // replaced.
  const int most = std::min(hits, std::max(stageOf(player).autoHitsLeft(enemy), 1));
  const int done = static_cast<int>(std::clamp<std::int64_t>(allowed, 0, most));
  if (done == 0) return {};
  const auto first = enemy["helps"].asInt();
  std::int64_t damage = 0;
  for (int i = 0; i < done; ++i) damage += stageOf(player).autoHit(enemy, first + i).damage;
  player.set(roadPath("enemy.helps"), first + done);
  player.set(roadPath("enemy.time"), enemy["time"].integer() + done * pause);
  const HitResult result = hurt(player, damage);
  if (const Value left = stageOf(player).getEnemy(); stageOf(player).autoHitsLeft(left) == 0)
    sendEnemy(player, left["hp"]);
  return result;
}

AnswerTo<EnemyRewards> hitEnemy(PlayerData& player, const ReportedHits& asked) {
  const auto playerHits = static_cast<int>(asked.beats.value_or(0)),
             autoHits = static_cast<int>(asked.helps.value_or(0));
  if (playerHits + autoHits == 0) return codes::kBadRequest;
  if (const int code = refuseUnpaid(player, {of(CurrencyIdKind::kVigour, playerHits)})) return code;
  const std::int64_t number = stageOf(player).getEnemy()["number"].integer();
  // The player's hits come first, because each was paid for and counts for the unique skill.
  HitResult result = hitByPlayer(player, playerHits);
  if (stageOf(player).getEnemy()["number"].integer() == number) result.add(hitByHeroes(player, autoHits));
  return result.answer();
}

AnswerTo<EnemyRewards> spendAllVigour(PlayerData& player, const Nothing&) {
  auto held = [&] { return static_cast<int>(player.world().get<Bag>().count(CurrencyIdKind::kVigour)); };
  if (const int code = refuseUnpaid(player, {of(CurrencyIdKind::kVigour, 1)})) return code;
  // The most hits in one request.
  constexpr int kMost = 2000;
  HitResult all;
  for (int left = std::min(held(), kMost); left > 0 && held() > 0;) {
    const int before = held();
    all.add(hitByPlayer(player, left));
    left -= std::max(before - held(), 1);
  }
  EnemyRewards answer = all.answer();
  answer.enemyNum = all.beaten;
  return answer;
}

AnswerTo<EnemyRewards> useUniqueSkill(PlayerData& player, const Nothing&) {
  const auto [rage, needed] = stageOf(player).getRage();
  if (rage < needed) return codes::kConditionMissing;
  const int damage = stageOf(player).uniqueDamage();
  player.set(roadPath("flair"), 0);
  EnemyRewards answer = hurt(player, damage).answer();
  answer.damage = damage;
  return answer;
}

// --- the cart and the way

void endVisit(PlayerData& player) {
  if (player.at(roadPath("here")).integer() == 0) return;
  writeLoad(player);
  const std::int64_t used = stageOf(player).watchedToday();
  player.set(roadPath("today"), used);
  player.set(roadPath("here"), 0);
}

/// At the first visit: sends the heroes to the first stop, and fills vigour and vitality up to their limits.
void beginJourney(PlayerData& player) {
  player.set(roadPath("point"), stageOf(player).getAdventurePoint());
  player.set(roadPath("taken"), now(player));
  const Bag& bag = player.world().get<Bag>();
  for (const std::string_view currency : {CurrencyIdKind::kVigour, CurrencyIdKind::kVitality})
    if (const std::int64_t room = bag.recoveryLimit(currency) - bag.count(currency); room > 0)
      give(player, Amounts{of(currency, room)});
  sendEnemy(player);
}

/// Brings the cart and the boxes up to date when the player comes back.
void catchUp(PlayerData& player) {
  // Ends the last visit, if the client never did.
  endVisit(player);
  writeLoad(player);
  // A wrong date may have put off the opening of a box for too long.
  for (const AdventureBox& box : stageOf(player).getOpenBoxMap())
    if (const std::int64_t latest = opensAt(player, box.quality); box.quality > 0 && box.endTime > latest)
      player.set(roadPath("boxes." + std::to_string(box.slot) + ".endTime"), latest);
}

int enterStage(PlayerData& player, const Nothing&) {
  if (stageOf(player).data()["load"].empty()) beginJourney(player);
  catchUp(player);
  player.set(roadPath("here"), now(player));
  player.set(roadPath("enemy.time"), player.world().serverMillis());
  return 0;
}

AnswerTo<Given> unload(PlayerData& player, const Nothing&) {
  writeLoad(player);
  Amounts goods;
  for (const AdventureStage::Row& row : stageOf(player).getAdventureCanGetRewards()) {
    if (row.amount <= 0) continue;
    goods.push_back({row.id, row.amount});
    // The stored amount is a sum of fractions, and may lie a little below the whole number that is shown.
    const std::string amount = roadPath("load." + row.id + ".amount");
    player.set(amount, std::max(0.0, player.at(amount).number() - static_cast<double>(row.amount)));
  }
  if (goods.empty()) return codes::kConditionMissing;
  player.set(roadPath("taken"), now(player));
  player.did({DeedKind::kAdventure, 1, {"unload"}});
  return Given{give(player, goods)};
}

int changePoint(PlayerData& player, const RoadStop& asked) {
  const std::string& point = asked.pointId;
  if (stageOf(player).getNumber(point) == 0) return codes::kBadRequest;
  if (const std::string why = stageOf(player).whyClosed(point); !why.empty())
    return player.because(codes::kLocked, why);
  if (point == stageOf(player).getAdventurePoint()) return codes::kAlreadyDone;
  writeLoad(player);
  player.set(roadPath("point"), point);
  sendEnemy(player);
  return 0;
}

int payDiamonds(PlayerData& player, std::int64_t price) { return spend(player, {of(CurrencyIdKind::kDiamond, price)}); }

int raiseLoadLimit(PlayerData& player, const Nothing&) {
  const auto offer = stageOf(player).loadLimitOffer();
  if (!offer) return codes::kNoTimesLeft;
  if (const int code = payDiamonds(player, offer->price)) return code;
  // Needed before the limit rises, because a full cart would fill up to the new one at once.
  writeLoad(player);
  player.add(roadPath("rack"), 1);
  return 0;
}

template <std::optional<AdventureStage::Offer> (AdventureStage::*offered)() const>
auto buying(std::string_view currency) {
  return [currency](PlayerData& player, const Nothing&) -> AnswerTo<Given> {
    const auto offer = (stageOf(player).*offered)();
    if (!offer) return codes::kNoTimesLeft;
    if (const int code = payDiamonds(player, offer->price)) return code;
    player.add(roadPath("bought." + std::string(currency)), 1);
    return Given{give(player, Amounts{of(currency, offer->amount)})};
  };
}

// --- the boxes

/// The slot that a request names, with its box; slot -1 when there is no such slot.
AdventureBox boxOf(PlayerData& player, const BoxSlot& asked) {
  for (const AdventureBox& box : stageOf(player).getOpenBoxMap())
    if (box.slot == asked.positionId) return box;
  return {-1};
}

Given open(PlayerData& player, const AdventureBox& box) {
  player.remove(roadPath("boxes." + std::to_string(box.slot)));
  return {give(player, stageOf(player).getBoxConfig(box.quality)["Reward"].view())};
}

AnswerTo<Given> takeBox(PlayerData& player, const BoxSlot& asked) {
  const AdventureBox box = boxOf(player, asked);
  if (box.quality == 0) return codes::kBadRequest;
  if (!box.readyAt(now(player))) return codes::kConditionMissing;
  return open(player, box);
}

AnswerTo<Given> openEarly(PlayerData& player, const BoxSlot& asked) {
  const AdventureBox box = boxOf(player, asked);
  if (box.quality == 0) return codes::kBadRequest;
  if (box.readyAt(now(player))) return open(player, box);
  const std::int64_t price = stageOf(player).getBoxConfig(box.quality)["Price"].integer();
  if (const int code = payDiamonds(player, price)) return code;
  return open(player, box);
}

int discardBox(PlayerData& player, const BoxSlot& asked) {
  const AdventureBox box = boxOf(player, asked);
  if (box.quality == 0) return codes::kBadRequest;
  player.remove(roadPath("boxes." + std::to_string(box.slot)));
  return 0;
}

int placeWaitingBox(PlayerData& player, const BoxSlot& asked) {
  const AdventureBox place = boxOf(player, asked);
  std::vector<int> waiting = stageOf(player).getWaitingBoxes();
  if (place.slot < 0 || place.quality > 0 || waiting.empty()) return codes::kBadRequest;
  putIntoSlot(player, place.slot, waiting.front());
  waiting.erase(waiting.begin());
  storeWaitingBoxes(player, waiting);
  return 0;
}

// --- the bosses

int refuseBoss(PlayerData& player, const std::string& point) {
  if (stageOf(player).getNumber(point) == 0) return codes::kBadRequest;
  return stageOf(player).whyClosed(point).empty() ? GS_SUCCESS : codes::kLocked;
}

Amounts battlePrice(PlayerData& player, const Value&) {
  return {of(CurrencyIdKind::kVitality, constant(player, "BattleVitality").integer())};
}

// Fights are stored with their {pointId, index}.
const OpenFight kFight("adventure", battlePrice);

AnswerTo<protocol::BegunFight> enterBattle(PlayerData& player, const RoadStop& asked) {
  const std::string& point = asked.pointId;
  if (const int code = refuseBoss(player, point)) return code;
  if (stageOf(player).isAllPass(point)) return codes::kAlreadyDone;
  const int index = stageOf(player).getBattleIndex(point);
  const Team team = stageOf(player).getTeam(index);
  if (team.empty()) return player.because(codes::kConditionMissing, "Adventure_NoTeam", Value::map({{"num", index}}));
  const Value kept = Value::map({{"pointId", point}, {"index", index}});
  const double weakness = stageOf(player).getWeakness();
  if (const int code = spend(player, battlePrice(player, kept))) return code;
  const Value playerData = battlePlayerData(player.world(), team, GameEnvType::kAdventure);
  return kFight.begin(player, Value::map({{"playerData", playerData}, {"weakness", weakness}}), kept);
}

AnswerTo<FinishedBoss> finishBattle(PlayerData& player, const protocol::FightReport& report) {
  const auto rules = [&](const Value& fight) {
    return OpenFight::Rules{adventureBattle(player.world(), stageOf(player).getPointConfig(fight["pointId"].view()),
                                            fight["index"].asInt(), fight["playerData"], fight["weakness"].number())};
  };
  return kFight.finish(player, report, rules, [&](const OpenFight::Fought& fought) -> AnswerTo<FinishedBoss> {
    FinishedBoss end{fought.end};
    if (!fought.won) return end;
    const std::string point = fought.fight["pointId"].text();
    end.stars = fought.fight["index"].asInt();
    player.set(roadPath("stars." + point), end.stars);
    const Value& first = stageOf(player).getPointConfig(point)["FirstReward"];
    end.rewards = give(player, first.at(static_cast<std::size_t>(end.stars) - 1).view());
    player.did({DeedKind::kAdventure, 1, {"boss"}});
    return end;
  });
}

AnswerTo<Given> sweep(PlayerData& player, const RoadStop& asked) {
  const std::string& point = asked.pointId;
  if (const int code = refuseBoss(player, point)) return code;
  if (!stageOf(player).isAllPass(point)) return codes::kConditionMissing;
  player.did({DeedKind::kAdventure, 1, {"boss"}});
  return trade(player, {of(CurrencyIdKind::kVitality, constant(player, "SweepVitality").integer())},
               stageOf(player).getPointConfig(point)["BossReward"].view());
}

void newDay(PlayerData& player) {
  if (stageOf(player).data()["load"].empty()) return;
  const bool here = player.at(roadPath("here")).integer() > 0;
  endVisit(player);
  player.set(roadPath("today"), 0);
  player.remove(roadPath("bought"));
  if (here && player.online()) player.set(roadPath("here"), now(player));
}

constexpr std::string_view kRoadShow = "Adventure_Stage";

/// Handles a request that is refused before the first visit, with which the mode begins.
template <class Params, class Reply, class Work>
void handleOnRoad(Server& server, const Ask<Params, Reply>& ask, Work work) {
  handleUnlocked(server, kRoadShow, ask, [work](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    if (stageOf(player).data()["load"].empty()) return codes::kConditionMissing;
    return work(player, asked);
  });
}

}  // namespace

namespace features {

void adventure(Server& server) {
  handleUnlocked(server, kRoadShow, kEnterAdventureStage, enterStage);
  handleOnRoad(server, kLeaveAdventureStage, [](PlayerData& player, const Nothing&) { return endVisit(player), 0; });
  handleOnRoad(server, kObtainAdventureReward, unload);
  handleOnRoad(server, kChangeAdventurePoint, changePoint);
  handleOnRoad(server, kBuyAdventureRewardMax, raiseLoadLimit);
  handleOnRoad(server, kBuyVigour, buying<&AdventureStage::vigourOffer>(CurrencyIdKind::kVigour));
  handleOnRoad(server, kBuyVitality, buying<&AdventureStage::vitalityOffer>(CurrencyIdKind::kVitality));
  handleOnRoad(server, kFinishAdEnemy, hitEnemy);
  handleOnRoad(server, kWipeOneFinishAdEnemy, spendAllVigour);
  handleOnRoad(server, kUniqueSkillDamage, useUniqueSkill);
  handleOnRoad(server, kObtainAdBoxReward, takeBox);
  handleOnRoad(server, kUnlockAdBoxReward, openEarly);
  handleOnRoad(server, kCloseAdBoxReward, discardBox);
  handleOnRoad(server, kChangeAdBoxRewardIndex, placeWaitingBox);
  handleOnRoad(server, kEnterAdventureBattle, enterBattle);
  handleOnRoad(server, kFinishAdventureBattle, finishBattle);
  handleOnRoad(server, kLeaveAdventureBattle,
               [](PlayerData& player, const Nothing&) { return kFight.leave(player), 0; });
  handleOnRoad(server, kWipeAdventureStage, sweep);
  server.onNewDay(newDay);
  // Catches up at each login, too, because a clock that was turned back must not stop the cart.
  server.onLogin([](PlayerData& player) {
    if (stageOf(player).data()["load"].empty()) return;
    catchUp(player);
    kFight.payBack(player);
  });
}

}  // namespace features
}  // namespace qel
