/*
 * Plays the campaign through a simulated client and checks which views appear, what is marked as
 * passed, what stays in the local storage and which requests the server gets. The tests prepare a
 * player, open the map or a result popup, or enter a fight directly, then let game time run while
 * they tap and wait for views by name. Campaign adds auto play and the steps that many tests
 * share: begin a fight, wait for its result, find the kept result. A result is stored on the
 * device until the server has dealt with it, so several tests cut the connection, log in again or
 * let the server fail, and then look at both sides. A few tests call small helpers such as spread
 * and leftPercent directly.
 */
#include <gtest/gtest.h>

#include "common/Json.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Stage.h"
#include "protocol/develop.h"
#include "protocol/stage.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/view/BattleModel.h"
#include "qel/battle/view/KeptResult.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/setting/api.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/stage/controller/MapWay.h"
#include "qel/gameplay/stage/controller/StageFights.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/gameplay/stage/view/NewStageLoseMediator.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "support/AutoBattle.h"
#include "support/DatabaseFile.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::stage;

/// Makes the player's heroes strong enough for the first points, and unlocks auto play.
void makeStrong(PlayerData& player) {
  // Just this one point is marked, not those before it. The next fight on the map therefore stays
  // M01P01, which the first test relies on.
  player.set("player.stages.M01.points.M01P05.isPass", true);
  // So strong that they win with any seed.
  for (const char* hero : {"H002", "H014"}) {
    player.set(protocol::develop::heroPath(hero, "level"), 60);
    player.set(protocol::develop::heroPath(hero, "quality"), 40);
  }
}

/// A client that fights at points of the campaign with auto play.
struct Campaign : TestClient {
  // The strong team comes with the default argument, so a test that passes its own player has to
  // add makeStrong itself. An argument of {} gives an ordinary new player with weak heroes.
  explicit Campaign(const NewPlayer& player = newPlayer().with(makeStrong), TestOptions options = {})
      : TestClient(player, std::move(options)) {
    // This also runs for clients that start logged out. fightWithoutAConnection therefore sets it
    // once more after the login.
    setAutoBattle(*this, true);
  }
  /// Opens the map and begins the next fight.
  void fight() {
    // Returns when the battle has begun, not when it is over, so callers go on with waitForResult.
    // News is closed first, because a popup over the map would take the tap on the fight button.
    open(kStageView);
    closeNews();
    tap("next.btn_fight").wait("battlePlayer");
  }
  /// Closes popups until only the map is left.
  void closeNews() {
    while (run(1).viewName() != kStageView.name) client().stage().key(Key::Back);
  }
  /// Logs in and plays the first battle, which ends while the server can't be reached.
  void fightWithoutAConnection() {
    // For clients created with loggedIn = false. They start with an ordinary new player, so the
    // heroes are made strong here, once the home view shows that the login is through.
    wait("loginView").tap("That is me").tap("Raise the curtain").wait("homeView");
    makeStrong(player());
    setAutoBattle(*this, true);
    run(1);
    fight();
    // The connection is cut after the battle has begun: entering the fight needs the server, and
    // just the delivery of the result is meant to fail.
    setReachable(false);
    // Long enough for the battle to end. No view is awaited, because the callers differ in what
    // they do next.
    run(200);
  }
  void waitForResult(const char* view) {
    // The name of the view also serves as the description of what was awaited. A caller that
    // expects a defeat or a refusal passes another view than stageWinView.
    hand().waitFor([this, view] { return viewName() == view; }, view, 200);
  }
  /// The key in the local storage under which a result for this server is kept.
  std::string resultKey() { return client().roleId() + "_StageResult@" + player().at("player.createTime").text(); }
  std::int64_t held(std::string_view id) { return player().at("player.bag." + std::string(id) + ".count").integer(); }
  // Asks the client's own world, so a point counts as passed here once the client has learned of
  // it, not when the battle ends on the screen.
  bool passed(std::string_view point) { return client().world().get<Stages>().isPass(point); }

  /// How often the map has celebrated that it was passed.
  int celebrated = 0;
  // Declared after celebrated, so the counter is already 0 when the first signal can arrive. The
  // comparison gives 1 for the awaited signal and 0 for others. The callback holds this, so a
  // Campaign must stay where it was created.
  const Connection counting = client().guideTargets().onSignal(
      [this](const std::string& signal) { celebrated += signal == "exit_stage_new_map_anim"; });
};

TEST(Campaign, AFightLeadsToItsResultAndTheNextPoint) {
  Campaign game;
  game.fight();
  game.waitForResult("stageWinView");
  EXPECT_TRUE(game.passed("M01P01"));
  // An empty text means that no result waits for delivery any more: the server has accepted it.
  EXPECT_EQ(game.client().storage().text(game.resultKey()), "");
  game.run(1).tap("main.btn_ok").run(1);
  // Whether a new level is reached depends on the experience gained, so this popup is closed if it
  // comes and not required. Other tests do the same after a victory.
  if (game.viewName() == "playerLevelupView") game.tap("main");
  game.wait("stageView").run(2);
  EXPECT_EQ(game.text("next.name"), "2 · Wash Day");
  // One fight must lead to exactly one delivery, even after the result was closed and the map was
  // opened.
  ASSERT_EQ(game.sent(kFinishStage).size(), 1u);
}

TEST(Campaign, TheResultStaysOpenWhileStaminaIsMissing) {
  Campaign game{newPlayer().with(makeStrong).with("player.level", 20).with(wonUpTo("M02P01"))};
  game.fight();
  game.waitForResult("stageWinView");
  // Set the stamina, because a new level may have brought some.
  game.player().set("player.bag.IR_Power.count", 0);
  game.run(1).tap("main.btn_next").run(1);
  if (game.viewName() == "playerLevelupView") game.tap("main").run(1);
  // Without stamina the button opens the popup with sources above the result instead of starting
  // the fight. When it closes, the result must still be there, so that the same button works once
  // there is enough.
  EXPECT_EQ(game.viewName(), "SourceView");
  game.client().scene().popups().top()->close();
  game.run(1);
  ASSERT_EQ(game.viewName(), "stageWinView");
  game.player().set("player.bag.IR_Power.count", 60);
  game.run(0.5).tap("main.btn_next").wait("battlePlayer");
}

