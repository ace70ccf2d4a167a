/*
 * Builds one screen out of the widgets that the game's screens share and uses it as a player
 * would, by taps and changes of the player's data. The screen notes which tabs were opened, and
 * the tests compare these notes, the visible texts, colours and places with what is expected.
 * Several tests also search the layout for faults and can save a picture. The last two need no
 * client: they step a bare stage frame by frame to check the rising rows of a list and an endless
 * strip.
 */
#include <gtest/gtest.h>

#include "common/Json.h"
#include "engine/Layout.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Tab.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/ViewRegistry.h"
#include "qel/base/widgets/LoopWidget.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/base/widgets/TextFloatWidget.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/utils/Movements.h"
#include "support/HasRedPoint.h"
#include "support/LayoutFaults.h"
#include "support/TestClient.h"

namespace qel {
namespace {

constexpr View<> kShowroom{"showroom"};
// Names in this layout are looked up as paths by the code below, such as "main.goods",
// "side.title" and "side.btn_equip". Whoever renames a node has to change those paths too.
constexpr const char* kLayout = R"({"panel": "room", "at": "fill", "children": [
  {"panel": "tabs", "column": [], "left": 16, "at": "left", "shift": [0, -20], "gap": 8},
  {"card": "main", "left": 150, "right": 440, "top": 84, "bottom": 24, "column": [
    {"panel": "goods", "row": [], "gap": 12},
    {"panel": "cost", "size": [10, 10]}
  ], "gap": 20},
  {"card": "side", "width": 400, "right": 20, "top": 84, "bottom": 24, "column": [
    {"label": "title", "style": "heading"},
    {"button": "btn_equip", "text": "Common_OK", "look": "main", "width": 210}
  ]}
]})";

/// A screen with all common widgets.
class Showroom : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  // The layout comes first, because the widgets and texts after it are attached to its nodes by
  // name.
  void enterWithData() {
    addFilling(view(), buildLayout(parseJson(kLayout).value, "showroom"));
    showTopInfo(*this, "Bag", {"IR_Diamond", "IR_Gold"});
    tabs = &bindWidget<TabBtnWidget>(
        "tabs", {.btnDatas = {{"All", "bag"},
                              {"Costume", "armour", "", {}, {{"Hats"}, {"Boots"}}},
                              {"Treats", "potion", "Not yet", [this] { return news; }},
                              {"Paint", "gift", "", [this] { return news; }, {}, [] { return true; }}},
                 .onClickTab = [this](int tab) { chosen.push_back(tab); },
                 // This tab is locked, so the next one opens.
                 .selected = 3,
                 .onClickSubTab = [this](int tab, int subTab) { chosen.push_back(tab * 10 + subTab); }});
    get<IconFactory>().fill(
        child("main.goods"),
        {{.code = "IR_Gold", .amount = 12345}, {.code = "IM_Cocoa2", .amount = 3}, {.code = "IM_FH002"}});
    child("main.goods").add(get<IconFactory>().createHeroIcon({"H002", 4, 35, 5}));
    cost = &addWidget<CostWidget>(child("main"), {.id = "IR_Gold", .amount = 4200});
    addWidget<PlayerHeadWidget>(child("side"), {.id = "P002", .level = 35, .vipLevel = 3, .rid = "1_1"});
    setText("side.title", "Tarvik's Sword");
    onTap("side.btn_equip", [this] {
      addWidget<CombatChangeWidget>(view(), {.curCombat = 12000, .targetCombat = 13250});
      bindWidget<TextFloatWidget>("side").createAttrNodes({{"Attack", " +120"}, {"Health", " +900"}});
    });
  }
  TabBtnWidget* tabs = nullptr;
  // The price of 4200 is below the 5000 gold that the fixture gives the player, so it starts out
  // payable.
  CostWidget* cost = nullptr;
  // The tabs in the order they opened, counted from 1. A sub tab is noted as tab * 10 + sub tab:
  // "Boots", the second one of tab 2, gives 22.
  std::vector<int> chosen;
  // Decides whether tabs 3 and 4 have something new. Their functions read it when asked, so after
  // a change the tests call refreshRedPoints.
  bool news = false;
};

