/*
 * Tests the endless tower through the requests that a client sends. The fixture plays the client:
 * enter() fetches the floor into a GridFloor of its own, act() sends single actions and brings
 * that copy up to date, and tower() shows what the server holds. enter() has to come before act(),
 * because it sets both the copy and the number of the last batch. Tests shorten the way with
 * change(), which writes the player's data directly, and begin a new day by moving the clock and
 * entering again.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "TestServer.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "protocol/tower.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/battle/extensions/TowerBattle.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/grid/model/GridFloor.h"
#include "qel/gameplay/tower/model/InfiniteTower.h"

namespace qel {
namespace {

using namespace protocol::tower;
namespace codes = protocol::develop;

class InfiniteTowerTest : public TestServer {
 protected:
  // Eight heroes are more than the six places of a team, so some are left when a whole team is
  // beaten.
  InfiniteTowerTest() {
    change(kAnn, [](PlayerData& player) {
      player.set("player.level", 30);
      for (const char* hero : {"H002", "H014", "H009", "H026", "H015", "H011", "H019", "H012"})
        player.set(codes::heroPath(hero), json(R"({"level": 25, "quality": 30, "star": 2})"));
    });
  }
  const InfiniteTower& tower() { return world().get<InfiniteTower>(); }

  /// Enters the tower and reads the floor as a client does.
  void enter() {
    // The old GridFloor is destroyed here, so pointers to its cells end with each call. The number
    // comes from the server, because the next batch has to continue from it.
    entered = ask(kEnterInfiniteGame)["data"];
    floor = std::make_unique<GridFloor>(GridTables{&world().config(), "InfinitiTowerStage"});
    floor->sync(entered["floor"]["cells"]);
    number = entered["floor"]["number"].integer();
  }
  // Sends one action as a batch of its own. A refusal returns the whole answer with its `resCode`
  // and leaves `number` as it was, so the next batch uses the same number again. Success returns
  // only the `data` part, where `resCode` is null.
  Value act(const char* type, GridPos pos, Value params = Value::map()) {
    const Value action = Value::map({{"type", type}, {"pos", pos.code()}, {"params", std::move(params)}});
    const Value answer = ask(kSyncActions, Value::map({{"actions", Value::list({action})}, {"number", number + 1}}));
    if (answer["resCode"].integer() != 0) return answer;
    ++number;
    floor->sync(answer["data"]["d"]["floor"]);
    floor->syncPart(answer["data"]["d"]["cells"]);
    return answer["data"];
  }
  /// Opens cells until an enemy is found. Returns the enemy's place.
  GridPos findEnemy() {
    // Looks before it opens, so an enemy that is already open costs no action. It needs a floor on
    // which an enemy can be reached by opening cells alone.
    for (;;) {
      if (const GridCell* enemy = find([](const GridCell& cell) {
            return !cell.isCovered() && cell.getElement() && cell.getElement()->isEnemy();
          }))
        return enemy->getLogicPos();
      act(ActionType::kOpenType, nextCovered());
    }
  }
  GridPos nextCovered() {
    return find([this](const GridCell& cell) { return floor->canOpen(cell.getLogicPos()); })->getLogicPos();
  }
  /// Sweeps the enemy at this place with the first choice, and accepts the result.
  Value sweep(GridPos pos) {
    const Value swept = act(ActionType::kSweepType, pos, Value::map({{"index", 1}}));
    act(ActionType::kSweepConfirmType, pos, Value::map({{"accept", 1}}));
    return swept["res"];
  }
  /// Puts an element onto an open cell, as if the player had just found it.
  GridPos putElement(const char* element) {
    // Changes the client's copy first and then writes its record over the server's cells, so that
    // both agree. It enters the tower by itself, so a test needs no enter() before it.
    enter();
    const GridPos pos = nextCovered();
    floor->open(pos);
    floor->put(pos, Value::map({{"id", element}, {"needKeys", 1}}));
    floor->getGrid(pos)->setState(GridState::kOpen);
    change(kAnn, [this](PlayerData& player) { player.secret("tower.floor").set("cells", floor->record(false)); });
    return pos;
  }
  GridCell* find(const std::function<bool(const GridCell&)>& wanted) {
    for (const auto& cell : floor->getGrids())
      if (wanted(*cell)) return cell.get();
    return nullptr;
  }
  /// Opens cells, takes elements and sweeps enemies until the player is on the next floor. False when he can't get
  /// there.
  bool climb() {
    const int level = tower().getFloorLevel();
    // The bound of 80 steps ends a climb that makes no progress, for example when the server
    // refuses the actions.
    for (int steps = 0; steps < 80 && tower().getFloorLevel() == level; ++steps) {
      if (tower().isOver()) return false;
      // Finds a cell on which the floor offers this action. Healing is left for later while nobody
      // is beaten, and a door counts only with a key.
      const auto wants = [&](const char* action, bool beaten) {
        return find([&](const GridCell& cell) {
          const char* here = floor->actionAt(cell.getLogicPos());
          if (!here || std::string_view(here) != action) return false;
          const GridElement* element = cell.getElement();
          if (element && element->getType() == ElementType::kElementHPRecovery && tower().getBeatenCount() == 0)
            return false;
          return !element || element->getType() != ElementType::kElementDoor || !beaten || tower().getKeys() > 0;
        });
      };
      // The order matters: take what costs no fight, leave as soon as the door can be used, then
      // open cells, and fight only when nothing else is left, as a fight can cost heroes.
      if (GridCell* cell = wants(ActionType::kPickType, true)) {
        act(ActionType::kPickType, cell->getLogicPos());
      } else if (GridCell* door = wants(ActionType::kFloorUpType, true)) {
        act(ActionType::kFloorUpType, door->getLogicPos());
      } else if (GridCell* covered = wants(ActionType::kOpenType, true)) {
        act(ActionType::kOpenType, covered->getLogicPos());
      } else if (GridCell* enemy = find([](const GridCell& one) {
                   return !one.isCovered() && one.getElement() && one.getElement()->isEnemy();
                 })) {
        sweep(enemy->getLogicPos());
      } else {
        break;
      }
    }
    return tower().getFloorLevel() > level;
  }

  Value entered;
  std::unique_ptr<GridFloor> floor;
  // The number of the last batch of actions that the server has accepted.
  std::int64_t number = 0;
};

TEST_F(InfiniteTowerTest, FloorsAfterTheLastRowGrowWithoutEnd) {
  // The table ends at floor 60 and each floor after it adds 2 percent, so floor 72 has 1.02^12,
  // about 1.27 times, the combat of floor 60. The looks repeat in steps of ten: 72, 62, 52.
  const TowerFloor last = towerFloor(world(), 60), beyond = towerFloor(world(), 72);
  EXPECT_NEAR(beyond.combat, last.combat * std::pow(1.02, 12), 0.01);
  EXPECT_NEAR(beyond.hp, last.hp * std::pow(1.02, 12), 1e-6);
  EXPECT_EQ(beyond.getPointId(), "InfiniteTower_052") << "it looks like one of the last ten";
  // Growth of 2 percent without a limit would leave the range of a double long before this floor.
  EXPECT_LT(towerFloor(world(), 2'000'000'000).combat, 1e16) << "it is shown as a whole number";
  EXPECT_EQ(firstFloorOfDay(world(), 1), 1);
  // A floor is reached when its combat is at most 95 percent of the team's. For a floor with 950
  // the strength here is 1001, of which 95 percent are 950.95, so the added 1 keeps rounding from
  // deciding.
  EXPECT_EQ(reachedFloor(world(), last.combat / 0.95 + 1), 60);
  EXPECT_EQ(reachedFloor(world(), beyond.combat / 0.95 + 1), 72);
  const double two = towerFloor(world(), 30).combat;
  EXPECT_EQ(reachedFloor(world(), two / 0.95 + 1), 39) << "a floor for two teams asks for both, those above it for one";
  // The start of a day asks for more reserve: 82 percent instead of 95.
  EXPECT_EQ(firstFloorOfDay(world(), towerFloor(world(), 29).combat / 0.82 + 1), 29);
  for (const int guard : {5, 25, 55})
    EXPECT_EQ(firstFloorOfDay(world(), towerFloor(world(), guard).combat / 0.82 + 1), guard - 1)
        << "no day begins on the floor of a boss";
}

/// A team with just the combat that a floor needs wins most fights against each of its bosses.
TEST_F(InfiniteTowerTest, ATeamWithTheNeededCombatWinsMostFightsAgainstAnyBoss) {
  constexpr int kFloor = 55, kFights = 200;
  Value data = battlePlayerData(world(), tower().strongest(), GameEnvType::kInfiniteTower);
  // Attack, defence, hp and hpMax are multiplied by the same factor. If the floor asks for 50000
  // and the team has 10000, each becomes five times as large.
  const double scale = towerFloor(world(), kFloor).combat / data["combat"].number();
  data.set("combat", towerFloor(world(), kFloor).combat);
  for (const char* guard : {"InfiniteTower01", "InfiniteTower02", "InfiniteTower03"}) {
    int won = 0;
    for (int seed = 1; seed <= kFights; ++seed) {
      // The simulator takes the setup over, so each fight builds a new one. The seeds 1 to 200 are
      // fixed, so the same fights are fought in each run of the test.
      BattleSetup setup = towerBattle(world(), kFloor, guard, data);
      setup.playerA.ai.enabled = true;
      for (WaveData& wave : setup.playerA.waves)
        for (WaveMember& one : wave.formation)
          for (double* value : {&one.fighter.values.atk, &one.fighter.values.def, &one.fighter.hp, &one.fighter.hpMax})
            *value *= scale;
      BattleSimulator battle(std::move(setup), {seed, seed});
      battle.run();
      won += battle.result()->result == kBattleSideA;
    }
    EXPECT_GT(won, kFights / 2) << guard;
  }
}

TEST_F(InfiniteTowerTest, TheRunEndsWhenAllHeroesAreBeatenAndGoesOnTheNextDay) {
  enter();
  EXPECT_EQ(tower().getFloorLevel(), 1) << "the first run begins on the first floor";
  const std::int64_t upgradeItems = held("IR_ArtiUp");
  // The loop also ends when climb() finds nothing more to do, so isOver() is checked afterwards.
  while (climb()) {
  }
  const int reached = tower().getFloorLevel();
  EXPECT_GT(reached, 3);
  EXPECT_TRUE(tower().isOver());
  EXPECT_EQ(tower().getBeatenCount(), world().get<HeroList>().getHeroCount());
  EXPECT_GT(held("IR_ArtiUp"), upgradeItems) << "the items that upgrade artifacts";
  EXPECT_EQ(code(kAutoTeamUp, "{}"), 0);
  EXPECT_TRUE(tower().getTeam().empty());

  enter();
  EXPECT_EQ(tower().getFloorLevel(), reached) << "on the same day the run goes on";
  EXPECT_TRUE(entered["lift"].isNull());

  // The new day heals all heroes, fills the team and puts the player on the floor where his day
  // begins, which `lift` reports.
  clock.advance(24 * 3600);
  enter();
  EXPECT_FALSE(tower().isOver());
  EXPECT_EQ(tower().getBeatenCount(), 0);
  EXPECT_EQ(tower().getTeam().getOccupiedMemberCount(), 6);
  EXPECT_EQ(entered["lift"]["floor"].integer(), tower().getFloorLevel());
  EXPECT_GE(tower().getBest(), reached);
  EXPECT_TRUE(climb());
}

TEST_F(InfiniteTowerTest, BeatenHeroesCantBePutIntoTheTeam) {
  enter();
  const GridPos pos = findEnemy();
  // Makes the enemy of the first floor far too strong, so that the sweep is lost and all six of
  // the team are beaten.
  const ChangedFields strong("InfiniteTowerPoint", "InfiniteTower_001", "BattleFactor", json("[500, 500, 500]"));
  const Value swept = act(ActionType::kSweepType, pos, Value::map({{"index", 1}}));
  EXPECT_FALSE(swept["res"]["result"]["win"].boolean());
  EXPECT_NE(act(ActionType::kSweepConfirmType, pos, Value::map({{"accept", 0}}))["resCode"].integer(), 0)
      << "a sweep in the tower can't be refused";
  act(ActionType::kSweepConfirmType, pos, Value::map({{"accept", 1}}));
  EXPECT_EQ(tower().getBeatenCount(), 6);
  EXPECT_EQ(tower().getTeam().getOccupiedMemberCount(), world().get<HeroList>().getHeroCount() - 6)
      << "all others take their places";

  const std::string beaten = tower().strongestBeaten();
  const auto team = [](const std::string& hero) {
    return Value::map({{"team", Value::map({{"waves", Value::list({Value::map({{"1", hero}})})}})}});
  };
  EXPECT_EQ(code(kTeamUp, team(beaten)), codes::kBadRequest);
  EXPECT_EQ(code(kTeamUp, team("H224")), codes::kBadRequest) << "not a hero of the player";
  EXPECT_EQ(code(kTeamUp, R"({"team": {"waves": [{}]}})"), codes::kBadRequest);
  EXPECT_EQ(code(kTeamUp, Value::map({{"team", json(R"({"waves": [{"7": "H014"}]})")}})), codes::kBadRequest)
      << "a wave has six places";
}

TEST_F(InfiniteTowerTest, TheFirstFloorOfADayDependsOnTheStrengthOfOneTeam) {
  enter();
  // Pretends that the player stopped on `level` the day before. The results are equal for 1, 30
  // and 3, so yesterday's floor doesn't decide where today begins.
  const auto nextDay = [this](int level) {
    change(kAnn, [level](PlayerData& player) { player.set(kTower + ".gameInfo.floorLevel", level); });
    clock.advance(24 * 3600);
    enter();
    return tower().getFloorLevel();
  };
  const int usual = nextDay(1);
  EXPECT_FALSE(entered["lift"]["rewards"].empty()) << "floors that are skipped give their rewards, too";
  EXPECT_EQ(nextDay(30), usual) << "a floor for two teams";
  EXPECT_EQ(nextDay(3), usual) << "a floor that favours a sect";
}

TEST_F(InfiniteTowerTest, TheTeamOfAFightIsStoredAsTheTeam) {
  enter();
  const Value alone = Value::map({{"waves", Value::list({Value::map({{"2", "H014"}})})}});
  act(ActionType::kSweepType, findEnemy(), Value::map({{"index", 1}, {"team", alone}}));
  EXPECT_EQ(tower().getTeam().getOccupiedMemberCount(), 1);
  EXPECT_EQ(tower().getTeam().getMemberHeroId(2, 1), "H014");
}

TEST_F(InfiniteTowerTest, ElementsGiveTheRewardsThatTheyShow) {
  const std::int64_t gold = held("IR_Gold");
  const Value picked = act(ActionType::kPickType, putElement("IT_Heap_1"));
  EXPECT_EQ(held("IR_Gold"), gold + 800);
  EXPECT_EQ(picked["res"]["picked"].at(0)["rewards"].at(0)["amount"].integer(), 800)
      << "the screen shows how it is picked up";

  const std::int64_t cocoa = held("IM_CocoaExp");
  const GridPos ulsa = putElement("IT_Ulsa");
  act(ActionType::kActiveType, ulsa);
  act(ActionType::kOptionSelectType, ulsa, Value::map({{"option", 2}}));
  act(ActionType::kTakeRewardType, ulsa);
  EXPECT_EQ(held("IM_CocoaExp"), cocoa + 10);
}

TEST_F(InfiniteTowerTest, FiveFloorsADayPayAndEachFloorPaysItsFirstRewardOnce) {
  const auto passFloor = [this] {
    const GridPos door = putElement("ME_Door");
    change(kAnn, [](PlayerData& player) { player.set(kTower + ".keys", 1); });
    // The amounts are read after putElement(), which enters the tower, so rewards for entering
    // don't mix with those of the door.
    const std::int64_t towerCoins = held("IR_Tower"), upgradeItems = held("IR_ArtiUp");
    act(ActionType::kFloorUpType, door);
    EXPECT_EQ(tower().getKeys(), 0) << "keys are lost on the next floor";
    return std::pair{held("IR_Tower") - towerCoins, held("IR_ArtiUp") - upgradeItems};
  };
  // Floors 1 to 5 give 60 coins each and floors 6 and 7 none, but all seven give upgrade items,
  // because the player passes them for the first time.
  for (int floor = 1; floor <= 7; ++floor) {
    const auto [towerCoins, upgradeItems] = passFloor();
    EXPECT_EQ(towerCoins, floor <= 5 ? 60 : 0) << floor;
    EXPECT_GT(upgradeItems, 0) << floor;
  }
  EXPECT_EQ(act(ActionType::kFloorUpType, putElement("ME_Door"))["resCode"].integer(), codes::kConditionMissing);

  // With a best floor of 90, the floors up to it have paid their first reward. So the floor passed
  // next gives the 60 coins of the day and no upgrade items.
  change(kAnn, [](PlayerData& player) { player.set(kTower + ".best", 90); });
  clock.advance(24 * 3600);
  ask(kRequestPlayerInfo);
  enter();
  EXPECT_GT(tower().getFloorLevel(), 1) << "the player has had the rewards of the skipped floors";
  EXPECT_TRUE(entered["lift"]["rewards"].empty());
  EXPECT_EQ(tower().getBest(), 90);
  EXPECT_EQ(passFloor(), std::pair(std::int64_t{60}, std::int64_t{0}));
  // One of the day's five paid floors is used, which leaves 4. Going back a day and forward again
  // must not bring the five back.
  for (const int days : {-1, 1, -1, 1}) {
    clock.advance(days * 24 * 3600);
    ask(kRequestPlayerInfo);
    enter();
    EXPECT_EQ(tower().getPaidLeft(), 4) << "on a day that was there before, no floor pays again";
  }
}

TEST_F(InfiniteTowerTest, AHealingElementHealsTheStrongestBeatenHero) {
  const GridPos iron = putElement("IT_Iron");
  // The first hero of the team becomes the only beaten one, and so the strongest of them.
  const std::string best = tower().getTeam().getWaves()[0].begin()->second;
  change(kAnn, [&](PlayerData& player) {
    player.set(kTower + ".hp." + best, 0);
    player.set(kTower + ".gameInfo.status", 1);
  });
  ASSERT_EQ(tower().getBeatenCount(), 1);
  act(ActionType::kPickType, iron);
  EXPECT_EQ(tower().getBeatenCount(), 0);
  EXPECT_FALSE(tower().isOver()) << "the run goes on with the healed hero";
}

/// The client never sends actions after a fight in one batch. A cheater might, hoping that a refusal also undoes the
/// lost fight.
TEST_F(InfiniteTowerTest, NothingFollowsAFightInItsBatch) {
  enter();
  const GridPos pos = findEnemy();
  const auto one = [&](const char* type, Value params = Value::map()) {
    return Value::map({{"type", type}, {"pos", pos.code()}, {"params", std::move(params)}});
  };
  const Value sweep = one(ActionType::kSweepType, Value::map({{"index", 1}})),
              yes = one(ActionType::kSweepConfirmType, Value::map({{"accept", 1}}));
  // Sends a whole batch at once and doesn't touch `number`. Refused batches don't use up their
  // number, so the last one is accepted with the same.
  const auto send = [&](const Value& actions) {
    return code(kSyncActions, Value::map({{"actions", actions}, {"number", number + 1}}));
  };
  EXPECT_EQ(send(Value::list({sweep, yes, one(ActionType::kFightInfoType)})), codes::kBadRequest);
  EXPECT_EQ(send(Value::list({sweep, yes, one(ActionType::kPickType)})), codes::kBadRequest) << "won or lost";
  EXPECT_EQ(send(Value::list({sweep, yes})), 0);
}

TEST_F(InfiniteTowerTest, ABeatenHeroIsReplacedButFreePlacesStayFree) {
  enter();
  // One hero at place 1, the five other places free. At first he is fit and nobody is added. Then
  // he has 0 hp, and only his own place gets somebody else.
  const auto alone = [](const char* hero) {
    Team team;
    team.setWaves({{{1, hero}}});
    return team;
  };
  EXPECT_EQ(tower().refilled(alone("H014")).getOccupiedMemberCount(), 1);
  change(kAnn, [](PlayerData& player) { player.set(kTower + ".hp.H014", 0); });
  const Team next = tower().refilled(alone("H014"));
  EXPECT_EQ(next.getOccupiedMemberCount(), 1) << "another hero replaces the beaten one";
  EXPECT_FALSE(next.isInTeam("H014"));
}

TEST_F(InfiniteTowerTest, FightsOfTheDayBeforeStillCount) {
  enter();
  const std::int64_t upgradeItems = held("IR_ArtiUp");
  // The sweep is won but not confirmed, so its reward is still open when the day ends.
  const Value swept = act(ActionType::kSweepType, findEnemy(), Value::map({{"index", 1}}));
  ASSERT_TRUE(swept["res"]["result"]["win"].boolean());
  clock.advance(24 * 3600);
  enter();
  EXPECT_FALSE(entered["lift"].isNull());
  const auto varnishIn = [](const Value& rewards) {
    std::int64_t amount = 0;
    for (const Value& one : rewards.items())
      if (one["code"].view() == "IR_ArtiUp") amount += one["amount"].integer();
    return amount;
  };
  const std::int64_t won = varnishIn(swept["res"]["reward"]);
  EXPECT_GT(won, 0);
  EXPECT_EQ(held("IR_ArtiUp"), upgradeItems + won + varnishIn(entered["lift"]["rewards"]))
      << "a sweep that was not confirmed counts on the next day";

  const GridPos enemy = findEnemy();
  // This fight is only begun, so the server has no result yet. The first request of the new day
  // still shows the old floor with the fight, and only the next one closes it.
  act(ActionType::kFightBeginType, enemy, Value::map({{"index", 1}, {"team", tower().getTeam().toValue()}}));
  clock.advance(24 * 3600);
  enter();
  EXPECT_TRUE(entered["lift"].isNull()) << "the result may still be on its way";
  EXPECT_EQ(entered["floor"]["fight"]["pos"].integer(), enemy.code());
  enter();
  ASSERT_FALSE(entered["lift"].isNull()) << "the new day begins with the second request";
  EXPECT_EQ(entered["lift"]["display"].at(0)["type"].text(), MythEffectType::kAutoBattle)
      << "the fight was ended automatically";
  EXPECT_TRUE(entered["floor"]["fight"].isNull());
}

TEST_F(InfiniteTowerTest, APlayerWithoutFitHeroesCantOpenCells) {
  enter();
  const auto over = [this](int status) {
    change(kAnn, [status](PlayerData& player) { player.set(kTower + ".gameInfo.status", status); });
  };
  over(kAllBeaten);
  EXPECT_EQ(act(ActionType::kOpenType, nextCovered())["resCode"].integer(), codes::kConditionMissing);
  over(kClimbing);
  EXPECT_TRUE(act(ActionType::kOpenType, nextCovered())["resCode"].isNull());

  change(kAnn, [](PlayerData& player) {
    // This floor asks for two teams.
    player.set(kTower + ".gameInfo.floorLevel", 30);
    for (const auto& [id, hero] : player.world().get<HeroList>().getHeros())
      if (id != "H014") player.set(kTower + ".hp." + id, 0);
  });
  // H002 is beaten and nobody is left as a replacement, so the first wave would be empty. The
  // second moves up, which puts H014 at place 1 of wave 1.
  Team team;
  team.setWaves({{{1, "H002"}}, {{1, "H014"}}});
  EXPECT_EQ(tower().refilled(team).getMemberHeroId(1, 1), "H014") << "the second team becomes the first";
}

TEST_F(InfiniteTowerTest, HeroesOfTheFloorsSectMakeATeamStronger) {
  // Floor 6 favours SECT1, to which two of the heroes belong.
  change(kAnn, [](PlayerData& player) { player.set(kTower + ".gameInfo.floorLevel", 6); });
  // `Restrain` holds the sect and the bonus for each of its heroes. A bonus of 0.1 and two such
  // heroes would give 0.2.
  const Value& restrain = tower().getFloor().point["Restrain"];
  Team team = tower().strongest();
  int favoured = 0;
  for (const auto& [place, id] : team.getWaves()[0])
    favoured += hero(id).getConfig()["SectType"].view() == restrain.at(0).view();
  ASSERT_EQ(favoured, 2);
  EXPECT_DOUBLE_EQ(tower().getTeamBuffNum(team), favoured * restrain.at(1).number());
  const Value own = battlePlayerData(world(), team, GameEnvType::kInfiniteTower);
  // Team and enemy are the same on both floors, so the difference between floors 6 and 5 is the
  // bonus alone.
  const auto hurt = [&](int level) {
    return towerBattle(world(), level, "IT_Enemy_1", own).playerA.waves[0].formation[0].fighter.values.hurtrate;
  };
  EXPECT_NEAR(hurt(6) - hurt(5), favoured * restrain.at(1).number(), 1e-9);
}

}  // namespace
}  // namespace qel