/// If the next point is too hard for the team, the map shows a warning and ways to grow stronger. So the result popup
/// must not offer that fight.
TEST(Campaign, AVictoryOffersNoNextFightThatIsTooHard) {
  for (const bool strong : {false, true}) {
    NewPlayer player = newPlayer().with("player.level", 20).with(wonUpTo("M02P04"));
    // Both passes use the same progress and level. Just the strength of the heroes differs, so it
    // alone decides whether the next fight is offered.
    if (strong) player.with(makeStrong);
    TestClient game{player};
    // The popup is opened with a made-up result, so no battle has to be played, and the weak team
    // can be given a victory too.
    game.open(kStageWinView, {.pointId = "M02P04", .stars = 3}).run(2);
    Node& main = game.client().scene().popups().top()->view().child("main");
    EXPECT_EQ(main.child("btn_next").visible(), strong);
    EXPECT_EQ(game.shows("It is about to rain."), strong) << "the description of the next point";
    game.savePictureIfWanted("win-next.png");
    // Checked with and without btn_next beside it: hiding that button must not move this one.
    EXPECT_EQ(main.child("btn_ok").worldBounds().center().x, 568) << "the button keeps its place";
  }
}

/// If a popup with news came later, it would take a tap that is meant for a button.
TEST(Campaign, NewsAppearBeforeTheMapTakesTaps) {
  TestClient game;
  // What the player wins from now on is news.
  game.open(kHomeView).run(1);
  // wonUpTo returns a function that changes a player. It is called here on the running game, after
  // the home view has been open, and not while the player is created, when the progress would not
  // count as new.
  wonUpTo("M01P03")(game.player());
  game.client().switchScene("mainScene", Route::to(kStageView, {.mapId = "M01"}));
  game.wait("stageView");
  const Node& fight = game.client().scene().topView()->view().child("next.btn_fight");
  // Four taps within a second, begun as soon as the map is there. The first ones would start the
  // fight if the popup came late, and the later ones might close it. The comma keeps the tap and
  // the time after it in one loop body.
  for (int tap = 0; tap < 4; ++tap) game.hand().tap(fight.worldBounds().center()), game.run(0.25);
  EXPECT_EQ(game.run(1).viewName(), "newFunctionView");
  const Node& hero = game.client().scene().topView()->view().child("backgroundBG.hero");
  // Remembered while the popup is still open. Two seconds after it has closed the hero must stand
  // elsewhere, which shows that his walk has waited for the player to see it.
  const Vec2 before = hero.position();
  game.client().stage().key(Key::Back);
  game.run(2);
  EXPECT_NE(hero.position(), before) << "the hero moves only after the popup has closed";
  game.tap("next.btn_fight").wait("battlePlayer");
}

TEST(Campaign, NewHeroesAreShownOneAfterAnother) {
  Campaign game;
  const Rewards newHeroes{{.type = RewardType::kHero, .code = "H019"}, {.type = RewardType::kHero, .code = "H008"}};
  game.client().switchScene("mainScene", Route::to(kStageView));
  // The result lies above an open map, as after a real fight, so closing it leads back to the map,
  // which then introduces the heroes.
  game.wait("stageView").open(kStageWinView, {.pointId = "M01P01", .stars = 3, .firstRewards = newHeroes}).run(2);
  EXPECT_FALSE(game.client().scene().popups().top()->view().child("main.btn_next").visible())
      << "the map shows the new heroes first";
  game.client().stage().key(Key::Back);
  // The popups come in the order of the rewards, H019 before H008, and the second opens after the
  // first has been closed with its button.
  for (const char* name : {"Nolda", "Wexlo"}) game.wait(name).tap("Lovely").run(0.5);
  EXPECT_EQ(game.run(1).viewName(), kStageView.name);
}

TEST(Campaign, ANewHeroIsShownEvenIfTheGameIsClosedOnTheResult) {
  // Starts at the login, because the test goes through it twice: once before the reboot and once
  // after.
  TestClient game({}, {.loggedIn = false});
  game.tap("That is me")
      .tap("Raise the curtain")
      .wait("homeView")
      .open(kStageWinView, {.pointId = "M01P02", .firstRewards = {{.type = RewardType::kHero, .code = "H019"}}})
      .run(1);
  // The result is still open, so the map has had no chance to show the hero. The note about him
  // must outlive the running client for the map to show him after the next login.
  game.client().reboot();
  game.tap("Raise the curtain").wait("homeView").open(kStageView).wait("Nolda").tap("Lovely").run(1);
  EXPECT_EQ(game.viewName(), kStageView.name);
}

TEST(Campaign, HeroesWhomThePlayerHasDevelopedAreNotShownAsNew) {
  Campaign game;
  // Notes the hero as new without a result popup, as if a victory had brought him and the map had
  // not been opened since.
  game.client().get<StageSystem>().noteNewHeroes({{.type = RewardType::kHero, .code = "H019"}});
  // The second time he has been reset.
  for (const int level : {2, 1}) {
    game.player().set(protocol::develop::heroPath("H019"), Value::map({{"level", level}, {"quality", 10}}));
    // The first visit sees level 2 and must drop the note for good. If it merely skipped the
    // popup, the second visit would find him at level 1 again and introduce him as new.
    game.client().switchScene("mainScene", Route::to(kStageView));
    EXPECT_EQ(game.wait("stageView").run(2).viewName(), kStageView.name);
  }
}

TEST(Campaign, TheEliteCampaignIsNotAnnouncedOnItsOwnMap) {
  TestClient game;
  game.open(kHomeView).run(1);
  // Set after the home view has been open, so this progress is news. On the elite map itself the
  // popup about it would tell nothing new, so the map must be on top.
  game.player().set(pointPath("M02", "M02P08", "isPass"), true);
  game.open(kStageView, {.stageType = "ELITE"}).run(3);
  EXPECT_EQ(game.viewName(), kStageView.name);
  EXPECT_TRUE(game.shows("gala"));
}

