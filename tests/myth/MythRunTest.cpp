/*
 * Tests the server's rules for runs on the Moth Map and for the Moth Week, without any views.
 * Requests go out through ask() and act(), and applyAnswer() folds the answers into the fixture's
 * copy of the floor, the fighters and the run. Other tests go past the requests: change() hands
 * them the stored PlayerData, on which they build MythMode, GridPlay or MythFighters directly.
 * Such an edit doesn't reach the fixture's copy until a kEnter answer is applied, as place() and
 * editRun() do at their end. The Moth Week tests move the clock and let Activities open or settle
 * the week.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "protocol/activity.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "protocol/myth.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/gameplay/activity/model/ActivityTypes.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/grid/model/GridFloor.h"
#include "qel/gameplay/myth/model/MythGame.h"
#include "server/TestServer.h"
#include "server/features/activity/Activities.h"
#include "server/features/club/Clubs.h"
#include "server/features/grid/GridPlay.h"
#include "server/features/myth/MothWeek.h"
#include "server/features/myth/MythAchievements.h"
#include "server/features/myth/MythFighters.h"
#include "server/features/myth/MythMode.h"
#include "server/features/myth/MythRun.h"
#include "support/NotEmpty.h"

namespace qel {
namespace {

using namespace protocol::myth;
namespace codes = protocol::develop;

/// A player with heroes strong enough for the first part of the map. The test sends the requests that a client would
/// send.
class MothMap : public TestServer {
 protected:
  // Level and quality are written after give(), so they stand whatever values the new hero came
  // with. Tests that need a weaker player overwrite the same paths later.
  MothMap() : floor({&testConfig(), "MythStage"}) {
    change(kAnn, [](PlayerData& data) {
      data.set("player.level", 40);
      for (const char* id : {"H002", "H007", "H008", "H009", "H012"}) {
        give(data, Value::list({Value::map({{"type", 3}, {"code", id}, {"amount", 1}})}));
        data.set(std::string("player.develop.heroes.") + id + ".level", 60);
        data.set(std::string("player.develop.heroes.") + id + ".quality", 44);
      }
    });
    winCampaign();
  }

  /// Keeps what an answer says about the floor, the fighters and the run, as a client would. Returns the answer.
  Value applyAnswer(const Value& answer) {
    const Value& data = answer["data"];
    // Some answers wrap their changes in "d", others carry them in the data itself. Keys that are
    // missing leave the copy as it was.
    const Value& changes = data.contains("d") ? data["d"] : data;
    // The type of "cells" tells two cases apart: a list is the whole floor and comes with the
    // batch number to count on from, a map holds just a part of the cells. The comma keeps both
    // assignments under one condition, so a partial answer doesn't touch the number.
    if (data["cells"].isList()) floor.sync(data["cells"]), number = data["number"].asInt();
    if (changes["floor"].isList()) floor.sync(changes["floor"]);
    if (changes["cells"].isMap()) floor.syncPart(changes["cells"]);
    if (changes["player"].isMap()) fighters = changes["player"];
    if (changes["gameInfo"].isMap()) game = changes["gameInfo"];
    return answer;
  }
  Value setOut(const char* point = "MM01P01") { return applyAnswer(ask(kSetOut, Value::map({{"pointId", point}}))); }
  // Sends one action as a batch of its own, numbered one above the last accepted batch. The count
  // moves only when the server accepts: if batch 3 was the last and number 4 is refused, the next
  // action is number 4 again. The answer is applied either way.
  Value act(const char* type, int pos, Value params = Value::map()) {
    const Value action = Value::map({{"type", type}, {"pos", pos}, {"params", std::move(params)}});
    const Value answer = ask(kActions, Value::map({{"actions", Value::list({action})}, {"number", number + 1}}));
    if (answer["resCode"].integer() == 0) ++number;
    return applyAnswer(answer);
  }

  /// Opens all cells of the floor, takes all elements and fights all enemies, until only the exit is left or all
  /// fighters are beaten.
  void playFloor() {
    // Passes over the cells again and again, since an action can open or free others. The flag
    // becomes true only when a cell made progress, so a pass in which everything is skipped or
    // refused ends the loop. That is why the branches below leave with continue when their element
    // is still there.
    for (bool more = true; more && !game["die"].boolean();) {
      more = false;
      for (const auto& grid : floor.getGrids()) {
        const GridPos pos = grid->getLogicPos();
        const char* action = floor.actionAt(pos);
        // The exit is left alone, so that the caller decides when to go up and the floor isn't
        // exchanged in the middle of a pass.
        if (!action || !*action || action == std::string(ActionType::kFloorUpType)) continue;
        const std::string type = action;
        if (type == ActionType::kFightInfoType) {
          const auto* enemy = dynamic_cast<GridEnemy*>(grid->getElement());
          if (enemy && enemy->getIsAutoEnemy()) {
            EXPECT_EQ(act("fightAuto", pos.code())["resCode"].integer(), 0);
          } else {
            // The team has to be saved before the sweep, because the sweep names only the enemy's
            // party and not the fighters.
            const Value team = ask(kAutoTeam)["data"]["team"];
            applyAnswer(ask(kSaveTeam, Value::map({{"team", team}})));
            EXPECT_EQ(act("sweep", pos.code(), Value::map({{"index", 1}}))["resCode"].integer(), 0);
            // The result counts only once it is accepted. This action belongs to no cell, so its
            // position is 0.
            act("sweepConfirm", 0, Value::map({{"accept", 1}}));
          }
        } else if (type == ActionType::kActiveType) {
          // Tries the ways to be done with an element one after another: a text is cleared,
          // options go from 2 down to 1 until the element is gone, and what still lies there is
          // taken as a reward. If it survives all of that, the cell doesn't count as progress, or
          // the loop would come back to it without end.
          act("active", pos.code());
          if (grid->getElement()->getType() == ElementType::kElementText) act("clearElm", pos.code());
          for (int option = 2; option > 0 && grid->getElement(); --option)
            act("optionSelect", pos.code(), Value::map({{"option", option}}));
          if (grid->getElement()) act("takeReward", pos.code());
          if (grid->getElement()) continue;
        } else if (type == ActionType::kTakeBoxType) {
          // A box needs two accepted steps, taking and clearing. A refusal at either of them means
          // no progress.
          if (act("takeBox", pos.code(), Value::map({{"index", 1}}))["resCode"].integer()) continue;
          if (act("clearElm", pos.code())["resCode"].integer()) continue;
        } else {
          EXPECT_EQ(act(action, pos.code(), Value::map({{"index", 1}}))["resCode"].integer(), 0) << type;
          // An element that heals can't be used until a hero is hurt.
          if (type == ActionType::kPickType && grid->getElement()) continue;
        }
        more = true;
        // Once all fighters are beaten the server refuses further actions, and the checks for code
        // 0 above would fail.
        if (game["die"].boolean()) break;
      }
    }
  }

  /// Puts an element onto the first cell, as if it had always been there.
  void place(const char* element) {
    // GridPlay works on the stored floor, and store() writes the change back. The cell {1, 1} is
    // the one that the requests call 11. put() gets no more than an id, so decideContent() settles
    // the rest of the element before it is stored.
    change(kAnn, [element](PlayerData& data) {
      MythMode mode(data);
      GridPlay play(data, MythMode::kName, mode);
      play.floor().put({1, 1}, Value::map({{"id", element}}));
      mode.decideContent(*play.floor().getGrid({1, 1})->getElement());
      play.store();
    });
    applyAnswer(ask(kEnter));
  }
  // Reads the run from the player's secret data, lets the test change it and writes it back whole.
  // Some tests pass a function that takes a const MythRun&, just to look at the stored values. The
  // kEnter at the end brings the fixture's copy up to date.
  void editRun(const std::function<void(MythRun&)>& edit) {
    change(kAnn, [&](PlayerData& data) {
      auto run = readFields<MythRun>(data.secret("myth.game"));
      edit(run);
      data.secret("myth.game") = writeFields(run);
    });
    applyAnswer(ask(kEnter));
  }
  void beatAllHeroes() {
    editRun([](MythRun& run) {
      // The run keeps health as a share: 1 is unhurt, 0.5 is half and 0 is beaten.
      for (auto& [id, fighter] : run.fighters) fighter.hp = 0;
    });
  }

  GridFloor floor;
  Value fighters, game;
  // The number of the last batch of actions that the server has accepted.
  int number = 0;
};

TEST_F(MothMap, ARunGoesFromTheFirstCellToTheLastExit) {
  const Value begun = setOut();
  ASSERT_EQ(begun["resCode"].integer(), 0);
  EXPECT_EQ(begun["data"]["reached"].at(0)["id"].text(), "MM01_DpTask_1")
      << "the achievement of reaching the first floor";
  EXPECT_EQ(fighters["heroes"].size(), 6u);
  EXPECT_TRUE(fighters["heroes"]["MythHeroH001"]["chief"].boolean());
  EXPECT_EQ(floor.getGrid(1, 1)->getState(), GridState::kOpen) << "the very first floor is not turned";
  // A second run can't begin while one is open. The refusal also leaves the open run alone, and
  // the loop below goes on with it.
  EXPECT_EQ(setOut()["resCode"].integer(), codes::kAlreadyDone);

  // This number is the floor and hides the fixture's number, which act() goes on using for its
  // batches. The fifth step up wins the run, because MM01P01 ends with floor 5.
  for (int number = 1; number <= 5 && !game["die"].boolean(); ++number) {
    EXPECT_EQ(game["floorLevel"].integer(), number);
    EXPECT_FALSE(fighters["bag"]["items"].has("MI_Key")) << "each door has its own key";
    playFloor();
    if (game["die"].boolean()) break;
    ASSERT_TRUE(floor.getDoorGrid());
    EXPECT_EQ(act("floorUp", floor.getDoorGrid()->getLogicPos().code())["resCode"].integer(), 0);
  }
  EXPECT_TRUE(game["win"].boolean()) << "strong enough for the first point";
  EXPECT_GT(held("IR_Myth"), 100);
  EXPECT_GT(held("IR_MythGrow"), 50);
  const Value home = ask(kEndRun)["data"];
  EXPECT_TRUE(home["win"].boolean());
  EXPECT_GT(home["kill"].number(), 0);
  EXPECT_GT(home["rewards"].size(), 2u);
  EXPECT_EQ(player().at(mythPath("points.MM01P01")).integer(), 5);
  EXPECT_GT(player().at(mythPath("globalDp.score")).number(), 0);
  // The day's run is used up, so even the next point has to wait. A day later MM01P03 is still
  // locked, because MM01P02 hasn't been passed. MM01P02 opens and starts on floor 6, right after
  // the five floors of the first point.
  EXPECT_EQ(setOut("MM01P02")["resCode"].integer(), codes::kNoTimesLeft);
  clock.advance(86400);
  EXPECT_EQ(setOut("MM01P03")["resCode"].integer(), codes::kLocked);
  // Setting out already brings the rewards for the skipped floors. The run is ended without a
  // single action, so its final rewards must hold just the same dust.
  const Value passed = setOut("MM01P02")["data"]["rewards"];
  EXPECT_EQ(game["floorLevel"].integer(), 6);
  const auto dustOf = [](const Value& rewards) {
    double sum = 0;
    for (const Value& one : rewards.items()) sum += one["code"].view() == "IR_MythGrow" ? one["amount"].number() : 0;
    return sum;
  };
  EXPECT_GT(dustOf(passed), 0);
  EXPECT_EQ(dustOf(ask(kEndRun)["data"]["rewards"]), dustOf(passed)) << "what the floors before have brought, too";
}

// With 2% more, a fight for 10 Moths is worth 10.2, and with 4% more, 5 dust are worth 5.2.
// Rounding each fight down would pay 100 and 50 after ten fights and lose both bonuses. The
// fractions have to be carried on, so that 102 and 52 come out.
TEST_F(MothMap, FractionsOfGoodsFromPerksAddUp) {
  change(kAnn, [](PlayerData& data) {
    // The run is written straight into the secret data, without kSetOut, so the test begins the
    // achievements itself.
    data.secret("myth.game") = Value::map({{"pointId", "MM01P01"}, {"floor", 1}});
    // This perk gives 2% more Moths.
    data.set(mythPath("grow.MG_2_2"), 1);
    // This perk gives 4% more dust.
    data.set(mythPath("grow.MG_2_3"), 1);
    MythAchievements(data).begin("MM01");
    MythMode mode(data);
    GridPlay play(data, MythMode::kName, mode);
    GridElement enemy(mode.tables(), "ME_MM01_S1", ElementType::kElementEnemy);
    std::map<std::string, double> shown;
    for (int fight = 0; fight < 10; ++fight) {
      // The reward is worked out once for each fight and then handed to applyFight(), so what is
      // shown and what is paid can be compared. These rewards list dust under the code "0", but
      // the player holds it as IR_MythGrow.
      const Value reward = mode.reward(enemy, 1, {.win = true});
      for (const Value& one : reward.items()) shown[one["code"].text()] += one["amount"].number();
      mode.applyFight(play, enemy, 1, {.win = true}, reward);
    }
    EXPECT_EQ(shown["IR_Myth"], 102) << "ten fights of 10";
    EXPECT_EQ(shown["0"], 52) << "and of 5";
  });
  EXPECT_EQ(held("IR_Myth"), 102);
  EXPECT_EQ(held("IR_MythGrow"), 52);
}

// The list is indexed by the number of stars, so it needs at least one entry more than the highest
// star. With a maximum of 5, for example, index 5 exists only in a list of six. The strict
// comparison also forbids two neighbouring stars with the same share.
TEST_F(MothMap, HeroesWithMoreStarsAreStronger) {
  const Value& shares = testConfig().constant("Myth_StarInherit");
  ASSERT_GT(static_cast<std::int64_t>(shares.size()), testConfig().constant("Hero_Maxstar").integer());
  for (std::size_t star = 1; star < shares.size(); ++star)
    EXPECT_GT(shares.at(star).number(), shares.at(star - 1).number());
}

TEST_F(MothMap, WoundedEnemiesShowLessCombat) {
  change(kAnn, [](PlayerData& data) {
    data.secret("myth.game") = Value::map({{"pointId", "MM01P01"}, {"floor", 1}});
    MythMode mode(data);
    GridPlay play(data, MythMode::kName, mode);
    // A plain enemy and one whose party the player selects go through the same steps, as they are
    // different types of element.
    for (const char* id : {"ME_MM01_S1", "ME_MM01_C1"}) {
      const bool one = id == std::string("ME_MM01_S1");
      GridElement enemy(mode.tables(), id, one ? ElementType::kElementEnemy : ElementType::kElementEnemySel);
      mode.decideContent(enemy);
      const double before = mode.robotInfo(enemy).at(0)["combat"].number();
      GridFight lost;
      // The fight reports b1 as the only enemy left. The others aren't listed and so count as
      // beaten, which is why the shown combat must drop below half but stay above 0.
      lost.enemyUnitStatus.emplace_back().id = "b1";
      lost.enemyUnitStatus.back().hp = 1;
      mode.applyFight(play, enemy, 1, lost, Value());
      const double left = mode.robotInfo(enemy).at(0)["combat"].number();
      EXPECT_GT(left, 0) << id;
      EXPECT_LT(left, before / 2) << "one of them stands";
    }
  });
}

TEST_F(MothMap, APerkAgainstHealthLossLowersTheShownLoss) {
  setOut();
  // The perk is set after the run has begun and must still count, because it is kept in the
  // player's data and not in the run.
  change(kAnn, [](PlayerData& data) { data.set(mythPath("grow.MG_2_4"), 5); });
  place("ME_Barricade");
  act("active", 11);
  const Value shown = act("optionSelect", 11, Value::map({{"option", 2}}))["data"]["display"];
  // This stays 0 if the display has no change of health, so a missing effect fails the check as
  // well. The change is signed: -0.09 is a loss of 9%.
  double loss = 0;
  for (const Value& effect : shown.items())
    if (effect["type"].view() == MythEffectType::kChangeHp) loss = effect["a"].number();
  EXPECT_NEAR(loss, -0.09, 1e-9);
}

/// A player who has just reached the map, with the usual heroes for that level. The map lends him the others.
TEST_F(MothMap, ANewPlayerCanFinishARun) {
  // Lowers the heroes that the constructor made strong: level 60 becomes 35 and quality 44 becomes
  // 33.
  change(kAnn, [](PlayerData& data) {
    data.set("player.level", 35);
    for (const char* id : {"H002", "H007", "H008", "H009", "H012"}) {
      data.set(std::string("player.develop.heroes.") + id + ".level", 35);
      data.set(std::string("player.develop.heroes.") + id + ".quality", 33);
    }
  });
  ASSERT_EQ(setOut()["resCode"].integer(), 0);
  for (int number = 1; number <= 5; ++number) {
    playFloor();
    // Revive the heroes once, as most players would for 30 Prisms.
    if (game["die"].boolean()) {
      // The defeat stopped playFloor() halfway, so it has to run again after the revive to clear
      // the rest of the floor. A second defeat on the same floor fails the test.
      grant("IR_Diamond", 30);
      const Value up = applyAnswer(ask(kRevive, R"({"reviveType": 1, "chooseHeroes": ["H002", "H007", "H008"]})"));
      ASSERT_EQ(up["resCode"].integer(), 0);
      playFloor();
    }
    ASSERT_FALSE(game["die"].boolean()) << "floor " << number;
    ASSERT_EQ(act("floorUp", floor.getDoorGrid()->getLogicPos().code())["resCode"].integer(), 0);
  }
  EXPECT_TRUE(game["win"].boolean());
  EXPECT_TRUE(ask(kEndRun)["data"]["win"].boolean());
  EXPECT_EQ(player().at(mythPath("points.MM01P01")).integer(), 5);
}

/// An endless point has no last floor, so its far floors must not give goods without end.
TEST_F(MothMap, FarFloorsOfAnEndlessPointGiveOnlyMothDust) {
  // Checks both sides of the limit: floor 35 is the last that gives goods, floor 36 the first that
  // gives nothing but dust.
  for (const auto& [number, goods] : {std::pair{35, true}, std::pair{36, false}}) {
    change(kAnn, [number = number, goods = goods](PlayerData& data) {
      data.secret("myth.game") = Value::map({{"pointId", "MM01P07"}, {"floor", number}});
      data.set(mythPath("floors.MM01"), 1);
      MythMode mode(data);
      GridPlay play(data, MythMode::kName, mode);
      std::set<std::string> found;
      // Floors are drawn by chance, so a single one proves little. The ids from thirty floors are
      // gathered, and the checks below look into the whole set.
      for (int i = 0; i < 30; ++i) {
        play.enter(mode.makeFloor());
        for (const auto& grid : play.floor().getGrids())
          if (grid->getElement()) found.insert(grid->getElement()->getId());
      }
      EXPECT_TRUE(found.contains("ME_Dust_5"));
      for (const char* heap : {"ME_Moth_4", "ME_Coin_500"}) EXPECT_EQ(found.contains(heap), goods) << heap;
      if (!goods) EXPECT_FALSE(found.contains("ME_Chest") || found.contains("ME_Prism_5"));
      const GridElement enemy(mode.tables(), "ME_MM01_S1", ElementType::kElementEnemy);
      // A victory gives Moths and dust up to the limit, which makes two entries, and one entry
      // beyond it. The coins that the party shows before the fight must follow the same rule, or
      // the view would promise goods that don't come.
      EXPECT_EQ(mode.reward(enemy, 1, {.win = true}).size(), goods ? 2u : 1u);
      EXPECT_EQ(mode.fighters().party("MM01_S1")["coin"].number() > 0, goods) << "nobody is promised more";
    });
  }
}

TEST_F(MothMap, AGroupOfHeroesIsOnlyOfferedWhenOneOfThemIsMissing) {
  // Without the two fighters up to 200 floors are made, and the search stops at the first
  // ME_Troupe. With both of them along the element must not come at all, so all 40 floors are made
  // and looked through.
  for (const bool along : {false, true})
    change(kAnn, [along](PlayerData& data) {
      data.secret("myth.game") = Value::map({{"pointId", "MM01P01"}, {"floor", 2}});
      data.set(mythPath("floors.MM01"), 2);
      MythMode mode(data);
      if (along) mode.run.fighters = {{"MythHeroH014", {}}, {"MythHeroH015", {}}};
      bool found = false;
      for (int i = 0; i < (along ? 40 : 200) && !found; ++i) {
        const GridFloor made = mode.makeFloor();
        for (const auto& grid : made.getGrids())
          found = found || (grid->getElement() && grid->getElement()->getId() == "ME_Troupe");
      }
      EXPECT_EQ(found, !along);
    });
}

TEST_F(MothMap, AnOpenRunStaysTheSameWhileThePlayerIsAway) {
  setOut();
  // Opening a cell makes the run differ from a new one. The whole data of both answers is
  // compared, so anything that a week of waiting changes would show.
  act("open", 21);
  const Value before = ask(kEnter)["data"];
  clock.advance(7 * 86400);
  EXPECT_TRUE(ask(kEnter)["data"] == before);
}

TEST_F(MothMap, BeatenHeroesCanBeRevivedForDiamonds) {
  grant("IR_Diamond", 1000);
  setOut();
  beatAllHeroes();
  EXPECT_TRUE(game["die"].boolean());
  EXPECT_EQ(act("open", 21)["resCode"].integer(), codes::kConditionMissing);
  // Taken before the refused request, so the difference of 30 below also shows that naming too
  // many heroes costs nothing.
  const std::int64_t before = held("IR_Diamond");
  EXPECT_EQ(code(kRevive, R"({"reviveType": 1, "chooseHeroes": ["H002", "H007", "H008", "H009"]})"),
            codes::kBadRequest);
  EXPECT_EQ(applyAnswer(ask(kRevive, R"({"reviveType": 1, "chooseHeroes": ["H002", "H007"]})"))["resCode"].integer(),
            0);
  EXPECT_EQ(before - held("IR_Diamond"), 30);
  int standing = 0;
  for (const auto& [id, fighter] : fighters["heroes"].members()) standing += fighter["status"]["hp"].number() > 0;
  EXPECT_EQ(standing, 3) << "the chief is always revived";
  // The team stands again, so there is nothing to revive. The code differs from the one at the
  // end, where the team is beaten but the revives are used up.
  EXPECT_EQ(code(kRevive, R"({"reviveType": 1, "chooseHeroes": ["H008"]})"), codes::kConditionMissing);

  beatAllHeroes();
  const std::int64_t dust = held("IR_MythGrow");
  // The older balance still dates from before the first revive, so the two prices add up: 30 and
  // 120 make 150. After the third defeat no revive is left, although 850 of the 1000 granted
  // diamonds remain.
  EXPECT_EQ(code(kRevive, R"({"reviveType": 2, "chooseHeroes": ["H002"]})"), 0);
  EXPECT_EQ(before - held("IR_Diamond"), 30 + 120) << "the second time costs more";
  EXPECT_EQ(held("IR_MythGrow") - dust, 50) << "the dearer revive also gives Moth Dust";
  beatAllHeroes();
  EXPECT_EQ(code(kRevive, R"({"reviveType": 1, "chooseHeroes": ["H002"]})"), codes::kNoTimesLeft);
}

TEST_F(MothMap, MothDustForDiamondsGetsDearerAndRunsOut) {
  grant("IR_Diamond", 1000);
  EXPECT_EQ(code(kBuyPerks, "{}"), codes::kConditionMissing) << "only sold during a run";
  setOut();
  const std::int64_t dust = held("IR_MythGrow"), prisms = held("IR_Diamond");
  // These are running totals and not prices: the steps to 5, 15 and 35 are prices of 5, 10 and 20.
  // The dust is compared after the refused fourth request and is still just 150 higher, so a
  // refusal gives nothing.
  for (const int paid : {5, 15, 35}) {
    EXPECT_EQ(code(kBuyPerks, "{}"), 0);
    EXPECT_EQ(prisms - held("IR_Diamond"), paid);
  }
  EXPECT_EQ(code(kBuyPerks, "{}"), codes::kNoTimesLeft);
  EXPECT_EQ(held("IR_MythGrow") - dust, 3 * 50);
}

/// The reward for the first victory comes only once, and a worse run doesn't replace the best one.
TEST_F(MothMap, APointGivesItsFirstRewardOnce) {
  // Stores a run on the given floor, takes its exit, ends the run and returns how much of one kind
  // of goods the player has gained. Writing the run directly passes by the limit of runs for a
  // day, so it can be called several times in a row.
  const auto win = [this](double score, int floor = 5, const char* goods = "IR_Diamond") {
    const std::int64_t before = held(goods);
    change(kAnn, [=](PlayerData& data) {
      data.secret("myth.game") = Value::map({{"pointId", "MM01P01"}, {"floor", floor}, {"score", score}});
      MythMode mode(data);
      GridPlay play(data, MythMode::kName, mode);
      play.enter(mode.makeFloor());
      EXPECT_EQ(mode.floorUp(play), 0);
      mode.endRun(play);
    });
    return held(goods) - before;
  };
  EXPECT_EQ(win(500), 30);
  EXPECT_EQ(win(100), 0);
  // The first victory was two calls ago, so its reward can't tip this comparison, whichever of the
  // two calls C++ evaluates first.
  EXPECT_GT(win(100, 5, "IM_Potential"), win(100, 4, "IM_Potential")) << "the point's last floor has a boss";
  EXPECT_EQ(player().at(mythPath("best.MM01.score")).integer(), 500);
}

TEST_F(MothMap, SkippedFloorsCountAsReached) {
  change(kAnn, [](PlayerData& data) {
    // Three points are marked as passed, up to floor 15, so the fourth starts beyond that. Those
    // floors are never played here, and still their achievements must count.
    for (const auto& [point, floor] : {std::pair{"MM01P01", 5}, {"MM01P02", 10}, {"MM01P03", 15}})
      data.set(mythPath("points." + std::string(point)), floor);
  });
  setOut("MM01P04");
  // Reads the first counter of an achievement as the server has stored it.
  const auto runs = [this](const char* task) {
    return player().at(mythPath("mapDps.MM01.tasks." + std::string(task) + ".taskValues.0.currentValue")).integer();
  };
  for (const char* reached : {"MM01_DpTask_2", "MM01_DpTask_3", "MM01_DpTask_4"})
    EXPECT_EQ(runs(reached), 1) << reached;
  EXPECT_EQ(runs("MM01_DpTask_5"), 0) << "floor 20 is still ahead";
  for (const auto& [task, later] : {std::pair{"MM01_DpTask_23", "MM01_DpTask_36"},
                                    {"MM01_DpTask_24", "MM01_DpTask_40"},
                                    {"MM01_DpTask_27", "MM01_DpTask_34"},
                                    {"MM01_DpTask_28", "MM01_DpTask_35"},
                                    {"MM01_DpTask_30", "MM01_DpTask_37"}})
    EXPECT_EQ(runs(task), runs(later)) << task << " asks for the same deed";
  const Value schedule = world().config().row<"MythFloor">("MM01F15")["DPTaskSchedule"];
  // Passing floor 15 moves this task only some of the time, so the floor is counted again and
  // again until it does. One hit adds 10 and ends the loop, which makes the exact value below
  // certain. If setting out has already brought the hit, the loop doesn't run at all.
  while (runs("MM01_DpTask_24") == 0)
    change(kAnn, [&](PlayerData& data) { MythAchievements(data).countPassed("MM01", schedule); });
  EXPECT_EQ(runs("MM01_DpTask_24"), 10) << "heroes, in three runs of ten";
}

TEST_F(MothMap, RewardsForAchievementsCanBeClaimedOnce) {
  change(kAnn, [](PlayerData& data) {
    MythAchievements(data).begin("MM01");
    // A score of 15 is enough for the first reward but not for the second. Once the first is
    // claimed nothing is left to take, so checkCanGetReward() must be false although the score is
    // the same.
    data.set(mythPath("globalDp.score"), 15);
  });
  EXPECT_EQ(code(kTakeDpReward, R"({"index": 2})"), codes::kConditionMissing);
  EXPECT_EQ(code(kTakeDpReward, R"({"index": 1})"), 0);
  EXPECT_EQ(code(kTakeDpReward, R"({"index": 1})"), codes::kAlreadyDone);
  EXPECT_FALSE(world().get<MythGame>().checkCanGetReward()) << "nothing calls for it any more";
}

TEST_F(MothMap, ItemsOfTheRunAreUsedUpAsAPrice) {
  setOut();
  editRun([](MythRun& run) { run.items["MI_Scissors"] = 1; });
  // The same answer is given twice with a single pair of scissors. The first time uses them up and
  // shows TIPS, the second finds none and shows COSTFAIL. The barricade is placed anew each time,
  // while the scissors are given once, before the loop.
  for (const char* answer : {"TIPS", "COSTFAIL"}) {
    place("ME_Barricade");
    act("active", 11);
    const Value cut = act("optionSelect", 11, Value::map({{"option", 1}}));
    EXPECT_EQ(cut["data"]["display"].at(0)["type"].text(), answer);
  }
}

/// Lent heroes fill the places for which the player has no hero. They are a little weaker than his own.
TEST_F(MothMap, LentHeroesAreALittleWeakerThanThePlayersOwn) {
  // Works out the combat of one unhurt fighter in a run of its own. That run isn't stored, so the
  // calls don't influence each other.
  const auto combatOf = [this](const char* point, const char* fighter) {
    double combat = 0;
    change(kAnn, [&](PlayerData& data) {
      MythRun run;
      run.pointId = point;
      run.fighters[fighter].hp = 1;
      combat = MythFighters(data, run).combatOf(fighter);
    });
    return combat;
  };
  const double strong = combatOf("MM01P01", "MythHeroH002"), lent = combatOf("MM01P01", "MythHeroH016");
  EXPECT_GT(lent, 0.5 * strong);
  EXPECT_LT(lent, strong);
  EXPECT_DOUBLE_EQ(lent, combatOf("MM01P06", "MythHeroH016")) << "the same at a later point";
  // Sets all of the player's heroes down to level 1. The lent hero falls below a twentieth as
  // well, which shows that his strength follows the player's own heroes and isn't a fixed value.
  change(kAnn, [](PlayerData& data) {
    for (const auto& [id, hero] : data.world().get<HeroList>().getHeros())
      data.set(codes::heroPath(id), json(R"({"level": 1, "quality": 10, "star": 1})"));
  });
  EXPECT_LT(combatOf("MM01P01", "MythHeroH016"), lent / 20);
  EXPECT_LT(combatOf("MM01P01", "MythHeroH002"), strong / 20);
}

/// A hero or enemy with half of the health has half of the strength, both in the battle and on the view before it.
TEST_F(MothMap, HalfTheHealthIsHalfTheStrength) {
  change(kAnn, [](PlayerData& data) {
    MythRun run;
    run.pointId = "MM01P01";
    run.floor = 1;
    // Builds a battle in which the hero and the whole enemy party have the same share of their
    // health left. The run holds only the hero's health, so that of the enemies is scaled in the
    // party and passed to battle() separately.
    const auto fight = [&](double health) {
      run.fighters["MythHeroH002"].hp = health;
      const MythFighters fighters(data, run);
      Value party = fighters.party("MM01_S1"), ids = Value::map();
      for (std::size_t i = 0; i < party["enemyStatus"].size(); ++i) {
        Value& unit = party.edit("enemyStatus").editAt(i);
        unit.set("hp", unit["hp"].number() * health);
      }
      EXPECT_NEAR(fighters.combatOf("MythHeroH002"), fighters.member("MythHeroH002").combat * health, 1);
      return fighters.battle("MM01_S1", party["enemyStatus"], {{"1", "MythHeroH002"}}, ids);
    };
    const BattleSetup fresh = fight(1), hurt = fight(0.25);
    // The pointer to member lets the same checks run for both sides of the battle. With a quarter
    // of the health, hp falls to 0.25, but attack and defence fall to 0.5, its square root: an
    // attack of 100 becomes 50 and not 25.
    for (const auto side : {&BattleSetup::playerA, &BattleSetup::playerB}) {
      const UnitData &before = (fresh.*side).waves[0].formation[0].fighter,
                     &after = (hurt.*side).waves[0].formation[0].fighter;
      EXPECT_NEAR(after.hp / before.hp, 0.25, 0.01);
      EXPECT_NEAR(after.values.atk / before.values.atk, 0.5, 0.01);
      EXPECT_NEAR(after.values.def / before.values.def, 0.5, 0.01);
    }
  });
}

TEST_F(MothMap, EveryHeroOfTheGameHasAFighterForTheMap) {
  change(kAnn, [](PlayerData& data) {
    MythRun run;
    run.pointId = "MM01P01";
    // The heroes come from the config, so one that is added without a fighter for the map fails
    // here. An empty id from fighterOf() means that there is none. Heroes that the player lacks
    // are given first, so fighterOf() is asked about owned heroes throughout.
    for (const std::string& hero : notEmpty(data.world().config().getKeysOfTable("HeroBase"))) {
      if (!data.world().get<HeroList>().hasHero(hero))
        give(data, Value::list({Value::map({{"type", 3}, {"code", hero}, {"amount", 1}})}));
      EXPECT_NE(MythFighters(data, run).fighterOf(hero), "") << hero;
    }
  });
}

TEST_F(MothMap, AHeroCantJoinTwice) {
  grant("IR_Diamond", 1000);
  change(kAnn, [](PlayerData& data) {
    data.set("player.level", 45);
    give(data, Value::list({Value::map({{"type", 3}, {"code", "H028"}, {"amount", 1}})}));
  });
  ASSERT_EQ(setOut("MM02P01")["resCode"].integer(), 0);
  ASSERT_TRUE(fighters["heroes"]["MythChiefH028"].isMap()) << "the champion leads on his own map";
  // H028 already leads this run as MythChiefH028. Naming him for the revive must not bring in his
  // other row, MythHeroH028, beside the chief.
  beatAllHeroes();
  ASSERT_EQ(applyAnswer(ask(kRevive, R"({"reviveType": 1, "chooseHeroes": ["H028"]})"))["resCode"].integer(), 0);
  EXPECT_TRUE(fighters["heroes"]["MythHeroH028"].isNull());
}

TEST_F(MothMap, AHeroWithTwoRowsIsOfferedOnce) {
  change(kAnn, [](PlayerData& data) {
    MythRun run;
    run.pointId = "MM01P01";
    for (const bool owned : {true, false}) {
      std::set<std::string> heroes;
      // candidates() gives ids of rows, and the hero behind a row is named in InheritFlags.
      // insert() reports false when that hero has come before. The set is new for each round, so
      // own and lent heroes are checked apart from each other.
      for (const std::string& id : notEmpty(MythFighters(data, run).candidates(owned)))
        EXPECT_TRUE(heroes.insert(testConfig().getDataByNameIdAndKey("MythEnemy", id, "InheritFlags").text()).second)
            << id;
    }
  });
}

TEST_F(MothMap, AfterAFightWithOnePartyTheOthersAreLocked) {
  setOut();
  change(kAnn, [](PlayerData& data) {
    MythMode mode(data);
    GridPlay play(data, MythMode::kName, mode);
    // The mark for party 2 makes this an element on which the player has already settled. Index 1
    // is then refused, while index 2 still goes through.
    play.floor().put({1, 1}, Value::map({{"id", "ME_MM01_C1"}, {"selectedDifficult", 2}}));
    mode.decideContent(*play.floor().getGrid({1, 1})->getElement());
    play.store();
  });
  applyAnswer(ask(kEnter));
  EXPECT_EQ(act("sweep", 11, Value::map({{"index", 1}}))["resCode"].integer(), codes::kLocked);
  EXPECT_EQ(act("sweep", 11, Value::map({{"index", 2}}))["resCode"].integer(), 0);
}

TEST_F(MothMap, AHiddenEnemyAttacksOnlyOnce) {
  setOut();
  change(kAnn, [](PlayerData& data) {
    MythMode mode(data);
    const std::string recruit = mode.fighters().candidates(false).front();
    // The team is beaten, but one recruit stands with 1% of his health. So the run isn't lost and
    // the server accepts the action, while the fight itself ends in the defeat that the test
    // needs.
    for (auto& [id, fighter] : mode.run.fighters) fighter.hp = 0;
    mode.run.fighters[recruit] = {.hp = 0.01};
    mode.run.floor = 25;
    GridPlay play(data, MythMode::kName, mode);
    play.floor().put({1, 1}, Value::map({{"id", "ME_MM01_A1"}}));
    mode.decideContent(*play.floor().getGrid({1, 1})->getElement());
    // Both calls are needed: this one keeps the floor with the new enemy, the next one the changed
    // fighters and floor number of the run.
    play.store();
    mode.store();
  });
  applyAnswer(ask(kEnter));
  const Value fight = act("fightAuto", 11);
  ASSERT_EQ(fight["resCode"].integer(), 0) << "the team is beaten, but another fighter is not";
  ASSERT_FALSE(fight["data"]["display"].at(0)["result"]["win"].boolean());
  // Asks for the whole floor again, so that the mark is read from what the server has stored.
  applyAnswer(ask(kEnter));
  EXPECT_TRUE(floor.getGrid(1, 1)->getElement()->record()["fought"].boolean()) << "the enemy doesn't attack again";
}

TEST_F(MothMap, APlayerWithAllBonusesGetsMothDustInstead) {
  setOut();
  change(kAnn, [](PlayerData& data) {
    MythMode mode(data);
    // With each row of MythBuff already taken, no new bonus is left for the pins to give, and they
    // pay 10 dust in its place.
    mode.run.buffs = testConfig().getKeysOfTable("MythBuff");
    GridPlay play(data, MythMode::kName, mode);
    play.floor().put({1, 1}, Value::map({{"id", "ME_Pins"}}));
    play.store();
    mode.store();
  });
  applyAnswer(ask(kEnter));
  const std::int64_t before = held("IR_MythGrow");
  EXPECT_EQ(act("pick", 11)["data"]["display"].at(0)["type"].text(), MythEffectType::kReward);
  EXPECT_EQ(held("IR_MythGrow") - before, 10);
}

TEST_F(MothMap, HealingForSaleNamesItsPrice) {
  setOut();
  grant("IR_MythGrow", 20);
  place("ME_Morvi");
  editRun([](MythRun& run) { run.fighters.begin()->second.hp = 0.5; });
  // Options are numbered from 1 and the list of prices from 0, so the price of option 2 is
  // cost.at(1).
  const Value cost = act("active", 11)["data"]["display"].at(0)["panel"]["cost"];
  const std::int64_t before = held("IR_MythGrow");
  act("optionSelect", 11, Value::map({{"option", 2}}));
  EXPECT_EQ(before - held("IR_MythGrow"), 20);
  EXPECT_EQ(cost.at(1).at(0)["amount"].integer(), 20);

  // The cheaper offer helps only one hero.
  grant("IR_MythGrow", 5);
  place("ME_Morvi");
  std::string weakest, other;
  // Takes the first two fighters, whatever their ids are, and wounds them to different degrees.
  // The offer heals 0.2 and goes to the weaker one: his 0.3 becomes 0.5, while the other stays at
  // 0.6.
  editRun([&](MythRun& run) {
    weakest = run.fighters.begin()->first, other = std::next(run.fighters.begin())->first;
    run.fighters[weakest].hp = 0.3, run.fighters[other].hp = 0.6;
  });
  act("active", 11);
  act("optionSelect", 11, Value::map({{"option", 1}}));
  editRun([&](const MythRun& run) {
    EXPECT_NEAR(run.fighters.at(weakest).hp, 0.5, 1e-9);
    EXPECT_NEAR(run.fighters.at(other).hp, 0.6, 1e-9);
  });
}

TEST_F(MothMap, APerkForHealingAlsoRaisesPaidHealing) {
  // This perk makes healing 10% stronger.
  change(kAnn, [](PlayerData& data) { data.set(mythPath("grow.MG_2_1"), 5); });
  setOut();
  grant("IR_MythGrow", 20);
  for (const char* tea : {"ME_Cup", "ME_Morvi"}) {
    place(tea);
    editRun([](MythRun& run) { run.fighters.begin()->second.hp = 0.2; });
    // One element is picked, the other is talked to. The loop sends the requests for both kinds
    // each time, and those that don't fit the element heal nobody.
    act("pick", 11);
    act("active", 11);
    act("optionSelect", 11, Value::map({{"option", 2}}));
    // Both heal 0.15 without the perk. With 10% more that is 0.165, so 0.2 becomes 0.365.
    editRun([tea](const MythRun& run) { EXPECT_NEAR(run.fighters.begin()->second.hp, 0.365, 1e-9) << tea; });
  }
}

TEST_F(MothMap, HealingThatNobodyNeedsCostsNothing) {
  setOut();
  const auto picked = [this] {
    return player().at(mythPath("mapDps.MM01.tasks.MM01_DpTask_26.taskValues.0.currentValue")).integer();
  };
  place("ME_Cup");
  // Nobody is hurt, so the pick does nothing and the cup stays where it is. The achievement counts
  // elements that were taken and not taps, so it is still 0 after three of them.
  for (int tap = 0; tap < 3; ++tap) act("pick", 11);
  EXPECT_EQ(picked(), 0) << "the element was not taken";
  grant("IR_MythGrow", 20);
  place("ME_Morvi");
  const std::int64_t before = held("IR_MythGrow");
  // Both offers, the one for a single hero and the dearer one, answer with the same text, and
  // neither may take any of the dust.
  for (const int option : {1, 2}) {
    act("active", 11);
    const Value answer = act("optionSelect", 11, Value::map({{"option", option}}));
    EXPECT_EQ(answer["data"]["display"].at(0)["text"].text(), "Myth_TeaWaits");
  }
  EXPECT_EQ(held("IR_MythGrow"), before);
  // One wounded hero is enough to make a cup useful, and only now does the pick count.
  editRun([](MythRun& run) { run.fighters.begin()->second.hp = 0.5; });
  place("ME_Cup");
  act("pick", 11);
  EXPECT_EQ(picked(), 1);
}

TEST_F(MothMap, AnAnswerThatCantBePaidDoesntCountForTasks) {
  setOut();
  place("ME_Barricade");
  const auto talks = [this] {
    return player().at(mythPath("mapDps.MM01.tasks.MM01_DpTask_17.taskValues.0.currentValue")).integer();
  };
  // Option 1 has a price in items of the run, which this player doesn't have. The request gets
  // code 0 all the same, as the display tells of the failure, so the counter is what shows the
  // difference. The element stays after both failures, and option 2 then brings the count to 1.
  for (const auto& [option, counted] : {std::pair{1, 0}, std::pair{1, 0}, std::pair{2, 1}}) {
    act("active", 11);
    ASSERT_EQ(act("optionSelect", 11, Value::map({{"option", option}}))["resCode"].integer(), 0);
    EXPECT_EQ(talks(), counted) << "an answer that the player can't pay doesn't count";
  }
}

TEST_F(MothMap, PerksAreLearntInOrderAndLastForAllRuns) {
  grant("IR_MythGrow", 100);
  // MG_1_2 stays locked until MG_1_1 is learnt. This refusal costs nothing: 100 - 10 - 20 leaves
  // 70 dust after the two levels that are bought below.
  EXPECT_EQ(code(kLearnSkill, R"({"id": "MG_1_2"})"), codes::kLocked);
  EXPECT_EQ(code(kLearnSkill, R"({"id": "MG_1_1"})"), 0);
  setOut();
  const double weak = fighters["heroes"]["MythHeroH001"]["status"]["hpMax"].number();
  EXPECT_EQ(code(kLearnSkill, R"({"id": "MG_1_1"})"), 0);
  applyAnswer(ask(kEnter));
  // The first level was learnt before the run and the second during it. The bonus goes from 1.02
  // to 1.04, so the ratio is about 1.0196, and the open run must show it at once.
  EXPECT_NEAR(fighters["heroes"]["MythHeroH001"]["status"]["hpMax"].number() / weak, 1.04 / 1.02, 0.002);
  EXPECT_EQ(held("IR_MythGrow"), 100 - 10 - 20) << "each level costs more";
}

TEST_F(MothMap, ABonusReplacesTheUniqueSkill) {
  change(kAnn, [](PlayerData& data) {
    MythRun run;
    run.pointId = "MM03P01";
    // Finds the proto of a fighter's unique skill, or an empty string if he has none. MythFighters
    // is built anew on each call from the run, which is captured by reference, so a bonus that is
    // added between two calls is seen by the second.
    const auto greatAct = [&](const char* fighter) {
      const MythFighters fighters(data, run);
      const auto member = fighters.member(fighter);
      for (const SkillData& skill : member.unit.skills)
        if (skill.kind == SkillKind::Unique) return skill.proto;
      return std::string();
    };
    EXPECT_EQ(greatAct("MythHeroH004"), "Myth_H004_A4");
    // This one bonus must work for two heroes, so the second of them is asked without any further
    // change to the run.
    run.buffs = {"Pin_Op1"};
    EXPECT_EQ(greatAct("MythHeroH004"), "Myth_H004_A4_Awaken");
    EXPECT_EQ(greatAct("MythHeroH005"), "Myth_H005_A4_Awaken");
  });
}

TEST_F(MothMap, OwnHeroesKeepSkillsOfTheirMaskHallsOnTheMap) {
  change(kAnn, [](PlayerData& data) {
    give(data, Value::list({Value::map({{"type", 3}, {"code", "H028"}, {"amount", 1}})}));
    data.set("player.develop.inheritanceMuseumData.Hall001",
             Value::map({{"status", 2}, {"skill", Value::map({{"level", 3}})}}));
    MythRun run;
    run.pointId = "MM02P01";
    for (const char* fighter : {"MythChiefH028", "MythHeroH002", "MythHeroH012"}) run.fighters[fighter].hp = 1;
    const MythFighters fighters(data, run);
    const UnitData tolvek = fighters.member("MythChiefH028").unit;
    // Counts the skill instead of just looking for it, so that a skill given twice fails as well
    // as a missing one.
    const auto knows = [&](const char* skill) { return std::ranges::count(tolvek.skills, skill, &SkillData::id); };
    EXPECT_EQ(knows("Myth_H028_Passive"), 1);
    EXPECT_EQ(knows("SK_H028_P2"), 0) << "that one he learns at home, by a star that he doesn't have yet";
    EXPECT_EQ(std::ranges::count(tolvek.tags, "MythHERO"), 1);

    const std::string stage = testConfig().getKeysOfTable("MythStage").front();
    // Looks at the skills of the side as a whole, apart from those of its units. The skill of the
    // hall appears there only in fitting company: with H012 alone the list is empty, and with H002
    // beside him it has one entry.
    const auto dances = [&](const std::map<std::string, std::string>& team) {
      Value ids = Value::map();
      return fighters.battle(stage, fighters.party(stage)["enemyStatus"], team, ids).playerA.skills.size();
    };
    EXPECT_EQ(dances({{"1", "MythHeroH012"}}), 0u) << "Hegra is no friend of the Dragon";
    EXPECT_EQ(dances({{"1", "MythHeroH012"}, {"2", "MythHeroH002"}}), 1u);
  });
}

TEST_F(MothMap, TheMothWeekCountsTheRunsOfAllMembers) {
  const std::string week = "player.activities.activityMap.Act_MythRank";
  const std::string clubs = week + ".children.Act_MythRank_Club.", tasks = week + ".children.Act_MythRank_ClubTask.";
  change(kAnn, [this](PlayerData& data) { server->game().get<Clubs>().create(data, "The Late Applause", "1"); });
  // The week isn't open all the time, so the clock moves on by a week until it appears, five times
  // at most. The assertion below ends the test if it doesn't come.
  for (int i = 0; i < 5 && player().at(week).isNull(); ++i) {
    clock.advance(7 * 86400);
    change(kAnn, [this](PlayerData& data) { server->game().get<Activities>().openAndClose(data); });
  }
  ASSERT_FALSE(player().at(week).isNull());
  // Lets a test step work on MothWeek and returns the club's part of the activity as it is stored
  // afterwards.
  const auto makers = [this](auto work) {
    change(kAnn, [this, work](PlayerData& data) { work(server->game().get<MothWeek>(), data); });
    return player().at("player.activities.activityMap.Act_MythRank.children.Act_MythRank_Club");
  };
  EXPECT_GT(makers([](MothWeek& moths, PlayerData& data) { moths.endRuns(data, 20, 10); })["clubs"].size(), 1u);
  // deleteResults() must really take the 90000 away again. Otherwise the same score further down
  // could be this one and would say nothing about the later runs.
  change(kAnn, [](PlayerData& data) { data.did({MothWeek::kRunEnded, 90000}); });
  EXPECT_LT(makers([](MothWeek& moths, PlayerData& data) { moths.deleteResults(data, ""); })["own"]["score"].number(),
            90000);
  change(kAnn, [](PlayerData& data) {
    data.did({MothWeek::kRunEnded, 90000});
    data.did({MothWeek::kRunEnded, 400});
    data.did({"Condi_mythFight", 12});
  });
  EXPECT_EQ(player().at(clubs + "own.name").text(), "The Late Applause");
  EXPECT_GE(player().at(clubs + "own.score").number(), 90000) << "the best run, not the last one";
  EXPECT_GE(player().at(tasks + "taskList.MythRank_Club_1.taskValues.0.currentValue").number(), 12);
  const auto place = player().at(clubs + "own.rank").integer();
  EXPECT_GT(place, 0);
  const auto letters = player().secret("mails.last").integer();
  // Brings in the bosses for the club's last task and then closes the other way to the same 100
  // Moths, so that the letter at the end can come only from the club's task.
  change(kAnn, [&](PlayerData& data) {
    data.did({"Condi_mythBoss", 30});
    // Ann's own task gives the same reward, and it was claimed already.
    data.set(week + ".children.Act_MythRank_PlayerTask.taskList.MythRank_Own_3.taskStatus",
             static_cast<int>(ActivityTaskStatus::kGet));
    // As if another member had fulfilled the club's last task since Ann's last look.
    data.set(tasks + "taskList.MythRank_Club_3.taskStatus", 0);
  });
  // Eight days lead past the end of the week, so the next visit closes it and sends the letters.
  clock.advance(8 * 86400);
  change(kAnn, [this](PlayerData& data) { server->game().get<Activities>().openAndClose(data); });
  EXPECT_TRUE(player().at(week).isNull());
  EXPECT_GT(player().secret("mails.last").integer(), letters) << "the place is paid by letter";
  // The letters are searched as text, so this relies on writeJson() putting the amount right
  // behind the code.
  EXPECT_NE(writeJson(player().secret("mails")).find(R"("code":"IR_Myth","amount":100,)"), std::string::npos)
      << "so is what the club did after her last look";
}

/// All tasks can be fulfilled even by the only real player in a club, in the server's first Moth Week, when the level
/// of some neighbours is too low for the map.
TEST_F(MothMap, FiveRunsFulfilAllTasksOfAMothWeek) {
  clock.advance(35 * 86400);
  EXPECT_EQ(ask(protocol::club::kQuickJoinClub)["resCode"].integer(), 0);
  change(kAnn, [this](PlayerData& data) { server->game().get<Activities>().beginNow(data, "Act_MythRank"); });
  // Five evenings add up to 65, 500, 5 and 20 for the four conditions, and these totals must be
  // enough for every task.
  for (int evening = 0; evening < 5; ++evening) {
    // A little less than a successful run brings.
    change(kAnn, [](PlayerData& data) {
      data.did({"Condi_mythFight", 13});
      data.did({"Condi_mythOpen", 100});
      data.did({"Condi_mythBoss", 1});
      data.did({"Condi_mythFloorWhole", 4});
    });
    clock.advance(86400);
  }
  // Five days have passed since the week began. This leads to one hour before the end of the
  // seventh day, so the week is still open when the tasks are read.
  clock.advance(2 * 86400 - 3600);
  const std::string week = "Act_MythRank";
  for (const char* part : {"Act_MythRank_ClubTask", "Act_MythRank_PlayerTask"}) {
    ask(protocol::activity::kActivityById, Value::map({{"activityId", week}, {"childId", part}}));
    const Value tasks = player().at("player.activities.activityMap." + week + ".children." + part + ".taskList");
    // Without this check an empty list would pass the loop below. The expected status means
    // fulfilled but not yet claimed, so a task that is merely close to its goal fails.
    EXPECT_GT(tasks.size(), 0u);
    for (const auto& [id, task] : tasks.members())
      EXPECT_EQ(task["taskStatus"].integer(), static_cast<int>(ActivityTaskStatus::kFinishNotGet))
          << id << " " << writeJson(task);
  }
}

/// A player who was away for weeks gets his reward, too, although the club has begun the next Moth Week by then.
TEST_F(MothMap, RewardsOfAMothWeekArePaidInTheNext) {
  auto& activities = server->game().get<Activities>();
  auto& clubs = server->game().get<Clubs>();
  const std::string parts = "player.activities.activityMap.Act_MythRank.children.";
  std::string own;
  change(kAnn, [&](PlayerData& data) {
    own = clubs.create(data, "The Late Applause", "1").id;
    activities.beginNow(data, "Act_MythRank");
    data.did({"Condi_mythBoss", 30});
    // As if other members had fulfilled all tasks.
    data.set(parts + "Act_MythRank_ClubTask.taskList.MythRank_Club_3.taskStatus", 0);
    // Without the player's own tasks, the 100 Moths that are looked for at the end can come only
    // from the club's task.
    data.remove(parts + "Act_MythRank_PlayerTask");
  });
  clock.advance(28 * 86400);
  change(kBob, [&](PlayerData& data) {
    data.set("player.level", 40);
    // Bob begins the next week in the same club while Ann is still away. Her rewards from the old
    // week have to survive that, as she comes back only after his fight has been counted.
    Club club = *clubs.read(own);
    EXPECT_EQ(clubs.join(data, club), 0);
    activities.beginNow(data, "Act_MythRank");
    data.did({"Condi_mythFight", 1});
  });
  change(kAnn, [&](PlayerData& data) { activities.openAndClose(data); });
  EXPECT_NE(writeJson(player().secret("mails")).find(R"("code":"IR_Myth","amount":100,)"), std::string::npos);
}

TEST_F(MothMap, ARemovedMemberKeepsTheTasksThatWereFulfilled) {
  const std::string parts = "player.activities.activityMap.Act_MythRank.children.";
  change(kAnn, [&](PlayerData& data) {
    auto& clubs = server->game().get<Clubs>();
    Club own = clubs.create(data, "The Late Applause", "1");
    server->game().get<Activities>().beginNow(data, "Act_MythRank");
    data.did({"Condi_mythBoss", 30});
    // As if other members had fulfilled the task.
    data.set(parts + "Act_MythRank_ClubTask.taskList.MythRank_Club_3.taskStatus", 0);
    data.remove(parts + "Act_MythRank_PlayerTask");
    // Ann leaves when the task is fulfilled but the week isn't settled yet, so the payment a week
    // later can't depend on her being a member.
    clubs.leave(data, own);
  });
  clock.advance(8 * 86400);
  change(kAnn, [this](PlayerData& data) { server->game().get<Activities>().openAndClose(data); });
  EXPECT_NE(writeJson(player().secret("mails")).find(R"("code":"IR_Myth","amount":100,)"), std::string::npos);
}

/// A run counts for the club in which the player was when he ended it. So nobody wins by changing clubs at the end, and
/// nobody loses what he has reached.
TEST_F(MothMap, TheMothWeekPaysForTheClubThatGotTheRuns) {
  const std::string week = "player.activities.activityMap.Act_MythRank";
  auto& clubs = server->game().get<Clubs>();
  const auto settle = [this](const char* who) {
    change(who, [this](PlayerData& data) { server->game().get<Activities>().openAndClose(data); });
  };
  // Returns the place from the player's first letter about the clubs' ranking, or 0 if there is
  // none. std::as_const chooses the const overload of secret(). Both returns must have the type
  // std::int64_t, because a lambda without a declared return type allows just one.
  const auto placeOf = [this](const char* who) {
    for (const Value& letter : std::as_const(player(who)).secret("mails").items())
      if (letter["customData"]["activityId"].view() == "Act_MythRank_Club")
        return letter["customData"]["rank"].integer();
    return std::int64_t{0};
  };
  std::string best;
  change(kAnn, [&](PlayerData& data) { best = clubs.create(data, "The Late Applause", "1").id; });
  change(kBob, [&](PlayerData& data) {
    data.set("player.level", 40);
    Club club = *clubs.read(best);
    EXPECT_EQ(clubs.join(data, club), 0);
  });
  for (int i = 0; i < 5 && player().at(week).isNull(); ++i) {
    clock.advance(7 * 86400);
    settle(kAnn);
  }
  // Bob opens the week, too, while he is still a member, so that there is something to settle for
  // him later.
  settle(kBob);
  const auto leave = [&](const char* who) {
    change(kAnn, [&, who](PlayerData&) {
      // The club is read anew each time, as an older copy wouldn't know who has joined or left
      // since.
      Club club = *clubs.read(best);
      clubs.leave(player(who), club);
    });
  };
  // This score is meant to put the club in first place. Ann then leaves and ends a run worth 1 for
  // a new club. Her letter must still name place 1, that of the club which got the great run.
  change(kAnn, [](PlayerData& data) { data.did({MothWeek::kRunEnded, 9'000'000}); });
  leave(kAnn);
  change(kAnn, [&](PlayerData& data) {
    clubs.create(data, "The Second Thoughts", "1");
    data.did({MothWeek::kRunEnded, 1});
  });
  clock.advance(8 * 86400);
  settle(kAnn);
  EXPECT_EQ(placeOf(kAnn), 1);
  // Bob was removed from the club on Tuesday, before he came back.
  leave(kBob);
  // The week is over by now, and Bob has no result of his own, so his place can come only from the
  // club in which he spent it.
  settle(kBob);
  EXPECT_EQ(placeOf(kBob), 1) << "he caught nothing, but it was his club's week";
}

TEST_F(MothMap, RunsForAClubThatWasClosedArePaid) {
  change(kAnn, [this](PlayerData& data) {
    auto& clubs = server->game().get<Clubs>();
    Club own = clubs.create(data, "The Late Applause", "1");
    server->game().get<Activities>().beginNow(data, "Act_MythRank");
    data.did({MothWeek::kRunEnded, 400});
    // The club is gone before the week is settled, so the letter has to rest on what was kept of
    // its results.
    clubs.disband(own);
  });
  clock.advance(8 * 86400);
  change(kAnn, [this](PlayerData& data) { server->game().get<Activities>().openAndClose(data); });
  const Value& letters = std::as_const(player()).secret("mails");
  // A letter alone isn't enough, it must also have rewards in it. If none fits, all letters are
  // printed.
  EXPECT_TRUE(std::ranges::any_of(letters.items(), [](const Value& letter) {
    return letter["customData"]["activityId"].view() == "Act_MythRank_Club" && letter["rewards"].size() > 0;
  })) << writeJson(letters);
}

TEST_F(MothMap, EachPlaceOfTheMothWeekHasItsReward) {
  change(kAnn, [this](PlayerData& data) {
    server->game().get<Clubs>().create(data, "The Late Applause", "1");
    server->game().get<Activities>().beginNow(data, "Act_MythRank");
    data.did({MothWeek::kRunEnded, 400});
  });
  clock.advance(8 * 86400);
  change(kAnn, [this](PlayerData& data) { server->game().get<Activities>().openAndClose(data); });
  // The first letter about the clubs' ranking is checked and ends the test, so FAIL() is reached
  // only if there was none.
  for (const Value& letter : std::as_const(player()).secret("mails").items()) {
    if (letter["customData"]["activityId"].view() != "Act_MythRank_Club") continue;
    const auto place = letter["customData"]["rank"].integer();
    ASSERT_GT(place, 3) << "others have caught more";
    // The first three places are ruled out above. Places 4 to 10 share one reward and later ones
    // the next: place 7 gets MythRank_Place_10, and place 23 gets MythRank_Place_50.
    const char* prize = place <= 10 ? "MythRank_Place_10" : "MythRank_Place_50";
    EXPECT_EQ(writeJson(letter["rewards"]), writeJson(testConfig().getRecordById("Reward", prize)["Content"]));
    return;
  }
  FAIL() << "no letter has come";
}

}  // namespace
}  // namespace qel