class ShowroomTest : public testing::Test {
 protected:
  // The view has to be registered before it can be opened, so this is done while the client is set
  // up.
  ShowroomTest()
      : client(newPlayer().withItem("IR_Gold", 5000).withItem("IR_Diamond", 2450),
               {.client = [](Client& client) { client.views().add<Showroom>(kShowroom, ""); }}) {
    client.open(kShowroom);
  }
  // The cast is unchecked, so this may be called only while the showroom is the top view.
  Showroom& room() { return static_cast<Showroom&>(*client.client().scene().topView()); }
  void savePicture(const char* name) { client.savePictureIfWanted(name + std::string(".png")); }
  TestClient client;
};

TEST_F(ShowroomTest, TabsOpenUnlessTheyAreLocked) {
  // "Paint" is already open, as tab 3 is locked and 4 was taken in its place, so this tap notes
  // nothing. The tap on "Treats" only shows why it is locked and leaves tab 4 selected.
  client.tap("Paint").tap("Treats");
  EXPECT_TRUE(client.shows("Not yet"));
  EXPECT_EQ(room().tabs->selected(), 4);
  client.tap("All");
  EXPECT_EQ(room().chosen, (std::vector<int>{4, 1}))
      << "the first tab from `selected` on that isn't locked was opened first";
  EXPECT_EQ(room().tabs->selected(), 1);
  for (const auto& fault : findLayoutFaults(room().view())) ADD_FAILURE() << fault;
  savePicture("showroom");
}

TEST_F(ShowroomTest, ALockedTabShowsNoRedPoint) {
  room().news = true;
  room().tabs->refreshRedPoints();
  const auto hasPoint = [this](int tab) { return hasRedPoint(room().tabs->getTab(tab)); };
  // Both tabs have news by now, but the lock on tab 3 holds its point back until setLock changes
  // that further down.
  EXPECT_FALSE(hasPoint(3));
  client.tap("All");
  EXPECT_TRUE(hasPoint(4));
  room().tabs->setLock(3, "");
  room().tabs->refreshRedPoints();
  EXPECT_TRUE(hasPoint(3));
}

TEST_F(ShowroomTest, AnUnlockedTabCanBeLockedAgain) {
  // Locks the tab at two different moments after the unlocking animation has begun. The second
  // round starts from the locked tab that the first one left.
  for (const double later : {0.3, 1.0}) {
    room().tabs->runUnLockAnim(3);
    client.run(later);
    room().tabs->setLock(3, "Not yet");
    const Node* lock = client.run(1).hand().find("lock");
    // Being found isn't enough: an animation that went on fading the lock after setLock would
    // leave it below the full opacity of 255.
    EXPECT_TRUE(lock && lock->opacity() == 255) << later;
  }
}

TEST_F(ShowroomTest, TabsCanHaveSubTabs) {
  EXPECT_FALSE(client.shows("Boots"));
  client.tap("Costume").run(0.3).tap("Boots");
  for (const auto& fault : findLayoutFaults(room().view())) ADD_FAILURE() << fault;
  savePicture("subtabs");
  client.tap("All").run(0.3).tap("Costume");
  // 4 comes from opening the screen. "Costume" gives 2 and at once its first sub tab, 21; "Boots"
  // gives 22 and "All" 1. The second tap on "Costume" gives 2 and 21 again, so the sub tab chosen
  // earlier isn't remembered.
  EXPECT_EQ(room().chosen, (std::vector<int>{4, 2, 21, 22, 1, 2, 21}));
}

TEST_F(ShowroomTest, ASecondOnTapReplacesTheFirst) {
  std::string done;
  // The text is captured by value, since the loop's variable is gone when the tap comes. If both
  // handlers stayed, the result would be "oldnew".
  for (const char* what : {"old", "new"}) room().onTap("side.btn_equip", [&done, what] { done += what; });
  client.tap("side.btn_equip");
  EXPECT_EQ(done, "new");
}