TEST(Campaign, LeavingAfterTheLastEnemyWasDefeatedIsAVictory) {
  Campaign game;
  game.fight();
  const auto& screen = dynamic_cast<BattleScreen&>(*game.client().scene().topView());
  // Waits for the short time between the last defeat and the end of the battle: the phase is still
  // Fighting, no new wave is on its way, and each opponent is in his last wave with no health
  // left. The player's own team is left out by its id.
  game.hand().waitFor(
      [&] {
        const BattleModel& fight = screen.model();
        return fight.phase == BattleModel::Phase::Fighting && !fight.reinforcing &&
               std::ranges::all_of(fight.players, [&](const BattlePlayerModel& player) {
                 return player.id == game.client().roleId() ||
                        (player.wave == player.waves && fight.teamHealth(player) <= 0);
               });
      },
      "the last enemy's defeat", 200);
  game.client().scene().topView()->onBack();
  // Leaving now costs nothing, since the fight is already won, so the dialog must not name a
  // price.
  EXPECT_FALSE(game.run(1).shows("main.price"));
  game.tap("btn_leave");
  game.waitForResult("stageWinView");
  EXPECT_TRUE(game.passed("M01P01"));
}

TEST(Campaign, SomeFightsBeginWithALoadingScreen) {
  Campaign game;
  // Needs a name, though nothing reads it: an unnamed object would be destroyed at the end of this
  // line, before the fight begins.
  const ChangedFields board("StagePoint", "M01P01", "LoadingBorad", Value::list({"Loading_H002"}));
  game.open(kStageView).tap("next.btn_fight").wait("loadingView");
  EXPECT_EQ(game.text("main.title"), game.client().world().strings().get("H002_Name"));
  // The player need not wait for the loading screen to finish; the key takes him on to the battle.
  game.client().stage().key(Key::Back);
  game.wait("battlePlayer");
  game.waitForResult("stageWinView");
}

/// Some battles end before all enemies are defeated, so the battle says what ends it.
TEST(Campaign, AFightSaysWhatEndsIt) {
  // With M03P03 won, the next fight is M03P04. Its end is the defeat of one enemy, and the test
  // below expects the same words for it.
  Campaign game{newPlayer().with(makeStrong).with(wonUpTo("M03P03")).with("player.level", 20)};
  game.fight();
  game.hand().wait("Fold Adda, and it is won.", 10);
  game.hand().wait("The one who mattered has folded.", 200);
  game.waitForResult("stageWinView");
}

TEST(Campaign, UnusualEndsAreShownBeforeTheFight) {
  // Marks the points up to M05P03 as passed, but leaves out M04P07 and M04P08. So M04P07, which
  // has a time limit, is the next fight after M04P06 at the end of this test.
  TestClient game{newPlayer().with(makeStrong).with("player.level", 60).with([](PlayerData& player) {
    for (const std::string map : {"M01", "M02", "M03", "M04", "M05"})
      for (int point = 1; point <= (map == "M05" ? 3 : 8); ++point)
        if (map != "M04" || point < 7) player.set(pointPath(map, map + "P0" + std::to_string(point), "isPass"), true);
  })};
  // The empty text stands for a point with the usual end, for which no line is shown.
  const std::pair<const char*, const char*> ends[] = {{"M03P02", "They come in 3 waves."},
                                                      {"M03P04", "Fold Adda, and it is won."},
                                                      {"M04P07", "Fold them all within 45 seconds."},
                                                      {"M05P04", "Stand for 60 seconds, and it is won."},
                                                      {"M03P01", ""}};
  for (const auto& [point, end] : ends) {
    game.open(kStagePointDetailView, {point}).run(0.5);
    // A missing line is compared as an empty text, so the ordinary point can be checked in the
    // same loop as the unusual ones.
    EXPECT_EQ(game.shows("main.ends") ? game.text("main.ends") : "", end) << point;
    game.client().scene().popups().closeAllPopups();
    game.run(0.5);
  }
  game.open(kStageWinView, {.pointId = "M04P06", .stars = 3}).run(2);
  EXPECT_FALSE(game.client().scene().popups().top()->view().child("main.btn_next").visible())
      << "the player has to read on the map how the next fight ends";
  game.tap("main.btn_ok").wait("stageView").run(1);
  EXPECT_EQ(game.text("next.ends"), "Fold them all within 45 seconds.");
}

/// He has nothing but his unique skill, and rage only from time.
TEST(Campaign, RuggoSleepsAsLongAsHisScenesSay) {
  for (const auto& [point, enemy] : {std::pair("M04P06", "SeM04P06A02E2"), std::pair("M08P03", "SeM08P03A02E2")}) {
    const Value& ruggo = testConfig().requireRecordById("StageEnemy", enemy);
    EXPECT_EQ(ruggo["Skill"].size(), 0u) << point;
    // The time is computed from the enemy's own numbers and compared with the story text, so
    // changing one without the other is noticed. A gain of 25 a second, for example, would have to
    // read as 1000 / 25 = 40 seconds.
    const std::string seconds = numberText(std::round(1000 / ruggo["RageRules"]["second"].at(0).number()));
    const std::string words = testStrings().get(std::string("StagePoint_") + point + "_Desc");
    EXPECT_NE(words.find("Ruggo sleeps for " + seconds + " seconds"), std::string::npos) << words;
  }
}

