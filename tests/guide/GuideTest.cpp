#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <functional>
#include <set>

#include "app/Monkey.h"
#include "common/File.h"
#include "common/Json.h"
#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "engine/widgets/SkillCardWidget.h"
#include "engine/widgets/UniqueSkillHead.h"
#include "protocol/arena.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "protocol/stage.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/ToastManager.h"
#include "qel/base/ViewRegistry.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/ComboRecipes.h"
#include "qel/battle/view/BattleMainMediator.h"
#include "qel/gameplay/adventure/api.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/club/ClubArenaSystem.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/collection/api.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/SectSystem.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/guide/GuideBookSystem.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/gameplay/guide/api.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/stage/controller/StageFights.h"
#include "qel/gameplay/task/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "story/StoryLibrary.h"
#include "story/widgets/WeakGuideWidget.h"
#include "support/HasRedPoint.h"
#include "support/NotEmpty.h"
#include "support/SourceFolder.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

/// A player who has won all points up to this one with three stars.
NewPlayer starsUpTo(const char* last) { return newPlayer().with(wonUpTo(last, 3)); }

/// A player of this level with a team strong enough for the tutorial in the Arena.
NewPlayer fighter(int level) {
  return starsUpTo("M02P04").with("player.level", level).with([](PlayerData& player) {
    for (const char* hero : {"H002", "H014", "H009", "H015"})
      player.set(protocol::develop::heroPath(hero),
                 Value::map({{"level", 11}, {"quality", 20}, {"star", 2}, {"exp", 0}, {"expPool", 0}}));
  });
}

/// Saves a picture when the environment variable QEL_PICTURES names a folder.
void savePicture(TestClient& client, const std::string& name) { client.savePictureIfWanted(name + ".png"); }

GuideAgent& guides(TestClient& client) { return client.client().get<StoryDirector>().getGuideAgent(); }

TEST(GuideBook, ShowsItsPagesInOrderAndRemembersWhichWereRead) {
  TestClient early(starsUpTo("M02P04"));
  EXPECT_FALSE(early.client().get<GuideBookSystem>().isOpen());

  TestClient client(starsUpTo("M02P05"));
  const auto entries = client.client().get<GuideBookSystem>().getGuideBook().entries();
  ASSERT_EQ(entries.size(), 23u);
  EXPECT_EQ(entries[3].id, "GuideBookC4");
  EXPECT_EQ(entries[4].id, "GuideBookC4S1");
  EXPECT_EQ(entries[6].id, "GuideBookC5");

  client.open(kGuideBookView).run(1.5);
  savePicture(client, "guidebook-first");
  EXPECT_EQ(client.text("heading.itemNumLab"), "1 / 23 pages");
  EXPECT_EQ(client.text("GuideBookC4.numLab"), "04");
  EXPECT_FALSE(client.shows("GuideBookC1.news"));
  EXPECT_TRUE(client.shows("GuideBookC2.news"));
  client.tap("GuideBookC4S1").run(0.5);
  EXPECT_EQ(client.text("book.page.listView2.namelabel"), "Gold");
  savePicture(client, "guidebook");
  client.tap("GuideBookC4S2").run(0.5);
  for (const ComboRecipe& recipe : comboRecipes())
    EXPECT_TRUE(client.shows(client.client().world().strings().get("Battle_Recipe_" + std::to_string(recipe.effect))))
        << recipe.effect;
  client.open(kGuideBookView).run(1);
  EXPECT_FALSE(client.shows("GuideBookC4S1.news")) << "a page that was read has no red point";
}

TEST(GuideBook, HasNoRedPointOnceAllPagesAreRead) {
  TestClient client(starsUpTo("M02P05").with("player.level", 35));
  const GuideBookSystem& book = client.client().get<GuideBookSystem>();
  for (const GuideBook::Entry& entry : book.getGuideBook().entries())
    if (entry.id != "GuideBookC8") book.setGuideBookRedPointState(entry.id);
  client.open("mythGrowView").run(1);
  const auto hasPoint = [&client] { return hasRedPoint(client.hand().require("guideBookBtn")); };
  EXPECT_TRUE(hasPoint());
  client.tap("guideBookBtn").wait(kGuideBookView.name).run(1).tap("backBtn").run(1);
  EXPECT_FALSE(hasPoint());
}

/// Closes the popups that open by themselves at home. Tutorials begin after the last one.
void closeNews(TestClient& client) {
  for (int news = 0; news < 20 && client.client().scene().popups().getViewCount() > 0; ++news) {
    client.client().scene().popups().closeAllPopups();
    client.run(2);
  }
}
TestClient& comeHome(TestClient& client) {
  client.open(kHomeView).run(2);
  closeNews(client);
  return client.wait("guider");
}

/// Marks all tutorials as done except these.
void completeAllExcept(TestClient& client, const std::set<std::string>& kept) {
  for (const std::string& id : testConfig().getKeysOfTable("Guide"))
    if (!kept.contains(id)) guides(client).saveGuideStep({id});
}

/// Follows a tutorial: taps the places at which it points, one after another, and waits until it is over.
void follow(TestClient& client, const std::vector<std::string>& places) {
  for (const std::string& place : places) {
    client.hand().waitFor([&] { return client.client().guideTargets().find(place) && client.shows("guider"); }, place);
    client.run(1);
    savePicture(client, place);
    const Vec2 target = client.client().guideTargets().find(place)->worldBounds().center();
    const Node* skip = client.hand().find("guideSkipButton.btn_skip");
    EXPECT_FALSE(skip && skip->worldBounds().contains(target)) << place << " is covered by the skip button";
    if (skip) EXPECT_NEAR(skip->worldBounds().center().x, 520, 1) << "the skip button has moved at " << place;
    client.hand().waitFor([&] { return !client.client().stage().isProtectedAt(target); }, place);
    client.hand().tap(target);
  }
  client.run(1);
}

/// A tutorial waits while a tip is shown, because its first text would cover the tip.
TEST(Guides, WaitUntilATipHasDisappeared) {
  TestClient client(starsUpTo("M02P08").with("player.bag.IR_Gold.count", 20000).with("player.level", 8),
                    {.stories = true});
  client.client().get<ToastManager>().showTip("Open now: a door", 6);
  client.open(kHomeView);
  for (int i = 0; i < 100 && client.client().get<ToastManager>().isPlaying(); ++i) {
    EXPECT_FALSE(guides(client).isGuiding());
    client.run(0.1);
  }
  client.hand().waitFor([&] { return guides(client).isGuiding(); }, "the tutorial", 10);
}