TEST_F(ShowroomTest, ARedPointShowsItsNumberUpTo99) {
  int waiting = 0;
  room().numberRedPoint("side.btn_equip", [&] { return waiting; });
  // Changes the count, has the points ask for it again and tells whether a text is on the screen.
  // The calls build on each other: 1 must take away the 77 of the call before, and 0 the "99+" of
  // 150.
  const auto shown = [&](int count, const char* text) {
    waiting = count;
    room().refreshRedPoints();
    client.run(0.1);
    return client.shows(text);
  };
  EXPECT_TRUE(shown(77, "77"));
  EXPECT_FALSE(shown(1, "77")) << "a 1 isn't written on the point";
  EXPECT_TRUE(shown(150, "99+"));
  savePicture("showroom-points");
  EXPECT_FALSE(shown(0, "99+"));
}

TEST_F(ShowroomTest, TheTopBarAndPricesFollowWhatThePlayerOwns) {
  // Thousands are set apart by a thin space, U+2009, and not by a comma or a plain space.
  EXPECT_EQ(client.text("topinfo.bars.IR_Gold"), "5\u2009000");
  const auto priceColor = [this] { return room().cost->view().child<Label>("amount").style().color; };
  const Color plain = priceColor();
  // This changes the data on the server's side only. The client learns of it with the push that
  // follows, and 300 is then less than the price of 4200.
  client.player().set("player.bag.IR_Gold.count", 300);
  client.player().push(1, Value::map());
  client.run(1);
  EXPECT_EQ(client.text("topinfo.bars.IR_Gold"), "300");
  EXPECT_NE(priceColor(), plain) << "the player can't pay the price any more";
}

TEST_F(ShowroomTest, ATitleGivesWayToWhatStandsBesideItButNotToWhatWasScrolledAway) {
  Label& title = room().view().child<Label>("topinfo.title");
  // Runs for a good second before measuring, so that the title has had time to fit itself to its
  // new surroundings.
  const auto width = [&] { return client.run(1.1), title.worldBounds().width; };
  const auto add = [this](const char* json) { addFilling(room().view(), buildLayout(parseJson(json).value, "more")); };
  title.setText("Everything that a house needs");
  const float whole = width();
  add(R"({"panel": "", "children": [{"scroll": "list", "left": 150, "width": 300, "top": 84, "bottom": 24,
      "column": [{"card": "", "size": [200, 1500]}]}]})");
  client.run(0.1);
  // The card is 1500 high, and scrolling by 400 carries it past the list's upper edge at 84 to the
  // height of the title. It's hidden there by the list, so the title must keep its whole width.
  dynamic_cast<ScrollView&>(client.hand().require("list")).scrollTo({0, 400});
  EXPECT_EQ(width(), whole);
  // This label isn't clipped by a list and stands in the title's way, so now the title has to
  // shrink.
  add(R"({"panel": "", "children": [{"label": "", "text": "Bag", "left": 300, "top": 20}]})");
  EXPECT_LT(width(), whole);
}

TEST_F(ShowroomTest, TheLayoutFollowsTheSizeOfTheWindow) {
  // The second rectangle is the usable part of the window: 44 are left free on both sides, as 44 +
  // 1298 = 1342 = 1386 - 44. The view keeps to this part, while the backdrop must reach both edges
  // of the window.
  client.client().stage().resize({1386, 640}, {44, 0, 1298, 640});
  client.run(0.2);
  EXPECT_EQ(room().view().position(), (Vec2{44, 0}));
  EXPECT_EQ(room().view().size(), (Size{1298, 640}));
  // The bars end 14 before the usable part does, at 1386 - 44 - 14 = 1328.
  EXPECT_NEAR(client.hand().require("topinfo.bars").worldBounds().right(), 1386 - 44 - 14, 1);
  const Rect backdrop = client.hand().require("backgroundBG").worldBounds();
  EXPECT_LE(backdrop.x, 0.5f);
  EXPECT_GE(backdrop.right(), 1385.5f);
  for (const auto& fault : findLayoutFaults(room().view())) ADD_FAILURE() << fault;
  savePicture("showroom-wide");
}