TEST(Campaign, MissingStaminaSaysWhenItIsBack) {
  TestClient game;
  // Sets the amount together with the time from which it grows. With an old time the stamina
  // gained since then could be added, and the expected minutes would be wrong.
  const auto setStamina = [&game](int stamina) {
    game.player().set("player.bag.IR_Power",
                      Value::map({{"count", stamina}, {"time", game.player().world().serverMillis()}}));
  };
  // At one in three minutes, the 12 minutes expected below stand for 4 more, so this fight needs 2
  // + 4 = 6.
  setStamina(2);
  game.open(kStageView).run(2).tap("next.btn_fight").wait("SourceView").run(0.5);
  // One stamina comes back in three minutes.
  EXPECT_EQ(game.text("main.back"), "In 12 min there is enough again.");
  game.open(kBuyEnergyView).run(0.5);
  // 8 h 54 min are 534 minutes, or 178 stamina at three minutes each. With the 2 in stock that
  // makes 180, the amount at which waiting ends.
  EXPECT_EQ(game.text("main.back"), "All your Pep is back in 8 h 54 min.");
  // More than the 180 that time brings back, so there is nothing left to wait for. The open popup
  // has to notice it without being opened again.
  setStamina(200);
  game.run(1.5);
  EXPECT_FALSE(game.shows("main.back"));
}

/// The player has heroes of level 1, who lose at this point.
TEST(Campaign, ADefeatShowsWhatWouldHelp) {
  Campaign game{newPlayer().with(wonUpTo("M01P07"))};
  // Campaign::fight would not do here: with weak heroes the map asks first, and “Go in” confirms
  // the fight.
  game.open(kStageView).tap("next.btn_fight").tap("Go in").wait("battlePlayer");
  game.waitForResult("NewStageLoseView");
  EXPECT_FALSE(game.passed("M01P08"));
  EXPECT_TRUE(game.shows("Folded by ")) << "the result names the enemy who defeated the heroes";
  game.run(1).tap("main.card.btn_ok").wait("stageView");
}

TEST(Campaign, ADefeatByAPlayerOffersToCompareTeams) {
  Campaign game;
  // Opened directly, without a battle. The two calls differ just in combatCmpRid, the id of the
  // other player, and the button depends on it.
  game.open(kNewStageLoseView, {.hp = 1, .hpTotal = 2}).run(1);
  EXPECT_FALSE(game.shows("main.card.combat_compare_btn")) << "there is no other player's team";
  game.open(kNewStageLoseView, {.hp = 1, .hpTotal = 2, .combatCmpRid = "n5_1"}).run(1);
  game.tap("main.card.combat_compare_btn").wait("CombatCompareView");
}

TEST(Campaign, AutoIsExplainedInTheFirstFightAfterItsUnlock) {
  // M01P05 unlocks auto play, so the next fight is the first one in which the hint makes sense.
  Campaign game{newPlayer().with(makeStrong).with(wonUpTo("M01P05"))};
  setAutoBattle(game, false);
  const char* hint = "Tap “Auto”, and the fight plays by itself. You play better.";
  game.fight();
  game.hand().wait(hint, 20);
  // The battle has gone on while the text was shown.
  game.run(5).tap("buttons.btn_auto");
  game.waitForResult("stageWinView");
  EXPECT_GT(game.player().at("player.combo").size(), 0u) << "the recipes that were played are known from now on";
  const SettingSystem& settings = game.client().get<SettingSystem>();
  // The tap in the battle is stored as the setting for this kind of battle, not just for the one
  // fight.
  EXPECT_TRUE(settings.getBattleSetting(SettingBattleTypes::kNormalStage).isAuto);
  EXPECT_FALSE(settings.getBattleSetting(SettingBattleTypes::kSpStage).isAuto)
      << "each kind of battle has its own setting";

  // The tap above has left auto play on. It must be off again, or the missing hint would prove
  // nothing about a player who still plays by hand.
  setAutoBattle(game, false);
  game.fight();
  for (int second = 0; second < 10; ++second) EXPECT_FALSE(game.run(1).shows(hint));
}

TEST(Campaign, NewPlayersAreRemindedOfTheirTurn) {
  Campaign game{newPlayer()};
  setAutoBattle(game, false);
  game.fight();
  const char* reminder = "Tap a card: its number is its price in lights.";
  // The test plays no card, so the reminder has to come by itself.
  game.hand().wait(reminder, 60);
  EXPECT_TRUE(std::ranges::any_of(game.hand().require("lesson").children(), [](const auto& sign) {
    return sign->visible();
  })) << "the cards are pointed at";
  // The first card shows that the player has understood, and the reminder goes away.
  game.tap("panel1.card1").run(0.5);
  EXPECT_FALSE(game.shows(reminder));
}

/// Only one hint at a time, each long enough to be read. Hints about recipes come only when the player no longer needs
/// to be reminded of playing.
TEST(Campaign, TheFirstFightsShowOneHintAtATime) {
  Campaign game{newPlayer()};
  setAutoBattle(game, false);
  game.fight();
  const char* hint = "No hurry, they wait for your first card.";
  game.hand().wait(hint, 60);
  // The hint asks for a first card, yet it must stay for a while after that card is played, or a
  // quick player could not finish reading it.
  game.tap("panel1.card3").run(2);
  EXPECT_TRUE(game.shows(hint));
  game.tap("panel1.card2");
  // Checked in steps of 0.2 seconds over two seconds, so that a recipe hint that shows up briefly
  // is noticed as well.
  for (int i = 0; i < 10; ++i) EXPECT_FALSE(game.run(0.2).shows("recipe_own"));

  // The counterpart: the same two cards in the same order, but with a player who has passed the
  // first points. Now the recipe hint must come, and the one for beginners must not.
  Campaign later{newPlayer().with(wonUpTo("M01P05"))};
  setAutoBattle(later, false);
  later.open(kStageView).tap("next.btn_fight").tap("Go in").wait("battlePlayer");
  later.hand().wait("Your turn", 60);
  later.run(0.5).tap("panel1.card3").run(1.5).tap("panel1.card2").wait("recipe_own");
  EXPECT_FALSE(later.shows(hint));
  EXPECT_TRUE(later.shows("Some prices in a row do more. A star marks the card for it."));
}

