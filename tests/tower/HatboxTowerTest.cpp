/*
 * Plays the tower through its screens, with a test client that also finds cells on the floor and
 * touches them as a finger would. Most tests take the same path: company makes a cast, tryEnter
 * and a wait bring the tower's view, and meet clears the way to the kind of element wanted. Then
 * they tap, and compare what is shown, what was sent and what the data hold. One test needs no
 * screens and runs simulated battles to see whether the strength that a hat asks for is fair.
 */
#include <gtest/gtest.h>

#include <array>
#include <functional>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "protocol/develop.h"
#include "protocol/tower.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/battle/extensions/TowerBattle.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/tower/api.h"
#include "qel/gameplay/tower/controller/InfiniteTowerSystem.h"
#include "qel/gameplay/tower/view/TowerViews.h"
#include "server/features/debug/DebugOperations.h"
#include "support/GridPlayer.h"
#include "support/HonestRequests.h"
#include "support/Look.h"

namespace qel {
namespace {

using namespace protocol::tower;

/// Touches the floor as a player sees it.
struct Climber : TestClient {
  using TestClient::TestClient;

  InfiniteTowerSystem& system() { return client().get<InfiniteTowerSystem>(); }
  const InfiniteTower& tower() { return system().getInfiniteTower(); }
  // Each call builds a new GridPlayer on the floor of that moment. The lists name the views that
  // may open after a touch, with the buttons to tap in each.
  GridPlayer finger() {
    return {*this,
            {"InfiniteTowerView", "tower.grid", system().getFloor(), {.first = {-9.6f, -171}}, "choice.btn_fight"},
            {{"InfiniteTowerSingleBattleView", {"button_sure", "button_sweep"}},
             {"getRewardView", {"btn_ok"}},
             {"mythGetRewardView", {"main.btn_take"}},
             {"mythInteractiveView", {"main.options.option1.btn"}}}};
  }
  void touch(GridPos pos) { finger().touch(pos); }
  /// As long as she plays, this lies wherever a drawing has one of these letters.
  void kit(std::initializer_list<const char*> letters, const char* element) {
    // The table is read before it is changed, because the destructor writes this value back. A
    // second call would read its own change, so a Climber calls this once, and before tryEnter, so
    // that the floor is drawn with it.
    usual = player().world().config().constant("Tower_Kit");
    Value kit = usual;
    // A list with a single element leaves no choice of what lies at this letter.
    for (const char* letter : letters) kit.set(letter, Value::list({element}));
    setKit(kit);
  }
  void setKit(const Value& kit) { player().world().config().setField("ConfigValue", "Tower_Kit", "content", kit); }
  ~Climber() {
    // All tests share the tables.
    if (usual.isMap()) setKit(usual);
  }
  const GridCell* find(const std::function<bool(const GridCell&)>& wanted) {
    for (const auto& cell : system().getFloor().getGrids())
      if (wanted(*cell)) return cell.get();
    return nullptr;
  }
  /// Opens what can be opened and takes what lies there until somebody of that kind stands in the way.
  GridPos meet(ElementType kind) {
    // Each round looks for the wanted kind first, since the last touch may have uncovered it, and
    // only then touches one more cell. It gives up after 60 touches or when nothing is left to
    // open or pick.
    for (int i = 0; i < 60; ++i) {
      if (const GridCell* there = find([&](const GridCell& cell) {
            return !cell.isCovered() && cell.getElement() && cell.getElement()->getType() == kind;
          }))
        return there->getLogicPos();
      // Health that could be picked up is left lying. actionAt may return null, and its text is
      // compared as a string_view because == on two char pointers would compare addresses.
      const GridCell* next = find([&](const GridCell& cell) {
        const char* action = system().getFloor().actionAt(cell.getLogicPos());
        return action && (std::string_view(action) == "open" || std::string_view(action) == "pick") &&
               !(cell.getElement() && cell.getElement()->getType() == ElementType::kElementHPRecovery);
      });
      if (!next) break;
      touch(next->getLogicPos());
    }
    // Nothing was found. Callers tell this by x being 0, and must check it before they touch the
    // position.
    return {};
  }