TEST_F(ShowroomTest, ATapOnAnIconTellsWhatTheItemIs) {
  client.tap("side.btn_equip").run(0.6);
  savePicture("showroom-change");
  // Lets the floating texts and the combat change go away before the next tap.
  client.run(4);
  client.tap("topinfo.bars.IR_Diamond").wait("ItemTipsView");
  EXPECT_TRUE(client.shows("Prisms"));
  EXPECT_TRUE(client.shows("You have 2\u2009450"));
}

/// The list was built in this frame, and its layout is computed only at the end of it.
TEST(Movements, TheRowsOfAListRiseOneAfterAnother) {
  const auto build = [](const char* json) { return buildLayout(parseJson(json).value, "test"); };
  Stage stage;
  const auto addList = [&]() -> Node& {
    Node& list = stage.root().add(build(R"({"panel": "", "size": [200, 300], "column": []})"));
    for (const char* name : {"a", "b"}) list.add(build(R"({"panel": "", "size": [90, 90]})")).setName(name);
    return list;
  };
  // Two equal lists: the first is laid out at once and never moved, so its rows show where those
  // of the second must arrive.
  Node &still = addList(), &list = addList();
  adjustLayout(still);
  Movements::riseInTurn(list);
  std::map<std::string, float> lowest;
  std::set<std::string> arrived;
  for (int frame = 0; frame < 30; ++frame) {
    stage.step(1 / 30.0f);
    if (frame == 2) EXPECT_GT(list.child("a").opacity(), list.child("b").opacity());
    for (const auto& row : list.children()) {
      // A row that can't be seen yet may stand anywhere, so its place counts only from the first
      // visible frame on.
      if (row->opacity() == 0) continue;
      const std::string name(row->name());
      const Vec2 at = row->position(), place = still.child(name).position();
      EXPECT_EQ(at.x, place.x) << name << " moves sideways";
      // A row that has reached its place once must stay there in all later frames.
      if (arrived.contains(name)) EXPECT_EQ(at.y, place.y) << name << " twitches";
      if (at.y == place.y) arrived.insert(name);
      // A new entry starts at 0, so this keeps the furthest distance below the final place. The
      // check after the loop wants more than 40, which proves that each row really rose while
      // visible.
      lowest[name] = std::min(lowest[name], at.y - place.y);
    }
  }
  for (const char* name : {"a", "b"}) {
    EXPECT_LT(lowest[name], -40) << name;
    EXPECT_TRUE(arrived.contains(name)) << name;
  }
}

TEST(LoopWidget, NeverShowsAGapAndReversesWithoutAJump) {
  Stage stage;
  const Vec2 start{500, 0};
  auto& strip = stage.root().make<LoopWidget>(LoopWidget::Config{{1136, 100}, 400, LoopDir::kLeft, start, "gold", 300});
  strip.play();
  // Looks at the outer ends of the copies, each 400 wide: together they must reach from 0 to 1136.
  // With the start at 500, this needs copies to the left of it as well.
  const auto covered = [&] {
    float left = 1e9f, right = -1e9f;
    for (const auto& copy : strip.children()) {
      left = std::min(left, copy->position().x);
      right = std::max(right, copy->position().x + 400);
    }
    return left <= 0 && right >= 1136;
  };
  for (int frame = 0; frame < 200; ++frame) {
    if (frame == 100) strip.reverse();
    const float before = strip.children()[1]->position().x;
    stage.step(1 / 30.0f);
    ASSERT_TRUE(covered()) << frame;
    // At a speed of 300 a frame moves the strip by 300 / 30 = 10. To the left this gives (-10 +
    // 800) mod 400 = 390, after the reversal (10 + 800) mod 400 = 10. The remainder ignores a
    // copy's jump by whole widths, and the 800 keeps the number positive, as fmod keeps the sign.
    const float way = std::fmod(strip.children()[1]->position().x - before + 800, 400.0f);
    ASSERT_NEAR(way, frame < 100 ? 390 : 10, 0.1) << frame;
  }
}

}  // namespace
}  // namespace qel
