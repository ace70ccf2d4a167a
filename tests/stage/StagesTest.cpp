/*
 * Checks the rules by which campaign points, maps and boxes open, on the model alone and without a
 * server or screens. Changes of the player go as JSON through PlayerSync into the World, and the
 * tests then read the answers from Stages and its maps and points. A change is merged into what is
 * already known, so the order of the calls within a test matters. Boxes beside a point are also
 * built and synced directly.
 */
#include <gtest/gtest.h>

#include "common/Json.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/stage/model/BaseStagePoint.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {
namespace {

class StagesTest : public testing::Test {
 protected:
  void sync(const char* player) {
    world.get<PlayerSync>().apply(parseJson(std::string("{\"player\":") + player + "}").value);
  }
  // Gives three stars to the points with the indexes 1 to getPointCount. The index starts at 1,
  // not at 0.
  void passAll(const char* mapId) {
    const BaseStageMap& map = *stages().getMapById(mapId);
    Value points;
    for (int i = 1; i <= map.getPointCount(); ++i)
      points.set(map.getPointByIndex(i)->getId(), Value::map({{"stars", 3}}));
    world.get<PlayerSync>().apply(
        Value::map({{"player", Value::map({{"stages", Value::map({{mapId, Value::map({{"points", points}})}})}})}}));
  }
  Stages& stages() { return world.get<Stages>(); }
  BaseStagePoint& point(const char* id) { return *stages().getPointById(id); }

