// The Hatbox Tower: each day the player goes from floor to floor, until no hero is left who can fight. Floors are maps
// of cells; see GridPlay.
#include "protocol/tower.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/rank.h"
#include "qel/battle/extensions/TowerBattle.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/grid/model/FloorMaker.h"
#include "qel/gameplay/stage/model/StageResult.h"
#include "qel/gameplay/tower/model/InfiniteTower.h"
#include "server/core/Goods.h"
#include "server/core/Unlocked.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/grid/GridPlay.h"
#include "server/features/rank/Ranks.h"
#include "server/neighbours/SmallTalk.h"

namespace qel {
namespace {

using namespace protocol::tower;
using namespace protocol::develop;

constexpr const char* kFunction = "InfiniteTower";
// The secret that stores the drawing of the last floor, so that the next floor gets another one.
constexpr const char* kRecipe = "tower.recipe";

/// The tower's own rules for its maps of cells. Heroes are healed after each fight; those who were beaten can't fight
/// again until tomorrow.
class TowerMode : public GridMode {
 public:
  explicit TowerMode(PlayerData& player) : _player(player) {}

  const InfiniteTower& tower() const { return _player.world().get<InfiniteTower>(); }
  /// Makes a floor and puts the player there. Keys of the last floor are lost.
  void enterFloor(GridPlay& play, int level);
  void setTeam(const Team& team) { _player.set(kTower + ".team", team.toValue()); }
  /// The rewards for passing the floors from `from` to `to` - 1 for the first time.
  Value firstRewards(int from, int to) const;

  GridTables tables() const override { return {&_player.world().config(), "InfinitiTowerStage"}; }
  bool pay(const Value& costs) override;
  Value give(const Value& reward) override;
  int keys() const override { return tower().getKeys(); }
  bool recover(GridPlay& play, const GridElement& element) override;
  void decideContent(GridElement& element) override;
  Value robotInfo(const GridElement& enemy) override;
  Answer prepareFight(const GridElement& enemy, int index, const Value& team) override;
  BattleSetup battle(const Value& prepared) override;
  Value reward(const GridElement& enemy, int index, const GridFight& fight) override;
  int stars(const GridElement& enemy, int index, const GridFight& fight) const override;
  void applyFight(GridPlay& play, GridElement& enemy, int index, const GridFight& fight, const Value& reward) override;
  bool mayRefuseSweep() const override { return false; }
  bool hasDailyCombo() const override { return true; }
  Value team() const override { return tower().getTeam().toValue(); }
  /// When all heroes are beaten, the player can still take what lies open, because it may heal one of them.
  bool mayAct(std::string_view action) const override {
    return !tower().isOver() || action == ActionType::kPickType || action == ActionType::kClearElmType;
  }
  int floorUp(GridPlay& play) override;

