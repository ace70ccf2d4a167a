// The techs of the Seat War, which players know as inventions: their view, and what they do for the heroes.
#include <gtest/gtest.h>

#include "campwar/CampWarPlayer.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "protocol/campwar.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "support/HasRedPoint.h"

namespace qel {
namespace {

// Tries out techs through their view and through direct requests, and follows their effect into
// hero attributes, the server's armies and the earnings of seats. The constructor hands out both
// currencies, enters the hall and opens the tech view, so a test begins there with a base of level
// 0. Where a test needs a state that play would reach only slowly, it edits the server's records;
// the client sees this only after requestHall(), and some views redraw only on an event.
struct SeatInventions : ::testing::Test {
  SeatInventions() : player(seatedPlayer().withItem("IR_PlayerTech", 1000).withItem("IR_GroupTech", 660)) {
    enterCampWar(player);
    player.tap("tools.tech_btn").run(2);
  }
  double strength(std::string_view environment) {
    return player.client().world().get<HeroList>().getHeroById("H002")->getAttr("ATK", environment);
  }
  TestClient player;
  const CampWarGame& game = player.client().get<CampWarSystem>().getCurrentCampWarGame();
};

TEST_F(SeatInventions, OwnTechsRaiseAttributesInThisModeAlone) {
  player.tap("line1.tech1").run(1);
  EXPECT_TRUE(player.shows("main.lock_panel")) << "its line needs the first level of the base";
  EXPECT_FALSE(player.shows("main.button_levelup"));
  player.tap("main.button_close").run(1);
  player.tap("main.base_tech.icon_bg").run(1);
  EXPECT_EQ(player.text("main.next.title"), "Level 7:");
  player.savePictureIfWanted("seat-war-box.png");
  player.tap("main.button_levelup").run(1);
  EXPECT_EQ(player.text("main.normal_icon.img_level.level_info"), "1/7");
  player.tap("main.button_close").run(1);

  // Measured after the base got its level, so that the comparison below contains nothing but the
  // tech.
  const double here = strength(GameEnvType::kCampWar), elsewhere = strength(GameEnvType::kNormal);
  player.tap("line1.tech1").run(1);
  // The tech still has level 0: the first box tells what level 1 will give, and the other one what
  // its highest level, 5, gives.
  EXPECT_EQ(player.text("main.now.content"), "Attack +1%.");
  EXPECT_EQ(player.text("main.next.content"), "Attack +5%.");
  player.tap("main.button_levelup").run(1);
  player.savePictureIfWanted("seat-war-elbows.png");
  EXPECT_EQ(game.getPlayerTech().getLevel("GBT_P_Elbows"), 1);
  EXPECT_EQ(player.client().world().get<Bag>().count("IR_PlayerTech"), 960)
      << "the base has cost the welcome gift, this tech 40";
  EXPECT_NEAR(strength(GameEnvType::kCampWar) / here, 1.01, 0.005);
  EXPECT_EQ(strength(GameEnvType::kNormal), elsewhere);
}

TEST_F(SeatInventions, PlayersSupportTheTechsOfTheirCamp) {
  player.tap("tabs.tab_ours").run(1);
  player.savePictureIfWanted("seat-war-ours.png");
  player.tap("week1.tech1").run(1);
  EXPECT_EQ(player.text("main.button_levelup.cost.amount"), "600")
      << "neighbours made the first level, and the next takes no more";
  // Each tap takes 100 off the gift.
  player.tap("main.slider_panel.minusbtn").tap("main.slider_panel.minusbtn").run(0.5);
  EXPECT_EQ(player.text("main.button_levelup.cost.amount"), "400");
  // Stands for a gift by somebody else: the view redraws, and must keep the chosen 400 instead of
  // going back to the most that is possible.
  player.client().world().dispatch(EVT_CAMPWAR_TECH_LEVEL_UP);
  EXPECT_EQ(player.text("main.button_levelup.cost.amount"), "400") << "what others give doesn't make this gift larger";
  player.savePictureIfWanted("seat-war-bunting.png");
  player.tap("main.button_levelup").run(1);
  EXPECT_EQ(game.getPlayerTech().getExp("GBT_G1_1"), 400);
  EXPECT_EQ(player.text("main.progress.exp"), "400/600");
  // The level needs 600 and has 400, so this gift is only 200 and leaves nothing over for the next
  // level. Of the 660 at the start 60 remain, which is why the third tap sends nothing.
  player.tap("main.button_levelup").run(1);
  EXPECT_EQ(game.getPlayerTech().getLevel("GBT_G1_1"), 2);
  EXPECT_EQ(player.text("main.progress.exp"), "0/800");
  player.tap("main.button_levelup").run(1);
  EXPECT_EQ(player.sent(protocol::campwar::kCampTechLevelUp).size(), 2u) << "a gift has at least 100";
  EXPECT_EQ(player.client().world().get<Bag>().count("IR_GroupTech"), 60);
  player.tap("main.button_close").run(1);
  EXPECT_FALSE(hasRedPoint(player.hand().require("tabs.tab_ours"))) << "60 are too few for a gift";
  player.tap("week2.tech1").run(1);
  EXPECT_EQ(player.text("main.lock_panel.text"), "Opens in week 2");
}

/// Techs also help armies that are on a seat already.
TEST_F(SeatInventions, TechsHelpExistingArmiesAtOnce) {
  auto& system = player.client().get<CampWarSystem>();
  // Reads the fighter that the server has stored for the first army, because fights use that and
  // not what the client shows.
  const auto attack = [this] {
    const Value& army = player.server().secret("seatTeam." + player.client().roleId() + ":1");
    return army["data"]["waves"].at(0)["formation"].at(0)["fighter"]["atk"].number();
  };
  system.requestBaseTechUnlock("GBMap6_6_Base_1");
  player.run(1);
  double before = attack();
  ASSERT_GT(before, 0);
  system.requestPlayerTechLevelUp("GBT_P_Elbows");
  player.run(1);
  EXPECT_GT(attack(), before);
  // Measured again, so that the camp's tech has to add something of its own to what the player's
  // tech gave.
  before = attack();
  system.requestCampTechLevelUp("GBT_G1_1", 600);
  player.run(1);
  ASSERT_EQ(game.getPlayerTech().getLevel("GBT_G1_1"), 2);
  EXPECT_GT(attack(), before);
}

TEST_F(SeatInventions, SeatsShowTheirEarningsWithTheBonusOfTechs) {
  player.tap("btn_back").run(2);
  const auto shownEarnings = [this] {
    const std::string words = player.text("seat.pays");
    // The number is the last word of the text, and stoi skips the space before it.
    return std::stoi(words.substr(words.rfind(' ')));
  };
  const int before = shownEarnings();
  player.server().secret("seatMember." + player.client().roleId()).set("techs", Value::map({{"GBT_P_Pockets", 5}}));
  player.client().get<CampWarSystem>().requestHall();
  player.run(1);
  // Three levels of this tech give a factor of 1.3, and five give 1.5.
  EXPECT_EQ(shownEarnings(), before * 3 / 2);
}

TEST_F(SeatInventions, AFinishedTechIsNotRecommended) {
  player.tap("tabs.tab_ours").run(1);
  const int highest = game.getPlayerTech().getMaxLevel("GBT_G1_1");
  // One level below the highest the mark must still show, otherwise a view that never shows it
  // would pass too.
  for (const int level : {highest - 1, highest}) {
    Value& camp = player.server().secret("seatCamp.2");
    camp.set("recommended", "GBT_G1_1");
    camp.set("techs", Value::map({{"GBT_G1_1", Value::map({{"level", level}, {"exp", 0}})}}));
    player.client().get<CampWarSystem>().requestHall();
    player.run(1);
    player.client().world().dispatch(EVT_CAMPWAR_TECH_LEVEL_UP);
    EXPECT_EQ(player.shows("week1.tech1.recommended"), level < highest);
  }
}

TEST_F(SeatInventions, TechsLastUntilTheShownEndOfTheSeason) {
  player.tap("btn_base").run(1);
  const std::int64_t end = game.getSeasonEnd();
  EXPECT_EQ(player.text("until"),
            "Box, goods and inventions last until the season ends, " + TimeUtil::localDate(dates::kDay, end));
  // Goes to a given moment by advancing the clock by the difference, so the times must be passed
  // in ascending order. The request afterwards fetches the member as the server sees it then.
  const auto levelAt = [&](std::int64_t time) {
    player.clock().advance(static_cast<double>(time - player.client().world().get<TimeUtil>().now()));
    player.run(1);
    player.client().get<CampWarSystem>().requestHall();
    player.run(1);
    return game.getMember().base;
  };
  EXPECT_EQ(levelAt(end - 60), 1);
  EXPECT_EQ(levelAt(end + 60), 0);
}

TEST_F(SeatInventions, OnlyTheHolderOfTheHighestTitleRecommendsATech) {
  player.tap("tabs.tab_ours").run(1);
  for (const bool marshal : {true, false}) {
    const Value titles = marshal ? Value::list({player.client().roleId()}) : Value::list();
    player.server().secret("seatCamp.2").set("titles", titles);
    player.client().get<CampWarSystem>().requestHall();
    player.run(1);
    player.client().world().dispatch(EVT_CAMPWAR_PHASE_CHANGE);
    EXPECT_EQ(player.shows("selectImg"), marshal);
    EXPECT_EQ(player.shows("main.marshalBg"), marshal);
    // Begins to choose while the player still has the title. The next round takes the title away,
    // and the marks for choosing must disappear with it.
    if (marshal) player.tap("selectImg").run(0.5);
  }
  EXPECT_FALSE(player.shows("tech1.select")) << "nobody asks him any more";
}

}  // namespace
}  // namespace qel