/// The tip may cover the screen beneath a story, but neither the way out of a tutorial nor the answers of a story.
TEST(Guides, AreCoveredByNoTip) {
  TestClient client(starsUpTo("M02P08"), {.stories = true});
  const auto isFree = [&client](const char* what) {
    client.client().get<ToastManager>().showTip("SmoothCarpet wants you along against Yarko. Come?");
    client.run(1).savePictureIfWanted(std::string("tip-") + what + ".png");
    const Rect tip = client.hand().require("tip").worldBounds();
    bool free = true;
    const std::function<void(const Node&)> look = [&](const Node& node) {
      free &= node.name() != what || !node.worldBounds().meets(tip);
      for (const auto& child : node.children()) look(*child);
    };
    look(screenLayer(client.client(), ScreenLayer::Guide));
    return free;
  };
  comeHome(client).wait("btn_skip");
  EXPECT_TRUE(isFree("btn_skip"));
  guides(client).stop();
  client.run(5).client().get<StoryDirector>().getStoryAgent().play({"IlvanaQ_1"});
  while (!client.shows("btn_option")) client.run(1).client().stage().key(Key::Enter);
  client.run(1);
  EXPECT_TRUE(isFree("btn_option"));
}

TEST(Guides, DontHoldBackTheLevelUpPopup) {
  TestClient client(starsUpTo("M02P08"), {.stories = true});
  client.open(kTaskView).run(1);
  ASSERT_FALSE(checkLevelUpGuide(client.client()).empty());
  client.client().world().get<PlayerSync>().apply(Value::map({{"player", Value::map({{"level", 9}})}}));
  client.client().world().dispatch(EVT_TASK_TRIGGER_PLAYER_LEVELUP);
  client.run(1);
  EXPECT_TRUE(client.shows("playerLevelupView")) << "a due tutorial must not replace it";
}

TEST(Guides, AreShownOnceAndCanBeSkipped) {
  // The things that a player has who comes this far without extra fights.
  NewPlayer player = starsUpTo("M02P08").with("player.bag.IR_Gold.count", 20000).with("player.level", 8);
  TestClient client(player.withItem("IM_QS201", 1), {.stories = true});
  comeHome(client);
  EXPECT_EQ(guides(client).getCurrentScriptName(), "equipGuide");
  // The player may have opened the small chat before, where typed text opens the large one.
  client.hand().require("pullBtn").tap();
  for (const Key key : {Key::Enter, Key::Space}) client.run(1).client().stage().key(key);
  client.client().stage().text("a");
  EXPECT_EQ(client.run(1).viewName(), "homeView") << "the tutorial keeps keys from the screen as well as taps";
  follow(client, {"home.equip_btn", "equip.upOne_btn", "equip.quality_btn"});
  EXPECT_FALSE(guides(client).isGuiding());
  EXPECT_EQ(client.player().at("player.develop.heroes.H014.equips.H014_E1.qualityId").text(), "R_1_20")
      << "the quality has risen";
  EXPECT_TRUE(checkLevelUpGuide(client.client()).empty()) << "a pause follows";
  client.clock().advance(15 * 60);
  comeHome(client);
  EXPECT_EQ(guides(client).getCurrentScriptName(), "eliteStageGuide");
  follow(client, {"home.stage_btn", "stage.elite_btn", "stage.embattle_btn"});
  EXPECT_EQ(client.viewName(), "TeamEmbattleMainView");
  EXPECT_FALSE(guides(client).isGuiding());
  EXPECT_TRUE(checkLevelUpGuide(client.client()).empty());

  TestClient other(starsUpTo("M02P08"), {.stories = true});
  comeHome(other).run(6).wait("btn_skip");
  savePicture(other, "skip");
  other.tap("btn_skip").run(1);
  EXPECT_FALSE(guides(other).isGuiding());
  other.clock().advance(15 * 60);
  EXPECT_EQ(checkLevelUpGuide(other.client()), std::vector<std::string>{"eliteStageGuide"})
      << "the next tutorial comes first";
  other.tap("home.stage_btn").wait("stageView").run(2).tap("btn_elite").run(2);
  EXPECT_TRUE(checkLevelUpGuide(other.client()).empty()) << "the player has already been there";
}

/// A tutorial that was left must not keep the others from coming, even if the player has closed the game in the middle
/// of it.
TEST(Guides, GoOnWithTheNextOneAfterOneWasLeft) {
  TestClient first(fighter(28), {.stories = true});
  completeAllExcept(first, {"arenaGuide", "adventureGuide"});
  const auto begins = [](TestClient& client) {
    comeHome(client);
    return guides(client).getCurrentScriptName();
  };
  EXPECT_EQ(begins(first), "arenaGuide");
  TestClient second({}, {.stories = true, .sharesServerOf = &first});
  second.client().get<CustomDataSystem>().load([] {});
  second.run(0.2);
  EXPECT_EQ(begins(second), "adventureGuide");
  guides(second).stop();
  second.clock().advance(15 * 60);
  EXPECT_EQ(begins(second), "arenaGuide");
}

/// A tutorial begins again after a restart, until it has been followed to its end.
TEST(Guides, BeginAgainAfterARestartUntilTheyAreFollowed) {
  const auto comeBack = [](TestClient& client) {
    client.client().get<CustomDataSystem>().load([] {});
    client.run(0.2).open(kHomeView).run(2);
    closeNews(client);
  };
  TestClient before(starsUpTo("M02P03").with("player.bag.IR_Gold.count", 20000), {.stories = true});
  comeHome(before);
  follow(before, {"home.equip_btn"});
  TestClient after({}, {.stories = true, .sharesServerOf = &before});
  comeBack(after);
  EXPECT_EQ(guides(after).getCurrentScriptName(), "equipGuide");
  follow(after, {"home.equip_btn", "equip.upOne_btn"});
  TestClient half({}, {.stories = true, .sharesServerOf = &before});
  comeBack(half);
  EXPECT_EQ(guides(half).getCurrentScriptName(), "equipGuide") << "the better quality is still to come";
  follow(half, {"home.equip_btn", "equip.quality_btn"});
  TestClient later({}, {.stories = true, .sharesServerOf = &before});
  comeBack(later);
  EXPECT_EQ(guides(later).getCurrentScriptName(), "");
}

/// Tutorials don't interrupt a player who is on the map or claims rewards. They begin when he comes home.
TEST(Guides, BeginOnlyOnTheHomeScreen) {
  TestClient client(starsUpTo("M02P03"), {.stories = true});
  for (const char* view : {kTaskView.name, kStageView.name}) {
    client.open(view).run(1);
    client.open(kGetRewardView, {.rewards = {{RewardType::kItem, "IR_Gold", 10}}}).run(2).tap("Lovely").run(3);
    EXPECT_EQ(client.viewName(), view);
    EXPECT_FALSE(guides(client).isGuiding());
  }
  client.open(kHomeView).wait("guider");
  EXPECT_EQ(guides(client).getCurrentScriptName(), "equipGuide");
}

