/*
 * Drives a whole client against a test server and checks the home screen: its layout, locked
 * entrances, red points, announcements of new functions and prompts. The usual path is to prepare
 * a player or client options, open the home, change player data, the clock or a captured variable,
 * and then let the client run for a moment so that the screen can follow. Results are read from
 * the shown nodes or from models such as NewFunctions and HomeEntrances. Variables that an
 * entrance captures by reference or pointer are declared before the client, so they outlive it.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/Backdrop.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/RedPoint.h"
#include "engine/widgets/Sprite.h"
#include "protocol/adventure.h"
#include "protocol/stage.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/friends/api.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/home/controller/NewFunctions.h"
#include "qel/gameplay/home/model/SystemPrompts.h"
#include "qel/gameplay/home/view/EntranceWidget.h"
#include "qel/gameplay/practice/api.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/ruxfight/model/RuxFightPlan.h"
#include "support/HasRedPoint.h"
#include "support/LayoutFaults.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

/// A home screen with forty entrances, some of them locked, as after years of new features.
TestOptions fortyEntrances(Size screen, std::string* entered = nullptr) {
  // With i from 0 to 39, the left gets 9 entrances, the right 18 and the bottom 13. Ids count from
  // 0 but names from 1, so the id "way1" belongs to "Way 2". The lambdas keep the pointer
  // `entered`, not the string, so the caller's string must outlive the client; null means that
  // taps are not recorded.
  TestOptions options;
  options.screen = screen;
  options.client = [entered](Client& client) {
    static constexpr const char* kIcons[] = {"casting",    "events",    "shop",   "letter", "arena",    "roadshow",
                                             "fairground", "club",      "heroes", "bag",    "wardrobe", "quests",
                                             "friends",    "scrapbook", "ladder", "hatbox"};
    using Place = HomeEntrance::Place;
    for (int i = 0; i < 40; ++i) {
      const std::string name = "Way " + std::to_string(i + 1);
      // The test for multiples of five comes first, so i = 33, which fits both conditions (33 % 5
      // = 3 and 33 % 7 = 5), waits for Arena_System and not for Hero_Equip.
      client.get<HomeEntrances>().add({.id = "way" + std::to_string(i),
                                       .place = i < 9    ? Place::Left
                                                : i < 27 ? Place::Right
                                                         : Place::Bottom,
                                       // Smaller than the order of all entrances of the game, so these come first.
                                       .order = i - 1000,
                                       .icon = kIcons[i % std::size(kIcons)],
                                       .name = name,
                                       .unlock = i % 5 == 3   ? "Arena_System"
                                                 : i % 7 == 5 ? "Hero_Equip"
                                                              : "",
                                       .open =
                                           [entered, name] {
                                             if (entered) *entered = name;
                                           },
                                       .hasNew = [i] { return i % 4 == 0; }});
    }
  };
  return options;
}

// "Way 26" is a good sample of what lies behind "more": i = 25 is on the right and free of locks,
// since 25 % 5 = 0 and 25 % 7 = 4. Its neighbour "Way 27" has 26 % 7 = 5 and would be locked.
// Because `entered` still holds "Way 2" from the tap before, the last check can't pass unless the
// second tap arrives.
TEST(Home, FortyEntrancesStillLookRightAndAllAreInReach) {
  for (const Size screen : {Size{1136, 640}, Size{1386, 640}}) {
    std::string entered;
    TestClient client({}, fortyEntrances(screen, &entered));
    client.open(kHomeView).run(2);
    for (const std::string& fault : findLayoutFaults(client.client().scene().topView()->view())) ADD_FAILURE() << fault;
    client.savePictureIfWanted("forty-" + std::to_string(static_cast<int>(screen.width)) + ".png");
    client.tap("home.way1");
    EXPECT_EQ(entered, "Way 2");
    client.tap("home.right_more").run(1);
    client.savePictureIfWanted("more-" + std::to_string(static_cast<int>(screen.width)) + ".png");
    client.tap("Way 26");
    EXPECT_EQ(entered, "Way 26");
  }
}

TEST(Home, TheHeroStandsOnThePodiumWhateverTheWindow) {
  TestOptions options;
  options.screen = {1386, 640};
  TestClient client({}, options);
  client.open(kHomeView).run(1);
  // Asks for the backdrop, the figure and the podium anew on each call, so the second call
  // compares places after the resize. Less than one unit of distance counts as standing there,
  // which leaves room for rounding.
  const auto standsRight = [&] {
    auto& place = client.client().scene().topView()->view().child<Backdrop>("backgroundBG");
    for (const auto& child : place.children())
      if (dynamic_cast<Figure*>(child.get())) return (child->position() - place.podium()).length() < 1;
    // A screen without a hero counts as wrong, too.
    return false;
  };
  EXPECT_TRUE(standsRight());
  client.client().stage().resize({1136, 852}, {0, 0, 1136, 852});
  client.run(0.2);
  EXPECT_TRUE(standsRight());
}

TEST(Home, ShowsOnlyTheNextLockedEntrancesAndWhatUnlocksThem) {
  NewPlayer player = newPlayer();
  // The first three letters of a point are its map: "M01P02" is stored under "M01".
  for (const char* point : {"M01P02", "M01P03", "M01P06", "M01P08", "M02P07"})
    player.with(protocol::stage::pointPath(std::string(point, 3), point, "isPass"), true);
  TestClient client(player);
  client.open(kHomeView).run(1);
  // A hidden entrance is still a child of the view with an opacity of 0, so its existence alone
  // proves nothing.
  const auto isShown = [&client](const char* entrance) {
    return client.client().scene().topView()->view().child(entrance).opacity() > 0;
  };
  EXPECT_TRUE(isShown("right.club"));
  EXPECT_FALSE(isShown("right.camp")) << "it opens much later";
  // Tapping a locked entrance gives a tip with the missing condition, while the entrance itself
  // carries the short label "Level 11". Reaching exactly level 11 is enough to remove the label.
  client.tap("home.arena").wait("Reach level 11 to open Contests.");
  EXPECT_TRUE(client.shows("Level 11"));
  client.player().set("player.level", 11);
  client.run(1);
  EXPECT_FALSE(client.shows("Level 11"));
}

TEST(Home, ShowsTheCrestOfTheCampBesideTheName) {
  TestClient client(newPlayer().with("player.groupId", "Group_2"));
  client.open("homeView").run(1);
  const auto& crest = static_cast<const Sprite&>(*client.hand().find("camp_sign"));
  // The expected texture is fetched through the same lookup of pictures, so the check is that
  // Group_2 leads to the icon "camp2" in size 24, wherever the picture lies in its texture.
  EXPECT_EQ(crest.picture().texture, Pictures::icon("camp2", 24).texture);
}

TEST(Home, EntrancesKeepTheirPlaces) {
  TestClient client;
  client.open(kHomeView).run(1);
  // Collects the names from the left list and then from the right one, in the order of the
  // children. Comparing two such vectors therefore notices an entrance that moved, as well as one
  // that came or went.
  const auto entrances = [&client] {
    std::vector<std::string> names;
    for (const char* list : {"left", "right"})
      for (const auto& entrance : client.client().scene().topView()->view().child(list).children())
        names.push_back(std::string(entrance->name()));
    return names;
  };
  const auto first = entrances();
  EXPECT_TRUE(client.shows("Eight Evenings"));
  for (const char* point : {"M01P03", "M01P06", "M02P05"}) {
    client.player().set("player.stages." + std::string(point, 3) + ".points." + point + ".isPass", true);
    client.run(1);
    EXPECT_EQ(entrances(), first) << point;
    EXPECT_TRUE(client.shows("Eight Evenings")) << point;
  }
  // The entrance "Rehearsal" is now inside "Side Stages".
  client.tap("Side Stages").run(1).tap("Rehearsal").wait("StagePracticeView");
}

// The home is opened once before the level rises, because only what opens after that is news.
// Eight of the added entrances, from "way3" to "way38", wait for Arena_System, yet it is due just
// once: functions are announced, not entrances. The second opening of the home shows the tip and
// empties the list, but the red point has a life of its own and ends with the visit.
TEST(Home, AnnouncesAnUnlockedFunctionOnce) {
  TestClient client({}, fortyEntrances({1136, 640}));
  client.open(kHomeView).run(1);
  EXPECT_FALSE(client.shows("newFunctionView")) << "functions that were never locked are not announced";
  client.player().set("player.level", 11);
  client.run(1);
  EXPECT_EQ(client.client().get<NewFunctions>().due(), std::vector<std::string>{"Arena_System"});
  client.open(kHomeView).wait("Open now: Arena").run(1);
  EXPECT_TRUE(client.client().get<NewFunctions>().due().empty());
  EXPECT_FALSE(client.shows("newFunctionView")) << "a function without a link is only named in a tip";
  // Asks the server directly, because the client's own copy would not prove that the note was
  // stored there.
  const Value notes = client.server().request(client.client().roleId(), kRequestGetCustomData)["data"]["data"];
  EXPECT_TRUE(notes.has("global_NewFunction_Arena_System")) << "another device would announce it again";
  const HomeEntrances& entrances = client.client().get<HomeEntrances>();
  const auto all = entrances.all();
  const HomeEntrance& arena = **std::ranges::find(all, "arena", &HomeEntrance::id);
  EXPECT_TRUE(entrances.hasNew(arena)) << "the red point stays until the first visit";
  client.open(kArenaEntranceView).run(1);
  EXPECT_FALSE(entrances.hasNew(arena)) << "any way there counts as a visit";
  auto& marks = client.client().get<CustomDataSystem>();
  // Writes the note by hand, as if the function had just been unlocked, so that the visit has
  // something to remove.
  marks.setValue(PrefixType::kGlobal, newEntranceNote("Friend_Entrance"), 1);
  client.open(kFriendView).run(1);
  EXPECT_FALSE(marks.has(PrefixType::kGlobal, newEntranceNote("Friend_Entrance")))
      << "opening a popup counts as a visit, too";
}

/// What the player has seen is known only to the client, so nothing comes from the server that would refresh the red
/// points.
TEST(Home, RedPointsDisappearAfterAVisit) {
  TestClient client{newPlayer().with("player.level", 12).with(wonUpTo("M02P07"))};
  // The note that marks an entrance as new puts the red point on the scrapbook. Without it the
  // first expectation would depend on what else this player has to collect.
  client.client().get<CustomDataSystem>().setValue(PrefixType::kGlobal, newEntranceNote("Collect_Photograph"), 1);
  client.open(kHomeView).run(2);
  const auto hasPoint = [&](std::string_view entrance) { return hasRedPoint(client.hand().require(entrance)); };
  EXPECT_TRUE(hasPoint("scrapbook"));
  EXPECT_TRUE(client.shows("member.redpoint"));
  client.tap("scrapbook").wait("CollectionMainView").run(1).tap("btn_back").run(1);
  EXPECT_FALSE(hasPoint("scrapbook"));
  client.tap("member").wait("rechargeMainView").run(1).tap("btn_back").run(1);
  EXPECT_FALSE(client.shows("member.redpoint"));
}

/// The red point appears by time alone, because nothing comes from the server.
TEST(Home, HasARedPointOnTheRoadShowOnceAllVigourIsBack) {
  TestClient client(newPlayer().with("player.level", 40).with([](PlayerData& player) {
    player.set(protocol::adventure::roadPath("load"), Value::map({{"IR_Gold", Value::map({{"amount", 1}})}}));
    // The vigour was stored 230 seconds ago with 359 units. The first look comes about 232 seconds
    // after that time and the second about 242, so the missing unit has to arrive in between. A
    // change to either wait or to the offset must keep the two looks on different sides of that
    // moment.
    player.set("player.bag.IR_Vigour", Value::map({{"count", 359}, {"time", player.world().serverMillis() - 230'000}}));
  }));
  client.open(kHomeView).run(2);
  const auto hasPoint = [&client] { return hasRedPoint(client.hand().require("adventure")); };
  EXPECT_FALSE(hasPoint());
  client.run(10);
  EXPECT_TRUE(hasPoint());
}

TEST(Home, HasARedPointOnThePlayWhileRewardBoxesWait) {
  TestClient client;
  // Lets the client run for a second before it looks, so each call also gives the screen time to
  // follow the change made just before.
  const auto hasPoint = [&client] { return hasRedPoint(client.run(1).hand().require("stage_btn")); };
  client.open(kHomeView);
  EXPECT_FALSE(hasPoint());
  EXPECT_FALSE(hasRedPoint(client.hand().require("team"))) << "all heroes are on stage";
  // wonUpTo returns a function that edits player data. Elsewhere it is handed to the new player,
  // but here it is applied while the game runs.
  wonUpTo("M01P08", 3)(client.player());
  EXPECT_TRUE(hasPoint());
  // Recruiting has opened as well, and its popup comes first.
  client.open("stageView").run(2).tap("Let me see").run(1);
  client.open("stageView").run(2).tap("btn_prev").run(2).tap("btn_gifts").wait("getRewardView");
  client.open(kHomeView);
  EXPECT_FALSE(hasPoint()) << "all are taken";
}

TEST(Home, RedPointsDontCoverTheTagOfAnEntrance) {
  // The day changes while the player looks at the screen.
  std::string hour;
  TestOptions options;
  // The subtitle is read through a reference to `hour`, which is empty at first and filled while
  // the home is open. So the tag has to be laid out again, and the red point must make room for it
  // then.
  options.client = [&hour](Client& client) {
    client.get<HomeEntrances>().add({.id = "late",
                                     .place = HomeEntrance::Place::Right,
                                     .order = -1000,
                                     .icon = "seatWar",
                                     .name = "Late",
                                     .open = [] {},
                                     .hasNew = [] { return true; },
                                     .subtitle = [&hour] { return hour; }});
  };
  TestClient client{newPlayer(), options};
  client.open("homeView").run(2);
  hour = "From 21:00";
  client.run(2);
  client.savePictureIfWanted("home-hour.png");
  const Node& words = client.hand().require("From 21:00");
  // Climbs from the text to the button around it, whose direct children include the red point.
  const Node* entrance = &words;
  while (!dynamic_cast<const Button*>(entrance)) entrance = entrance->parent();
  for (const auto& child : entrance->children())
    if (dynamic_cast<const RedPoint*>(child.get())) {
      EXPECT_TRUE(child->visible());
      // The point may start no further left than the end of the text: with a text at x = 100 that
      // is 60 wide, its x must be at least 160.
      EXPECT_GE(child->worldBounds().x, words.worldBounds().x + words.worldBounds().width);
    }
}

TEST(Home, AnnouncesAllFunctionsThatAFightHasUnlocked) {
  TestClient client;
  // What the player wins from now on is news.
  client.open(kHomeView).run(1);
  client.player().set("player.stages.M01.points.M01P03.isPass", true);
  // The tap comes half a second after the popup and far from its button. The wait after it gives a
  // wrongly accepted tap time to close the popup before the name of the view is checked.
  client.open(kHomeView).wait("newFunctionView").run(0.5).hand().tap(Vec2{20, 20});
  client.run(0.5);
  ASSERT_EQ(client.viewName(), "newFunctionView") << "a tap in the first second must not close it";
  ASSERT_GT(client.client().get<NewFunctions>().due().size(), 1u);
  client.tap("newFunctionView.btn_ok").wait("Open now: ").run(2);
  EXPECT_TRUE(client.client().get<NewFunctions>().due().empty()) << "all were announced at once";
}

TEST(Home, DoesNotAnnounceAFunctionThatWasVisited) {
  TestClient client;
  client.open(kHomeView).run(1);
  client.player().set("player.stages.M01.points.M01P02.isPass", true);
  client.run(1);
  // Looks for this one function instead of comparing the whole list, since the same victory may
  // unlock others. The home is not opened again before the visit, so no announcement can take the
  // function off the list.
  const auto isNews = [&] { return std::ranges::count(client.client().get<NewFunctions>().due(), "Draw_Hero") > 0; };
  EXPECT_TRUE(isNews());
  client.open(kRecruitHeroView).run(1);
  EXPECT_FALSE(isNews());
}

TEST(Home, NamesOnlySomeOfManyNewFunctions) {
  TestClient client({}, fortyEntrances({1136, 640}));
  client.open(kHomeView).run(1);
  client.player().set("player.level", 60);
  client.run(1);
  // Must be read before the popup opens, because announcing empties the list. With 10 functions
  // due, one gets the card, five are named and the tip ends with "and 4 more". The assertion below
  // also keeps the unsigned subtraction of 6 from wrapping around.
  const std::size_t entrances = client.client().get<NewFunctions>().due().size();
  ASSERT_GT(entrances, 8u);
  // The first function has a card of its own, and five more are named.
  client.open(kHomeView).wait("newFunctionView").run(1).tap("newFunctionView.btn_ok");
  client.wait("and " + std::to_string(entrances - 6) + " more");
  EXPECT_TRUE(client.client().get<NewFunctions>().due().empty()) << "the others only get red points";
}

TEST(Home, AnEntranceWhoseTimeIsOverLeavesTheOpenPopupWithMore) {
  bool isThere = true;
  TestClient client(
      {}, {.client = [&isThere](Client& game) {
        game.get<HomeEntrances>().add(
            {.id = "fair", .order = 1000, .icon = "fairground", .name = "One Week Fair", .shown = [&isThere] {
               return isThere;
             }});
      }});
  client.open(kHomeView).run(2).tap("home.right_more").run(1);
  EXPECT_TRUE(client.shows("One Week Fair"));
  isThere = false;
  // `isThere` is a plain variable that nobody watches, so a change of player data follows it,
  // after which the open popup has to ask `shown` again.
  client.player().set("player.level", 2);
  client.run(1);
  EXPECT_FALSE(client.shows("One Week Fair"));
}

TEST(Home, OpensThePopupWithMoreEntrancesAgainAfterAFight) {
  TestClient client(newPlayer().with(wonUpTo("M01P03")));
  client.open(kHomeView).run(1).tap("Side Stages").run(1).tap("Rehearsal").wait("StagePracticeView").run(1);
  // Every battle closes all views in this way.
  client.client().switchScene("mainScene", Route::to(kStagePracticeView));
  // The scene was built anew and holds no popup, yet going back has to lead to the popup from
  // which the player came. Once the player closes it himself, this memory must be gone, or it
  // would return with each visit to the home.
  client.run(1).tap("btn_back").wait("homeMoreView").run(1);
  EXPECT_TRUE(client.shows("Rehearsal"));
  client.client().scene().popups().top()->close();
  client.run(1).open(kHomeView).run(1);
  EXPECT_NE(client.viewName(), "homeMoreView") << "the player has closed it";
}

TEST(Entrances, GoBehindMoreOnlyWhenTheyDontFit) {
  const HomeEntrance one;
  // Folding depends on the number of entrances here, so the same one is repeated. With 4 places, 4
  // entrances all fit. With 5, one place goes to "more", which leaves 3 shown and 2 folded.
  const auto folded = [&](std::size_t count) {
    return foldEntrances(std::vector<const HomeEntrance*>(count, &one), 4);
  };
  EXPECT_EQ(folded(4).shown.size(), 4u);
  EXPECT_EQ(folded(5).shown.size(), 3u);
  EXPECT_EQ(folded(5).folded.size(), 2u);
}

/// The Encore is one of many entrances in the Lobby, and open only in one week of eight.
TEST(Home, LeadsToTheEncoreWhileThereIsSomethingToPlay) {
  TestClient client(newPlayer().with("player.level", 20).with(wonUpTo("M01P06")));
  const auto shown = [&] {
    const std::vector<SystemPrompt> prompts = currentPrompts(client.client().world());
    return std::ranges::any_of(prompts, [](const SystemPrompt& one) { return one.text.starts_with("Encore"); });
  };
  const auto runs = [&] {
    return client.client().world().get<ActivityList>().getActivityById("Act_Encore") != nullptr;
  };
  // Advances a day at a time until the activity runs. Eight weeks are 56 days, so 60 steps pass
  // through a whole cycle from whatever day the clock starts at.
  for (int day = 0; day < 60 && !runs(); ++day) client.clock().advance(86'400), client.run(1);
  ASSERT_TRUE(runs());
  EXPECT_TRUE(shown());
  for (const HomeEntrance* entrance : client.client().get<HomeEntrances>().all())
    if (entrance->id == "Act_Encore") EXPECT_EQ(entrance->subtitle(), "Lively");
  client.player().set("player.activities.activityMap.Act_Encore.times", 0);
  client.run(1);
  EXPECT_FALSE(shown()) << "done for today";
}

TEST(Home, ShowsAPromptWhileAModeIsOpen) {
  const auto isOn = [](TestClient& client, const char* start, const char* end) {
    // Without days the Encore can't show a prompt, so a visible one must come from the team
    // battle. The tables are changed before the home opens, and each call opens it again with the
    // new hours.
    client.client().world().config().setField("SystemPrompt", "Encore_On", "Days", Value::list());
    client.client().world().config().setField("SystemPrompt", "TeamBattle_On", "Time",
                                              Value::map({{"start", start}, {"end", end}}));
    client.open(kHomeView).run(1);
    return client.client().scene().topView()->view().child("prompt").visible();
  };
  TestClient beginner;
  EXPECT_FALSE(isOn(beginner, "00:00:00", "23:59:59")) << "not open to new players";
  TestClient client(newPlayer().with("player.level", 20));
  EXPECT_FALSE(isOn(client, "00:00:00", "00:00:01"));
  EXPECT_TRUE(isOn(client, "00:00:00", "23:59:59"));
  client.savePictureIfWanted("home-prompt.png");
  client.tap("prompt").wait("teamBattleView");
}

TEST(Home, ShowsSeveralPromptsInTurn) {
  TestClient client(newPlayer().with("player.level", 40));
  World& world = client.client().world();
  for (const char* row : {"TeamBattle_On", "RUX_Enroll"})
    world.config().setField("SystemPrompt", row, "Time", Value::map({{"start", "00:00:00"}, {"end", "23:59:59"}}));
  client.open(kHomeView);
  const auto shown = [&] {
    std::string all;
    // Four looks, ten seconds apart, are joined into one text, so it doesn't matter which prompt
    // comes first.
    for (int turn = 0; turn < 4; ++turn) all += client.run(10).text("prompt.text") + "\n";
    return all;
  };
  const std::string both = shown();
  EXPECT_NE(both.find("partners wanted"), std::string::npos) << both;
  EXPECT_NE(both.find("takes names"), std::string::npos) << both;
  // The text is noted before the finger goes down, and ten seconds would otherwise be time enough
  // for the next prompt.
  const std::string read = client.text("prompt.text");
  Stage& stage = client.client().stage();
  stage.touch({.id = 9, .phase = Touch::Phase::Began, .at = client.hand().require("prompt").worldBounds().center()});
  EXPECT_EQ(client.run(10).text("prompt.text"), read) << "a finger lies on it";
  // Cancelling lifts the finger without completing a tap, so the prompt is not opened.
  stage.cancelTouches();
  client.player().set("player.tourData.day", RuxFightPlan::today(world));
  client.run(1);
  EXPECT_EQ(shown().find("takes names"), std::string::npos) << "the player has enrolled";
  // The team is created through the screen, so that the entry exists in which the three victories
  // are then written.
  client.open("teamBattleView").run(0.5).tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_create").run(1);
  client.player().set("player.tbInfo.team.players.1.passStages", 3);
  client.run(1);
  EXPECT_TRUE(currentPrompts(world).empty()) << "today's team has won all its fights";
}

}  // namespace
}  // namespace qel