  // The world is built from the four members before it, so they must stay declared ahead of it.
  ManualClock clock;
  GeneralRandom random{1};
  ConfigReader config;
  Strings strings;
  World world{clock, random, config, strings};
};

TEST_F(StagesTest, PointsAreUnlockedOneAfterTheOther) {
  sync(R"({"level": 1})");
  EXPECT_TRUE(point("M01P01").isUnlock());
  EXPECT_EQ(point("M01P02").isUnlock().tip, strings.get("Stage_Elite_Text1"));
  // The stars decide: with two of them the point counts as passed although isPass is false. Wiping
  // needs all three.
  sync(R"({"stages": {"M01": {"points": {"M01P01": {"stars": 2, "isPass": false}}}}})");
  EXPECT_TRUE(point("M01P01").isPass());
  EXPECT_FALSE(point("M01P01").canWipeOnce());
  EXPECT_TRUE(point("M01P02").isUnlock());
  EXPECT_FALSE(point("M02P01").isUnlock());
  EXPECT_EQ(stages().getStage(StageType::kMain)->getUnlockMapCount(), 1);

  passAll("M01");
  EXPECT_TRUE(point("M01P01").canWipeOnce());
  // With the map before it passed, only the level still holds the point back, so the tip now names
  // that.
  EXPECT_EQ(point("M02P01").isUnlock().tip, "Opens at level 6.");
  sync(R"({"level": 6})");
  EXPECT_TRUE(point("M02P01").isUnlock());
  EXPECT_EQ(stages().getStage(StageType::kMain)->getMaxPassMapIndex(), 1);
}

TEST_F(StagesTest, AHiddenPointAppearsAfterItsMapWasPassed) {
  const BaseStageMap& map = *stages().getMapById("M01");
  ASSERT_EQ(map.getHiddenPoint(), &point("M01H01"));
  EXPECT_EQ(map.getPointCount(), 8);
  // Level 20 is above the 8 that the point asks for, so at first only the unfinished map hides it.
  sync(R"({"level": 20})");
  EXPECT_FALSE(point("M01H01").canShow());
  passAll("M01");
  EXPECT_TRUE(point("M01H01").canShow());
  config.setField("StagePoint", "M01H01", "OpenEvent", Value::list({"EP_morvi_new_1"}));
  EXPECT_FALSE(point("M01H01").canShow()) << "something has to be found first";
  sync(R"({"eventPoints": {"EP_morvi_new_1": {"status": 1}}})");
  EXPECT_TRUE(point("M01H01").canShow());
  sync(R"({"level": 2})");
  EXPECT_EQ(point("M01H01").canShow().tip, "Opens at level 8.");
}

TEST_F(StagesTest, ALockedCampaignSaysWhatUnlocksIt) {
  sync(R"({"level": 30})");
  EXPECT_EQ(stages().getStage(StageType::kElite)->isUnlock().tip, "Win The Play 2-8 to open Gala.");
  passAll("M01");
  passAll("M02");
  EXPECT_TRUE(stages().getStage(StageType::kElite)->isUnlock());
  EXPECT_TRUE(point("E01P01").isUnlock());
  // The maps of the Gala have the same numbers as those of the Play, which come first.
  for (const char* map : {"E01", "E02"}) passAll(map);
  // E02 is passed, but this map also needs chapter 3 of the Play, and only M01 and M02 are done
  // there.
  EXPECT_EQ(stages().getMapById("E03")->isUnlock().tip, "Finish chapter 3 of The Play first.");
}

TEST_F(StagesTest, StarBoxesOpenWithTheStars) {
  const auto states = [&] {
    std::vector<int> states;
    for (const MapBox& box : stages().getMapById("M01")->getMapBoxData())
      states.push_back(static_cast<int>(box.boxState));
    return states;
  };
  // The stars add up to 3 + 3 + 2 = 8, just enough for the first box. In these lists -1 is locked,
  // 0 can be received and 1 has been received.
  sync(R"({"stages": {"M01": {"points": {"M01P01": {"stars": 3}, "M01P02": {"stars": 3}, "M01P03": {"stars": 2}}}}})");
  EXPECT_EQ(states(), (std::vector{0, -1, -1}));
  sync(R"({"stages": {"M01": {"starRewards": [8]}}})");
  EXPECT_EQ(states(), (std::vector{1, -1, -1}));
  // A change without boxes must not close them again.
  sync(R"({"stages": {"M01": {"points": {}}}})");
  EXPECT_EQ(states(), (std::vector{1, -1, -1}));
  // The last state is the one before the box was received. The change without boxes has not
  // overwritten it.
  EXPECT_EQ(stages().getMapById("M01")->getMapBoxData()[0].lastState, StageBoxState::kCanReceive);
}

TEST_F(StagesTest, BoxesBesideAPointDependOnItsVictory) {
  struct Case {
    // The element is the box's configuration, and the data is what the player has done with it.
    // With steps at 1 and 5 times, a BOX_TIMES is still open at 4 and finished at 5, while one
    // with continue stays open even at 9 of 2.
    const char *element, *data;
    int locked, passed;
    bool redPoint;
  };
  // The state before and after its point is passed, and whether it then asks for attention.
  for (const Case& c : std::vector<Case>{
           {R"({"type": "BOX"})", R"({})", -1, -1, false},
           {R"({"type": "BOX"})", R"({"status": 0})", -1, 0, true},
           {R"({"type": "SKEL"})", R"({"status": 1})", 1, 1, false},
           {R"({"type": "BOX_HOP", "times": 3})", R"({"times": 0})", -1, 0, true},
           {R"({"type": "BOX_HOP", "times": 3})", R"({"times": 2})", -1, 1, false},
           {R"({"type": "BOX_TIMES", "continue": 1, "content": [{"times": 2}]})", R"({"times": 9})", -1, 0, false},
           {R"({"type": "BOX_TIMES", "content": [{"times": 1}, {"times": 5}]})", R"({"times": 4})", -1, 0, false},
           {R"({"type": "BOX_TIMES", "content": [{"times": 1}, {"times": 5}]})", R"({"times": 5})", -1, 1, false},
           {R"({"type": "BOX_TRAP"})", R"({"obtainTime": -1})", 0, 0, true},
           {R"({"type": "BOX_TRAP"})", R"({"obtainTime": 5})", 1, 1, false},
           {R"({"type": "QUESTION"})", R"({"status": 1})", -1, 0, false},
       }) {
    // Passing the point changes the world for good, so each row needs a new one to see its box
    // before the victory.
    World fresh(clock, random, config, strings);
    BaseStagePoint& owner = *fresh.get<Stages>().getPointById("M01P01");
    const Value element = parseJson(c.element).value;
    const auto box = createPointBox(element, owner);
    box->sync(parseJson(c.data).value);
    EXPECT_EQ(static_cast<int>(*box->getBoxState()), c.locked) << c.element << c.data;
    owner.sync(Value::map({{"isPass", true}}));
    EXPECT_EQ(static_cast<int>(*box->getBoxState()), c.passed) << c.element << c.data;
    EXPECT_EQ(box->hasRedPoint(), c.redPoint) << c.element << c.data;
  }
  const Value trap = Value::map({{"type", "BOX_TRAP"}});
  TrapPointBox early(trap, point("M01P01"));
  for (const bool told : {true, false}) early.sync(Value::map({{"hasObtainEarly", told}}));
  EXPECT_TRUE(early.getHasObtainEarly()) << "once for good";
  // An unknown type gives no box instead of an error, so callers have to expect null.
  EXPECT_EQ(createPointBox(Value::map({{"type", "BALLOON"}}), point("M01P01")), nullptr);
}

TEST_F(StagesTest, WanderingBoxesKeepTheirPlaceInTheList) {
  BaseStagePoint& host = point("M01P02");
  // The key is the place in the list, whatever the order in the JSON: "1" comes first here but
  // fills the second place. A place without a box stays as null, so the others do not move up.
  host.sync(parseJson(R"({"runBoxes": {"1": {"initialPoint": "M01P04"}, "0": {"initialPoint": "M01P01"}}})").value);
  ASSERT_EQ(host.getRunBoxList().size(), 2u);
  // The first point has no box that could wander to another point.
  EXPECT_EQ(host.getRunBoxList()[0], nullptr);
  // A change may hold only some fields. The initial point from the first sync must survive it.
  host.sync(parseJson(R"({"runBoxes": {"1": {"inPoint": false}}})").value);
  EXPECT_FALSE(host.getRunBoxList()[1]->getInPoint());
  EXPECT_EQ(host.getRunBoxList()[1]->getInitialPoint(), "M01P04");
}

}  // namespace
}  // namespace qel