/// Between two seasons nobody can be fought in the Arena, so its tutorial waits.
TEST(Guides, LeadToTheArenaOnlyDuringASeason) {
  TestClient client(fighter(11), {.stories = true});
  guides(client).saveGuideStep({"equipGuide"});
  const auto opens = [&] {
    client.server().request(client.client().roleId(), protocol::arena::kMyRank);
    client.open(kHomeView).run(2);
    closeNews(client);
    client.run(1);
    const bool begun = guides(client).getCurrentScriptName() == "arenaGuide";
    guides(client).stop();
    return begun;
  };
  EXPECT_TRUE(opens());
  client.clock().advance(7 * 86400);
  EXPECT_FALSE(opens());
  EXPECT_TRUE(checkLevelUpGuide(client.client()).empty()) << "the tutorial isn't due during the pause of the Arena";
  client.clock().advance(86400);
  EXPECT_TRUE(opens());
}

/// The tutorial in the Arena waits until the player's team has a chance to win there.
TEST(Guides, LeadToTheArenaOnlyWithAChanceToWin) {
  TestClient client(starsUpTo("M02P04").with("player.level", 11), {.stories = true});
  guides(client).saveGuideStep({"equipGuide"});
  client.open(kHomeView).run(2);
  closeNews(client);
  client.run(1);
  EXPECT_FALSE(guides(client).isGuiding());
  fighter(11).apply(client.player());
  comeHome(client);
  EXPECT_EQ(guides(client).getCurrentScriptName(), "arenaGuide");
}

/// A player who goes his own way needs no tutorial. Hints to functions that open later leave all other buttons usable.
TEST(Guides, StopWhenThePlayerGoesElsewhere) {
  TestClient client(fighter(28), {.stories = true});
  guides(client).saveGuideStep({"equipGuide", "heroSoulGuide"});
  comeHome(client);
  EXPECT_EQ(guides(client).getCurrentScriptName(), "arenaGuide");
  EXPECT_FALSE(client.shows("guideSkipButton.btn_skip")) << "this tutorial blocks nothing, so there is nothing to skip";
  savePicture(client, "free-hand");
  client.run(0.8).tap("Bag").wait("bagView").run(2);
  EXPECT_FALSE(guides(client).isGuiding());
  client.open(kHomeView).run(3);
  EXPECT_FALSE(guides(client).isGuiding()) << "it doesn't begin again at once";

  client.open(kArenaView).run(2);
  client.clock().advance(15 * 60);
  comeHome(client);
  EXPECT_EQ(guides(client).getCurrentScriptName(), "adventureGuide") << "the player has visited the Arena";
}

/// The hint with which a tutorial begins leaves all touches free. So it holds nobody back from other screens, and what
/// the player finds there by himself needs no tutorial any more.
TEST(Guides, HoldNobodyWithTheirFirstHint) {
  TestClient client(fighter(28).with(wonUpTo("M02P08")), {.stories = true});
  completeAllExcept(client, {"arenaGuide", "adventureGuide"});
  comeHome(client);
  ASSERT_EQ(guides(client).getCurrentScriptName(), "arenaGuide");
  EXPECT_FALSE(isOccupied(client.client()));
  client.open(kCollectionMainView, {.tabType = 2}).run(0.5);
  ASSERT_TRUE(guides(client).isGuiding());
  EXPECT_TRUE(client.shows("gives.ATK")) << "the page that was asked for";
  client.open(kAdventureStageView).run(2);
  client.clock().advance(15 * 60);
  EXPECT_EQ(checkLevelUpGuide(client.client()), std::vector<std::string>{"arenaGuide"});
  comeHome(client).open(kArenaView).run(2);
  client.clock().advance(15 * 60);
  EXPECT_EQ(checkLevelUpGuide(client.client()), std::vector<std::string>{"arenaGuide"}) << "the hint has led there";
}

/// Friends may ask something while the first hint is shown. A tutorial that was covered so early has taught nothing.
TEST(Guides, ComeAgainWhenTheirFirstHintWasCovered) {
  for (const std::string guide : {"eliteStageGuide", "arenaGuide", "adventureGuide"}) {
    TestClient client(fighter(28).with(wonUpTo("M02P08", 3)), {.stories = true});
    completeAllExcept(client, {guide});
    comeHome(client).open(kGetRewardView, {.rewards = {{RewardType::kItem, "IR_Gold", 10}}}).run(2);
    EXPECT_FALSE(guides(client).isGuiding());
    client.clock().advance(15 * 60);
    EXPECT_EQ(checkLevelUpGuide(client.client()), std::vector<std::string>{guide});
    client.open(kHomeView).open(kGetRewardView, {.rewards = {{RewardType::kItem, "IR_Gold", 10}}});
    guides(client).trigger({guide});
    client.run(10);
    EXPECT_FALSE(guides(client).isSaved(guide)) << "the hint was covered before it could be seen";
  }
}

/// A tutorial must stop pointing while a story is shown. Otherwise a tap on the story's text would also press the
/// button at which the tutorial points.
TEST(Guides, StopPointingDuringAStory) {
  TestClient client(fighter(11), {.stories = true});
  guides(client).saveGuideStep({"equipGuide"});
  comeHome(client);
  ASSERT_EQ(guides(client).getCurrentScriptName(), "arenaGuide");
  client.tap("EP_morvi_new_13").run(0.5);
  ASSERT_TRUE(client.shows("dialogue"));
  EXPECT_FALSE(client.shows("guider"));
  const Vec2 entrance = client.client().guideTargets().find("home.arena_btn")->worldBounds().center();
  for (int taps = 0; taps < 4; ++taps) {
    client.hand().tap(entrance);
    client.run(0.2);
  }
  client.run(0.3).hand().tap(entrance);
  client.run(1.5);
  EXPECT_EQ(client.viewName(), kGetRewardView.name) << "the reward of the story";
  EXPECT_FALSE(guides(client).isGuiding()) << "it begins again another time";
}

/// Players without a camp choose one at the entrance, and from there come straight into the hall.
TEST(Guides, BeginAfterACampWasChosenAtTheEntrance) {
  TestClient client(starsUpTo("M02P08").with("player.level", 60), {.stories = true});
  completeAllExcept(client, {"campWarGuide"});
  client.open(kHomeView).run(1);
  EXPECT_TRUE(checkLevelUpGuide(client.client()).empty()) << "the tutorial waits until there is a camp";
  client.player().set("player.groupId", "1");
  client.run(0.2);
  client.client().guideTargets().notifyWaiting("enter_campwar_main_view");
  EXPECT_EQ(checkLevelUpGuide(client.client()), std::vector<std::string>{"campWarGuide"});
}

/// The level and the items that a tutorial needs may come only days after the player has seen the page.
TEST(Guides, SkipAPageThatThePlayerHasVisited) {
  const auto isDue = [](bool visits) {
    TestClient client(starsUpTo("M02P04").with("player.level", 56).with("player.develop.heroes.H014.quality", 30),
                      {.stories = true});
    completeAllExcept(client, {"heroSoulGuide"});
    client.open(kHomeView).run(1);
    if (visits) client.client().guideTargets().notifyWaiting("enter_strength_soul_view");
    client.player().set("player.bag.IM_SoulCrystal.count", 20);
    client.player().set("player.bag.IR_Gold.count", 20000);
    client.run(0.2);
    return std::ranges::count(checkLevelUpGuide(client.client()), "heroSoulGuide") == 1;
  };
  EXPECT_TRUE(isDue(false));
  EXPECT_FALSE(isDue(true));
}