/// The battle waits for the player's cards, however long the player reads.
TEST(Campaign, TheBattleWaitsWhileThePlayerReads) {
  Campaign game{newPlayer().with(wonUpTo("M01P01"))};
  setAutoBattle(game, false);
  game.fight();
  game.hand().wait("Your turn", 60);
  // Waits once before the first card and once after it, because a card that has been played must
  // not start a countdown either.
  game.run(100).tap("panel1.card1");
  for (int second = 0; second < 100; ++second) EXPECT_TRUE(game.run(1).shows("Your turn"));
  // The turn ends when the player says so. Afterwards the opponent gets his turn, and the next own
  // turn waits just as long.
  game.tap("turn.btn_done");
  game.hand().wait("Their turn, then yours", 5);
  game.hand().wait("Your turn", 30);
  EXPECT_TRUE(game.run(100).shows("Your turn"));
}

TEST(Campaign, ADialogueInAFightCanBeSkippedAndGoesOnByItselfWithAuto) {
  for (const bool automatic : {true, false}) {
    Campaign game{newPlayer().with(makeStrong), {.stories = true}};
    // The skip button must be there in both passes. They differ in how the dialogue ends: with
    // auto play by itself, without it by a key.
    setAutoBattle(game, automatic);
    const StoryAgent& stories = game.client().get<StoryDirector>().getStoryAgent();
    game.client().get<StageFights>().enter("M01P01");
    const auto waitForStory = [&](const char* name) {
      game.hand().waitFor([&] { return stories.isRunning() && stories.getCurrentScriptName() == name; }, name, 60);
    };
    waitForStory("ch1_1a_V3");
    EXPECT_EQ(game.client().get<Audio>().currentMusic(), "Mus_Story_Common");
    // Ends the story before the fight, so that the dialogue inside the battle can begin.
    game.run(1).client().stage().key(Key::Back);
    waitForStory("BTdia1_1a");
    game.run(1);
    ASSERT_TRUE(game.shows("btn_skip"));
    // Heights grow upwards, so the upper edge of the button has to be below the lower edge of the
    // energy display.
    EXPECT_LT(game.hand().find("btn_skip")->worldBounds().top(), game.hand().find("rival.points")->worldBounds().y)
        << "the button covers the rival's energy";
    if (!automatic) game.client().stage().key(Key::Back);
    // After the key the dialogue has two seconds to end. With auto play nobody presses anything,
    // so it gets thirty to run through.
    game.hand().waitFor([&] { return !stories.isRunning(); }, "the fight", automatic ? 30 : 2);
    EXPECT_EQ(game.viewName(), "battlePlayer");
  }
}

TEST(Campaign, AfterAnExceptionInAStoryThePlayerCanGoOn) {
  Campaign game{newPlayer().with(makeStrong), {.stories = true}};
  const StoryAgent& stories = game.client().get<StoryDirector>().getStoryAgent();
  // Waits for the given story and hands an exception to the client's recover while it runs.
  // Afterwards the home view must be on top and the story stopped, so that the player can act
  // again.
  const auto throwIn = [&](const char* story) {
    game.hand().waitFor([&] { return stories.getCurrentScriptName() == story; }, story, 200);
    game.run(1).client().recover(std::runtime_error("a puppet has no feet"));
    EXPECT_EQ(game.run(2).client().scene().topView()->getViewName(), kHomeView.name);
    EXPECT_FALSE(stories.isRunning());
  };
  game.client().switchScene("mainScene");
  game.run(2).client().get<StageFights>().enter("M01P01");
  throwIn("ch1_1a_V3");
  game.client().get<StageFights>().enter("M01P01");
  game.wait("battlePlayer");
  // This is the story after the victory. The result was won before it began, so the exception must
  // not cost the player the reward, which comes once he is back at home.
  throwIn("ch1_1b_V3");
  game.wait("Late applause");
  EXPECT_TRUE(game.passed("M01P01"));
  EXPECT_EQ(game.client().storage().text(game.resultKey()), "");

  game.run(10);
  GuideAgent& guides = game.client().get<StoryDirector>().getGuideAgent();
  // Does the same with a tutorial: recovering ends it, but it must not be saved as done.
  guides.trigger({"adventureGuide"});
  ASSERT_TRUE(guides.isGuiding());
  game.client().recover(std::runtime_error("a lamp falls"));
  EXPECT_FALSE(guides.isGuiding());
  EXPECT_FALSE(guides.isSaved("adventureGuide")) << "the tutorial has to come again";
}

TEST(Campaign, AResultSurvivesALostConnection) {
  // In the first pass the player waits in the battle until the server is back and gets the usual
  // victory popup. In the second he leaves and logs in again, and the reward comes as a popup of
  // its own.
  for (const bool waits : {true, false}) {
    Campaign game({}, {.loggedIn = false});
    game.fightWithoutAConnection();
    EXPECT_FALSE(game.passed("M01P01"));
    if (!waits) game.tap("To the entrance");
    game.setReachable(true);
    if (waits)
      game.wait("stageWinView");
    else
      game.tap("Try again").tap("Raise the curtain").wait("getRewardView");
    EXPECT_TRUE(game.passed("M01P01"));
  }
}

TEST(Campaign, AResultIsSentAgainAfterTheServerHasFailed) {
  // The server's disk is full, or it no longer knows the player's login.
  for (const bool forgets : {false, true}) {
    // Declared before the game, because the server's handler refers to it: it has to live longer
    // than the server, and changing it later changes the handler's answers.
    bool fails = true;
    Campaign game(newPlayer().with(makeStrong), {.server = [&](Server& server) {
                    server.onRequest([&](PlayerData&, int opcode) {
                      // 0 lets the request go on as usual. Just the delivery of the result fails,
                      // so the login and the start of the fight still work.
                      if (!fails || opcode != kFinishStage) return 0;
                      if (!forgets) throw std::runtime_error("database or disk is full");
                      // The cast gives both return statements the same type, int, without which
                      // the lambda would not compile.
                      return static_cast<int>(GS_NOT_LOGGED_IN);
                    });
                  }});
    game.fight();
    game.waitForResult("alertView");
    EXPECT_TRUE(game.run(1).shows("Something went wrong backstage. We kept your result, and will hand it in again."));
    game.tap("OK").wait("stageView").run(5);
    EXPECT_FALSE(game.passed("M01P01"));
    // Two allow for one more attempt after the first. The five seconds on the map would show a
    // client that repeats the request without a pause.
    EXPECT_LE(game.sent(kFinishStage).size(), 2u) << "the client must not send the result again and again";
    fails = false;
    if (forgets)
      // The server remembers only one fight, so this result is sent before the next fight begins.
      game.tap("next.btn_fight").wait("battlePlayer");
    else
      game.run(40).open("bagView").wait("getRewardView");
    EXPECT_TRUE(game.passed("M01P01"));
  }
}