  Value usual;
};

NewPlayer company(int level) {
  NewPlayer player = newPlayer().with("player.level", 20);
  // Eight heroes are two more than a team of six, so somebody can step in. The player's own level
  // stays 20, whatever level the heroes have.
  for (const char* hero : {"H002", "H014", "H009", "H026", "H015", "H011", "H019", "H012"})
    player.with(protocol::develop::heroPath(hero),
                Value::map({{"level", level}, {"quality", usualQuality(level)}, {"star", 2}}));
  return player;
}

TEST(HatboxTowerScreens, AClimbIsSweptFoughtAndGoneOnWith) {
  Climber player(company(22));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  look(player, "floor.png");
  EXPECT_FALSE(player.system().hasRedPoint()) << "visited today";

  const GridPos enemy = player.meet(ElementType::kElementEnemy);
  look(player, "found.png");
  ASSERT_NE(enemy.x, 0);
  player.touch(enemy);
  player.wait("InfiniteTowerSingleBattleView").run(1);
  look(player, "before.png");
  // The figures need time to play the sweep out; only then is the enemy's bar empty and OK there
  // to tap.
  player.tap("Sweep").run(2.5);
  look(player, "swept.png");
  EXPECT_EQ(static_cast<Bar&>(player.hand().require("main.xuetiao.enemy_hp")).percent(), 0);
  player.tap("OK").run(1);
  EXPECT_EQ(player.viewName(), "InfiniteTowerView");
  EXPECT_GT(player.player().at("player.bag.IR_ArtiUp.count").integer(), 0) << "Varnish";

  const GridPos hats = player.meet(ElementType::kElementEnemySel);
  ASSERT_NE(hats.x, 0);
  player.touch(hats);
  player.tap("hat3").run(0.5);
  look(player, "hats.png");
  EXPECT_EQ(player.text("hat1.needs"), "Needs 600") << "half as hard as the floor";
  // The thousands are set apart by a thin space, U+2009. The third hat asks for 1200, twice the
  // 600 of the first.
  EXPECT_EQ(player.text("hat3.needs"),
            "Needs 1\u2009"
            "200");
  player.tap("hat1").tap("choice.btn_fight").run(1).tap("Fight").wait("battlePlayer").run(9).tap("Skip").run(8);
  look(player, "result.png");
  // The fight is really played, so either end is possible and each has its own button back to the
  // tower. The check below holds for both: the hats must be gone after a victory and still lie
  // there after a defeat.
  const bool won = player.viewName() == "InfiniteTowerWinView";
  player.tap(won ? "Tap to climb on" : "main.btn_ok").wait("InfiniteTowerView").run(2);
  look(player, "after.png");
  EXPECT_EQ(player.system().getFloor().getGrid(hats)->getElement() == nullptr, won);
  EXPECT_EQ(player.sent(kSyncActions).back()["actions"].at(0)["type"].text(), "fightFinish");
}

/// Real fights, each on the floor where the hat needs what the team has.
TEST(HatboxTower, AHatNeedsWhatItSays) {
  constexpr int kLevels[] = {20, 26, 42, 58}, kFights = 16;
  std::array<int, 3> won{};
  for (const int heroes : kLevels) {
    TestClient client(company(heroes));
    World& world = client.player().world();
    const Team team = TeamRules(world).strongest(TeamType::kMain);
    const double own = CombatSystem(world).combatOf(team, GameEnvType::kInfiniteTower);
    const Value data = battlePlayerData(world, team, GameEnvType::kInfiniteTower);
    for (int hat = 1; hat <= 3; ++hat) {
      // Finds the highest floor whose hat still asks for no more than the team has. If floors 1 to
      // 3 asked for 600, 900 and 1100, a team of 1000 would stop at 2. The search never goes below
      // floor 1, even if that asks for more.
      int floor = 1;
      while (hatCombat(world, towerFloor(world, floor + 1), hat) <= own) ++floor;
      for (int seed = 1; seed <= kFights; ++seed) {
        // Seeds 1 to 7 take offers 2 to 8 and seed 8 takes offer 1, so 16 fights meet each of the
        // eight offers twice.
        const std::string offer = "IT_Hats_" + std::to_string(seed % 8 + 1);
        const Value& parties = world.config().getDataByNameIdAndKey("MythMapElement", offer, "StateEffect")["stages"];
        // Hats count from 1, the list of parties from 0.
        BattleSetup setup = towerBattle(world, floor, parties.at(static_cast<std::size_t>(hat) - 1).view(), data);
        // Nobody plays by hand here, so side A is left to the computer.
        setup.playerA.ai.enabled = true;
        // Both seeds follow from the loop, so each run of the test fights the same battles.
        BattleSimulator battle(std::move(setup), {seed, 1000 + seed});
        battle.run();
        won[static_cast<std::size_t>(hat) - 1] += battle.result()->result == kBattleSideA;
      }
    }
  }
  // 16 fights on 4 levels make 64 for each hat. 64 * 6 / 10 is 38 in whole numbers, so a hat
  // passes with 39 to 63 victories: mostly won, but never a gift.
  constexpr int kAll = kFights * static_cast<int>(std::size(kLevels));
  for (const int wins : won) {
    EXPECT_GT(wins, kAll * 6 / 10);
    EXPECT_LT(wins, kAll);
  }
}

TEST(HatboxTowerScreens, AClimbGoesOnTheNextDayAndItsVarnishPolishesAProp) {
  Climber player(company(60));
  const auto enter = [&player] {
    player.system().tryEnter();
    player.wait("InfiniteTowerView").run(3);
  };
  enter();
  GridPlayer finger = player.finger();
  // Three climbs lead from floor 1 to floor 4.
  for (int floor = 1; floor <= 3; ++floor) finger.climb();
  EXPECT_EQ(player.tower().getFloorLevel(), 4);
  const int folded = player.tower().getFoldedCount();
  player.hand().require("btn_back").tap();
  // A whole day passes while she is outside the tower. The run after it gives the client time to
  // notice, which brings the red point back.
  player.clock().advance(86400);
  player.run(10);
  EXPECT_TRUE(player.system().hasRedPoint());
  enter();
  EXPECT_EQ(player.tower().getFoldedCount(), 0) << folded << " had folded the day before";
  EXPECT_GT(player.tower().getFloorLevel(), 4) << "the lift goes where they belong";
  EXPECT_EQ(player.tower().getPaidLeft(), 5);
  player.finger().climb();
  player.hand().require("btn_back").tap();

  const auto varnish = [&] { return player.player().at("player.bag.IR_ArtiUp.count").integer(); };
  // Counted before the polishing below, which must spend some of it.
  const std::int64_t won = varnish();
  EXPECT_GT(won, 0);
  // There are no Props before.
  player.player().set("player.level", 25);
  player.run(1).open("ArtifactListView").run(1).tap("Unpack").run(2).tap("Polish").run(1);
  EXPECT_LT(varnish(), won);
}

TEST(HatboxTowerScreens, TwoTeamsMeetTwoArmiesOnABigLid) {
  // Eight heroes and the four below make twelve, enough for two teams of six.
  NewPlayer cast = company(40);
  for (const char* hero : {"H007", "H008", "H016", "H023"})
    cast.with(protocol::develop::heroPath(hero), Value::map({{"level", 40}, {"quality", 33}, {"star", 2}}));
  // The server must allow debug operations before the one below can move the player to floor 30.
  Climber player(cast, {.server = [](Server& server) { server.get<DebugOperations>().allow(); }});
  constexpr int kClimbTo = 332;
  const Value floor = Value::map({{"op", kClimbTo}, {"values", Value::map({{"floor", "30"}})}});
  player.server().get<DebugOperations>().run({player.player(), floor});
  player.run(1);
  // Asked for after the move to floor 30 and before entering, so that the team in the tower has
  // two waves.
  player.system().requestAutoTeamUp();
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(2);
  look(player, "big-lid.png");
  EXPECT_EQ(player.tower().getTeam().getWaveCount(), 2);

  GridPlayer finger = player.finger();
  // Steps until the guard is known. step returns false when there is nothing more to do, which
  // ends the loop, and the check below then reports that no guard was found.
  while (!player.system().getFloor().getBossGrid() && finger.step()) {
  }
  const GridCell* guard = player.system().getFloor().getBossGrid();
  ASSERT_NE(guard, nullptr);
  // Opens the fight by its route, with the cell's position packed into a code, so the test doesn't
  // depend on a way to the guard being clear.
  player.client().open(Route::to(kInfiniteTowerSingleBattleView, {.pos = guard->getLogicPos().code()}));
  player.run(1);
  look(player, "two-teams.png");
  player.tap("main.below_team.button_wave").run(1);
  look(player, "second-team.png");
  player.tap("button_sweep").run(2.5);
  look(player, "two-teams-swept.png");
  player.tap("button_sure").run(1);
  EXPECT_EQ(player.viewName(), "InfiniteTowerView");
}

TEST(HatboxTowerScreens, TellsEachEffectInItsTurn) {
  Climber player(company(22));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  player.system().effects().add(json(R"([
      {"type": "CHANGEHP", "a": -0.2}, {"type": "CHANGEANGER", "b": 0}, {"type": "CHANGEANGER", "b": -3},
      {"type": "CONDFAIL", "condition": {"conditionType": "PlayerLevelReach", "factor1": [56]}},
      {"type": "somethingNew"}, {"type": "ITEM", "item": ["IR_Gold", "IR_Gold"], "amount": [5, 7]}])"));
  // Each wait needs the one before to have had its turn: -0.2 is told as -20%, and 5 and 7 of the
  // same item are added up to 12. The change by 0 and the unknown type must not hold up those
  // behind them.
  for (const char* told : {"Health -20%", "Flair -3", "Reach level 56", "12"}) player.wait(told);
  EXPECT_EQ(player.viewName(), "getRewardView");
}

TEST(HatboxTowerScreens, TwoTapsAskOnce) {
  Climber player(company(22));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  const GridPos pos =
      player.find([&](const GridCell& cell) { return player.system().getFloor().canOpen(cell.getLogicPos()); })
          ->getLogicPos();
  // No time passes between the two rounds, so the second asks while the first is still unanswered.
  // It must not send another request.
  for (int tap = 0; tap < 2; ++tap) {
    player.system().actions().add(ActionType::kOpenType, pos);
    player.system().actions().syncActions();
  }
  player.run(1);
  EXPECT_EQ(player.sent(kSyncActions).size(), 1u);
  EXPECT_FALSE(player.system().getFloor().getGrid(pos)->isCovered());
}

TEST(HatboxTowerScreens, BoxesTouchedInHasteAreAllOpened) {
  Climber player(company(22));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  const GridFloor& floor = player.system().getFloor();
  const GridPlayer finger = player.finger();
  // The later ones lie apart.
  for (int round = 0; round < 4; ++round) {
    // The positions are gathered before the first tap, because opening a box changes what canOpen
    // says about it and its neighbours.
    std::vector<GridPos> boxes;
    for (const auto& cell : floor.getGrids())
      if (floor.canOpen(cell->getLogicPos())) boxes.push_back(cell->getLogicPos());
    if (boxes.empty()) break;
    for (const GridPos box : boxes) finger.tap(box);
    // A second tap on a box that is just being opened must do no harm.
    finger.tap(boxes.back());
    player.run(3);
    for (const GridPos box : boxes) EXPECT_FALSE(floor.getGrid(box)->isCovered()) << box.code();
  }
  // The one request comes from tryEnter. A second would mean that the client had to enter again
  // after a refusal.
  EXPECT_EQ(player.sent(kEnterInfiniteGame).size(), 1u) << "nothing was refused";
}

TEST(HatboxTowerScreens, WhoeverHasReadASignTouchesItOnceMore) {
  Climber player(company(22));
  player.kit({"e", "r", "C", "?"}, "IT_TEXT1");
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  const GridPos sign = player.meet(ElementType::kElementText);
  ASSERT_NE(sign.x, 0);
  player.touch(sign);
  const std::string words = player.client().world().strings().get("IT_TEXT1");
  ASSERT_TRUE(player.shows(words));
  // The first touch shows the words. The second must put them away and also take the sign off the
  // floor.
  player.touch(sign);
  EXPECT_FALSE(player.shows(words));
  EXPECT_EQ(player.system().getFloor().getGrid(sign)->getElement(), nullptr) << "it has had its say";
  EXPECT_EQ(player.sent(kEnterInfiniteGame).size(), 1u) << "nothing was refused";
}

/// On a slow line there is time for second thoughts, and for two foes at once.
TEST(HatboxTowerScreens, NothingBreaksIntoAFightThatWasAskedFor) {
  Climber player(company(22));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  const GridPos enemy = player.meet(ElementType::kElementEnemy);
  ASSERT_NE(enemy.x, 0);
  const Value met = Value::map({{"type", MythEffectType::kBattle}, {"pos", enemy.code()}});
  // The same fight is announced twice, as if two answers had come, yet only one popup may open.
  player.system().effects().add(Value::list({met, met}));
  player.wait("InfiniteTowerSingleBattleView").run(3);
  EXPECT_EQ(player.client().scene().popups().getViewCount(), 1u);

  // From here on answers come late, so what follows falls between asking for the fight and getting
  // it.
  player.setDelay(30);
  player.hand().tap(player.hand().require("button_battle").worldBounds().center());
  player.run(0.5);
  EXPECT_FALSE(player.shows("Sweep"));
  // Back and a second request for the same fight, both sent while the first is under way. Neither
  // may close the view, replace the battle or open something on top of it.
  player.client().stage().key(Key::Back);
  player.system().actions().add(ActionType::kFightInfoType, enemy);
  player.system().actions().syncActions();
  player.wait("battlePlayer").run(4);
  EXPECT_EQ(player.viewName(), "battlePlayer") << "nobody asks whether it is over";
}

TEST(HatboxTowerScreens, TheLiftRunsForWhoeverWaitsInTheTower) {
  Climber player(company(40));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  // No health left means folded. The new day must undo this although she never leaves the view,
  // unlike in the climb above.
  player.player().set(kTower + ".hp.H002", 0);
  player.clock().advance(86400);
  player.run(10);
  EXPECT_EQ(player.tower().getFoldedCount(), 0);
  EXPECT_TRUE(player.tower().hasBegunToday());
}

/// Two teams may have been changed here, and the lift has gone to a floor for one.
TEST(HatboxTowerScreens, ANewDayLeadsOutOfYesterdaysTeams) {
  Climber player(company(40));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1).tap("Team").run(1);
  // Taking a hero out without saving leaves a change pending when the day turns. It belongs to
  // yesterday's team, so no kTeamUp may be sent for it.
  player.tap("my_team.hero_" + player.tower().getTeam().getWaves()[0].begin()->second);
  player.clock().advance(86400);
  player.run(10);
  // Asks the scene for its own view, since a popup may lie above it.
  EXPECT_EQ(player.client().scene().getTopViewName(), "InfiniteTowerView") << "under what the lift has brought";
  EXPECT_TRUE(player.tower().hasBegunToday());
  EXPECT_TRUE(player.sent(kTeamUp).empty());
}

TEST(HatboxTowerScreens, WhoeverIsCastAfterAllHaveFoldedClimbsOn) {
  Climber player(company(40));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  player.hand().require("btn_back").tap();
  // Folds the whole cast in the player's data and marks the game as over, while the tower's view
  // is closed.
  for (const auto& [id, hero] : player.player().world().get<HeroList>().getHeros())
    player.player().set(kTower + ".hp." + id, 0);
  player.player().set(kTower + ".gameInfo.status", kAllFolded);
  player.run(1);
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  ASSERT_TRUE(player.tower().isOver());
  player.hand().require("btn_back").tap();
  // H007 isn't part of company, so nothing in the tower says that she has folded. She is the only
  // one who can still climb, and entering must put her into the team by itself.
  player.player().set(protocol::develop::heroPath("H007"), Value::map({{"level", 1}, {"quality", 1}, {"star", 1}}));
  player.run(1);
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  EXPECT_FALSE(player.tower().isOver());
  EXPECT_TRUE(player.tower().getTeam().isInTeam("H007"));
}

/// Without a line nobody is left alone with two figures that never stop.
TEST(HatboxTowerScreens, WhoeverWaitsForASweepIsTold) {
  Climber player(company(40));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  player.touch(player.meet(ElementType::kElementEnemy));
  player.wait("InfiniteTowerSingleBattleView").run(1);
  // The place of the button is noted while the line is still up, so the tap after the break needs
  // no search and loses no time.
  const Vec2 sweep = player.hand().require("Sweep").worldBounds().center();
  // The server is made unreachable first. After a broken connection alone, the client would simply
  // connect again.
  player.setReachable(false);
  player.breakConnection();
  player.run(0.1).hand().tap(sweep);
  player.run(3);
  // First she is told to wait, and only later comes the alert.
  EXPECT_TRUE(player.shows("waiting"));
  player.wait("alertView");
  player.setReachable(true);
  // Sweep isn't tapped again: once the server can be reached, the first request must be completed
  // and lead to the button.
  player.wait("button_sure").run(1).tap("button_sure").run(1);
  EXPECT_EQ(player.viewName(), "InfiniteTowerView");
}

TEST(HatboxTowerScreens, AFightThatEndsWithoutALineShowsTheWayOut) {
  Climber player(company(40));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  player.touch(player.meet(ElementType::kElementEnemy));
  player.wait("InfiniteTowerSingleBattleView").run(1).tap("Fight").wait("battlePlayer").run(9);
  const Vec2 skip = player.hand().require("Skip").worldBounds().center();
  // The line is cut just before the fight is skipped to its end, so the result has no way to the
  // server.
  player.setReachable(false);
  player.breakConnection();
  player.hand().tap(skip);
  player.run(12).wait("alertView");
  player.setReachable(true);
  // The alert must go away by itself once the line is back, and the last actions sent must be the
  // result of the fight.
  player.run(10);
  EXPECT_NE(player.viewName(), "alertView");
  EXPECT_EQ(player.sent(kSyncActions).back()["actions"].at(0)["type"].text(), "fightFinish");
}

TEST(HatboxTowerScreens, WhoeverLeavesAFightKnowsWhatItCosts) {
  Climber player(company(40));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  player.touch(player.meet(ElementType::kElementEnemy));
  player.wait("InfiniteTowerSingleBattleView").run(1).tap("Fight").wait("battlePlayer").run(3);
  // The first attempt is called off in the alert. The fight goes on and nobody has folded.
  player.tap("btn_pause").run(1).tap("main.btn_leave").wait("alertView").run(1).tap("close_btn").run(1);
  EXPECT_EQ(player.viewName(), "battlePlayer");
  EXPECT_EQ(player.tower().getFoldedCount(), 0);
  player.tap("btn_pause").run(1).tap("main.btn_leave").wait("alertView").run(1).tap("ok_btn").run(8);
  // Whoever leaves loses the fight, and all six of the team fold.
  EXPECT_EQ(player.tower().getFoldedCount(), 6);
}

/// Prizes are shown nowhere else.
TEST(HatboxTowerScreens, AHastyTapLeavesAVictoryOnStage) {
  Climber player(company(22));
  // The view is opened directly, with three stars and one hero, and gets only 0.3 seconds before
  // the first tap.
  player.open(kInfiniteTowerWinView, {.star = 3, .heroes = {"H002"}}).run(0.3);
  player.tap("main.rewards").run(1);
  ASSERT_EQ(player.viewName(), "InfiniteTowerWinView");
  player.tap("Tap to climb on").run(1);
  EXPECT_NE(player.viewName(), "InfiniteTowerWinView");
}

TEST(HatboxTowerScreens, ARefusedSweepCanBeTriedAgain) {
  Climber player(company(22));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  const GridPos enemy = player.meet(ElementType::kElementEnemy);
  player.touch(enemy);
  // Back closes the view before anything was asked for, and touching the same enemy must open it
  // again.
  player.wait("InfiniteTowerSingleBattleView").run(1).client().stage().key(Key::Back);
  player.run(1);
  EXPECT_EQ(player.viewName(), "InfiniteTowerView") << "one may think again";
  player.touch(enemy);
  player.wait("InfiniteTowerSingleBattleView").run(1);
  const std::string hero = player.tower().getTeam().getWaves()[0].begin()->second;
  // Folded on another device.
  player.player().set(kTower + ".hp." + hero, 0);
  // The team still holds a hero without health, so this sweep is refused. The view must stay open
  // and let her go on.
  player.tap("Sweep").run(2.5);
  look(player, "refused.png");
  // The automatic choice replaces the folded hero from the two in reserve, and the same button
  // then works.
  player.tap("button_auto").run(1).tap("Sweep").run(2.5).tap("button_sure").run(1);
  EXPECT_EQ(player.viewName(), "InfiniteTowerView");
}

TEST(HatboxTowerScreens, WhoeverAsksForHelpIsAnswered) {
  Climber player(company(22));
  // Set before entering, so that somebody to talk to lies on the floor.
  player.kit({"e", "r", "C", "s"}, "IT_Ulsa");
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1);
  const GridPos somebody = player.meet(ElementType::kElementInteractive);
  ASSERT_NE(somebody.x, 0);
  player.touch(somebody);
  look(player, "asked.png");
  ASSERT_EQ(player.viewName(), "mythInteractiveView");
  player.tap("main.options.option1.btn").run(1.5);
  look(player, "answered.png");
  ASSERT_EQ(player.viewName(), "mythGetRewardView");
  player.tap("main.btn_take").run(2);
  look(player, "taken.png");
  EXPECT_EQ(player.viewName(), "InfiniteTowerView");
  // Whoever has given the reward is gone from the floor.
  EXPECT_EQ(player.system().getFloor().getGrid(somebody)->getElement(), nullptr);
}

