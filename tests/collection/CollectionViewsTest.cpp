/*
 * Plays through the collection screens with a test client: it opens views, taps by name or text,
 * lets time run and then checks texts, pictures and stored data. Many checks compare two worlds,
 * the one the client shows and the one behind the player's data, which must agree after a change.
 * The player builders at the top supply the heroes, pieces and foods whose amounts the tests count
 * on. The last two tests need no client and check the configuration tables and the arithmetic of
 * the reward bar.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/Skin.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "protocol/collection.h"
#include "protocol/develop.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/view/BattleMainMediator.h"
#include "qel/gameplay/collection/api.h"
#include "qel/gameplay/collection/view/CollectionViews.h"
#include "qel/gameplay/collection/view/RewardBar.h"
#include "qel/gameplay/develop/model/bag/Item.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "support/CheckLayout.h"
#include "support/NotEmpty.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

/// A player of level 40 who has won the first two chapters.
NewPlayer playerWithCollection() { return newPlayer().with("player.level", 40).with(wonUpTo("M02P08")); }

/// A player who also has some heroes.
NewPlayer playerWithHeroesAndFoods() {
  // The amounts matter. 40 pieces are enough for H009, while 25 are too few for H035, which takes
  // 40. IM_Food03 and IM_Food06 are left out because later tests obtain them.
  return playerWithCollection()
      .with([](PlayerData& player) {
        for (const char* hero : {"H011", "H015", "H019", "H026", "H046"})
          player.set("player.develop.heroes." + std::string(hero) + ".level", 20);
        // H002 is not in the list above, so only its quality and star change here and its level
        // stays as the new player has it.
        player.set("player.develop.heroes.H002.quality", 33);
        player.set("player.develop.heroes.H002.star", 4);
      })
      .withItem("IM_FH009", 40)
      .withItem("IM_FH035", 25)
      .withItem("IM_Food01", 60)
      .withItem("IM_Food02", 60)
      .withItem("IM_Food04", 60)
      .withItem("IM_Food05", 60)
      .withItem("IR_Gold", 300000)
      .withItem("IR_Diamond", 900);
}

double combat(World& world) { return CombatSystem(world).getSimpleTeamCombat(TeamType::kMain); }
// The comparison is exact, without a tolerance, so both worlds have to reach the very same number.
void expectEqualCombat(TestClient& client, const char* when) {
  EXPECT_EQ(combat(client.client().world()), combat(client.player().world())) << when;
}

/// Energy and health at the beginning of a battle.
struct BattleStart {
  // Both stay 0 if no role in the battle is H002.
  double energy = 0, health = 0;
};
// Opens the battle of stage M02P08 by its link. The cast to a reference throws if another view is
// on top, so a battle that fails to open can't pass for one with zero values.
BattleStart startBattle(TestClient& client) {
  client.open(*Route::fromLink("view://battlePlayer&viewType=switch&scene=battleScene&point=M02P08"));
  const BattleModel& battle = dynamic_cast<BattleMainMediator&>(*client.client().scene().topView()).model();
  BattleStart first;
  // The loop doesn't stop at a match, so the last H002 among the roles counts. Energy belongs to
  // the player who owns the role, health to the role itself.
  for (const BattleRoleModel& role : battle.roles())
    if (role.proto == "H002") first = {battle.player(role.owner)->energy(0), role.hpMax};
  return first;
}

TEST(CollectionScreens, RaiseCombatAndEnergyByACompleteTeam) {
  TestClient client(playerWithHeroesAndFoods());
  client.open("CollectionMainView").run(0.5);
  checkLayout(client, "album.png");
  // Read before the tap, since sticking in the hero is what should raise it.
  const double before = combat(client.client().world());
  // With Avela the first group of heroes is complete.
  client.tap("Stick in").run(4);
  EXPECT_GT(combat(client.client().world()), before);
  EXPECT_EQ(ConsumeSystem(client.player().world()).getPowerAddTime(), 1);
  expectEqualCombat(client, "after the team was complete");
  // The tabType picks the page: 1 has the photos, 2 the teams, 3 the files and 4 the memories.
  client.open("CollectionMainView", Value::map({{"tabType", 2}})).run(0.5);
  checkLayout(client, "teams.png");
  EXPECT_TRUE(client.shows("Tricks: -1.5% Sequins"));
  client.tap("CollectGroup_1.btn_gift").run(1);
  // One tap must send exactly one request.
  EXPECT_EQ(client.sent(protocol::collection::kGroupReward).size(), 1u);
  client.client().scene().popups().closeAllPopups();
  client.run(1).tap("CollectGroup_1").run(0.5);
  checkLayout(client, "prizes.png");

  // The second client gets no player of its own, as it uses the server of the first. Its combat
  // therefore has to come from what was stored, not from anything the first client still holds in
  // memory. The options keep a pointer, so the first client must outlive it.
  TestOptions again;
  again.sharesServerOf = &client;
  TestClient later({}, again);
  EXPECT_EQ(combat(later.client().world()), combat(client.client().world())) << "after a new login";

  // A player with the same beginnings who never sticks in the missing hero serves as the
  // yardstick. Both fight the same stage, so the complete team makes the difference.
  TestClient incomplete(playerWithHeroesAndFoods());
  const BattleStart without = startBattle(incomplete), with = startBattle(later);
  checkLayout(later, "fight.png");
  // The energy bonus is a fixed 50, whereas for health only the direction is checked.
  EXPECT_EQ(with.energy, without.energy + 50);
  EXPECT_GT(with.health, without.health);
}

TEST(CollectionScreens, HaveEffectsFromTheStageThatUnlocksThem) {
  NewPlayer friends = newPlayer().with("player.level", 9);
  // The result of with is dropped here, which works because it changes the builder itself.
  for (const char* hero : {"H002", "H014", "H009"}) friends.with(protocol::develop::heroPath(hero, "level"), 9);
  TestClient client(friends);
  const double before = combat(client.client().world());
  // The stage is marked as won directly in the data, with no battle. Level and heroes stay as they
  // were, so the rise can only come from the unlocked effects. The run gives the client time to
  // receive the change.
  client.player().set("player.stages.M02.points.M02P07.isPass", true);
  client.run(1);
  EXPECT_GT(combat(client.client().world()), before);
  expectEqualCombat(client, "after 2-7 was won");
}

/// One hero of each rarity: with all pieces, with one too few, and with none.
TEST(CollectionScreens, ShowHowManyPiecesAMissingHeroTakes) {
  // Each case tells where the hero appears: photo is a path on page 1, team on page 2 and file on
  // page 3. The four prices differ, one for each rarity.
  const struct {
    std::string hero, photo, team, file;
    int price;
  } cases[] = {{"H019", "left.team2.heroes.hero3", "CollectGroup_2", "CollectFile_4", 10},
               {"H026", "left.team2.heroes.hero1", "CollectGroup_2", "CollectFile_4", 20},
               {"H035", "left.team3.heroes.hero3", "CollectGroup_3", "CollectFile_7", 40},
               {"H024", "left.team2.heroes.hero2", "CollectGroup_2", "CollectFile_6", 80}};
  const Color red = Skin::text("number bad").color;
  // Lacking 80 means having none, because no price is above 80 and the amount is cut off at 0.
  // Each round gets a new client, since the first round makes the heroes.
  for (const int missing : {0, 1, 80}) {
    NewPlayer player = playerWithCollection();
    for (const auto& one : cases) player.withItem("IM_F" + one.hero, std::max(one.price - missing, 0));
    TestClient client(player);
    // Checks the text and its colour together: the number must be red exactly when pieces are
    // missing.
    const auto expectPrice = [&](const std::string& path, const std::string& price) {
      EXPECT_EQ(client.text(path + ".amount"), price);
      const auto& amount = dynamic_cast<const Label&>(client.hand().require(path + ".amount"));
      EXPECT_EQ(amount.style().color == red, missing > 0) << path;
    };
    for (const auto& one : cases) {
      SCOPED_TRACE(one.hero + " lacks " + std::to_string(missing));
      const std::string price = std::to_string(one.price);
      // For H019, whose price is 10, this gives "10/10", "9/10" and "0/10" in the three rounds.
      const std::string held = std::to_string(std::max(one.price - missing, 0)) + "/" + price;
      client.open("CollectionMainView", Value::map({{"tabType", 1}})).run(1);
      if (missing == 0) expectPrice(one.photo + ".stick.cost", price);
      if (missing == 1) expectPrice(one.photo + ".count.cost", held);
      // The photo has three states: a button when nothing is missing, a count when one piece is,
      // and neither when all are.
      EXPECT_EQ(client.shows(one.photo + ".stick"), missing == 0);
      EXPECT_EQ(client.shows(one.photo + ".count"), missing == 1) << "a hero who lacks many pieces shows no count";
      client.open("CollectionMainView", Value::map({{"tabType", 2}})).run(1);
      const std::string head = one.team + ".heroes." + one.hero;
      EXPECT_EQ(client.shows(head + ".price"), missing == 0);
      if (missing == 0) expectPrice(head + ".price.cost", price);
      client.open("CollectionMainView", Value::map({{"tabType", 3}})).run(1).tap(one.file).run(1);
      // Unlike the photo, the file shows the amount in every round, even "0/10".
      expectPrice(one.hero + ".price", held);
      // Making the hero comes last, because afterwards it is no longer missing and the checks
      // above would fail. The player held exactly the price, so no piece is left over.
      if (missing > 0) continue;
      client.open("CollectionMainView", Value::map({{"tabType", 1}})).run(1).tap(one.photo + ".stick.cost").run(4);
      EXPECT_EQ(client.player().at("player.bag.IM_F" + one.hero + ".count").integer(), 0);
    }
    checkLayout(client, "price-" + std::to_string(missing) + ".png");
    if (missing > 0) continue;
    client.open("CollectionMainView", Value::map({{"tabType", 1}})).run(1);
    EXPECT_FALSE(client.shows("Stick in")) << "no hero is left to be made";
  }
}

TEST(CollectionScreens, TellWhereToGetPiecesOfAMissingHero) {
  TestClient client(playerWithHeroesAndFoods());
  // Expects the view with the sources on top, then closes it so that the next tap reaches the page
  // below.
  const auto leadsToPieces = [&](const char* hero) {
    client.run(0.5);
    EXPECT_EQ(client.viewName(), "SourceView") << hero;
    checkLayout(client, std::string("source-") + hero + ".png");
    client.client().scene().popups().closeAllPopups();
    client.run(1);
  };
  client.open("CollectionMainView", Value::map({{"tabType", 2}})).run(0.5);
  checkLayout(client, "missing.png");
  // The player has no pieces of H024, nor of H012 further down, so a tap leads to the sources
  // instead of making the hero.
  client.tap("CollectGroup_2.heroes.H024");
  leadsToPieces("H024");
  client.open("CollectionMainView", Value::map({{"tabType", 3}})).run(0.5);
  client.tap("CollectFile_3").run(0.5).tap("H012");
  leadsToPieces("H012");
  // A hero whose pieces are complete joins from this view, too.
  client.tap("btn_all").run(0.5).tap("CollectFile_2").run(0.5);
  checkLayout(client, "ready.png");
  client.tap("H009").run(4);
  EXPECT_TRUE(client.player().world().get<HeroList>().hasHero("H009"));
}

TEST(CollectionScreens, SayWhatIsMissingToMakeAFood) {
  TestClient client(playerWithHeroesAndFoods());
  // Set before the view opens. With 2 and 1 held, and 2 and 1 reported missing below, the dish
  // takes 4 and 2.
  for (const auto& [food, held] : {std::pair{"IM_Food01", 2}, {"IM_Food02", 1}})
    client.player().set("player.bag." + std::string(food) + ".count", held);
  client.open(kCharacterFavorView, {"H002"}).run(0.5).tap("CollectPhase_H002_1_1").run(0.5).tap("make_btn").run(0.3);
  checkLayout(client, "lacking.png");
  // The button is gray but still answers a tap, for it is the tap that brings up the message.
  EXPECT_TRUE(client.hand().require("make_btn").gray());
  const auto name = [&client](const char* food) { return Item(client.client().world(), food).getName(); };
  // The escapes are no-break spaces and a multiplication sign. They have to match exactly, as
  // ordinary spaces would make the text differ.
  EXPECT_TRUE(client.shows("Still missing: 2\u00A0\u00D7\u00A0" + name("IM_Food01") + ", 1\u00A0\u00D7\u00A0" +
                           name("IM_Food02") + "."))
      << testing::PrintToString(client.texts());
  client.hand().tap(Vec2{20, 20});
  EXPECT_EQ(client.run(1).viewName(), kFoodMakePopView.name) << "a tap beside the popup doesn't close it";
  // The back key closes just the popup and leaves the view from which it was opened.
  client.client().stage().key(Key::Back);
  EXPECT_EQ(client.run(1).viewName(), kCharacterFavorView.name);
}

/// The offered number is what the whole dish takes, because its next steps need the same food.
TEST(CollectionScreens, OfferAllRareFoodThatADishStillTakes) {
  TestClient client(playerWithHeroesAndFoods().withItem("IM_Food06", 2));
  // Opens the popup afresh each time, so the offer is worked out from the current data.
  const auto offers = [&client](const char* diamonds) {
    client.open(kFoodMakePopView, {"H002", "CollectPhase_H002_5_3"}).run(0.5).tap("IM_Food06.item").run(0.5);
    checkLayout(client, "rare.png");
    EXPECT_TRUE(client.shows(diamonds)) << ::testing::PrintToString(client.texts());
  };
  offers("100");
  // With 9 purchases on record the offer drops from 100 to 20. Buying then raises the count from 2
  // to 3, so that offer is for a single food.
  client.player().set("player.timeRecord.BuyRareFood.time", 9);
  client.run(1);
  offers("20");
  client.tap("main.btn_ok").tap("Yes").run(1);
  EXPECT_EQ(client.player().at("player.bag.IM_Food06.count").integer(), 3);
}

TEST(CollectionScreens, MakeAFoodForAHero) {
  TestClient client(playerWithHeroesAndFoods());
  client.open(kCharacterFavorView, {"H002"}).run(0.5);
  checkLayout(client, "favour.png");
  client.tap("CollectPhase_H002_1_1").run(0.5);
  checkLayout(client, "treat.png");
  const double before = combat(client.client().world());
  client.tap("Make it").run(1);
  EXPECT_EQ(client.viewName(), "CharacterFavorView");
  EXPECT_GT(combat(client.client().world()), before);
  expectEqualCombat(client, "after the food was made");
  client.tap("Stories").run(0.5).tap("Listen").run(1);
  client.client().scene().popups().closeAllPopups();
  client.run(1);
  checkLayout(client, "stories.png");
  client.tap("btn_kitchen").run(0.5);
  checkLayout(client, "kitchen.png");
  // IM_Food03 was not among the foods given, so the one counted at the end comes from this swap.
  // It is counted in the client's bag, which shows that the answer arrived there.
  client.tap("IM_Food03.btn_swap").run(0.5);
  checkLayout(client, "swap.png");
  client.tap("main.ways.tab2").tap("main.btn_ok").run(1);
  EXPECT_EQ(client.client().world().get<Bag>().count("IM_Food03"), 1);
}

TEST(CollectionScreens, ShowFilesAndMemories) {
  TestClient client(playerWithHeroesAndFoods());
  client.open("CollectionMainView", Value::map({{"tabType", 3}})).run(0.5);
  checkLayout(client, "files.png");
  client.tap("CollectFile_3").run(0.5);
  checkLayout(client, "file.png");
  client.open("CollectionMainView", Value::map({{"tabType", 4}})).run(0.5);
  checkLayout(client, "memories.png");
  client.tap("cat").run(0.5);
  checkLayout(client, "cat.png");
}

/// The first memory can be skipped here, too, although it can't be when it is new.
TEST(CollectionScreens, SkipAMemoryAtOneTap) {
  TestClient client(playerWithHeroesAndFoods());
  client.open("CollectionMainView", Value::map({{"tabType", 4}})).run(0.5);
  for (const std::string card : {"CollectMemory_1", "CollectMemory_3"}) {
    EXPECT_EQ(client.text(card + ".state"), "Watch");
    // The second pass watches a memory already seen, whose state must stay "Again".
    for (int time = 0; time < 2; ++time) {
      client.tap(card).run(1).tap("story.btn_skip").run(1);
      EXPECT_FALSE(client.shows("story")) << card;
      EXPECT_EQ(client.text(card + ".state"), "Again");
    }
  }
  // Two cards watched twice make four viewings but only two requests: watching again sends
  // nothing.
  EXPECT_EQ(client.sent(protocol::collection::kOpenMemory).size(), 2u);
}

TEST(CollectionScreens, ShowTheScenesOfAMemoryWithoutAGap) {
  TestClient client(playerWithHeroesAndFoods());
  client.open("CollectionMainView", Value::map({{"tabType", 4}})).run(0.5).tap("CollectMemory_1").run(1);
  const StoryAgent& stories = client.client().get<StoryDirector>().getStoryAgent();
  std::string last;
  // Each round checks that the story is visible before it taps on. ASSERT leaves the test at the
  // first gap. The name is noted in every round because it is needed after the stories have ended.
  while (stories.isRunning()) {
    last = stories.getCurrentScriptName();
    ASSERT_TRUE(client.shows("story")) << "before " << last;
    const Size screen = client.client().stage().size();
    // Both phases carry the same id, so they form one tap in the middle of the screen.
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended})
      client.client().stage().touch({.id = 7, .phase = phase, .at = {screen.width / 2, screen.height / 2}});
    // The short step lets the next round notice even a brief gap between two scenes.
    client.run(0.1);
  }
  EXPECT_EQ(last, "xuzhang_end");
}

/// A scene of the play comes only once, and may have been skipped. What teaches something has another name.
TEST(CollectionScreens, RememberEachSceneOfThePlay) {
  // Gathers the scenes of all memories first, then looks up those of the stages. It works one way
  // only: a memory may hold scenes that no stage plays, but a stage scene starting with "ch" must
  // be in a memory.
  std::set<std::string> remembered;
  for (const std::string& id : notEmpty(testConfig().getKeysOfTable("CollectMemory")))
    for (const Value& scene : testConfig().row<"CollectMemory">(id)["Story"].items()) remembered.insert(scene.text());
  for (const std::string& id : notEmpty(testConfig().getKeysOfTable("StagePoint")))
    for (const char* moment : {"enter", "win"})
      for (const Value& scene : testConfig().row<"StagePoint">(id)["StoryLink"][moment].items())
        EXPECT_TRUE(!scene.text().starts_with("ch") || remembered.contains(scene.text())) << scene.text();
}

TEST(CollectionScreens, FillTheRewardBarFromMarkToMark) {
  const auto steps = [](int a, int b, int c) {
    return Value::list({Value::map({{"star", a}}), Value::map({{"star", b}}), Value::map({{"star", c}})});
  };
  // The three marks sit at 17, 58 and 100 percent whatever their stars, and the bar fills evenly
  // in between. Half of the first 6 stars gives 8.5. 18 stars are 3 of the 5 steps from 15 to 20,
  // so 58 + 42 * 3 / 5 = 83.2.
  EXPECT_DOUBLE_EQ(rewardBarPercent(steps(6, 15, 20), 3), 8.5);
  EXPECT_DOUBLE_EQ(rewardBarPercent(steps(6, 15, 20), 6), 17);
  EXPECT_NEAR(rewardBarPercent(steps(6, 15, 20), 10), 17 + 41 * 4 / 9.0, 1e-9);
  EXPECT_NEAR(rewardBarPercent(steps(6, 15, 20), 18), 83.2, 1e-9);
  // More stars than the last mark asks for don't push the bar past 100.
  EXPECT_DOUBLE_EQ(rewardBarPercent(steps(6, 15, 20), 25), 100);
  EXPECT_DOUBLE_EQ(rewardBarPercent(steps(8, 11, 14), 14), 100) << "also for teams of two";
}

}  // namespace
}  // namespace qel