/// The server's answer to an old result may come when the next battle is already over. It must not delete the new
/// result.
TEST(Campaign, ALateAnswerForgetsNoNewerResult) {
  TestClient client;
  // The sender calls failed at once, so a reported result stays unreported, as if the server could
  // not be reached.
  KeptResult kept(client.client(), "Result", [](const Value&, const auto&, const auto& failed) { failed(); });
  const Value old = Value::map({{"battle", 1}}), newer = Value::map({{"battle", 2}});
  kept.report(old, {});
  // There is room for one result, so the newer one takes the place of the old.
  kept.report(newer, {});
  // forget has to compare the result it is given with the one it keeps. If it just emptied the
  // place, the late answer to battle 1 would delete battle 2.
  kept.forget(old);
  EXPECT_EQ(kept.unreported(), newer);
  kept.forget(newer);
  EXPECT_TRUE(kept.unreported().isNull());
}

/// On every server the first account has the same id, so the id can't tell the servers apart.
TEST(Campaign, AResultIsSentOnlyToItsOwnServer) {
  const std::string files = testing::TempDir() + "/qel-theatres-";
  // The same notes file with different server files stands for one device that plays on two
  // servers.
  const auto at = [&files](const char* server) {
    return TestOptions{.storageFile = files + "notes.db", .serverFile = files + server};
  };
  for (const bool isKeptByAnEarlierVersion : {false, true}) {
    SCOPED_TRACE(isKeptByAnEarlierVersion);
    // Files left by the pass before, or by an earlier run, would bring their player and results
    // along.
    for (const char* file : {"notes.db", "home.db", "away.db"}) removeDatabase(files + file);
    {
      // The block ends this client before the next one opens the same files, as if the game had
      // been closed. What is left of the fight is in the files.
      Campaign game(newPlayer().with(makeStrong), at("home.db"));
      game.fight();
      game.setReachable(false);
      game.run(200);
      LocalStorage notes = game.client().storage();
      const std::string result = notes.text(game.resultKey());
      EXPECT_NE(result, "");
      // Moves the result to the older form of the key, which has the role id but no creation time
      // and so doesn't tell the server.
      if (isKeptByAnEarlierVersion) {
        notes.erase(game.resultKey());
        notes.set(game.client().roleId() + "_StageResult", result);
      }
    }
    {
      // The creation time is part of the key, so the fixed 7 gives this player another key than
      // the one at home, though the role id is the same.
      Campaign other(newPlayer().with("player.createTime", 7), at("away.db"));
      other.open("bagView").run(5);
      // A result that was wrongly sent here would put a popup above the bag.
      EXPECT_EQ(other.viewName(), "bagView");
    }
    Campaign game({}, at("home.db"));
    game.open("bagView").wait("getRewardView");
    EXPECT_TRUE(game.passed("M01P01"));
    game.run(1).tap("Lovely").run(5);
    EXPECT_EQ(game.sent(kFinishStage).size(), 1u) << "the result is sent only once";
    // The default “nothing” tells a missing entry from an empty one. A result kept under the
    // current key must leave no entry behind. If it came from the older key, an entry is expected
    // to remain under the current one.
    EXPECT_EQ(game.client().storage().text(game.resultKey(), "nothing") == "nothing", !isKeptByAnEarlierVersion)
        << "the result is deleted from the device";
  }
}

TEST(Campaign, ALateVictoryKeepsItsStory) {
  Campaign game({}, {.loggedIn = false});
  game.fightWithoutAConnection();
  game.tap("To the entrance");
  game.setReachable(true);
  // Stories were off during the fight and are turned on before the new login, so the story after
  // the victory is the first one to play.
  game.client().storage().set("closeStory", false);
  game.tap("Try again").tap("Raise the curtain");
  const StoryAgent& stories = game.client().get<StoryDirector>().getStoryAgent();
  game.hand().waitFor([&] { return stories.getCurrentScriptName() == "ch1_1b_V3"; }, "its story", 30);
  // A function and not a value, because the storage is read twice: during the story and after it.
  const auto kept = [&] { return game.client().storage().text(game.resultKey()); };
  EXPECT_NE(kept(), "") << "the result is kept until the story has ended";
  // Taps through the story. The limit of 500 taps, 0.4 seconds apart, ends the loop after 200
  // seconds if the reward doesn't come, and the check below then fails.
  for (int tap = 0; tap < 500 && game.viewName() != "getRewardView"; ++tap) {
    game.hand().tap({568, 320});
    game.run(0.4);
  }
  EXPECT_EQ(game.viewName(), "getRewardView");
  EXPECT_EQ(kept(), "");
}

TEST(Campaign, AHeroWhomALateVictoryBringsIsIntroducedOnce) {
  // The player is created at the login, after this constructor has run, so the server has to give
  // him the progress. The next fight is then M01P06, whose victory brings a hero.
  Campaign game({}, {.server = [](Server& server) { server.onNewPlayer(wonUpTo("M01P05")); }, .loggedIn = false});
  game.fightWithoutAConnection();
  game.tap("To the entrance").setReachable(true);
  game.tap("Try again").tap("Raise the curtain").wait("recruitShowHeroView").tap("Next").wait("getRewardView");
  ASSERT_TRUE(game.passed("M01P06"));
  game.client().scene().popups().closeAllPopups();
  // Closed a second time, because closing the first popups may let others open that were waiting.
  game.run(1).client().scene().popups().closeAllPopups();
  // The hero was introduced right after the login, so the map must not do it again.
  EXPECT_EQ(game.open(kStageView).run(2).viewName(), kStageView.name);
}