TEST(HatboxTowerScreens, ATeamIsPutInOrder) {
  Climber player(company(22));
  player.system().tryEnter();
  player.wait("InfiniteTowerView").run(1).tap("Team").run(1);
  look(player, "team.png");
  // A copy, so it still holds the old team after Save has changed the one in the tower.
  const Team before = player.tower().getTeam();
  const std::string first = before.getWaves()[0].begin()->second;
  // Out
  player.tap("my_team.hero_" + first).run(0.5);
  look(player, "out.png");
  player.tap("Save").run(1);
  EXPECT_EQ(player.viewName(), "InfiniteTowerView");
  EXPECT_FALSE(player.tower().getTeam().isInTeam(first));

  // Copied for the same reason: the drag below changes these places, and from and hero must still
  // tell where things were.
  const Team::Places places = player.tower().getTeam().getWaves()[0];
  const auto [from, hero] = *places.begin();
  const auto slot = [&player](int place) {
    return player.hand().require("team.slots.slot" + std::to_string(place)).worldBounds().center();
  };
  // The next of six places, and the first after the last: 3 leads to 4, 6 to 1.
  const int to = from % 6 + 1;
  // drag takes a distance and not a target, hence the difference between the two centres.
  player.drag("team.slots.slot" + std::to_string(from), slot(to) - slot(from)).run(1);
  // getMemberHeroId counts the waves from 1, so this is the wave that getWaves has at index 0.
  EXPECT_EQ(player.tower().getTeam().getMemberHeroId(to, 1), hero);
}

}  // namespace
}  // namespace qel
