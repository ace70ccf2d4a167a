// Letters to the whole camp: those of the camp itself, and those of players with a title.
#include <gtest/gtest.h>

#include "campwar/CampWarPlayer.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "protocol/campwar.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"

namespace qel {
namespace {

using namespace protocol::campwar;

// Follows letters and notices between players, their camp and the server, mostly through the
// views, and counts letters in the mailbox on the server. The long first test needs its order: a
// title comes only with a new week, and only then can the player write notices, send letters and
// recommend techs. The shorter tests cover the date of the notice, the hour at which the camp
// stops writing, and a second client on the same server.
TEST(SeatLetters, TheCampAndItsTitleHolderWriteLetters) {
  TestClient player(seatedPlayer());
  enterCampWar(player);
  EXPECT_EQ(campLetters(player), 1) << "from the camp: where it wants to sit";
  const CampWarGame& game = player.client().get<CampWarSystem>().getCurrentCampWarGame();
  EXPECT_FALSE(player.shows("help.btn_letter")) << "players without a title can't write to the camp";
  player.tap("seat.btn_march").run(1);
  // The players with the most honour of last week get titles.
  player.clock().advance(7 * 24 * 3600);
  player.tap("btn_back").run(2);
  // This goes on for another 36 hours. It was Tuesday a week ago, so the hall isn't on its closed
  // Monday now.
  enterCampWar(player);
  EXPECT_TRUE(player.shows("getRewardView")) << "what the camp found last week has waited";
  player.client().scene().popups().closeAllPopups();
  player.run(1);
  ASSERT_EQ(game.getCampTitle().getTitleByRidAndGroupId(player.player().roleId()), "GBC_Title1");
  player.tap("tools.btn_notice").run(1).tap("write").run(1).tap("words").type("Aisles first").tap("sure_btn").run(1);
  EXPECT_TRUE(player.shows("Aisles first")) << "the camp's new notice";
  player.tap("write").run(1).tap("words").type("!");
  // Changes the notice directly on the server, so that the player's open window knows nothing of
  // it. The different times make each one a new notice.
  const auto writeOther = [&player](const char* words, int time) {
    player.server().secret("seatCamp.2").set("notice", Value::map({{"notice", words}, {"createTime", time}}));
  };
  writeOther("Cushions first", 1);
  player.tap("sure_btn").run(1);
  EXPECT_TRUE(player.shows("Cushions first")) << "somebody wrote meanwhile";
  // This replaces the notice that the player is just reading, so even the button for writing over
  // it must not go through blindly: the player is shown the newest state once more.
  writeOther("", 2);
  player.tap("Write over").run(1);
  EXPECT_TRUE(player.shows("Then the best seat.")) << "and took it down again: the house's own notice is back";
  player.savePictureIfWanted("seat-notices.png");
  player.tap("Back").run(1);
  EXPECT_EQ(player.text("words"), "Aisles first!") << "what the player has written isn't lost";
  player.tap("words").type(" And cushions").tap("sure_btn").run(1);
  EXPECT_TRUE(player.shows("Aisles first! And cushions")) << "the player has read the other notice";
  player.client().scene().popups().closeAllPopups();
  player.run(1);
  // Counted only now, so that the difference further down is exactly the letter sent from here.
  const int before = campLetters(player);
  EXPECT_EQ(campLetters(player, "tester"), 0) << "nobody signs what somebody else has written";
  player.tap("help.btn_letter").run(1);
  player.tap("main.tools.mapbtn").run(1);
  player.savePictureIfWanted("seat-map.png");
  EXPECT_EQ(player.text("main.grideNode.cell3003.pays"), "30") << "Glass an hour";
  player.tap("main.grideNode.cell3003").run(1);
  player.savePictureIfWanted("seat-letter.png");
  player.tap("main.sendbtn").run(2);
  ASSERT_EQ(player.sent(kSendGroupBattleMail).size(), 1u);
  EXPECT_EQ(player.sent(kSendGroupBattleMail).front()["xy"].integer(), 3003);
  // The neighbours' moves decide who owns this seat by now, so both outcomes are valid. Seats to
  // defend are listed by key, 3003, while the target is a place.
  const int seat = game.getHall().placeOf(3003);
  if (game.getMapGrid(seat).campId == game.getMyCampId())
    EXPECT_EQ(game.getCampTitle().getDefendPoss(), std::vector<int>{3003})
        << "the camp holds the seat and is asked to defend it";
  else
    EXPECT_EQ(game.getTarget(), seat);
  EXPECT_EQ(player.client().get<CampWarSystem>().getHaveMailCount(), 4);
  EXPECT_EQ(campLetters(player), before + 1);
  EXPECT_EQ(campLetters(player, "tester"), 1);

  player.tap("tools.tech_btn").run(2);
  EXPECT_EQ(player.text("main.marshalBg.name"), "House Manager");
  EXPECT_EQ(player.text("main.marshalBg.propertyLab"), "Your armies hit 3% harder.");
  player.tap("tabs.tab_ours").run(1);
  // The first tap begins the choice, the tap on a tech makes it, and the second tap on the same
  // button sends it.
  player.tap("selectImg").run(0.5);
  player.savePictureIfWanted("seat-recommend.png");
  player.tap("week2.tech3.select").run(0.5);
  player.tap("selectImg").run(1);
  EXPECT_EQ(game.getRecommended(), "GBT_G2_3") << "the recommended tech";
  EXPECT_TRUE(player.shows("week2.tech3.recommended"));
  // Begins and ends a choice without picking a tech, so the number of requests must stay at one.
  player.tap("selectImg").tap("selectImg").run(1);
  EXPECT_EQ(player.sent(kRecommendTech).size(), 1u) << "nothing was chosen";
}

TEST(SeatLetters, TheDefaultNoticeHasTodaysDate) {
  TestClient player(seatedPlayer());
  enterCampWar(player);
  player.tap("tools.btn_notice").run(1);
  EXPECT_EQ(player.text("time"), TimeUtil::localDate(dates::kDate, player.client().world().get<TimeUtil>().now()));
}

/// The camp's letter promises that two neighbours march along, and on Mondays nobody marches.
TEST(SeatLetters, TheCampSendsNoLetterInTheLastNightOfTheWeek) {
  for (const bool night : {false, true}) {
    // A new server for each round, so that a letter from the first can't be counted in the second.
    TestClient player(seatedPlayer());
    const auto& time = player.server().world().get<TimeUtil>();
    const std::int64_t monday = time.weekBegins(time.now()) + 7 * TimeUtil::kDaySeconds;
    // Goes to two or twelve hours before the next week begins. The hall is opened by its link
    // here, because enterCampWar() would move the clock on by 36 hours.
    player.clock().advance(static_cast<double>(monday - time.now()) - 3600 * (night ? 2 : 12));
    player.run(1);
    ASSERT_TRUE(player.client().get<CampWarSystem>().openLink("view://campWarSingleMainView&viewType=push"));
    player.run(3);
    EXPECT_EQ(campLetters(player), night ? 0 : 1);
  }
}

TEST(SeatLetters, OtherPlayersSeeMarchingArmies) {
  TestClient player(seatedPlayer());
  enterCampWar(player);
  // Another account on the same server, in another camp. It opens the hall before the army leaves,
  // so it has to learn of the march while it watches.
  TestClient rival(seatedPlayer().with("player.groupId", "Group_3"), {.account = "rival", .sharesServerOf = &player});
  ASSERT_TRUE(rival.client().get<CampWarSystem>().openLink("view://campWarSingleMainView&viewType=push"));
  rival.run(3);
  player.tap("seat.btn_march").run(2);
  rival.run(1);
  ASSERT_TRUE(player.client().get<CampWarSystem>().getCurrentCampWarGame().getTeams().front().onTheWay());
  const CampWarGame& seen = rival.client().get<CampWarSystem>().getCurrentCampWarGame();
  ASSERT_TRUE(seen.isOpen());
  EXPECT_TRUE(seen.getMarches().contains(player.player().roleId() + ":1"));
}

}  // namespace
}  // namespace qel