TEST(Campaign, ASecondTapWhileAStoryBeginsPaysNothing) {
  Campaign game;
  game.client().storage().set("closeStory", false);
  // Both requests come before any time passes. The story delays the battle, so the second one
  // arrives while the first is still on its way and has to be dropped.
  for (int tap = 0; tap < 2; ++tap) game.client().get<StageSystem>().requestEnter("M01P01");
  for (int tap = 0; tap < 500 && game.viewName() != "battlePlayer"; ++tap) {
    game.hand().tap({568, 320});
    game.run(0.4);
  }
  // Entering is what costs stamina, so one request means that the player pays once.
  EXPECT_EQ(game.sent(kEnterStage).size(), 1u);
}

TEST(Campaign, SaysThatTheServerRefusesAResult) {
  Campaign game;
  game.fight();
  // Leaves the fight on the server without telling the client, which plays on. When the result
  // arrives, the server has no fight for it and refuses.
  game.server().request(game.client().roleId(), kLeaveStage, Value::map());
  game.waitForResult("alertView");
  game.run(1).tap("OK").wait("stageView");
  EXPECT_FALSE(game.passed("M01P01"));
  // Unlike a failure of the server, a refusal is final: the client gives the result up instead of
  // keeping it for later.
  EXPECT_EQ(game.sent(kFinishStage).size(), 1u) << "a refused result isn't sent again";
}

/// The server computes another result than the stored one, for example because an update has changed a hero since.
TEST(Campaign, SaysThatTheServerRefusesALateResult) {
  Campaign game({}, {.loggedIn = false});
  game.fightWithoutAConnection();
  game.tap("To the entrance");
  const std::string place = game.resultKey();
  Value kept = parseJson(game.client().storage().text(place)).value;
  // Turns the stored victory into one for the other side. The server, which computes the fight
  // itself, comes to a different result and must refuse this one.
  kept.edit("resultData").set("result", kBattleSideB);
  game.client().storage().set(place, writeJson(kept));
  game.setReachable(true);
  game.tap("Try again").tap("Raise the curtain").wait("The judges saw a different fight");
  EXPECT_FALSE(game.passed("M01P01"));
}

TEST(Campaign, APassedMapStaysOpenUntilThePlayerGoesOn) {
  // M01P08 is the last point of the map, so the coming victory completes it.
  Campaign game{newPlayer().with(makeStrong).with(wonUpTo("M01P07"))};
  game.fight();
  game.waitForResult("stageWinView");
  game.run(1).tap("main.btn_ok").run(1);
  if (game.viewName() == "playerLevelupView") game.tap("main");
  game.closeNews();
  EXPECT_EQ(game.run(6).text("title.name"), "1 · Two Short") << "the player may want to open a box here";
  EXPECT_EQ(game.celebrated, 1);
  // The map already names the next chapter, but the title above still belongs to this one until
  // the player taps.
  EXPECT_EQ(game.text("next.name"), "2 · One Small Fire");
  game.tap("Next chapter").run(2);
  EXPECT_EQ(game.text("title.name"), "2 · One Small Fire");

  game.player().set("player.level", 10);
  game.run(0.5);
  // Enters the hidden point directly, without looking for it on the map. Its victory comes after
  // the map was passed, so the count of celebrations must stay at 1.
  game.client().get<StageSystem>().requestEnter("M01H01");
  game.wait("battlePlayer");
  game.waitForResult("stageWinView");
  game.run(1).tap("main.btn_ok").run(1);
  if (game.viewName() == "playerLevelupView") game.tap("main");
  game.closeNews();
  game.run(6);
  EXPECT_EQ(game.celebrated, 1) << "a hidden point isn't needed to pass a map";
}

/// The map celebrates when the player comes back to it, even if he has lost another fight and opened a tip meanwhile.
TEST(Campaign, APassedMapIsCelebratedAlsoAfterAnotherFight) {
  Campaign game{newPlayer().with(makeStrong).with(wonUpTo("M01P08"))};
  game.open(kStageView, {.mapId = "M01"}).run(1);
  // Reports the victory that completes the map without a battle. The popup stays open, and the
  // defeat and the tip are opened after it.
  game.open(kStageWinView, {.pointId = "M01P08", .stars = 2, .firstRewards = {{.code = "IR_Gold", .amount = 1}}});
  game.run(2).open(kNewStageLoseView, {.hp = 1, .hpTotal = 2, .pointId = "M01P08", .growthHelps = true}).run(2);
  game.tap("main.card.tips.tip").run(4);
  // A popup still covers the map, so the celebration would not be seen yet. It has to wait, and
  // must not be lost either.
  EXPECT_EQ(game.celebrated, 0) << game.viewName();
  game.closeNews();
  game.run(6);
  EXPECT_EQ(game.celebrated, 1);
}

TEST(Campaign, FightsWithoutAStarLeftToWinCanBeSkipped) {
  // The stars of M01P02 are set after wonUpTo, so that they replace whatever it has written for
  // this point.
  Campaign game{newPlayer().with(makeStrong).with(wonUpTo("M01P03")).with(pointPath("M01", "M01P02", "stars"), 3)};
  for (const auto& [point, skips] : {std::pair{"M01P02", true}, std::pair{"M01P03", false}}) {
    game.open(kStagePointDetailView, {point});
    game.tap("main.btn_fight").wait("battlePlayer").run(2);
    EXPECT_EQ(game.shows("Skip"), skips) << point;
    if (skips) game.tap("Skip");
    game.waitForResult("stageWinView");
    game.run(1).tap("main.btn_ok").run(1);
    if (game.viewName() == "playerLevelupView") game.tap("main");
    game.wait("stageView").run(3);
    // The victory may bring news. It is closed here, so that the next pass begins on the bare map.
    if (game.viewName() == "newFunctionView") game.tap("btn_close");
  }
}

