/*
 * Checks the rules of a floor of cells: how it is made from a drawing, how its cells open, and how
 * it is written to records and read back. Some tests let a FloorMaker build whole floors from a
 * seeded GeneralRandom, so each run sees the same floors. The others lay one short row through
 * sync(), where every cell and its state is known. Positions count from 1, and a cell's code puts
 * x before y, so "12" is the second cell of the first row.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "common/Json.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/grid/model/FloorMaker.h"
#include "support/NotEmpty.h"
#include "support/Tables.h"

namespace qel {
namespace {

GridTables tables() { return {&testConfig(), "MythStage"}; }

/// Makes floors of the Moth Map's first map, without a player.
FloorMaker testMaker(GeneralRandom& random) {
  // Chooses the element for a letter of a drawing. B gets a fixed id, other letters draw from the
  // map's own kit and the common one. The lambda refers to the caller's generator, so that
  // generator must outlive the FloorMaker.
  const auto kit = [&random](char letter) -> Value {
    if (letter == 'B') return Value::map({{"id", "ME_MM01_B1"}});
    const std::string id = randomElementId(
        {&testConfig().getDataByNameIdAndKey("MythMap", "MM01", "Kit"), &testConfig().constant("Myth_Kit")}, letter,
        random);
    return id.empty() ? Value() : Value::map({{"id", id}});
  };
  return FloorMaker(tables(), kit, random);
}

/// Opens and clears all cells that can be reached, as a player who wins every battle. Returns how many were opened.
int openAndClearAll(GridFloor& floor) {
  // Passes over the floor are repeated until one changes nothing, because an opened or cleared
  // cell can bring cells within reach that the loop has already gone by.
  int opened = 0;
  for (bool more = true; more;) {
    more = false;
    for (const auto& cell : floor.getGrids()) {
      // Doors stay, as the caller looks for the door afterwards. Other elements are removed as
      // soon as they are uncovered, since an enemy would block the cells behind it.
      if (!cell->isCovered() && cell->getElement() && cell->getElement()->getType() != ElementType::kElementDoor) {
        cell->deleteElement();
        floor.liftFog();
        more = true;
      }
      if (!floor.canOpen(cell->getLogicPos())) continue;
      floor.open(cell->getLogicPos());
      ++opened;
      more = true;
    }
  }
  return opened;
}

}  // namespace

TEST(Floors, ADrawingWithoutAWayOutIsReplacedByOneOfItsKind) {
  GeneralRandom random(7);
  const FloorMaker make(
      {&testConfig(), "InfinitiTowerStage"},
      [&random](char letter) -> Value {
        const std::string id = randomElementId({&testConfig().constant("Tower_Kit")}, letter, random);
        return id.empty() ? Value() : Value::map({{"id", id}});
      },
      random);
  // The D has # on both sides and a whole row of # beneath it, so no path leads there from the S.
  const ChangedFields closed("GridRecipe", "HatFez", "Rows",
                             parseJson(R"(["##D##", "#####", ".....", ".....", "#.S.#"])").value);
  const GridFloor floor = make.make("HatFez");
  EXPECT_EQ(floor.getGrids().size(), 25u) << "the tower's floors have 5 by 5 cells";
}

TEST(Floors, EveryDrawingHasAWayOutHoweverItIsTurned) {
  GeneralRandom random(7);
  const FloorMaker make = testMaker(random);
  for (const std::string& id : notEmpty(testConfig().getKeysOfTable("GridRecipe"))) {
    // The limit for the starting cell below fits only drawings of six rows.
    if (testConfig().getDataByNameIdAndKey("GridRecipe", id, "Rows").size() != 6) continue;
    std::set<int> starts;
    // Forty floors of each drawing give the random turns enough chances to show more than one
    // starting cell.
    for (int i = 0; i < 40; ++i) {
      GridFloor floor = make.make(id);
      const auto start = std::ranges::find_if(floor.getGrids(), [](const auto& cell) {
        return cell->getState() == GridState::kOpen && !cell->getElement();
      });
      ASSERT_NE(start, floor.getGrids().end()) << id;
      const GridPos pos = (*start)->getLogicPos();
      // In a floor of 6 by 6 cells, x + y = 7 is the diagonal between two corners. A start at (1,
      // 6) is just allowed, one at (6, 2) is not.
      EXPECT_LE(pos.x + pos.y, 7) << id;
      starts.insert(pos.code());
      openAndClearAll(floor);
      ASSERT_TRUE(floor.getDoorGrid()) << id;
      // Cells still covered now must be holes, and holes must still be covered. A cell that can't
      // be reached would break the first half.
      for (const auto& cell : floor.getGrids()) EXPECT_EQ(cell->isCovered(), cell->isHole()) << id;
    }
    EXPECT_GT(starts.size(), 1u) << id << " never turns";
  }
}

TEST(Floors, AClientNeverLearnsWhatCoveredCellsHold) {
  GeneralRandom random(3);
  const GridFloor floor = testMaker(random).make("Quilt");
  // With true, record() gives the client's view, and with false the full one. States below kOpen
  // count as covered here.
  const Value seen = floor.record(true);
  for (const Value& column : seen.items())
    for (const Value& cell : column.items())
      if (cell["state"].integer() < GridState::kOpen) EXPECT_FALSE(cell.contains("element"));
  GridFloor again(tables());
  // A floor rebuilt from the full record must write the same record again, so nothing may get lost
  // on the way.
  again.sync(floor.record(false));
  EXPECT_TRUE(again.record(false) == floor.record(false));
}

TEST(Floors, AnEnemyBlocksTheWayUntilItIsGone) {
  GridFloor floor(tables());
  const auto covered = [] { return Value::map({{"state", GridState::kFog}}); };
  floor.sync(Value::list({Value::list(
      {Value::map({{"state", GridState::kOpen}}), covered(), covered(), covered(), covered(), covered()})}));
  // The row is now: open, fog, enemy, fog, fog, door.
  floor.put({1, 3}, Value::map({{"id", "ME_MM01_S1"}}));
  floor.put({1, 6}, Value::map({{"id", "ME_Door"}}));
  floor.liftFog();
  const auto state = [&](int y) { return floor.getGrid(1, y)->getState(); };
  // No open cell lies beside the enemy yet.
  EXPECT_EQ(state(3), GridState::kShelter);
  EXPECT_EQ(state(4), GridState::kFog);
  EXPECT_EQ(state(6), GridState::kShelter) << "a door is seen from afar";
  EXPECT_FALSE(floor.canOpen({1, 3}));
  // open() also updates the neighbours, so the enemy in cell 3 is uncovered without another call
  // of liftFog().
  floor.open({1, 2});
  EXPECT_EQ(state(3), GridState::kOpen) << "enemies don't hide";
  EXPECT_FALSE(floor.canOpen({1, 4}));
  floor.getGrid(1, 3)->deleteElement();
  EXPECT_EQ(state(3), GridState::kNone);
  EXPECT_TRUE(floor.canOpen({1, 4}));
  // The argument is the number of keys that the way out demands. This row holds none, so 1 can't
  // be met and 0 can.
  EXPECT_FALSE(floor.isSolvable(1)) << "no key";
  EXPECT_TRUE(floor.isSolvable(0));
}

TEST(Floors, ElementsStayTheSameObjectsWhileTheirIdIsTheSame) {
  GridFloor floor(tables());
  floor.sync(Value::list({Value::list({Value::map({{"state", 2}}), Value::map()})}));
  const auto send = [&](const char* id, ElementType type, Value more = Value::map()) {
    more.set("id", id), more.set("type", static_cast<int>(type));
    floor.syncPart(Value::map({{"12", Value::map({{"state", 2}, {"element", more}})}}));
    return floor.getGrid(1, 2)->getElement();
  };
  GridElement* enemy = send("ME_MM01_S1", ElementType::kElementEnemy, Value::map({{"sweepDone", true}}));
  // This second message has no "sweepDone". The enemy stays the same object and keeps its true,
  // and only the explicit false further down resets it.
  EXPECT_EQ(send("ME_MM01_S1", ElementType::kElementEnemy), enemy);
  EXPECT_TRUE(dynamic_cast<GridEnemy*>(enemy)->getSweepDone());
  send("ME_MM01_S1", ElementType::kElementEnemy, Value::map({{"sweepDone", false}}));
  EXPECT_FALSE(dynamic_cast<GridEnemy*>(enemy)->getSweepDone());
  EXPECT_EQ(dynamic_cast<GridEnemy*>(enemy)->getShowEnemyAnim().animation, "boss3_fengshen");

  // Another id in the same cell brings another element, so the enemy pointer isn't used from here
  // on.
  auto* choice = dynamic_cast<GridEnemyChoice*>(
      send("ME_MM01_C1", ElementType::kElementEnemySel,
           Value::map({{"sweepDone", true},
                       {"robotPlayers", Value::map({{"1", Value::map({{"stageId", "MM01_S1"}, {"combat", 5}})}})}})));
  ASSERT_TRUE(choice);
  EXPECT_TRUE(choice->getEnemyDataByIndex(choice->getSelectedDifficult()).isNull()) << "nobody was chosen";
  send("ME_MM01_C1", ElementType::kElementEnemySel, Value::map({{"sweepDone", false}, {"selectedDifficult", 1}}));
  // Unlike the single enemy above, a choice of enemies stays swept although false was sent. Its
  // robot players also remain from the first message, so index 1 still finds the combat of 5.
  EXPECT_TRUE(choice->getSweepDone());
  EXPECT_EQ(choice->getEnemyDataByIndex(choice->getSelectedDifficult())["combat"].number(), 5);

  auto* reward = dynamic_cast<GridReward*>(
      send("ME_Dust_5", ElementType::kElementReward,
           Value::map({{"rewards", Value::list({Value::map({{"type", 7}, {"code", "0"}, {"amount", 5}})})}})));
  ASSERT_TRUE(reward);
  EXPECT_EQ(reward->getRewardType(), MythRewardType::kTypeGrow);
  // Rewards are not kept like that: a message without them leaves the element with no reward.
  send("ME_Dust_5", ElementType::kElementReward);
  EXPECT_EQ(reward->getRewardType(), MythRewardType::kNoReward);
  // A cell sent without an element loses the one it had, and a code outside the floor is ignored.
  floor.syncPart(Value::map({{"12", Value::map({{"state", 2}})}, {"77", Value::map({{"state", 2}})}}));
  EXPECT_FALSE(floor.getGrid(1, 2)->getElement());
  EXPECT_FALSE(floor.getGrid(7, 7)) << "a place that is not there";
}

}  // namespace qel