 private:
  /// The stages of an enemy: one, or several from which the player chooses.
  static Value stagesOf(const GridElement& enemy) {
    const Value& effect = enemy.getStateEffect();
    return effect["stages"].isList() ? effect["stages"] : Value::list({effect["stage"]});
  }
  RowOf<"InfinitiTowerStage"> stage(const GridElement& enemy, int index) const {
    const Value stages = stagesOf(enemy);
    return _player.world().config().row<"InfinitiTowerStage">(stages.at(static_cast<std::size_t>(index) - 1).view());
  }
  PlayerData& _player;
};

void TowerMode::enterFloor(GridPlay& play, int level) {
  World& world = _player.world();
  _player.set(kTower + ".gameInfo", Value::map({{"floorLevel", level}, {"status", kClimbing}}));
  _player.set(kTower + ".best", std::max(level, tower().getBest()));
  const TowerFloor floor = tower().getFloor();
  const Value& kit = world.config().constant("Tower_Kit");
  const FloorMaker maker(
      tables(),
      [&](char letter) -> Value {
        const Value bosses = Value::map({{"B", floor.point["Boss"]}});
        const std::string id = randomElementId({&bosses, &kit}, letter, world.random());
        return id.empty() ? Value() : Value::map({{"id", id}});
      },
      world.random());
  const std::string recipe = maker.chooseRecipe(floor.point["Kinds"], Value::list({_player.secret(kRecipe)}));
  _player.secret(kRecipe) = recipe;
  _player.set(kTower + ".keys", 0);
  play.enter(maker.make(recipe));
}

Value TowerMode::firstRewards(int from, int to) const {
  World& world = _player.world();
  Value goods = Value::list();
  for (int level = from; level < to; ++level) {
    const Value& reward = world.config().constant("Tower_FirstPay")[towerFloor(world, level).point["Type"].view()];
    append(goods, rewardContent(world, reward.view()));
  }
  return goods;
}

bool TowerMode::pay(const Value& costs) {
  Amounts amounts;
  for (const Value& cost : costs.items()) amounts.push_back({cost["code"].text(), cost["amount"].integer()});
  return spend(_player, amounts) == 0;
}

Value TowerMode::give(const Value& reward) {
  if (reward.isText()) return giveReward(_player, reward.view());
  if (reward.at(0)["type"].integer() != kMapGoods) return qel::give(_player, reward);
  // Keys are the only goods that stay on a floor.
  _player.add(kTower + ".keys", 1);
  return reward;
}

/// Heals the strongest of the beaten heroes. The tower has no other way of healing.
bool TowerMode::recover(GridPlay& play, const GridElement&) {
  const std::string hero = tower().strongestBeaten();
  play.show(MythEffectType::kTip, Value::map({{"text", hero.empty() ? "Tower_IronIdle" : "Tower_Ironed"}}));
  if (hero.empty()) return false;
  // The healed hero joins the team if all others who can fight are in it.
  const bool joins = tower().getTeam().getOccupiedMemberCount() ==
                     _player.world().get<HeroList>().getHeroCount() - tower().getBeatenCount();
  _player.remove(kTower + ".hp." + hero);
  _player.set(kTower + ".gameInfo.status", kClimbing);
  if (joins) setTeam(tower().refilled(tower().getTeam(), 1));
  return true;
}

void TowerMode::decideContent(GridElement& element) {
  if (!element.isEnemy()) return;
  const Value stages = stagesOf(element);
  const double combat = tower().getFloor().combat;
  if (element.getType() != ElementType::kElementEnemySel)
    return element.sync(Value::map({{"robotPlayer", Value::map({{"stageId", stages.at(0)}, {"combat", combat}})}}));
  Value parties = Value::map();
  for (std::size_t i = 0; i < stages.size(); ++i)
    parties.set(std::to_string(i + 1),
                Value::map({{"stageId", stages.at(i)}, {"combat", combat}, {"difficulty", i + 1}}));
  element.sync(Value::map({{"robotPlayers", parties}}));
}

Value TowerMode::robotInfo(const GridElement& enemy) {
  Value info = Value::list();
  const Value stages = stagesOf(enemy);
  for (const Value& stage : stages.items())
    info.push(Value::map({{"combat", tower().getFloor().combat}, {"stageId", stage}}));
  return info;
}

Answer TowerMode::prepareFight(const GridElement& enemy, int index, const Value& team) {
  const Value stages = stagesOf(enemy);
  Team chosen;
  chosen.sync(team);
  if (index < 1 || index > static_cast<int>(stages.size()) || !tower().allows(chosen))
    return Answer::refuse(kBadRequest);
  // The team of a fight also becomes the player's team in the tower.
  setTeam(chosen);
  return Value::map({{"enemyStageId", stages.at(static_cast<std::size_t>(index) - 1)},
                     {"floorLevel", tower().getFloorLevel()},
                     {"playerData", battlePlayerData(_player.world(), chosen, GameEnvType::kInfiniteTower)}});
}

BattleSetup TowerMode::battle(const Value& prepared) {
  return towerBattle(_player.world(), prepared["floorLevel"].asInt(), prepared["enemyStageId"].view(),
                     prepared["playerData"]);
}

Value TowerMode::reward(const GridElement& enemy, int index, const GridFight& fight) {
  if (!fight.win) return Value::list();
  const Value& reward = stage(enemy, index)["Reward"];
  return rewardContent(_player.world(), reward.view());
}

int TowerMode::stars(const GridElement& enemy, int index, const GridFight& fight) const {
  const auto beaten =
      std::ranges::count_if(fight.playerUnitStatus, [](const GridFight::Unit& unit) { return unit.dead; });
  return fight.win ? earnedStars(stage(enemy, index)["StarCondition"], static_cast<int>(beaten)) : 0;
}

/// Heroes who fell in a fight are beaten until tomorrow, after a lost fight all who were in it. All others are healed.
void TowerMode::applyFight(GridPlay&, GridElement&, int, const GridFight& fight, const Value& reward) {
  for (const GridFight::Unit& unit : fight.playerUnitStatus)
    if ((!fight.win || unit.dead) && _player.world().get<HeroList>().hasHero(unit.heroId))
      _player.set(kTower + ".hp." + unit.heroId, 0);
  qel::give(_player, reward);
  const Team left = tower().refilled(tower().getTeam());
  setTeam(left);
  if (left.empty()) _player.set(kTower + ".gameInfo.status", kAllBeaten);
}

int TowerMode::floorUp(GridPlay& play) {
  const int level = tower().getFloorLevel();
  Value goods = Value::list();
  ConfigReader& config = _player.world().config();
  if (tower().getPaidLeft() > 0) {
    append(goods, rewardContent(_player.world(), config.constant("Tower_FloorPay")["reward"].view()));
    _player.add(kTower + ".paid", 1);
  }
  append(goods, firstRewards(std::max(level, tower().getBest()), level + 1));
  if (!goods.empty())
    play.show(MythEffectType::kReward, Value::map({{"reward", qel::give(_player, goods)}, {"desc", "Tower_PayFor"}}));
  const int places = tower().getPlaces();
  enterFloor(play, level + 1);
  setTeam(tower().refilled(tower().getTeam(), std::max(0, tower().getPlaces() - places)));
  return 0;
}

/// Begins the run of a new day: heals all heroes, and puts the player on the floor that fits their strength. Returns
/// what the client shows of it: {floor, rewards, display}.
Value beginDay(PlayerData& player, GridPlay& play, TowerMode& mode, std::int64_t now) {
  // Fights and sweeps that are still open belong to yesterday's floor.
  play.acceptSweep();
  play.endFight();
  const int before = mode.tower().getBest();
  player.remove(kTower + ".hp");
  player.set(kTower + ".day", now);
  // The first floor of a day depends on the strength of one team. Floor 1 is for one team; on a floor for two,
  // strongest() would count both, and lead to a floor where neither can win.
  player.set(kTower + ".gameInfo.floorLevel", 1);
  int level = 1;
  if (before > 0) level = firstFloorOfDay(player.world(), mode.tower().getCombat(mode.tower().strongest()));
  const Value rewards = give(player, mode.firstRewards(std::max(before, 1), level));
  mode.enterFloor(play, level);
  mode.setTeam(mode.tower().strongest());
  return Value::map({{"floor", level}, {"rewards", rewards}, {"display", play.shown()}});
}

Entered enterTower(PlayerData& player, const Nothing&) {
  TowerMode mode(player);
  GridPlay play(player, "tower", mode);
  Value lift;
  // A fight that is still open belongs to yesterday's floor. Its result may be on the way, so the new day begins one
  // request later.
  if (!mode.tower().hasBegunToday() && !play.awaitResultOnce())
    lift = beginDay(player, play, mode, player.world().get<TimeUtil>().now());
  if (mode.tower().isOver()) {
    // The player may have got a new hero after all others were beaten.
    const Team fresh = mode.tower().strongest();
    if (!fresh.empty()) {
      player.set(kTower + ".gameInfo.status", kClimbing);
      mode.setTeam(fresh);
    }
  }
  return {play.state(), std::move(lift)};
}

Answer act(PlayerData& player, const Value& asked) {
  TowerMode mode(player);
  return GridPlay(player, "tower", mode).act(asked);
}

AnswerTo<TowerTeam> saveTeam(PlayerData& player, const TowerTeam& asked) {
  Team team;
  team.sync(asked.team);
  TowerMode mode(player);
  if (!mode.tower().allows(team)) return kBadRequest;
  mode.setTeam(team);
  return TowerTeam{mode.team()};
}

TowerTeam bestTeam(PlayerData& player, const Nothing&) {
  TowerMode mode(player);
  mode.setTeam(mode.tower().strongest());
  return {mode.team()};
}

/// Lets the player get the daily rewards for floors again.
void resetPaidFloors(PlayerData& player) {
  if (player.at(kTower + ".paid").integer() > 0) player.set(kTower + ".paid", 0);
}

void addDebugOperations(Server& server) {
  auto& debug = server.get<DebugOperations>();
  debug.add(331, [](PlayerData& player, const Value&) -> std::string {
    player.remove(kTower);
    return {};
  });
  const auto climbTo = [](PlayerData& player, std::int64_t floor) {
    // Makes sure that there is a floor to leave.
    enterTower(player, {});
    TowerMode mode(player);
    GridPlay play(player, "tower", mode);
    mode.enterFloor(play, static_cast<int>(std::clamp<std::int64_t>(floor, 1, 999)));
    return std::string();
  };
  debug.add(332,
            [climbTo](PlayerData& player, const Value& values) { return climbTo(player, values["floor"].integer()); });
  debug.add(333, [](PlayerData& player, const Value& values) -> std::string {
    player.set(kTower + ".best", std::clamp<std::int64_t>(values["floor"].integer(), 1, 999));
    player.set(kTower + ".day", 0);
    resetPaidFloors(player);
    return {};
  });
  debug.add(334, [](PlayerData& player, const Value&) -> std::string {
    player.set(kTower + ".day", 0);
    resetPaidFloors(player);
    return {};
  });
  // Goes to the floor after the next boss.
  debug.add(335, [climbTo](PlayerData& player, const Value&) {
    int floor = std::max(player.world().get<InfiniteTower>().getFloorLevel(), 1);
    while (!towerFloor(player.world(), floor).isBoss()) ++floor;
    return climbTo(player, floor + 1);
  });
  debug.add(336, [](PlayerData& player, const Value&) -> std::string {
    TowerMode mode(player);
    GridPlay(player, "tower", mode).grantVictory();
    return {};
  });
}

}  // namespace

namespace features {

void tower(Server& server) {
  handleUnlocked(server, kFunction, kEnterInfiniteGame, enterTower);
  handleUnlocked(server, kFunction, kSyncActions, act);
  handleUnlocked(server, kFunction, kTeamUp, saveTeam);
  handleUnlocked(server, kFunction, kAutoTeamUp, bestTeam);
  server.onNewDay(resetPaidFloors);

  // Neighbours don't play the tower. The ranking shows them on the floor that somebody of their strength reaches.
  const int opens = SystemKeeper(server.world()).getUnlockLevel(kFunction);
  const auto& town = server.get<Neighbours>();
  const auto floorOf = [&server, &town, opens](const Neighbour& one, double level) {
    return level < opens ? 0 : reachedFloor(server.world(), town.combat(one, level));
  };
  server.get<Ranks>().add(
      protocol::rank::listKey(protocol::rank::kInfiniteTower),
      {.person = [](PlayerData& person) -> double { return person.world().get<InfiniteTower>().getBest(); },
       .neighbour = [floorOf](const Neighbour& one, double level) -> double { return floorOf(one, level); }});
  server.get<SmallTalk>().addFacts([floorOf, &town](const Neighbour& one, Value& facts) {
    // It takes long to work out the floor, and a neighbour without a new level is hardly stronger than yesterday.
    if (facts["rose"].integer() == 0) return;
    const double day = floorFixed(town.age());
    const int floor = floorOf(one, one.level(day));
    if (floor > floorOf(one, one.level(std::max(day - 1, 0.0)))) facts.set("floor", floor);
  });
  addDebugOperations(server);
}

}  // namespace features
}  // namespace qel
