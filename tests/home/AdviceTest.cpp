/*
 * Checks the advice on how to grow stronger: which ways are recommended, how they are worded and
 * where they lead. The tests build players at a certain point of the game, ask the model directly
 * or open the screens that show its advice, then change the player's data and look again. After
 * such a change time has to run before the new advice is read. A shared player with a nearly empty
 * purse serves the tests about levels and equipment.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/widgets/Label.h"
#include "protocol/develop.h"
#include "protocol/tower.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/equip/api.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/strong/api.h"
#include "qel/gameplay/strong/model/GrowthWays.h"
#include "support/Tables.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

// Joins the ids with a space after each, so that tests can search one string. A search also finds
// longer ids that contain the wanted one.
std::string recommended(TestClient& client) {
  std::string ids;
  for (const BeStrongItem& item : client.client().get<StrongSystem>().getShowRecommendItems())
    ids += item.getId() + " ";
  return ids;
}

// The same client is asked three times: with empty stocks, with enough material, and after the
// tower. Each advice must come or go with its condition alone.
TEST(Advice, RecommendsOnlyWhatThePlayerCanDo) {
  TestClient client{newPlayer().with("player.level", 60).with("player.develop.artifacts.Artifact_1.stage", 1)};
  EXPECT_EQ(recommended(client).find("List_Rec_Artifact"), std::string::npos) << "the material is missing";
  EXPECT_EQ(recommended(client).find("List_Rec_Bag"), std::string::npos) << "nothing to open";
  EXPECT_NE(recommended(client).find("List_Rec_Tower"), std::string::npos) << "the tower can be played today";
  client.player().set("player.bag.IR_ArtiUp.count", 5000);
  client.player().set("player.bag.IR_Gold.count", 900000);
  client.player().set("player.bag.IM_BoxSnippetR.count", 1);
  client.run(1);
  EXPECT_NE(recommended(client).find("List_Rec_Artifact"), std::string::npos);
  EXPECT_NE(recommended(client).find("List_Rec_Bag"), std::string::npos);
  // Opening the tower starts a run there, and going home leaves it open. Only the status set below
  // ends it.
  client.open("InfiniteTowerView").run(2).open("homeView").run(1);
  EXPECT_NE(recommended(client).find("List_Rec_Tower"), std::string::npos) << "the run in the tower is still open";
  client.player().set("player.tower.gameInfo.status", protocol::tower::kAllBeaten);
  client.run(1);
  EXPECT_EQ(recommended(client).find("List_Rec_Tower"), std::string::npos) << "all heroes are beaten";
}

TEST(Advice, ShowsTextsWithMarkup) {
  constexpr const char* kRich = "<font color='#ffb43e'>Tea</font> <b>first</b>";
  // Declared before the client, so the changed records are in place when it starts and are
  // released after it is gone.
  const ChangedFields preview("GodGuide", "GodGuide_1", "PreView", kRich),
      rich("GodGuide", "GodGuide_1", "Text", kRich), plain("GodGuide", "GodGuide_2", "PreView", "<b>One</b> & two");
  TestClient client;
  client.open("GodGuideWebView").run(1);
  EXPECT_TRUE(client.shows("Tea first"));
  EXPECT_TRUE(client.shows("<b>One</b> & two")) << "without a font tag the text is shown as it is";
  client.tap("Tea First, Then Paint").run(1);
  EXPECT_EQ(client.text("reading.texts.body"), "Tea first");
}

/// When one material is missing and costs few Prisms, the advice still names the better quality and leads to the
/// equipment.
TEST(Advice, NamesAnEquipmentQualityThatCostsFewPrisms) {
  // Gives the gain that is promised for better equipment, or 0 when the list doesn't name
  // equipment at all. Two heroes with four pieces each, all at level 10, differ only by the Prisms
  // in the bag.
  const auto gain = [](int prisms) {
    NewPlayer player = newPlayer().with("player.level", 20).withItem("IR_Gold", 900'000).withItem("IR_Diamond", prisms);
    player.with(wonUpTo("M02P08"));
    for (const char* hero : {"H002", "H014"})
      for (int piece = 1; piece <= 4; ++piece)
        player.with(
            protocol::develop::heroPath(hero, "equips." + std::string(hero) + "_E" + std::to_string(piece) + ".level"),
            10);
    TestClient client{player};
    const auto ways = growthWays(client.player().world(), TeamType::kMain, GameEnvType::kNormal);
    // Searches by the kind of each way and takes the first match.
    const auto costume = std::ranges::find(ways, GrowthWay::Kind::Equip, &GrowthWay::kind);
    return costume == ways.end() ? 0 : costume->gain;
  };
  EXPECT_EQ(gain(0), 0) << "there are no patterns in the bag";
  EXPECT_GT(gain(100), 50);
}

/// A player who has reached 5-4 on the first evening and spent everything on the team. The next qualities of heroes and
/// equipment need level 20.
NewPlayer inChapterFive() {
  // Stages up to the fourth of the fifth map are won with three stars, while the player's level
  // stays two short of 20.
  NewPlayer player = newPlayer().with("player.level", 18).with(wonUpTo("M05P04", 3));
  Value six = Value::map();
  for (const auto& [hero, rarity] :
       {std::pair{"H008", "SR"}, {"H009", "SSR"}, {"H012", "SR"}, {"H014", "R"}, {"H015", "SR"}, {"H019", "R"}}) {
    // The key comes from the size before the hero is added, so the six heroes get the places "1"
    // to "6".
    six.set(std::to_string(six.size() + 1), hero);
    Value costume = Value::map();
    for (const char* piece : {"1", "2", "3", "4"})
      costume.set(
          std::string(hero) + "_E" + piece,
          Value::map({{"level", 20}, {"quality", 21}, {"qualityId", std::string(rarity) + "_" + piece + "_21"}}));
    player.with(protocol::develop::heroPath(hero),
                Value::map({{"level", 18}, {"quality", 21}, {"star", 1}, {"equips", costume}}));
  }
  // The team is a list with one wave. The small stocks that follow leave hardly anything to buy.
  return player.with("player.teams.MAIN.waves", Value::list({six}))
      .withItem("IR_Gold", 698)
      .withItem("IR_Diamond", 42)
      .withItem("IM_QualityUp", 112)
      .withItem("IR_SkillPoint", 40);
}

TEST(Advice, NamesTheLevelThatTheNextQualityNeeds) {
  // One hero has a higher quality than the others, and his next one needs level 24.
  TestClient client{inChapterFive().with(protocol::develop::heroPath("H019", "quality"), 22)};
  client.open(kNewStageLoseView, {.hp = 1, .hpTotal = 2, .pointId = "M05P05"}).run(2).savePictureIfWanted("lost.png");
  client.tap("Reach level 20").wait(kStageSuperWipeView.name);
  // The tap has led to a popup, which must be gone before the map is opened.
  client.client().scene().popups().closeAllPopups();
  client.open(kStageView, {.mapId = "M05"}).run(3).savePictureIfWanted("map.png");
  EXPECT_EQ(client.text("btn_grow.what"), "Reach level 20");

  // With the level reached, the hindrance is no longer the level but the price, and the same
  // button must say so.
  client.player().set("player.level", 20);
  EXPECT_EQ(client.run(1).text("btn_grow.what"), "Earn more") << "Sequins are missing now";
}

/// The first piece of this hero can't be raised before level 20, so another one must be chosen.
TEST(Advice, OpensTheEquipmentThatCanBeImproved) {
  // Pieces 2 to 4 drop to quality 20 and level 15, while piece 1 keeps quality 21. So piece 2 is
  // the first that can be improved now.
  NewPlayer player = inChapterFive().withItem("IR_Gold", 4'418).withItem("IR_Diamond", 148);
  for (const std::string piece : {"2", "3", "4"}) {
    const std::string path = protocol::develop::heroPath("H019", "equips.H019_E" + piece + ".");
    player.with(path + "level", 15).with(path + "quality", 20).with(path + "qualityId", "R_" + piece + "_20");
  }
  TestClient client{player};
  client.open(kStrongView).run(2).tap("A Finer Cut").wait(kEquipView.name).run(1).savePictureIfWanted("piece.png");
  EXPECT_EQ(client.text("card.name"), "Mustard Coat");
  client.tap("Buy the rest and cut").tap("Yes").run(1);
  // Reading the second piece's quality proves that the card showed that piece and that the
  // purchase went through.
  EXPECT_EQ(client.player().at(protocol::develop::heroPath("H019", "equips.H019_E2.quality")).integer(), 21);

  // The fourth piece is now one level behind the second and third. A new client is needed, as the
  // first one was built from the earlier data.
  TestClient levelling{player.with(protocol::develop::heroPath("H019", "equips.H019_E4.level"), 14)};
  EXPECT_EQ(levelling.open(kEquipView, {.id = "H019"}).run(1).text("card.type"), "Shoes")
      << "raising levels costs no Prisms";
}

/// Some ways in the list lead nowhere, such as "More Stamps", and must not be offered.
TEST(Advice, OffersOnlyWaysThatLeadSomewhere) {
  TestClient client{newPlayer().with("player.level", 30)};
  client.open(kStrongDetailView, {.selectTab = 1}).run(1);
  std::set<std::string> offered, seen;
  // Kept in a variable so that the list outlives the loop over its items.
  std::vector<BeStrong> ways = client.client().get<StrongSystem>().getShowDefaultItems();
  // A way without a link leads nowhere, so it isn't expected on the pages.
  for (const BeStrongItem& way : ways.front().getItems())
    if (!way.getLink().empty()) offered.insert(way.getName());
  // Each page is read before it is turned. Names that come up again do no harm, since a set keeps
  // them once.
  for (int page = 0; page < 5; ++page) {
    EXPECT_FALSE(client.shows("More Stamps")) << page;
    for (const auto& way : client.hand().require("scenery.ways").children())
      seen.insert(way->child<Label>("name").text());
    client.tap("scenery.btn_more").run(1);
  }
  // Equal sets check both directions: no way with a link is left out, and none without one is
  // shown.
  EXPECT_EQ(seen, offered) << "each of the others is on one of the pages";
}

/// What is scrolled away at the height of the title must not push it together.
TEST(Advice, KeepsItsTitleWhileItIsRead) {
  TestClient client{newPlayer().with("player.level", 30)};
  client.open("GodGuideWebView").run(2);
  // Measured before scrolling and compared exactly, so even a slight squeeze of the title fails.
  const float width = client.hand().require("title").size().width;
  client.drag("list", {0, 300}).run(2);
  EXPECT_EQ(client.hand().require("title").size().width, width);
}

}  // namespace
}  // namespace qel