/// The news of a new function has a button that leads to its screen. Whoever follows it has not found the screen by
/// himself.
TEST(Guides, StillComeWhenTheNewsHasLedToTheirPage) {
  constexpr std::pair<const char*, const char*> kLessons[] = {{"Hero_Equip", "equipGuide"},
                                                              {"Elite_Stage", "eliteStageGuide"},
                                                              {"Hero_Soul", "heroSoulGuide"},
                                                              {"Sect", "sectGuide"}};
  for (const auto& [function, guide] : kLessons) {
    NewPlayer player = starsUpTo("M02P08").with("player.level", 56).with("player.bag.IR_Gold.count", 20000);
    player.withItem("IR_Stone", 100).withItem("IM_SoulCrystal", 20).with("player.develop.heroes.H014.quality", 30);
    TestClient client(player, {.stories = true});
    completeAllExcept(client, {guide});
    client.open(kTaskView).client().guideTargets().notifyWaiting("enter_home_view");
    client.open(kNewFunctionView, {function}).run(1.5).tap("main.btn_ok").run(2);
    EXPECT_EQ(checkLevelUpGuide(client.client()), std::vector<std::string>{guide});
  }
}

/// Tutorials spend items that players may long have spent on the same thing.
TEST(Guides, SkipWhatThePlayerHasAlreadyDone) {
  const auto due = [](const NewPlayer& player) {
    TestClient client(player, {.stories = true});
    completeAllExcept(client, {"heroSoulGuide", "sectGuide"});
    return checkLevelUpGuide(client.client());
  };
  NewPlayer player = starsUpTo("M02P04").with("player.level", 56).with("player.bag.IR_Gold.count", 20000);
  player.withItem("IR_Stone", 100).withItem("IM_SoulCrystal", 20);
  EXPECT_EQ(due(player), std::vector<std::string>{"sectGuide"}) << "no hero has an open soul slot";
  player.with("player.develop.heroes.H014.quality", 30);
  EXPECT_EQ(due(player), (std::vector<std::string>{"heroSoulGuide", "sectGuide"}));
  player.with("player.develop.sectInfo.sects.Sect_3.postures.Sect_3_P1.level", 1);
  player.with("player.develop.souls.1001.level", 2);
  EXPECT_TRUE(due(player).empty());
}

/// The strongest hero may have too low a quality, so that all his soul slots are still closed.
TEST(Guides, LeadToAHeroWithAnOpenSoulSlot) {
  NewPlayer player = starsUpTo("M02P04").with("player.level", 23).with("player.bag.IR_Gold.count", 20000);
  player.withItem("IM_SoulCrystal", 20);
  player.with("player.develop.heroes.H014.quality", 20).with("player.develop.heroes.H002.level", 20);
  TestClient client(player, {.stories = true});
  completeAllExcept(client, {"heroSoulGuide"});
  comeHome(client);
  follow(client, {"home.hero_btn_soul", "strength_soul.icon1", "soul.up_btn"});
  EXPECT_EQ(client.player().at("player.develop.souls.H014_Soul.level").integer(), 2);
}

/// The tutorial leads from home to the first reward box. The first fight brings enough for it even when it is lost.
TEST(Guides, LeadThroughTheFirstArenaFightToTheReward) {
  TestClient client(fighter(11), {.stories = true});
  guides(client).saveGuideStep({"equipGuide"});
  comeHome(client);
  follow(client, {"home.arena_btn", "arenaEnter.arena_btn", "arena.challenge_btn"});
  client.hand().waitFor([&] { return client.client().guideTargets().find("arena.win_back_btn") != nullptr; }, "the end",
                        200);
  follow(client, {"arena.win_back_btn", "arena.reward_btn", "arena.receive_btn"});
  EXPECT_GT(client.player().at("player.bag.IR_Arena.count").integer(), 0);

  client.tap("Lovely").hand().wait("Whom do I thank?", 20);
  const std::string view = client.viewName();
  const Vec2 back = client.hand().require("btn_back").worldBounds().center();
  while (!client.run(1).shows("Sign here")) client.hand().tap(back);
  client.run(3);
  for (int taps = 0; taps < 6; ++taps) client.hand().tap(back), client.run(0.25);
  EXPECT_FALSE(guides(client).isGuiding());
  EXPECT_EQ(client.run(1).viewName(), view) << "quick taps on the last text must not press the Back button";
}

/// The Back button must work and end the tutorial.
TEST(Guides, EndWithTheBackButton) {
  TestClient client(fighter(11), {.stories = true});
  guides(client).saveGuideStep({"equipGuide"});
  comeHome(client);
  follow(client, {"home.arena_btn", "arenaEnter.arena_btn"});
  client.hand().wait("guideSkipButton.btn_skip", 20);
  ASSERT_EQ(client.run(2).viewName(), kArenaView.name);
  const Node* back = client.hand().find("btn_back");
  ASSERT_TRUE(back);
  client.hand().tap(back->worldBounds().center());
  client.run(2);
  EXPECT_NE(client.viewName(), kArenaView.name);
  EXPECT_FALSE(guides(client).isGuiding());
}

/// The Arena's fights are limited, so after a restart the tutorial goes on with the reward box and not with another
/// fight.
TEST(Guides, AskForOnlyOneFightInTheArena) {
  TestClient before(fighter(11), {.stories = true});
  guides(before).saveGuideStep({"equipGuide"});
  comeHome(before);
  follow(before, {"home.arena_btn", "arenaEnter.arena_btn", "arena.challenge_btn"});

  TestClient after({}, {.stories = true, .sharesServerOf = &before});
  after.client().get<CustomDataSystem>().load([] {});
  after.run(0.2);
  comeHome(after);
  follow(after, {"home.arena_btn", "arenaEnter.arena_btn", "arena.reward_btn", "arena.receive_btn"});
  EXPECT_GT(after.player().at("player.bag.IR_Arena.count").integer(), 0);
}

/// The tutorial of the Road Show begins with the team. It asks the player to save only if the team was not the
/// strongest one already.
void followToTheRoadShow(bool hasWeakTeam, const std::vector<std::string>& places) {
  NewPlayer player = fighter(28);
  player.with("player.develop.heroes.H007", Value::map({{"level", 20}, {"star", 1}, {"quality", 10}}));
  TestClient client(player, {.stories = true});
  const Value all = TeamRules(client.player().world()).strongest(TeamType::kAdventure).toValue();
  client.player().set("player.teams.ADVENTURE",
                      hasWeakTeam ? parseJson(R"({"waves": [{"3": "H007", "6": "H002"}], "sub": {}})").value : all);
  guides(client).saveGuideStep({"equipGuide", "arenaGuide", "heroSoulGuide"});
  comeHome(client);
  EXPECT_EQ(guides(client).getCurrentScriptName(), "adventureGuide");
  follow(client, places);
  EXPECT_FALSE(guides(client).isGuiding());
}
TEST(Guides, LeadToTheTeamOfTheRoadShow) {
  followToTheRoadShow(true, {"home.adventure_btn", "adventure.embattle_btn", "embattle.embattleBtn", "embattle.saveBtn",
                             "embattle.backBtn", "adventure.help_btn"});
  followToTheRoadShow(false, {"home.adventure_btn", "adventure.embattle_btn", "embattle.embattleBtn",
                              "embattle.backBtn", "adventure.help_btn"});
}