TEST(Campaign, ShowsHowCloseADefeatWas) {
  const struct {
    // 4567 of 10000 are 45.67 percent, shown as 45.7. Little is rounded up: 8 of 1000 give 2, and
    // 0 of 100 give 1, so a defeat doesn't read as 0 percent left. A total of 0 gives 100 instead
    // of a division by zero. The comparison is exact, so the rounding has to be too.
    double hp, total, shown;
  } cases[] = {{30, 200, 15}, {4567, 10000, 45.7}, {15, 1000, 1.5}, {8, 1000, 2}, {0, 100, 1}, {0, 0, 100}};
  for (const auto& c : cases) EXPECT_EQ(leftPercent(c.hp, c.total), c.shown);
}

TEST(Campaign, SpreadsPointsOverTheScenery) {
  std::vector<Vec2> places;
  for (int i = 1; i <= 8; ++i) places.push_back({static_cast<float>(i), 0});
  // With 8 places for 4 points each second place is taken, and the last point gets the last place.
  // With as many points as places nothing changes, and without places the result is empty.
  EXPECT_EQ(spread(places, 4), (std::vector<Vec2>{{2, 0}, {4, 0}, {6, 0}, {8, 0}}));
  EXPECT_EQ(spread(places, 8), places);
  EXPECT_TRUE(spread({}, 8).empty());
}

/// On some maps the last points are near the top right corner, where the buttons are.
TEST(Campaign, ButtonsHideNeitherTheHeroNorTheSpeechBubble) {
  TestClient client(newPlayer().with("player.level", 60));
  for (const std::string chapter : {"M01", "M02", "M03", "M04", "M05", "M06", "M07", "M08", "M09", "M10"}) {
    const auto win = [&](int point) {
      client.player().set(pointPath(chapter, chapter + "P0" + std::to_string(point), "isPass"), true);
    };
    // With seven points won the hero stands at the eighth, near the end of the way, where the
    // buttons are closest. The eighth is won after the checks, to open the next map.
    for (int point = 1; point < 8; ++point) win(point);
    client.run(0.3).open(Route::to(kStageView, {.mapId = chapter})).run(2);
    Node& map = client.client().scene().topView()->view();
    const Vec2 feet = map.child("hero").toWorld({});
    // The position of the hero is at his feet, so the box begins there, reaches 20 to each side
    // and 130 up.
    std::vector<Rect> places{{feet.x - 20, feet.y, 40, 130}};
    // The bubble opens and closes, so its full size is computed here.
    if (const Node* words = map.find("bubble")) {
      // The position belongs to the parent's coordinates, so the parent converts it. It marks the
      // middle of the lower edge, which is why half the width is subtracted.
      const Vec2 foot = words->parent()->toWorld(words->position());
      places.push_back({foot.x - words->size().width / 2, foot.y, words->size().width, words->size().height});
    }
    for (const char* row : {"campaigns", "extras"})
      for (const auto& button : map.child(row).children())
        for (const Rect& place : places)
          EXPECT_FALSE(button->visible() && button->worldBounds().meets(place)) << chapter << " " << button->name();
    win(8);
  }
}

/// Plays points of the first two maps with auto play, and checks the order of stories and fights. With the environment
/// variable QEL_PICTURES=folder the test saves pictures of all pages.
TEST(Campaign, StoriesAndFightsTakeTurns) {
  Campaign game(newPlayer().with(makeStrong).with("player.level", 10).with(wonUpTo("M02P08")), {.stories = true});
  // Tutorials would cover the views and take the taps, so that the order of stories could not be
  // followed.
  game.client().storage().set("closeGuide", true);
  const StoryAgent& stories = game.client().get<StoryDirector>().getStoryAgent();
  // Starting at 1000 keeps the numbers at four digits, so the pictures sort in the order of the
  // pages.
  int page = 1000;
  for (const std::string point : {"M01P01", "M01P02", "M01P03", "M01P04", "M02P01", "M02P02", "M02P04"}) {
    const Value& row = testConfig().getRecordById("StagePoint", point);
    // The expected order comes from the point's configuration: stories before the fight, the
    // fight, the dialogue inside it, stories after the victory. A changed story therefore needs no
    // change here.
    std::vector<std::string> expected, seen;
    for (const Value& name : row["StoryLink"]["enter"].items()) expected.push_back(name.text());
    expected.push_back("fight");
    if (row["BattleStory"].has("enter")) expected.push_back(row["BattleStory"]["enter"].text());
    for (const Value& name : row["StoryLink"]["win"].items()) expected.push_back(name.text());

    game.open(kStageView).run(0.5);
    game.client().get<StageFights>().enter(point);
    // At most 9000 steps for each point, so a story that hangs fails the test instead of stopping
    // it.
    constexpr int kFrames = 30 * 300, kTapEvery = 12;
    for (int frame = 0; frame < kFrames && game.viewName() != "stageWinView"; ++frame) {
      game.step();
      // True until the fight has been noted once. From then on the name of a running story counts
      // again, so a dialogue inside the battle is listed after “fight”.
      const bool fights = game.viewName() == "battlePlayer" && std::ranges::find(seen, "fight") == seen.end();
      const std::string now = fights ? "fight" : stories.getCurrentScriptName();
      // A story lasts many steps, so its name is added just when it differs from the last one.
      if (!now.empty() && (seen.empty() || seen.back() != now)) seen.push_back(now);
      // Taps go to stories alone, at every twelfth step, so that a page has time to appear. In the
      // battle they would hit cards or buttons while auto play is at work.
      if (!stories.isRunning() || frame % kTapEvery) continue;
      game.savePictureIfWanted(std::to_string(++page) + ".png");
      game.hand().tap({568, 320});
    }
    EXPECT_EQ(game.viewName(), "stageWinView") << point;
    EXPECT_EQ(seen, expected) << point;
  }
}

}  // namespace
}  // namespace qel
