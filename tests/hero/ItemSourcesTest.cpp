/*
 * Checks where the game says an item can be found. Some tests call `itemSources` directly for
 * simulated players and compare the names, locks and number of sources. `LinkTargets` follows the
 * links of those sources back into the config tables, so that a link to a screen without the item
 * fails. The other tests open the source view or the item tips in a `TestClient`, tap, let time
 * run and read the texts. Time passes for the views through calls such as `run`, so a text is read
 * after the run that lets it appear.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "common/Json.h"
#include "config/ConfigReader.h"
#include "hero/HeroPages.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/reward/model/ItemSources.h"
#include "support/CheckLayout.h"
#include "support/NotEmpty.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::develop;

TEST(ItemSources, NameTheLatestOpenPointsAndThenTheNextLockedOne) {
  // Each call builds its own client, so no case sees the state of another. The result has one line
  // for each source in the order of the list. A source counts as locked when its `locked` text
  // isn't empty.
  const auto sources = [](const NewPlayer& player, const char* item) {
    TestClient client(player);
    std::string all;
    for (const ItemSource& source : itemSources(client.client().world(), item))
      all += source.name + (source.locked.empty() ? "\n" : " (locked)\n");
    return all;
  };
  // Points come with the latest first: 3-1, then 2-8, then 2-7. The next case shows that a locked
  // point goes to the end, after the shops and the casting.
  EXPECT_EQ(sources(experienced(), "IM_CocoaExp"),
            "Buy some\nThe Play 3-1 Night Shift\nThe Play 2-8 Ostrin's Parade\nThe Play 2-7 Hat Shop Roof\n");
  EXPECT_EQ(sources(experienced(), "IM_FH002"),
            "Gala 1-1 Wash Day\nShop: Market\nShop: Hatbox\nCasting\nGala 5-1 Stiff Collars (locked)\n");
  EXPECT_EQ(sources(newPlayer(), "IM_QS201"), "The Play 1-2 Wash Day (locked)\n");
  EXPECT_EQ(sources(newPlayer().with(wonUpTo("M01P08")), "IM_FH002"),
            "Casting\nGala 1-1 Wash Day (locked)\nShop: Market (locked)\nShop: Hatbox (locked)\n");
  // The argument decides which goods lie in place 9 of Shop1, while Shop3 has the same goods in
  // both cases. So only the Market line may change: with Shop1_9 it moves behind the Hatbox and
  // says that the item isn't there at the moment.
  const auto markets = [](const char* ninth) {
    return experienced().with("player.shops.Shop1.goods.9.id", ninth).with("player.shops.Shop3.goods.3.id", "Shop3_3");
  };
  EXPECT_EQ(sources(markets("Shop1_9a"), "IM_Refine"), "Shop: Market\nShop: Hatbox\n");
  EXPECT_EQ(sources(markets("Shop1_9"), "IM_Refine"), "Shop: Hatbox\nShop: Market, but not right now\n");
  EXPECT_EQ(sources(experienced(), "IR_Stone"), "School Day\n");
  EXPECT_EQ(sources(experienced(), "IM_FSoul1001"), "Shop: Arena\nShop: Moths (locked)\n");
  EXPECT_EQ(sources(experienced(), "IM_Potential"), "Moth Map\n");
  // At level 60 a second source joins the list. In the case before, it is left out altogether and
  // not shown as locked.
  EXPECT_EQ(sources(experienced().with("player.level", 60), "IM_Potential"), "Moth Map\nOdd Stones\n");
  EXPECT_EQ(sources(experienced(), "IR_ArtiUp"), "Hatbox Tower\n");
  for (const char* costume : {"IM_H002_E1", "IM_FH002_E1"})
    EXPECT_EQ(sources(experienced(), costume), "Shop: Costumes\nCostume casting\n");
  EXPECT_EQ(sources(experienced(), "IR_Diamond"), "Gala 1-1 Wash Day\nQuests\nArena\nTill\n");
}

/// Checks in the tables whether the screen to which a link leads really gives an item.
class LinkTargets {
 public:
  explicit LinkTargets(ConfigReader& config) : _config(config) {}

  // The link must be one that `Route::fromLink` can read, because the result is used at once. The
  // item is taken by value since equipment is replaced by its pieces, and all later checks look
  // for those. A point or shop named in the link decides alone. Only links without them are judged
  // by their view.
  bool gives(const std::string& link, std::string item) {
    // Equipment is made from its pieces.
    if (const Value& row = _config.getRecordById("Item", item); row["SubType"].view() == "EQUIP")
      item = "IM_F" + row["TargetId"]["equip"].text();
    const Route route = *Route::fromLink(link);
    const Value& asked = route.payload.link();
    if (const std::string point = asked["pointId"].text(); !point.empty()) return hasRowWith("StagePoint", item, point);
    // The quotes make the shop's id match as a whole. Without them Shop1 would also be found in a
    // row that only mentions Shop1_9.
    if (const std::string shop = asked["shopId"].text(); !shop.empty())
      return hasRowWith("ShopGoods", item, '"' + shop + '"');
    const std::string kind = _config.getRecordById("Item", item)["SubType"].text();
    // Pools draw equipment pieces by their kind.
    if (route.view == kRecruitEquipView.name && asked["tabType"].isNull())
      return kind == "EQUIP_PIECE" || hasRowWith("DrawPool", item, R"("Type":"EQUIP")");
    // Many recruits also open boxes.
    if (route.view == kRecruitHeroView.name)
      return kind == "HERO_F" || hasRowWith("DrawPool", item, R"("Type":"DIAMOND")") ||
             hasRowWith("ConfigValue", item, "DrawCard_BoxReward");
    // A view may stand here more than once, and one matching row in one of its tables is enough.
    // Rows of ConfigValue have to contain a certain name as well, because finding the item under
    // some other setting would prove nothing. If no entry fits, the check after the loop decides.
    for (const auto& [view, table, also] : {std::tuple{"stageView", "StagePoint", ""},
                                            {"SpStageMainView", "StageSpPoint", ""},
                                            {"mythMapView", "MythMapElement", ""},
                                            {"mythMapView", "MythDPReward", ""},
                                            {"ClubView", "ClubDonation", ""},
                                            {"RTPvpEntranceView", "ConfigValue", "RTPK_Reward"},
                                            {"RuxFightMainView", "ConfigValue", "RUX_Reward"},
                                            {"campWarSingleMainView", "GBCPoint", ""},
                                            {"ActivityMainView", "Activity", ""},
                                            {"InfiniteTowerView", "InfinitiTowerStage", ""},
                                            {"InfiniteTowerView", "ConfigValue", "Tower_FloorPay"},
                                            {"MonthSignInView", "MonthSignStep", ""},
                                            {"TaskView", "Task", ""},
                                            {"ArenaEntranceView", "ConfigValue", "Arena_ScoreReward"},
                                            {"rechargeMainView", "PayShop", ""}})
      if (route.view == view && hasRowWith(table, item, also)) return true;
    // Offers are for one item, and this view always gives IM_Potential.
    return route.viewType == "popup" ? asked["itemId"].isNull() || asked["itemId"].view() == item
                                     : item == "IM_Potential";
  }

 private:
  /// Whether a row of the table contains the item, or a reward with the item, and also the text `also`.
  bool hasRowWith(const std::string& table, const std::string& item, const std::string& also = {}) {
    // An item is often given through a reward, so the ids of all rewards that contain it count as
    // the item too. This goes one step deep: a reward inside another reward isn't followed.
    std::vector<std::string> meant{item};
    for (const auto& [id, row] : rows("Reward"))
      if (row.find('"' + item + '"') != std::string::npos) meant.push_back(id);
    // Both texts must be in the same row. An empty `also` is found in every row and so asks for
    // nothing more. It is searched without added quotes, which lets callers pass a piece of JSON
    // such as a key with its value. Such a piece matches only while `writeJson` puts no spaces
    // around the colon.
    return std::ranges::any_of(rows(table), [&](const auto& entry) {
      const std::string& row = entry.second;
      return row.find(also) != std::string::npos && std::ranges::any_of(meant, [&](const std::string& name) {
               return row.find('"' + name + '"') != std::string::npos;
             });
    });
  }
  // Turns a table into text when it is first asked for and keeps it, because the test searches the
  // same tables again for each link of each item. Later changes to the config would not be seen.
  const std::map<std::string, std::string>& rows(const std::string& table) {
    std::map<std::string, std::string>& rows = _rows[table];
    if (rows.empty())
      for (const std::string& id : _config.getKeysOfTable(table))
        rows[id] = writeJson(_config.getRecordById(table, id));
    return rows;
  }

  // Only a reference, so the config must outlive this object.
  ConfigReader& _config;
  // The JSON text of each row, by table and then by the row's id.
  std::map<std::string, std::map<std::string, std::string>> _rows;
};

TEST(ItemSources, ReallyGiveTheItem) {
  TestClient client(experienced().with("player.level", 60));
  World& world = client.client().world();
  LinkTargets targets(world.config());
  // Without any ids the loop would check nothing and still pass, which is why the list goes
  // through `notEmpty`. Locked sources are checked as well as open ones.
  for (const std::string& id : notEmpty(world.config().getKeysOfTable("Item"))) {
    std::vector<std::string> links;
    for (const ItemSource& source : itemSources(world, id)) links.push_back(source.link);
    // The link on the item's own card.
    if (const std::string link = world.config().row<"Item">(id)["Link"].text(); !link.empty()) links.push_back(link);
    for (const std::string& link : links) EXPECT_TRUE(targets.gives(link, id)) << id << " at " << link;
  }
  // The currency of a shop must be available elsewhere.
  for (const std::string& id : notEmpty(world.config().getKeysOfTable("ShopGoods")))
    EXPECT_FALSE(itemSources(world, world.config().row<"ShopGoods">(id)["CostType"].view()).empty()) << id;
}

TEST(ItemSources, FitOnTheScreen) {
  // Locked sources take up a line like the others, so they count here too.
  constexpr std::size_t kRoom = 6;
  TestClient client(newPlayer().with("player.level", 60).with(wonAll()));
  World& world = client.client().world();
  for (const std::string& id : notEmpty(world.config().getKeysOfTable("Item")))
    EXPECT_LE(itemSources(world, id).size(), kRoom) << id;
}

TEST(ItemSources, SayWhatUnlocksThem) {
  TestClient client(newPlayer().with(wonUpTo("M01P02")));
  // One lock depends on the player's level and two on points still to be won. With only the first
  // two points of M01 won, all three places are closed.
  for (const auto& [item, place, why] : {std::tuple{"IR_Arena", "Arena", "Reach level 11 to open Arena."},
                                         {"IM_GoldDraw", "Shop: Market", "Win The Play 2-1 to open Shop."},
                                         {"IM_FH002", "Gala 1-1 Wash Day", "Win The Play 2-8 to open Gala."}}) {
    client.open(kSourceView, {.id = item}).run(1).tap(place).run(0.5);
    EXPECT_TRUE(client.shows(why)) << testing::PrintToString(client.texts());
    EXPECT_EQ(client.viewName(), kSourceView.name) << "another place may be open";
  }
}

// The number needed is given to the source view and must still be known at the point opened from
// there. Exactly 8 items in the bag show that the sweeps neither stopped early nor went on after
// the goal, although stamina was set to 200 at the start.
TEST(ItemSources, LeadToSweepsThatEndWhenThereIsEnough) {
  TestClient client{newPlayer().with("player.level", 30).with(wonUpTo("M03P07", 3)).withItem("IR_Power", 200)};
  client.open(kSourceView, {.id = "IM_QualityUp", .needNum = 8}).run(1).tap("The Play 3-7").run(2);
  client.tap("btn_wipe_many").wait("You have all 8!");
  EXPECT_EQ(client.player().at("player.bag.IM_QualityUp.count").integer(), 8);
}

TEST(ItemTips, ShowAnAmountOnlyForWhatThePlayerCanHold) {
  for (const auto& [id, counts] :
       {std::pair{"IR_Gold", true}, {"IR_Liveness", false}, {"IR_Exp", false}, {"IR_AMExp", false}}) {
    TestClient client;
    client.open(kItemTipsView, {.code = id}).run(1);
    EXPECT_EQ(client.shows("main.held"), counts) << id;
  }
}

TEST(ItemTips, FollowStaminaThatRecovers) {
  TestClient client;
  // Sets the time stamp so that the next unit is due in the given number of seconds. One unit
  // takes 180 seconds, so for 10 seconds the stamp lies 170 seconds in the past.
  const auto hold = [&client](int count, int secondsToOneMore) {
    const std::int64_t time = client.player().world().serverMillis() - 180'000 + secondsToOneMore * 1000;
    client.player().set("player.bag.IR_Power", Value::map({{"count", count}, {"time", time}}));
  };
  hold(3, 10);
  client.open(kItemTipsView, {.code = "IR_Power"}).run(5);
  EXPECT_EQ(client.text("main.held"), "You have 3");
  EXPECT_EQ(client.run(6).text("main.held"), "You have 4");
  hold(4, 70);
  // One unit is missing, due in 70 seconds. After 5 seconds 65 are left, which is rounded up to 2
  // minutes. After 6 more it is 59, so 1 minute. The last 60 seconds pass the due time, and the
  // line about waiting must go.
  client.open(kSourceView, {.id = "IR_Power", .needNum = 5}).run(5);
  EXPECT_EQ(client.text("main.back"), "In 2 min there is enough again.");
  EXPECT_EQ(client.run(6).text("main.back"), "In 1 min there is enough again.");
  client.run(60);
  EXPECT_EQ(client.text("main.head.held"), "You have 5");
  EXPECT_FALSE(client.shows("main.back"));
}

TEST(ItemTips, LeadToWhereAnItemIsUsedAndWhereItIsSold) {
  // The level alone doesn't open the shop, since no point has been won. So the first tap has to
  // leave the player on the tips, and the second one can go on from there.
  TestClient client(newPlayer().with("player.level", 56));
  client.open(kItemTipsView, {.code = "IM_SoulCrystal"}).run(1);
  checkLayout(client, "glass.png");
  client.tap("Buy some").run(0.5);
  EXPECT_TRUE(client.shows("Win The Play 2-1 to open Shop.")) << "a locked shop says what opens it";
  EXPECT_EQ(client.viewName(), "ItemTipsView");
  client.run(3).tap("Shadows").run(2);
  EXPECT_EQ(client.viewName(), "StrengthenSoulView");
}

}  // namespace
}  // namespace qel