/// The Derby is for clubs, so players whose club can't take part get no tutorial about it.
TEST(Guides, LeadToTheClubArenaOnceTheClubTakesPart) {
  TestClient client(starsUpTo("M02P04").with("player.level", 34), {.stories = true});
  // After this time the town has clubs to fight with.
  client.clock().advance(90 * 86400);
  completeAllExcept(client, {"clubArenaGuide"});
  EXPECT_TRUE(checkLevelUpGuide(client.client()).empty());
  client.client().get<ClubSystem>().ask(protocol::club::kQuickJoinClub);
  client.run(1);
  client.open(kHomeView).run(3);
  EXPECT_FALSE(guides(client).isGuiding()) << "in the first weeks no club is strong enough";
  client.clock().advance(90 * 86400);
  client.run(2);
  auto& derby = client.client().get<ClubArenaSystem>();
  const auto waitUntil = [&](const std::function<bool()>& done) {
    for (int day = 0; day < 15 && !done(); ++day) {
      client.clock().advance(86400);
      client.run(2);
      derby.requestGetMainInfo();
      client.run(1);
    }
  };
  waitUntil([&] { return derby.getClubArena().takesPart && derby.isResting(); });
  ASSERT_TRUE(derby.isResting());
  client.open(kHomeView).run(2);
  closeNews(client);
  client.run(1);
  EXPECT_FALSE(guides(client).isGuiding()) << "on its day of rest";
  waitUntil([&] { return !derby.isResting(); });
  comeHome(client);
  EXPECT_EQ(guides(client).getCurrentScriptName(), "clubArenaGuide");
  follow(client, {"home.arena_btn", "arenaEnter.clubArena_btn"});
  client.wait("ClubArenaView");
  follow(client, {"clubarena.guidetouchpanel", "clubarena.reward_btn"});
  EXPECT_FALSE(guides(client).isGuiding());
}

/// The whole first tutorial of the Moth Map: two cells, a companion and the first perk.
TEST(Guides, LeadThroughTheFirstStepsOnTheMothMap) {
  TestClient client(starsUpTo("M02P04").with("player.level", 35), {.stories = true});
  completeAllExcept(client, {"mythGuide"});
  comeHome(client);
  EXPECT_EQ(guides(client).getCurrentScriptName(), "mythGuide");
  follow(client, {"home.myth_btn", "mythMap.dft_1", "mythDft.point_1"});
  for (const char* words : {"Moths ate", "Open squares"}) {
    client.hand().waitFor(
        [&] {
          const auto all = client.texts();
          return std::ranges::any_of(all, [&](const auto& text) { return text.starts_with(words); });
        },
        words);
    client.hand().tap({568, 320});
  }
  follow(client, {"grid.ground_1", "grid.ground_1"});
  client.wait("mythChooseHeroView").run(1);
  EXPECT_TRUE(isOccupied(client.client())) << "an invitation would cover the choice";
  client.tap("inviteBtn").tap("Invite");
  follow(client, {"grid.ground_2", "grid.ground_2"});
  EXPECT_FALSE(guides(client).isGuiding());
  EXPECT_TRUE(guides(client).isSaved("mythGuide"));
}

/// The Moth Map's door stands behind "Side Stages". While that list is open, the door has a place there, too. A tutorial
/// that finds no place to point at would count as done, although the player has seen nothing of it.
TEST(Guides, PointAtADoorWhoseListWasOpenBefore) {
  TestClient client(starsUpTo("M02P04").with("player.level", 35), {.stories = true});
  completeAllExcept(client, {"mythGuide"});
  comeHome(client);
  guides(client).stop();
  client.run(1).tap("Side Stages").run(1).client().stage().key(Key::Back);
  client.run(1).clock().advance(15 * 60);
  client.tap("Bag").run(1).client().stage().key(Key::Back);
  client.run(2);
  closeNews(client);
  follow(client, {"home.myth_btn", "mythMap.dft_1"});
}

/// The tutorial comes only when the player can pay for a perk.
TEST(Guides, LeadToTheFirstPerkOnceItCanBePaid) {
  NewPlayer player = starsUpTo("M02P04").with("player.level", 35);
  const auto due = [&player] {
    TestClient client(player, {.stories = true});
    completeAllExcept(client, {"mythPerkGuide"});
    client.open(kHomeView).run(3);
    if (!guides(client).isGuiding()) return false;
    follow(client, {"home.myth_btn", "myth.grow_btn", "myth.grow_point1", "myth.develop_btn"});
    client.run(1);
    EXPECT_EQ(client.player().at("player.mythData.grow.MG_1_1").integer(), 1);
    return true;
  };
  EXPECT_FALSE(due());
  player.withItem("IR_MythGrow", 10);
  EXPECT_TRUE(due());
}

/// After a restart the tutorial goes on where it was. A player who has left the first floor doesn't need it any more.
TEST(Guides, GoOnAfterARestartOnTheMothMap) {
  TestClient before(starsUpTo("M02P04").with("player.level", 35), {.stories = true});
  completeAllExcept(before, {"mythGuide"});
  comeHome(before);
  follow(before, {"home.myth_btn", "mythMap.dft_1", "mythDft.point_1"});
  for (int words = 0; words < 2; ++words) before.wait("exhibition").run(1).hand().tap({568, 320});
  follow(before, {"grid.ground_1"});

  TestClient after({}, {.stories = true, .sharesServerOf = &before});
  after.client().get<CustomDataSystem>().load([] {});
  after.run(0.2);
  comeHome(after);
  EXPECT_EQ(guides(after).getCurrentScriptName(), "mythGuide");
  follow(after, {"home.myth_btn", "grid.ground_1"});
  after.wait("mythChooseHeroView");

  after.player().set("player.mythData.points.MP101", 1);
  TestClient later({}, {.stories = true, .sharesServerOf = &before});
  later.client().get<CustomDataSystem>().load([] {});
  later.run(0.2).open(kHomeView).run(2);
  closeNews(later);
  later.run(1);
  EXPECT_FALSE(guides(later).isGuiding());
  EXPECT_TRUE(guides(later).isSaved("mythGuide"));
}

/// The first floor is made for the tutorial. Players who set out again get another floor, in which the tutorial would
/// point at nothing.
TEST(Guides, AreOverAfterTheFirstRunOnTheMothMap) {
  TestClient before(starsUpTo("M02P04").with("player.level", 35), {.stories = true});
  completeAllExcept(before, {"mythGuide"});
  comeHome(before);
  follow(before, {"home.myth_btn", "mythMap.dft_1", "mythDft.point_1"});
  before.wait("exhibition");

  TestClient after({}, {.stories = true, .sharesServerOf = &before});
  after.client().get<CustomDataSystem>().load([] {});
  MythSystem& map = after.client().get<MythSystem>();
  map.quitGame([](const auto&) {});
  after.run(1);
  after.player().set("player.mythData.times", 1);
  map.requestSetOut("MM01P01", [] {});
  after.run(1).open(kHomeView).run(2);
  closeNews(after);
  after.run(2);
  EXPECT_TRUE(map.getMythGame().isOpen());
  EXPECT_FALSE(guides(after).isGuiding());
}

/// The tutorial upgrades the book of a school first, and then one of its poses twice.
TEST(Guides, LeadThroughTheFirstPoseOfASchool) {
  TestClient client(
      starsUpTo("M02P04").with("player.level", 56).withItem("IR_Stone", 100).with("player.bag.IR_Gold.count", 11000),
      {.stories = true});
  completeAllExcept(client, {"sectGuide"});
  const auto isDueWith = [](TestClient& reader, int gold) {
    reader.player().set("player.bag.IR_Gold.count", gold);
    reader.run(0.2);
    return !checkLevelUpGuide(reader.client()).empty();
  };
  EXPECT_FALSE(isDueWith(client, 10'999));
  EXPECT_TRUE(isDueWith(client, 11'000)) << "a page for 5000, and two steps for 2000 and 4000";
  const auto enter = [](TestClient& reader) {
    comeHome(reader);
    follow(reader, {"home.schools_btn"});
    reader.wait("exhibition").run(0.5).hand().tap({568, 320});
  };
  enter(client);
  follow(client, {"sectList.book_1"});
  client.wait("Read the first page").run(0.5);
  EXPECT_TRUE(isOccupied(client.client())) << "an invitation would end the tutorial, though all touches are free";
  client.client().stage().key(Key::Back);
  EXPECT_EQ(client.run(3).viewName(), kHomeView.name) << "the player can leave without paying";
  client.clock().advance(15 * 60);
  enter(client);
  follow(client, {"sectList.book_1", "sectList.read_btn"});
  // A player who closes the game here has paid for reading. The tutorial goes on with what is left.
  TestClient after({}, {.stories = true, .sharesServerOf = &client});
  after.client().get<CustomDataSystem>().load([] {});
  EXPECT_FALSE(isDueWith(after, 5999));
  EXPECT_TRUE(isDueWith(after, 6000));
  enter(after);
  follow(after, {"sectList.book_1", "sectBook.posture", "sectPosture.up_btn", "sectPosture.up_btn"});
  EXPECT_FALSE(guides(after).isGuiding());
  EXPECT_EQ(after.player().at("player.bag.IR_Stone.count").integer(), 0);
}

/// Another school's book would cost the Sequins that the pose needs.
TEST(Guides, LeadToTheSchoolThatThePlayerHasBegun) {
  TestClient client(
      starsUpTo("M02P04").with("player.level", 56).withItem("IR_Stone", 100).with("player.bag.IR_Gold.count", 11000),
      {.stories = true});
  completeAllExcept(client, {"sectGuide"});
  client.client().get<SectSystem>().requestUpCatalog("Sect_3");
  comeHome(client);
  follow(client, {"home.schools_btn"});
  client.wait("exhibition").run(0.5).hand().tap({568, 320});
  follow(client, {"sectList.book_1", "sectBook.posture", "sectPosture.up_btn", "sectPosture.up_btn"});
  EXPECT_EQ(client.player().at("player.develop.sectInfo.sects.Sect_3.postures.Sect_3_P1.level").integer(), 2);
}

/// Enters the third fight of the campaign, with its stories marked as seen.
void enterThirdFight(TestClient& client) {
  client.client().get<CustomDataSystem>().setValues(PrefixType::kStory,
                                                    Value::map({{"ch1_3a_V3", true}, {"ch1_3b_V3", true}}));
  client.open(kHomeView);
  client.client().get<StageFights>().enter("M01P03");
  client.wait("battlePlayer");
}

/// A player who leaves the fight before the guide's last text sees all texts again, because the guide blocks the cards
/// until then. After a victory they are not needed any more.
TEST(Guides, RepeatAllTextsOfTheThirdFightUntilTheLastWasRead) {
  TestClient client(starsUpTo("M01P02").with(protocol::develop::heroPath("H014", "level"), 60), {.stories = true});
  const auto name = [&] { return guides(client).getCurrentScriptName(); };
  const auto readUpTo = [&](const char* last) {
    enterThirdFight(client);
    client.wait("Both sides gather light").run(1);
    EXPECT_EQ(name(), "guide_click_point3_1") << "before " << last;
    for (int i = 0; i < 400 && name() != last; ++i) {
      if (guides(client).isGuiding()) client.hand().tap({568, 320});
      client.run(0.5);
    }
    ASSERT_EQ(name(), last);
    client.hand().tap({568, 320});
  };
  for (const char* last : {"guide_click_point3_1", "guide_click_point3_3"}) {
    readUpTo(last);
    dynamic_cast<BattleMainMediator&>(*client.client().scene().topView()).leave();
    client.wait("NewStageLoseView").run(1);
  }
  readUpTo("guide_click_point3_3");
  for (int i = 0; i < 400 && !client.shows("StageWinView"); ++i) {
    ASSERT_NE(name(), "guide_click_point3_5") << "the battle must be won before this text";
    const Node* card = client.client().stage().root().find("op.panel1.card" + std::to_string(i % 3 + 1));
    if (card && card->shown()) client.hand().tap(card->worldBounds().center());
    client.run(0.3);
  }
  EXPECT_FALSE(wantsGuide(client.client(), kBarPoint));
}

/// Enters the third fight with two heroes, so that one can play while the other one acts.
void enterThirdFightWithTwo(TestClient& client) {
  client.player().set(protocol::develop::heroPath("H002"), Value::map({{"level", 1}}));
  Team team;
  team.setWaves({{{1, "H014"}, {4, "H002"}}});
  client.player().set("player.teams.MAIN", team.toValue());
  client.run(0.3);
  enterThirdFight(client);
}

/// The guide in the third fight shows whose turn it is. The server computes the battle with the same guide.
TEST(Guides, ExplainTheThirdFight) {
  TestClient client(starsUpTo("M01P02"), {.stories = true});
  enterThirdFightWithTwo(client);
  std::vector<std::string> words;
  for (int i = 0; i < 400 && guides(client).getCurrentScriptName() != "guide_click_point3_4"; ++i) {
    client.run(0.2);
    const std::string name = guides(client).getCurrentScriptName();
    if (name.empty() || name == "guide_click_point3_4") continue;
    client.run(0.5);
    savePicture(client, name);
    words.push_back(name);
    client.hand().tap({568, 320});
  }
  EXPECT_EQ(words, (std::vector<std::string>{"guide_click_point3_1", "guide_click_point3_2", "guide_click_point3_3"}));
  client.run(0.5);
  savePicture(client, "guide_click_point3_4");
  const BattleModel& battle = dynamic_cast<BattleMainMediator&>(*client.client().scene().topView()).model();
  const auto energy = [&] { return battle.player(client.client().roleId())->energy(battle.time); };
  const double before = energy();
  follow(client, {"battle.card"});
  EXPECT_LT(energy(), before) << "the tap has played the card";
  client.wait("The mark is on gold").run(0.5);
  savePicture(client, "guide_click_point3_5");
  const BattlePlayerModel& player = *battle.player(client.client().roleId());
  EXPECT_EQ(gradeAt(battle, player, battle.tapTime()), ComboGrade::Perfect)
      << "the fight is paused at the perfect time";
  follow(client, {"battle.card"});
  client.run(0.1);
  EXPECT_EQ(player.combo.count, 2);
  EXPECT_GT(player.combo.bonus, 0.1);
  EXPECT_FALSE(wantsGuide(client.client(), kBarPoint)) << "the tutorial is complete";
}

/// The tutorial points at one card, but a tap on any other playable card counts as well.
TEST(Guides, AcceptAnyPlayableCard) {
  TestClient client(starsUpTo("M01P02"), {.stories = true});
  enterThirdFightWithTwo(client);
  auto& screen = dynamic_cast<BattleMainMediator&>(*client.client().scene().topView());
  const BattlePlayerModel& player = *screen.model().player(client.client().roleId());
  int played = 0;
  for (const char* words : {"guide_click_point3_4", "guide_click_point3_5"}) {
    for (int i = 0; i < 400 && guides(client).getCurrentScriptName() != words; ++i) {
      client.run(0.2);
      if (guides(client).isGuiding()) client.run(0.5).hand().tap({568, 320});
    }
    client.run(0.5);
    const Node* asked = client.client().guideTargets().find("battle.card");
    const Node* another = nullptr;
    for (const BattleRoleModel& role : screen.model().roles())
      for (const BattleRoleModel::Card& card : role.cards())
        if (const Node* node = screen.find(role.id, card.id);
            node && node != asked && whyNotCard(screen.model(), player, role, card) == WhyNot::Nothing)
          another = node;
    ASSERT_TRUE(asked && another) << words;
    client.hand().tap(another->worldBounds().center());
    client.run(0.3);
    EXPECT_FALSE(guides(client).isGuiding());
    EXPECT_EQ(player.combo.count, ++played) << words;
  }
  EXPECT_FALSE(wantsGuide(client.client(), kBarPoint)) << "the tutorial is complete";
}

/// When the player plays before the guide asks for it, the guide still explains the next card in the same turn, at a
/// card that can be played. The tap that closes the text has played the first card.
TEST(Guides, PointAtACardThatCanBePlayed) {
  // How many cards the player plays before the guide explains the next one. After six there is no energy for another.
  for (const int own : {1, 2, 5, 6}) {
    TestClient client(starsUpTo("M01P02"), {.stories = true});
    enterThirdFightWithTwo(client);
    auto& screen = dynamic_cast<BattleMainMediator&>(*client.client().scene().topView());
    const std::string& me = client.client().roleId();
    int played = 0;
    const Connection counting = screen.told().connect([&](const Timeline& line, const RecordedEvent& event) {
      const BattleRoleModel* role = screen.model().role(line.id);
      played += role && role->owner == me && event.name() == record::BeginSkill::kName;
    });
    const auto name = [&] { return guides(client).getCurrentScriptName(); };
    const char* next = "guide_click_point3_5";
    for (int i = 0; i < 3000 && name() != next; ++i) {
      client.run(0.1);
      ASSERT_NE(name(), "guide_click_point3_4") << own;
      if (name() == "guide_click_point3_3") {
        client.run(0.5).hand().tap(client.client().stage().root().find("op.panel1.card1")->worldBounds().center());
        client.run(0.1);
        EXPECT_EQ(played, 1) << "the tap on the text has played the card below it";
        continue;
      }
      if (!name().empty()) {
        client.run(0.5).hand().tap({568, 320});
        continue;
      }
      const bool begins = !screen.model().player(me)->combo.running;
      for (const BattleRoleModel& role : screen.model().roles())
        for (const BattleRoleModel::Card& card : role.cards())
          if (Node* node = screen.find(role.id, card.id); node && node->shown() && (played < own || begins) &&
                                                          name().empty() && !screen.model().isWaiting(role.id, card.id))
            client.hand().tap(node->worldBounds().center());
      if (played >= own && client.shows("turn.btn_done")) client.tap("turn.btn_done");
    }
    ASSERT_EQ(name(), next) << own;
    const int before = played;
    EXPECT_GT(before, 0);
    follow(client, {"battle.card"});
    EXPECT_FALSE(guides(client).isGuiding());
    const double time = screen.model().time;
    client.run(1);
    EXPECT_GT(screen.model().time, time) << "the fight goes on";
    EXPECT_GT(played, before) << "the tap has played the card";
    EXPECT_TRUE(client.client().storage().boolean(me + "_battle_timing")) << own << ": played at the perfect time";
  }
}

/// The node at which a tutorial points may disappear for good. The player must not stay behind the tutorial's mask.
TEST(Guides, EndWhenTheirTargetDisappears) {
  TestClient client({}, {.stories = true});
  client.open(kHomeView).run(1);
  Node& target = client.client().stage().root().make<Node>();
  target.setSize({60, 60}).setPosition(568, 320);
  client.client().guideTargets().setClickEnv("battle.card", target, [] {});
  const auto hideFor = [&](double seconds) {
    target.setVisible(false);
    client.run(seconds);
    target.setVisible(true);
    client.run(0.2);
  };
  int ends = 0;
  guides(client).play({"guide_2"}, [&](StoryContext*) { ++ends; });
  client.wait("guider");
  hideFor(0.5);
  EXPECT_EQ(ends, 0) << "the target may be hidden for a moment";
  hideFor(1.5);
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(client.shows("guideMask"));

  guides(client).play({"equipGuide"});
  client.wait("guider");
  Node& entrance = *client.client().guideTargets().find("home.equip_btn");
  entrance.setVisible(false);
  client.run(1.5);
  EXPECT_FALSE(client.shows("guideMask")) << "the player can touch everything";
  entrance.setVisible(true);
  client.run(0.2);
  EXPECT_TRUE(client.shows("guideMask")) << "the target is back";
  follow(client, {"home.equip_btn"});
}

/// A hint without a mask follows its node when the window changes its shape, and disappears with it.
TEST(Guides, HintsFollowTheirTarget) {
  TestClient client;
  Node& screen = client.client().stage().root().make<Node>();
  Node& target = screen.make<Node>();
  target.setSize({60, 60}).setPosition(568, 320);
  const Node& hint = WeakGuideWidget::show(client.client(), screen, target, {.text = "Here"});
  EXPECT_EQ(hint.worldBounds().center(), target.worldBounds().center());
  target.setPosition(700, 100);
  client.run(0.1);
  EXPECT_EQ(hint.worldBounds().center(), target.worldBounds().center());
  target.remove();
  client.run(0.1);
  EXPECT_FALSE(hint.visible());
}

/// The number of cards and portraits that look playable.
int countPlayable(const Node& node) {
  if (!node.visible()) return 0;
  const auto* card = dynamic_cast<const SkillCardWidget*>(&node);
  const auto* head = dynamic_cast<const UniqueSkillHead*>(&node);
  int playable = (card && card->payable()) || (head && head->ready());
  for (const auto& child : node.children()) playable += countPlayable(*child);
  return playable;
}

/// A new player watches the prologue, taps at the five places at which it points, and comes to the login screens. It is
/// shown only once.
TEST(Prologue, LeadsToTheLogin) {
  TestClient client({}, {.loggedIn = false, .stories = true});
  client.wait("GuideNoticeView").run(1);
  savePicture(client, "prologue-notice");
  // Lets a frame take much too long.
  const auto runSlowFrame = [&] {
    client.clock().advance(0.2);
    client.client().step(0.2f);
  };
  int prompts = 0;
  for (int i = 0; i < 1200 && client.viewName() != "loginView"; ++i) {
    client.run(0.05);
    runSlowFrame();
    if (i % 6 == 0) savePicture(client, "prologue-" + std::to_string(1000 + i));
    if (guides(client).isGuiding()) {
      ++prompts;
      EXPECT_EQ(countPlayable(client.client().stage().root()), 1) << "only the wanted card may look playable";
      follow(client, {"battle.card"});
    } else if (client.client().get<StoryDirector>().getStoryAgent().isRunning()) {
      client.hand().tap(Vec2{568, 320});
    }
  }
  EXPECT_EQ(prompts, 5);
  EXPECT_EQ(client.viewName(), "loginView");
  EXPECT_EQ(client.client().get<Audio>().currentMusic(), "Mus_Login_Scene");
  EXPECT_FALSE(wantsPrologue(client.client()));
}

/// When the prologue is skipped just before it begins, its first text must not start behind the login screens.
TEST(Prologue, DoesNotBeginOnceItWasSkipped) {
  int skipped = 0;
  // Seconds after the pictures are ready.
  for (double delay = 1;; delay += 0.1) {
    TestClient client({}, {.loggedIn = false, .stories = true});
    const StoryAgent& stories = client.client().get<StoryDirector>().getStoryAgent();
    client.wait("GuideNoticeView").wait("100%").run(delay);
    if (stories.isRunning()) {
      EXPECT_EQ(client.client().get<Audio>().currentMusic(), "Mus_XZ_1");
      break;
    }
    client.client().stage().key(Key::Back);
    client.wait("loginView").run(1);
    EXPECT_FALSE(stories.isRunning()) << delay;
    ++skipped;
  }
  EXPECT_GT(skipped, 2);
}

/// A player who closes the game in the middle of a battle gets his stamina back.
TEST(StaminaOfAFight, IsPaidBackWhenTheFightHasNoResult) {
  TestClient client;
  const auto stamina = [&] { return client.player().at("player.bag.IR_Power.count").integer(); };
  GameServer& server = client.server();
  const std::string role = client.client().roleId();
  const auto before = stamina();
  server.request(role, protocol::stage::kEnterStage, Value::map({{"mapId", "M01"}, {"pointId", "M01P01"}}));
  EXPECT_EQ(stamina(), before - 6);
  for (int login = 0; login < 2; ++login) server.request(role, kRequestPlayerInfo);
  EXPECT_EQ(stamina(), before) << "it is paid back only once";
}

/// Whatever a player taps during a tutorial, he must be able to leave it and go on.
TEST(Guides, CanAlwaysBeLeft) {
  for (std::uint64_t seed = 1; seed <= 6; ++seed) {
    TestClient client(starsUpTo("M02P08").with("player.level", 11), {.stories = true});
    comeHome(client);
    std::string last;
    Monkey(client.hand(), seed, [&](const std::string& action) { last = action; }).play(60);
    // The tutorial may still wait for something. Whatever holds up the player must offer to skip it.
    for (int seconds = 0; seconds < 20 && client.shows("guideMask"); ++seconds) {
      client.run(1);
      if (client.shows("guideSkipButton.btn_skip")) client.tap("guideSkipButton.btn_skip").run(2);
    }
    EXPECT_FALSE(client.shows("guideMask")) << seed << ": " << last;
  }
}

/// The signals that tutorials wait for and the nodes at which they point must exist in the code.
TEST(Guides, FindTheirSignalsAndTargets) {
  TestClient client;
  std::string code;
  for (const auto& file : std::filesystem::recursive_directory_iterator(QEL_SOURCE_FOLDER "/src/qel"))
    if (file.is_regular_file()) code += readFile(file.path().string()).value_or("");
  for (const HeroEntrance& entrance : client.client().get<HeroEntrances>().all())
    code += "\"strengthen." + entrance.id + "_btn\"";
  const auto known = [&](const std::string& name) {
    if (name.starts_with("home.") || name.starts_with("arenaEnter."))
      // These names are made from the ids of entrances.
      return true;
    // Names in a row end with a number that code adds.
    const std::size_t digits = name.find_last_not_of("0123456789") + 1;
    return code.find("\"" + name + "\"") != std::string::npos ||
           code.find("\"" + name.substr(0, digits) + "\"") != std::string::npos;
  };
  const auto& scripts = client.client().get<StoryLibrary>().all();
  std::set<std::string> entrances;
  for (const HomeEntrance* entrance : client.client().get<HomeEntrances>().all()) entrances.insert(entrance->id);
  for (const std::string& id : notEmpty(testConfig().getKeysOfTable("Guide"))) {
    ASSERT_TRUE(scripts.contains(id)) << id;
    const Value& guide = testConfig().getRecordById("Guide", id);
    EXPECT_TRUE(entrances.contains(guide["Entrance"].text())) << id;
    const std::function<void(const Value&)> check = [&](const Value& step) {
      for (const Value& inner : step.items()) check(inner);
      for (const Value& inner : step["concurrent"].items()) check(inner);
      for (const Value& each : step["branch"].items()) check(each["do"]);
      for (const char* what : {"wait", "click"})
        if (step.contains(what)) EXPECT_TRUE(known(step[what].text())) << id << " needs " << step[what].text();
      for (const Value& key : step["ids"].items()) EXPECT_TRUE(known(key.text())) << id << " needs " << key.text();
    };
    for (const StoryScript::Scene& scene : scripts.at(id)->scenes) check(scene.steps);
  }
}

}  // namespace
}  // namespace qel
