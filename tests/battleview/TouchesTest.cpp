/*
 * Plays battles on screen with simulated fingers and checks that touches on cards, heroes, enemies
 * and buttons do what the player means and nothing else. Most tests adapt a setup, open it in a
 * BattleOnScreen, wait until a card or a hero of the bench appears, and let the clock run between
 * touches, since the length of a touch and the pause before it decide what it means. Whole
 * gestures go through tap and drag; where a finger has to rest, or two fingers act at once, the
 * stage gets the phases Began, Moved and Ended one by one. Results are read from the battle's
 * model or from the texts that are visible. Tests that must force an event, such as a death, keep
 * the session and reach into its simulator while the screen plays on.
 */
#include <gtest/gtest.h>

#include <set>
#include <utility>

#include "battleview/BattleOnScreen.h"
#include "engine/Stage.h"
#include "engine/widgets/SkillCardWidget.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/view/BattleControls.h"
#include "qel/battle/view/RolePlusWidget.h"
#include "support/Tables.h"

namespace qel {
namespace {

/// The way from the middle of a control to a place where the fighter can be touched.
Vec2 wayTo(BattleOnScreen& show, const char* control, const char* fighter) {
  // Both nodes must exist already, because the results of find are dereferenced unchecked. Callers
  // therefore wait for the control first.
  Node& root = show.client.client().stage().root();
  const Rect from = root.find(control)->worldBounds();
  // The point lies 60 units above the fighter's origin, on the figure itself. The result is a
  // distance and not a place: it can go straight into drag, or be added to the control's center
  // for a raw touch.
  return root.find(std::string("ground.fighters.") + fighter)->toWorld({0, 60}) - from.center();
}

TEST(BattleTouches, ACardThatOneFingerReadsIsNotPlayedByAnother) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.resize(3);
  BattleOnScreen show({.session = byHand(setup, "TANK")});
  show.client.wait("panel1.card2").run(3);
  // This is the card under the first finger's neighbor list in the model, noted before anything is
  // played so that it can be found again at the end.
  const std::string cheapest = show.model().role("a1")->cards().front().id;
  Stage& stage = show.client.client().stage();
  const auto middleOf = [&](const char* thing) { return stage.root().find(thing)->worldBounds().center(); };
  // The places are taken before the first touch, so both fingers stay on them whatever opens over
  // the cards later.
  const Vec2 read = middleOf("panel1.card1"), played = middleOf("panel1.card2");
  stage.touch({.id = 1, .phase = Touch::Phase::Began, .at = read});
  // Resting for 0.6 seconds opens the explanation and stops the battle. The time is noted only
  // afterwards, so it has to stay exactly equal while the first finger is down.
  show.client.run(0.6);
  const double time = show.model().time;
  // The second finger first rests on the card, and then taps it.
  for (const double seconds : {0.6, 0.0}) {
    stage.touch({.id = 2, .phase = Touch::Phase::Began, .at = played});
    // With 0.6 the second finger rests like the first one; with 0.0 it is lifted in the same
    // instant, which makes a tap.
    show.client.run(seconds);
    stage.touch({.id = 2, .phase = Touch::Phase::Ended, .at = played});
    EXPECT_TRUE(show.client.run(0.3).shows("desc"));
    EXPECT_EQ(show.model().time, time) << "the first one still reads";
  }
  stage.touch({.id = 1, .phase = Touch::Phase::Ended, .at = read});
  show.client.run(4);
  // Two touches on the second card and one long touch on the first one add up to a single played
  // card. The checks below make sure that it wasn't the noted one.
  EXPECT_EQ(show.model().player("player1")->combo.count, 1);
  ASSERT_TRUE(show.model().role("a1")->card(cheapest));
  EXPECT_EQ(show.model().role("a1")->card(cheapest)->status, CardStatus::Normal);
}

TEST(BattleTouches, ACardThatASkillBringsBackIsMarked) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.resize(2);
  BattleOnScreen show({.session = byHand(setup, "TANK")});
  show.client.wait("panel1.card2").run(3);
  // Without this check a mark that is there from the beginning would pass as the result of the
  // skill.
  EXPECT_FALSE(show.client.shows("panel1.card2.encore"));
  // Panko's skill deals the card once more.
  show.client.tap("panel1.card2").hand().wait("panel1.card2.encore", 5);
  EXPECT_FALSE(show.client.run(2).shows("panel1.card2.encore"));
}

TEST(BattleTouches, AHeroCardThatCameWhileTouchesWereBlockedWorksAfterwards) {
  BattleSetup setup = battleOfHeroes();
  // Removing one fighter leaves a free cell, so that a called hero can enter without waiting for a
  // death.
  setup.playerA.waves[0].formation.pop_back();
  BattleScreen* screen = nullptr;
  BattlePlay play{.session = byHand(setup, "TANK")};
  // The callback gets the screen when it opens and blocks touches there, so the bench appears
  // while they are blocked. It also stores the pointer, which is null until then and is needed
  // below to unblock them.
  play.opened = [&](BattleScreen& opened) { screen = &opened, opened.setTouchEnabled(false); };
  BattleOnScreen show(std::move(play));
  show.client.wait("hero1").run(1);
  screen->setTouchEnabled(true);
  show.client.run(3).tap("hero1").run(2);
  EXPECT_TRUE(show.model().role("s1"));
}

TEST(BattleTouches, AHeroWhomOneFingerCarriesIsNotCalledByAnother) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.pop_back();
  BattleOnScreen show({.session = byHand(setup, "TANK")});
  show.client.wait("hero1").run(3);
  Stage& stage = show.client.client().stage();
  const Vec2 home = stage.root().find("hero1")->worldBounds().center();
  // Both fingers begin on the same hero, the first one before the second, and it is the first one
  // that then carries him.
  for (const int finger : {1, 2}) stage.touch({.id = finger, .phase = Touch::Phase::Began, .at = home});
  // The way leads to a5, and 100 units further down lies the free cell. DragsAimPlayAndCallHeroes
  // uses the same way and finds that cell to be number 6.
  const Vec2 cell = home + wayTo(show, "hero1", "a5") + Vec2{0, -100};
  stage.touch({.id = 1, .phase = Touch::Phase::Moved, .at = cell});
  // Lifted where it began, the second finger would be a tap that calls the hero. It must not count
  // while the first one holds him; only the release over the cell does.
  stage.touch({.id = 2, .phase = Touch::Phase::Ended, .at = home});
  show.client.run(1);
  EXPECT_FALSE(show.model().role("s1"));
  stage.touch({.id = 1, .phase = Touch::Phase::Ended, .at = cell});
  show.client.run(1);
  EXPECT_TRUE(show.model().role("s1"));
}

/// Quick taps that began before the cards were visible don't mean the card that appears under the finger.
TEST(BattleTouches, ABurstOfTapsThatBeganBeforeTheCardsCamePlaysNone) {
  BattleOnScreen show({.session = byHand(battleOfHeroes(), "TANK")});
  // The place is reckoned from the panel and not from the card, which has only just appeared.
  const Vec2 card = show.client.wait("panel1.card1").hand().require("panel1").toWorld({110, 60});
  // The taps follow each other every 0.25 seconds. The last ones come about a second after the
  // card appeared, yet they still belong to the burst and must play nothing.
  for (int tap = 0; tap < 5; ++tap) show.client.hand().tap(card), show.client.run(0.25);
  EXPECT_EQ(show.model().player("player1")->combo.count, 0);
  // Together with the 0.25 seconds after the last tap this makes a pause of 0.75 seconds. That
  // ends the burst, and the next tap is meant for the card.
  show.client.run(0.5).tap("panel1.card1").run(1);
  EXPECT_EQ(show.model().player("player1")->combo.count, 1);
}

/// The texts of a lesson lie over the cards. The tap that closes the last one makes the cards playable.
TEST(BattleTouches, ABurstOfTapsThatClosesALessonsTextPlaysNothing) {
  BattleScreen* screen = nullptr;
  BattlePlay play{.session = byHand(battleOfHeroes(), "TANK")};
  play.opened = [&](BattleScreen& opened) { screen = &opened, opened.setTouchEnabled(false); };
  BattleOnScreen show(std::move(play));
  // The cards get 3 seconds to settle while touches are blocked, so only the blocking, and not
  // their being new, can keep the taps from playing.
  const Vec2 card = show.client.wait("panel1.card1").run(3).hand().require("panel1.card1").worldBounds().center();
  const auto burst = [&] {
    for (int tap = 0; tap < 4; ++tap) show.client.hand().tap(card), show.client.run(0.25);
  };
  // This tap falls on the blocked screen and stands for the one that closes the text. The burst
  // follows it after 0.25 seconds and so counts as its continuation.
  show.client.hand().tap(card);
  screen->setTouchEnabled(true);
  show.client.run(0.25);
  burst();
  EXPECT_EQ(show.model().player("player1")->combo.count, 0);
  // The pause is now 0.25 + 0.6 = 0.85 seconds, so the next four taps are a new burst. Together
  // they play one card, not four.
  show.client.run(0.6);
  burst();
  show.client.run(1);
  EXPECT_EQ(show.model().player("player1")->combo.count, 1);
}

TEST(BattleTouches, DragsAimPlayAndCallHeroes) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.pop_back();
  BattleOnScreen show({.session = byHand(setup, "TANK")});
  // Looks the player up anew at each call, so the checks see the present state.
  const auto own = [&]() -> const BattlePlayerModel& { return *show.model().player("player1"); };
  show.client.wait("panel1.card1").run(3);

  // The drag ends 100 units below the point on a5, over the cell that became free above.
  show.client.drag("hero1", wayTo(show, "hero1", "a5") + Vec2{0, -100}).run(1.5);
  ASSERT_TRUE(show.model().role("s1")) << "called onto the free cell";
  EXPECT_EQ(show.model().role("s1")->cell, 6);
  show.client.run(2);

  Stage& stage = show.client.client().stage();
  for (const char* thing : {"panel1.card1", "panel1.unique"}) {
    const Vec2 at = stage.root().find(thing)->worldBounds().center();
    // No id is given here, so the touch uses the default finger. It has to end before the next
    // pass begins one on the portrait.
    stage.touch({.phase = Touch::Phase::Began, .at = at});
    show.client.run(0.6);
    ASSERT_TRUE(show.client.shows("desc")) << "a finger that rests wants to know";
    EXPECT_LT(std::abs(show.client.hand().find("desc")->worldBounds().center().x - at.x), 180)
        << "beside what it is on";
    // World coordinates grow upwards: the lower edge of the explanation has to lie more than 40
    // units over the finger, which would hide it otherwise.
    EXPECT_GT(show.client.hand().find("desc")->worldBounds().y, at.y + 40) << "above the finger";
    stage.touch({.phase = Touch::Phase::Ended, .at = at});
    show.client.run(0.2);
    EXPECT_FALSE(show.client.shows("desc"));
  }
  // Neither the card nor the unique skill was played when the finger left it after reading.
  EXPECT_EQ(own().combo.count, 0);

  // If b5 were the target already, the drag below would prove nothing about aiming.
  ASSERT_NE(own().target, "b5");
  show.client.drag("panel1.card1", wayTo(show, "panel1.card1", "b5")).run(0.3);
  EXPECT_EQ(own().target, "b5");
  EXPECT_EQ(own().combo.count, 1);
  // The finger moves only a little, 70 units up and 5 aside. It still counts as a tap on the
  // unique skill, which answers that it can't be played yet.
  show.client.drag("panel2.unique", {5, 70});
  EXPECT_TRUE(show.client.shows("Needs full Flair")) << "a thumb may slip off the face";
  EXPECT_EQ(own().combo.count, 1);
}

TEST(BattleTouches, ATextSaysThatATauntingEnemyDrawsAllAttacks) {
  // The session is kept, because the test changes a unit in its simulator while the screen shows
  // the battle.
  const auto battle = byHand(battleOfHeroes(), "TANK");
  BattleOnScreen show({.session = battle});
  show.client.wait("panel1.card1").run(3);
  // A reference, not a copy: the checks after each aim read the target as it is then.
  const std::string& target = show.model().player("player1")->target;
  const auto aim = [&show](const char* rival) {
    show.client.hand().tap(
        show.client.client().stage().root().find("ground.fighters." + std::string(rival))->toWorld({0, 60}));
    show.client.run(1);
  };
  aim("b5");
  EXPECT_EQ(target, "b5");
  EXPECT_FALSE(show.client.shows("draws all attacks"));
  BattleContext& context = battle->simulator().battle();
  // Two steps are needed: the base value changes the unit in the simulation, while the recorded
  // buff puts an event into the battle's record for the screen to play.
  context.findUnit("b5")->taunt.setBase(1);
  context.record(*context.findUnit("b5"), record::AddBuff{.id = "guard", .disp = {"Taunt"}});
  show.client.run(0.5);
  // The tap on b2 must leave the target at b5 and has to explain why, whereas the same gesture
  // before the taunt showed no text.
  aim("b2");
  EXPECT_EQ(target, "b5");
  EXPECT_TRUE(show.client.shows("draws all attacks"));
}

/// The first burst of taps only aims at the enemy. Each later burst plays one card.
TEST(BattleTouches, ABurstOfTapsOnAnEnemyCountsOnce) {
  BattleOnScreen show({.session = byHand(battleOfHeroes(), "TANK")});
  show.client.wait("panel1.card1").run(3);
  // The reference stays in use through the whole test, so target and count are always read as they
  // are at that moment.
  const BattlePlayerModel& own = *show.model().player("player1");
  ASSERT_NE(own.target, "b5");
  const Vec2 foe = show.client.client().stage().root().find("ground.fighters.b5")->toWorld({0, 60});
  for (const int played : {0, 1, 2}) {
    // The six taps span 0.3 + 0.2 + 0.3 + 0.3 + 0.2 = 1.3 seconds, with uneven pauses of at most
    // 0.3. Such a burst counts once: the first one aims, the second brings the count to 1 and the
    // third to 2.
    for (const double after : {0.3, 0.2, 0.3, 0.3, 0.2, 0.6}) show.client.hand().tap(foe), show.client.run(after);
    EXPECT_EQ(own.target, "b5");
    show.client.run(4);
    EXPECT_EQ(own.combo.count, played);
  }
  // Taps don't stay without effect for long.
  for (int tap = 0; tap < 8; ++tap) show.client.hand().tap(foe), show.client.run(0.3);
  EXPECT_EQ(own.combo.count, 4);
}

/// Otherwise Auto aims at somebody else with each card.
TEST(BattleTouches, AutoKeepsTheEnemyWhomThePlayerHasTapped) {
  BattleSetup setup = battleOfHeroes();
  // With this mode the target changes by itself, which the first call of targets confirms before
  // the tap is tried.
  setup.playerA.ai.rules[0].targetMode = "RANDOM_PER_ACTION";
  // The assignment works from right to left: the maximum grows a hundredfold, and the present
  // health is then set to it. Nobody should fall meanwhile, because a death would also change the
  // target.
  for (WaveMember& foe : setup.playerB.waves[0].formation) foe.fighter.hp = foe.fighter.hpMax *= 100;
  BattleOnScreen show({.session = byHand(std::move(setup), "TANK")});
  show.client.wait("panel1.card1").run(3).tap("btn_auto");
  const BattlePlayerModel& own = *show.model().player("player1");
  const auto targets = [&] {
    std::set<std::string> all;
    // 900 frames of 1/30 second are 30 seconds of play. The target is noted in each frame, so even
    // a short change is caught.
    for (int frame = 0; frame < 900; ++frame) all.insert(own.target), show.client.run(1 / 30.0);
    return all;
  };
  EXPECT_GT(targets().size(), 1u);
  // The tap counts for the present target, too.
  const std::string target = own.target;
  show.client.hand().tap(show.client.client().stage().root().find("ground.fighters." + target)->toWorld({0, 60}));
  EXPECT_EQ(targets(), std::set{target});
}

TEST(BattleTouches, ARestingFingerExplainsTheStarOnACard) {
  BattleSetup setup = battleOfHeroes();
  // Starting with full energy lets two cards be played one right after the other.
  setup.playerA.energy.base = setup.playerA.energy.capacity;
  BattleOnScreen show({.session = byHand(std::move(setup), "TANK")});
  show.client.run(8).tap("panel1.card1").run(0.3).tap("panel2.card1").run(0.5);
  const Node* star = show.client.hand().find("star");
  ASSERT_NE(star, nullptr);
  // The finger goes down on the middle of the star's parent, not on the small star, and rests
  // there for a second.
  show.client.client().stage().touch({.phase = Touch::Phase::Began, .at = star->parent()->worldBounds().center()});
  EXPECT_TRUE(show.client.run(1).shows("Star: completes the recipe"));
}

TEST(BattleTouches, ACardIsExplainedAsItIsAtItsLevel) {
  std::set<std::string> told;
  for (const int level : {1, 40}) {
    BattleSetup setup = battleOfHeroes();
    // Every skill of the first fighter gets the level, so it doesn't matter which of them the
    // first card shows.
    for (SkillData& skill : setup.playerA.waves[0].formation[0].fighter.skills) skill.level = level;
    BattleOnScreen show({.session = byHand(std::move(setup), "TANK")});
    Stage& stage = show.client.wait("panel1.card1").run(3).client().stage();
    stage.touch({.phase = Touch::Phase::Began, .at = stage.root().find("panel1.card1")->worldBounds().center()});
    // The finger is never lifted, because the whole show ends with this pass.
    told.insert(show.client.run(1).text("desc"));
  }
  // A set keeps equal texts once. Size 1 would mean that the level makes no difference, and the
  // message then prints the text that came twice.
  EXPECT_EQ(told.size(), 2u) << *told.begin();
}

/// The finger may rest on the cards, between them or on the portrait, because the sign of the status lies there.
TEST(BattleTouches, ARestingFingerExplainsWhyAFighterCantPlay) {
  const auto session = byHand(battleOfHeroes(), "TANK");
  BattleOnScreen show({.session = session});
  show.client.wait("panel1.card1").run(3);
  BattleContext& battle = session->simulator().battle();
  // Only the record receives the buff here; no value of the unit is changed as in the test of the
  // taunt.
  battle.record(*battle.findUnit("a1"), record::AddBuff{.id = "daze", .disp = {"Daze"}, .eft = {{"kBEDazed"}}});
  show.client.run(0.1);
  Stage& stage = show.client.client().stage();
  const Rect card = stage.root().find("panel1.card1")->worldBounds();
  const Vec2 portrait = stage.root().find("panel1.unique")->worldBounds().center();
  // The third place lies 2 units right of the card's edge, in the gap before the next card.
  for (const Vec2 at : {card.center(), portrait, Vec2{card.right() + 2, card.center().y}}) {
    stage.touch({.phase = Touch::Phase::Began, .at = at});
    show.client.run(0.6);
    // The battle's time is noted after the text has opened. It has to stand still for the
    // following second and to move on within 0.2 seconds after the finger is lifted.
    const double time = show.model().time;
    EXPECT_TRUE(show.client.shows("Dizzy: can't play"));
    show.client.run(1);
    EXPECT_EQ(show.model().time, time);
    stage.touch({.phase = Touch::Phase::Ended, .at = at});
    show.client.run(0.2);
    EXPECT_FALSE(show.client.shows("Dizzy: can't play"));
    EXPECT_GT(show.model().time, time);
  }
}

TEST(BattleTouches, ADoubleTapOnAutoSwitchesItOnce) {
  BattleOnScreen show({.session = byHand(battleOfHeroes(), "1")});
  const Vec2 button = show.client.run(2).hand().require("buttons.btn_auto").worldBounds().center();
  // If both taps counted, the second one would switch Auto off again and the text would say that
  // the player plays himself.
  for (int tap = 0; tap < 2; ++tap) show.client.hand().tap(button), show.client.run(0.25);
  EXPECT_TRUE(show.client.shows("Your side plays by itself now"));
}

TEST(BattleTouches, EnterLeavesAutoOn) {
  BattleOnScreen show({.session = byHand(battleOfHeroes(), "1")});
  // The tap turns Auto on, and the key comes 3 seconds later. Had Enter pressed the button again,
  // the text for switching it off would appear.
  show.client.run(2).tap("buttons.btn_auto").run(3).client().stage().key(Key::Enter);
  EXPECT_FALSE(show.client.run(0.5).shows("You play it yourself now"));
}

TEST(BattleTouches, ADoubleTapOnTheSpeedChangesItOnce) {
  BattleOnScreen show({.session = byHand(battleOfHeroes(), "1")});
  const Vec2 button = show.client.run(2).hand().require("buttons.btn_speed").worldBounds().center();
  // Each double tap has to go one step through the cycle. If both taps counted, the first pair
  // would lead from ×1 past ×2 to ×3.
  for (const char* speed : {"×2", "×3", "×1"}) {
    for (int tap = 0; tap < 2; ++tap) show.client.hand().tap(button), show.client.run(0.25);
    // The last tap of one pair and the first of the next are 0.25 + 0.4 = 0.65 seconds apart,
    // which is enough for them to count separately.
    EXPECT_EQ(show.client.run(0.4).text("buttons.btn_speed"), speed);
  }
}

TEST(BattleTouches, ATextSaysThatHeroesHoldMoreCardsWhenOneHasFallen) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = setup.breakingEnabled = false;
  setup.playerA.waves[0].formation.pop_back();
  // With a single point of health the first fighter falls to the first hit that hurts him, so the
  // text comes early.
  setup.playerA.waves[0].formation[0].fighter.hp = 1;
  BattleOnScreen show({.session = session(setup)});
  show.client.wait("panel1.card1");
  // The loop ends as soon as the text appears. The limit of 60 rounds keeps a battle in which
  // nobody falls from running forever.
  for (int i = 0; i < 60 && !show.client.shows("so each holds 2 cards now"); ++i) {
    // The panels take turns: i = 0 gives panel1, i = 4 gives panel5 and i = 5 panel1 again.
    const std::string card = "panel" + std::to_string(1 + i % 5) + ".card1";
    // The card comes before the button, so a card is tried before the turn is given away. What
    // isn't visible after half a second is skipped.
    for (const std::string& thing : {card, std::string("turn.btn_done")})
      if (show.client.run(0.5).shows(thing)) show.client.tap(thing);
  }
  EXPECT_TRUE(show.client.shows("so each holds 2 cards now"));
}

/// The first card was shown only just now, and the "Done" button is tapped before it is visible.
TEST(BattleTouches, TapsOnTheFirstCardAndOnDoneCountAtOnce) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = setup.breakingEnabled = false;
  BattleOnScreen show({.session = session(setup)});
  Node& stage = show.client.client().stage().root();
  // The tap comes 0.05 seconds after kGlance has passed, about the earliest moment at which it has
  // to count. The card's place is looked up after run has finished, because C++ evaluates the
  // object of a call before its arguments since C++17.
  show.client.wait("panel1.card1")
      .run(kGlance + 0.05)
      .hand()
      .tap(stage.find("op.panel1.card1")->worldBounds().center());
  show.client.run(0.1);
  EXPECT_EQ(show.model().player("player1")->combo.count, 1);
  // The button can be found and measured in the tree although it isn't visible yet.
  const Vec2 done = stage.find("turn.btn_done")->worldBounds().center();
  const auto isTheirs = [&] { return show.client.shows("Their turn, then yours"); };
  // Up to 40 taps at 0.3 seconds, 12 seconds in all, hit the place of the button until the rival's
  // turn is announced.
  for (int i = 0; i < 40 && !isTheirs(); ++i) show.client.run(0.3).hand().tap(done);
  EXPECT_TRUE(isTheirs());
}

/// The cards appear where the player has just tapped to close a dialogue.
TEST(BattleTouches, TapsThatCloseADialoguePlayNoCard) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = setup.breakingEnabled = false;
  BattleOnScreen show({.session = session(setup)});
  // Each round taps before the loop looks for the card again, so the last tap falls at the very
  // moment the card is first seen.
  for (int i = 0; i < 100 && !show.client.shows("panel1.card1"); ++i) show.client.run(0.1).hand().tap({20, 400});
  // The cast is unchecked: the node of that name has to be a SkillCardWidget. The reference is
  // used on both sides of the pause, to compare the same card.
  auto& card = *static_cast<SkillCardWidget*>(show.client.client().stage().root().find("op.panel1.card1"));
  const auto playFirst = [&] {
    show.client.hand().tap(card.worldBounds().center());
    show.client.run(0.1);
    return show.model().player("player1")->combo.count;
  };
  EXPECT_FALSE(card.payable()) << "nor does it look as if it could be played";
  EXPECT_FALSE(show.client.shows("Your turn"));
  // This tap comes right after the last one of the dialogue, so it must play nothing. Half a
  // second later the same tap has to count.
  EXPECT_EQ(playFirst(), 0);
  show.client.run(0.5);
  EXPECT_TRUE(card.payable());
  EXPECT_TRUE(show.client.shows("Your turn"));
  EXPECT_EQ(playFirst(), 1);
}

/// The rival's last skill has ended, and the player taps just before the sign for his turn appears.
TEST(BattleTouches, ATapJustBeforeTheOwnTurnCounts) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.ai.enabled = setup.breakingEnabled = false;
  // The first pass, without a tap, measures how long the rival's turn lasts. The later passes need
  // this value to tap a given time before its end, which works because they play the same setup.
  double begins = 0;
  // 0.0 means no tap at all, 1.3 seconds is just before the own turn and has to count, and 4.0
  // seconds is too early and must be forgotten.
  for (const double before : {0.0, 1.3, 4.0}) {
    BattleOnScreen show({.session = session(setup)});
    show.client.wait("panel1.card1").run(60).tap("panel1.card1").run(20).tap("turn.btn_done");
    show.client.hand().wait("Their turn, then yours", 5);
    const double since = show.client.clock().seconds();
    if (before > 0) {
      // Otherwise the next line would run the clock by a negative time.
      ASSERT_GT(begins, before);
      show.client.run(begins - before).tap("panel2.card1");
    }
    show.client.hand().wait("Your turn", 30);
    begins = show.client.clock().seconds() - since;
    show.client.run(0.5);
    // Only the pass with 1.3 may find a combo running. The message prints the value of the pass
    // that failed.
    EXPECT_EQ(show.model().player("player1")->combo.running, before == 1.3) << before;
  }
}

/// In windows of every shape all enemies can be aimed at, and all own cells can be reached.
TEST(BattleTouches, AllEnemiesAndOwnCellsCanBeTouchedInEveryWindow) {
  BattleSetup setup = battleOfHeroes();
  setup.fieldCapacity = kBFCapacity9;
  constexpr int kFoes[] = {1, 3, 5, 7, 8, 9};
  // The formation needs at least six members. The last three go to the neighboring cells 7, 8 and
  // 9, where figures are most likely to cover each other.
  for (std::size_t i = 0; i < 6; ++i) setup.playerB.waves[0].formation[i].pos = {kFoes[i]};
  // With a single fighter left, cell 9 on the own side is free for the hero.
  setup.playerA.waves[0].formation.resize(1);
  // One window is wide, about 2.17 to 1, and the other one is nearly square, about 1.33 to 1.
  for (const Size screen : {Size{1386, 640}, Size{1136, 852}}) {
    BattleOnScreen show({.session = byHand(setup, "TANK")}, screen);
    const auto own = [&]() -> const BattlePlayerModel& { return *show.model().player("player1"); };
    show.client.wait("panel1.card1").run(2);
    for (const char* foe : {"b4", "b5", "b6", "b2"}) {
      Node& figure = *show.client.client().stage().root().find(std::string("ground.fighters.") + foe);
      show.client.hand().tap(figure.toWorld({0, 60}));
      // Only 0.1 seconds lie between taps on different enemies, and each one has to aim
      // nevertheless.
      show.client.run(0.1);
      EXPECT_EQ(own().target, foe) << screen.width;
    }
    const Node& ground = *show.client.client().stage().root().find("ground.fighters");
    // The mapper gives the cell in the coordinates of the ground. It has to be built for nine
    // cells, as the setup is, and toWorld then turns the result into a place on the stage.
    const Vec2 corner = ground.toWorld(GroundMapper(kBFCapacity9).cell(kBattleSideA, 9));
    show.client.drag("hero1", corner - show.client.client().stage().root().find("hero1")->worldBounds().center())
        .run(1);
    ASSERT_TRUE(show.model().role("s1")) << screen.width;
    EXPECT_EQ(show.model().role("s1")->cell, 9) << screen.width;
  }
}

TEST(BattleTouches, TheBenchShowsItsOtherHeroesAsOftenAsThereAreChances) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.pop_back();
  // This list holds only s2 to s4. The s1 that is offered first below is not set here.
  setup.playerA.substitutes = {hero("s2", "H002", "DPS"), hero("s3", "H007", "DPS"), hero("s4", "H008", "DPS")};
  setup.playerA.refreshChances = 2;
  BattleOnScreen show({.session = byHand(setup, "TANK")});
  const auto offered = [&show] {
    std::string all;
    for (const auto& card : show.model().player("player1")->heroCards) all += card.id;
    return all;
  };
  show.client.wait("btn_heroes").run(1);
  // Two heroes are offered at a time. The first tap replaces s1 and s2 by s3 and s4, the second
  // one comes round to s1 and s2 again, and with both chances spent the button disappears.
  EXPECT_EQ(offered(), "s1s2");
  show.client.tap("btn_heroes").run(1);
  EXPECT_EQ(offered(), "s3s4");
  show.client.tap("btn_heroes").run(1);
  EXPECT_EQ(offered(), "s1s2");
  EXPECT_FALSE(show.client.shows("btn_heroes"));
  // The second card is s2 again after the full round, and a hero who was put back once can still
  // be called.
  show.client.tap("hero2").run(3);
  EXPECT_TRUE(show.model().role("s2"));
}

TEST(BattleTouches, ARestingFingerReadsWhoIsOnTheBenchAndCallsNobody) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.pop_back();
  BattleOnScreen show({.session = byHand(setup, "TANK")});
  Stage& stage = show.client.client().stage();
  const Vec2 card = show.client.wait("hero1").run(3).hand().require("hero1").worldBounds().center();
  stage.touch({.phase = Touch::Phase::Began, .at = card});
  EXPECT_TRUE(show.client.run(0.6).shows("health"));
  stage.touch({.phase = Touch::Phase::Ended, .at = card});
  // The finger rested, so lifting it closes the text and is no tap. Two seconds are as long as the
  // real tap below gets to bring the hero.
  EXPECT_FALSE(show.client.run(2).shows("health"));
  EXPECT_FALSE(show.model().role("s1"));
  show.client.tap("hero1").run(2);
  EXPECT_TRUE(show.model().role("s1"));
}

/// Some scenes of the Gala have nine cells.
BattleSetup galaWithNineCells() {
  // The TestClient is a temporary that ends with this statement, while the setup is returned by
  // value and outlives it.
  return stageBattle(TestClient().client().world(), testConfig().requireRecordById("StagePoint", "E04P01"),
                     testConfig().requireRecordById("BuiltInPlayer", "100001_1"));
}

/// Some of the Gala's scenes have nine cells, but the hand has room for six heroes.
TEST(BattleTouches, NobodyIsCalledFromTheBenchWhoCouldNotBePlayed) {
  int scenes = 0;
  for (const std::string& id : testConfig().getKeysOfTable("StagePoint")) {
    const Value& point = testConfig().requireRecordById("StagePoint", id);
    if (point["Type"].view() != "ELITE") continue;
    const Value& rules = testConfig().requireRecordById("BattleConfig", point["StageBattleConfig"].text());
    // The rules may allow nine cells, but no more fighters than there are panels for their cards.
    // The id tells which scene breaks this.
    EXPECT_EQ(rules["FightersCapacity"]["PlayerA"].asInt(), kMostPanels) << id;
    ++scenes;
  }
  // If no scene had the wanted type, the loop would check nothing and the test would pass without
  // this line.
  EXPECT_GT(scenes, 0);
}

/// The cards of the bench lie over the last three cells.
TEST(BattleTouches, ACalledHeroStandsClearOfTheBench) {
  BattleSetup setup = galaWithNineCells();
  setup.playerA.waves[0].formation.pop_back();
  BattleOnScreen show({.session = byHand(std::move(setup), "DPS")});
  show.client.wait("hero1").run(5).tap("hero1").run(2);
  ASSERT_TRUE(show.model().role("s1"));
  // The capacity of a small field serves as the number of a cell here: the hero stands on the last
  // cell that such a field has.
  EXPECT_EQ(show.model().role("s1")->cell, kBFCapacity6);
}

TEST(BattleTouches, TheGalaCallsNobodyWhoseCardsHaveNoPlace) {
  BattleSetup setup = galaWithNineCells();
  // The test makes sense only if six fighters hold all the panels from the start.
  ASSERT_EQ(setup.playerA.waves[0].formation.size(), 6u);
  BattleOnScreen show({.session = byHand(std::move(setup), "TANK")});
  show.client.wait("hero1").run(5).tap("hero1");
  EXPECT_TRUE(show.client.run(0.3).shows("Steps in when somebody folds"));
  // Auto gets 5 seconds of its own to call the hero, who was already asked for by the tap.
  show.client.tap("btn_auto").run(5);
  EXPECT_FALSE(show.model().role("s1")) << "nor does Auto call him";
}

TEST(BattleTouches, ACalledHeroWaitsUntilTheComboIsOver) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.resize(4);
  setup.playerA.substitutes = {hero("s2", "H002", "DPS")};
  BattleOnScreen show({.session = byHand(setup, "DPS")});
  show.client.wait("panel1.card1").run(3).tap("panel1.card1").run(0.3);
  // The rest depends on a running combo, since otherwise the hero would enter at once.
  ASSERT_TRUE(show.model().comboPlayer());
  show.client.tap("hero1").run(0.3);
  EXPECT_FALSE(show.model().role("s1")) << "nobody walks into a running scene";
  Node& fighters = *show.client.client().stage().root().find("ground.fighters");
  // The waiting figure's name consists of the hero's record and its cell. H026 waits on cell 6
  // until the scene is free.
  ASSERT_TRUE(fighters.find("H026 6")) << "strikers stand behind";
  const auto at = [&](int cell) { return fighters.toWorld(GroundMapper().cell(kBattleSideA, cell) + Vec2{0, 60}); };
  Stage& stage = show.client.client().stage();
  stage.touch({.phase = Touch::Phase::Began, .at = at(6)});
  // A cancelled touch must not count as a tap on the figure, which would take the call back.
  stage.cancelTouches();
  EXPECT_TRUE(fighters.find("H026 6")) << "a finger that means nothing sends nobody away";
  stage.touch({.phase = Touch::Phase::Began, .at = at(6)});
  // The finger carries the waiting figure from cell 6 to cell 5. The hero's cell is checked only
  // after he has entered.
  stage.touch({.phase = Touch::Phase::Moved, .at = at(5)});
  stage.touch({.phase = Touch::Phase::Ended, .at = at(5)});
  show.client.run(8);
  EXPECT_TRUE(show.model().comboPlayer()) << "the call doesn't end the player's turn";
  // Ending the turn ends the combo, and only then may the hero enter.
  show.client.tap("turn.btn_done").run(8);
  ASSERT_TRUE(show.model().role("s1"));
  EXPECT_EQ(show.model().role("s1")->cell, 5) << "a finger may take it elsewhere meanwhile";
  show.client.tap("hero2").run(8);
  EXPECT_TRUE(show.model().role("s2"));
}

TEST(BattleTouches, AHeroWhoIsCalledOnAFullStageStepsInWhenSomebodyFolds) {
  const auto session = byHand(battleOfHeroes(), "TANK");
  BattleOnScreen show({.session = session});
  // All cells are taken, so the tap doesn't bring the hero but notes the call, as the text tells.
  show.client.wait("hero1").run(5).tap("hero1").run(0.3);
  ASSERT_TRUE(show.client.shows("Steps in when somebody folds"));
  BattleContext& battle = session->simulator().battle();
  // The death is forced in the simulator, so the test needn't wait for the fight to free a cell.
  battle.health().applyInstantDeath(nullptr, *battle.findUnit("a2"));
  show.client.run(8);
  EXPECT_TRUE(show.model().role("s1"));
}

TEST(BattleTouches, AHeroWhomAFingerCarriesDoesNotStepInByHimself) {
  const auto session = byHand(battleOfHeroes(), "TANK");
  BattleOnScreen show({.session = session});
  show.client.wait("hero1").run(5).tap("hero1").run(0.3);
  Stage& stage = show.client.client().stage();
  const Vec2 home = stage.root().find("hero1")->worldBounds().center();
  // The goal is the cell of a2, who still stands there now and falls while the finger holds the
  // hero over it.
  const Vec2 cell = home + wayTo(show, "hero1", "a2") + Vec2{0, -100};
  stage.touch({.id = 1, .phase = Touch::Phase::Began, .at = home});
  stage.touch({.id = 1, .phase = Touch::Phase::Moved, .at = cell});
  BattleContext& battle = session->simulator().battle();
  battle.health().applyInstantDeath(nullptr, *battle.findUnit("a2"));
  // In the test before, 8 seconds were enough for the hero to step in by himself. That he is
  // missing now is therefore due to the finger.
  show.client.run(8);
  EXPECT_FALSE(show.model().role("s1"));
  stage.touch({.id = 1, .phase = Touch::Phase::Ended, .at = cell});
  show.client.run(8);
  EXPECT_TRUE(show.model().role("s1"));
}

/// Otherwise the card begins the turn, and the hero misses it.
TEST(BattleTouches, ACardThatIsTappedAfterACalledHeroWaitsForHim) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.resize(4);
  setup.playerA.substitutes = {hero("s2", "H002", "DPS")};
  BattleOnScreen show({.session = byHand(setup, "DPS")});
  // The second hero and the card are tapped without a pause, so both requests are open together
  // and the order between them matters.
  show.client.wait("hero1").run(5).tap("hero1").run(1.5).tap("hero2").tap("panel1.card1");
  // The check for s2 happens at the moment the combo begins, so it fails if the card went first.
  show.client.hand().waitFor([&] { return show.model().comboPlayer(); }, "the card", 9);
  EXPECT_TRUE(show.model().role("s2"));
}

/// A second hero can come only seconds after the first one, and the rival would begin before.
TEST(BattleTouches, CallingTwoHeroesLeavesTheTurnToThePlayer) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.resize(4);
  setup.playerA.ai.enabled = false;
  // With session instead of byHand both heroes are listed here.
  setup.playerA.substitutes = {hero("s1", "H026", "TANK"), hero("s2", "H002", "DPS")};
  BattleOnScreen show({.session = session(setup)});
  // The 9 seconds leave room for the second hero to enter and for a rival who wrongly began. No
  // combo may run afterwards, and the player's card has to start the first one.
  show.client.wait("panel1.card1").run(4).tap("hero1").run(1.5).tap("hero2").run(9);
  EXPECT_FALSE(show.model().comboPlayer()) << "everybody waits for a card";
  show.client.tap("panel1.card1").run(1);
  EXPECT_EQ(show.model().comboPlayer(), show.model().player("player1"));
}

/// With full energy the battle waits for the player, but not before a hero who is still entering.
TEST(BattleTouches, ACalledHeroGetsCardsThoughTheEnergyIsFull) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.energy.base = setup.playerA.energy.capacity;
  setup.playerA.waves[0].formation.pop_back();
  BattleOnScreen show({.session = byHand(setup, "TANK")});
  show.client.wait("hero1").run(9);
  const double time = show.model().time;
  show.client.run(1);
  // An assertion, because a battle that wasn't waiting would prove nothing about the call that has
  // to set it going again.
  ASSERT_EQ(show.model().time, time) << "they wait";
  show.client.tap("hero1").run(6);
  ASSERT_TRUE(show.model().role("s1"));
  EXPECT_FALSE(show.model().role("s1")->cards().empty());
}

/// A unique skill that is tapped while another hero enters is played right afterwards. The battle's record doesn't tell
/// how long entering takes.
TEST(BattleTouches, AUniqueSkillTappedWhileAHeroEntersIsPlayedRightAfterwards) {
  BattleSetup setup = battleOfHeroes();
  setup.playerA.waves[0].formation.pop_back();
  // The second fighter gets the points for his unique skill at once, so only the entering hero can
  // delay it.
  setup.playerA.waves[0].formation[1].fighter.rp = 1000;
  // There is no energy for any card.
  setup.playerA.energy = {.base = 0, .speedRate = 0};
  BattleOnScreen show({.session = byHand(setup, "TANK")});
  show.client.wait("hero1").run(4).tap("hero1").run(0.3);
  // The model knows the hero 0.3 seconds after the tap, though he is still entering. The next tap
  // falls into that time.
  ASSERT_TRUE(show.model().role("s1"));
  show.client.tap("panel2.unique").run(2);
  EXPECT_EQ(show.model().player("player1")->combo.count, 1);
}

/// If the gray figure of the called hero stayed there, the battle would no longer wait for the player.
TEST(BattleTouches, ACalledHeroIsForgottenWhenTheNextWaveTakesItsCell) {
  BattleSetup setup = battleOfHeroes();
  // The first wave has one fighter, which leaves cell 2 free for the call. The second one has six
  // and needs that cell.
  setup.playerA.waves = {wave("a", 1), wave("c", 6)};
  const auto session = byHand(setup, "TANK");
  BattleOnScreen show({.session = session});
  // The card starts a combo first, so the hero who is tapped 0.3 seconds later has to wait as a
  // figure on the ground.
  show.client.wait("panel1.card1").run(3).tap("panel1.card1").run(0.3).tap("hero1").run(0.1);
  Node& fighters = *show.client.client().stage().root().find("ground.fighters");
  EXPECT_TRUE(fighters.find("H026 2")) << "it waits";
  BattleContext& battle = session->simulator().battle();
  // The death of the only fighter ends the first wave while the call is still open.
  battle.health().applyInstantDeath(nullptr, *battle.findUnit("a1"));
  show.client.hand().waitFor([&] { return show.model().role("c6"); }, "the next wave", 9);
  show.client.run(3);
  EXPECT_FALSE(fighters.find("H026 2"));
}

/// One finger reads the texts of a fallen hero, while another one calls a hero to the same place.
TEST(BattleTouches, TheExplanationOfAFallenHeroClosesWhenAnotherTakesItsPlace) {
  const auto session = byHand(battleOfHeroes(), "TANK");
  BattleOnScreen show({.session = session});
  show.client.wait("panel1.card1").run(3);
  BattleContext& battle = session->simulator().battle();
  battle.health().applyInstantDeath(nullptr, *battle.findUnit("a1"));
  show.client.run(1);
  Stage& stage = show.client.client().stage();
  const Vec2 folded = stage.root().find("panel1.unique")->worldBounds().center();
  // The first finger reads on the portrait of the fallen fighter and stays there until the new
  // hero has taken his place.
  stage.touch({.id = 1, .phase = Touch::Phase::Began, .at = folded});
  ASSERT_TRUE(show.client.run(0.6).shows("desc"));
  const Vec2 waiting = stage.root().find("hero1")->worldBounds().center();
  // Both phases come in the same instant, so the second finger taps the hero while the first one
  // still rests.
  stage.touch({.id = 2, .phase = Touch::Phase::Began, .at = waiting});
  stage.touch({.id = 2, .phase = Touch::Phase::Ended, .at = waiting});
  show.client.hand().waitFor([&] { return show.model().role("s1"); }, "the hero", 5);
  stage.touch({.id = 1, .phase = Touch::Phase::Ended, .at = folded});
  EXPECT_FALSE(show.client.run(0.5).shows("desc"));
  std::set<std::string> heroes;
  // The cast of a reference throws if a panel has another type, so a wrong node can't pass
  // unnoticed.
  for (int i = 1; i <= 6; ++i)
    heroes.insert(dynamic_cast<RolePlusWidget&>(*stage.root().find("panel" + std::to_string(i))).roleId());
  // Only a1 is replaced by s1. The set says who has a panel, not in which order.
  EXPECT_EQ(heroes, (std::set<std::string>{"a2", "a3", "a4", "a5", "a6", "s1"})) << "who stands keeps his cards";
}

/// A card that is tapped must not move just then, and one that has just been dealt can't be meant.
TEST(BattleTouches, CardsKeepTheirPlacesWhenNewOnesCome) {
  // The record is written by hand to control the moment of the change: at 100 the card c3 comes
  // and c1 goes, while c2 stays in the hand.
  BattleOnScreen show({.records = recordOf(R"(
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [1, "SCWRefresh", {"size": 2, "win": ["c1", "c2"], "new": [{"id": "c1", "cost": 2000}, {"id": "c2", "cost": 2000}]}],
        [100, "SCWRefresh", {"size": 2, "win": ["c3", "c2"], "del": ["c1"], "new": [{"id": "c3", "cost": 3000}]}]]})")});
  auto& screen = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
  show.client.hand().waitFor([&] { return screen.find("u", "c2"); }, "the first cards", 3);
  const auto place = [&screen](const char* card) { return screen.find("u", card)->worldBounds().center(); };
  const Vec2 left = place("c1"), right = place("c2");
  // Playing stops shortly before the change at 100, so the finger goes down on c1 and is lifted
  // when c3 already lies there.
  show.playTo(98);
  show.client.client().stage().touch({.phase = Touch::Phase::Began, .at = left});
  show.client.hand().waitFor([&] { return screen.find("u", "c3"); }, "the new card", 5);
  show.client.client().stage().touch({.phase = Touch::Phase::Ended, .at = left});
  EXPECT_FALSE(show.client.run(0.05).shows("This fight plays by itself")) << "the finger was on the first one";
  // The text is the answer to a tap that a card has taken. The first tap comes about 0.25 seconds
  // after c3 and gets none; the second one, 0.55 seconds later, does.
  for (const double seen : {0.2, 0.5}) {
    show.client.run(seen).hand().tap(left);
    EXPECT_EQ(show.client.run(0.05).shows("This fight plays by itself"), seen > 0.3);
  }
  show.client.run(1);
  // The new card takes the place of the one that left, and c2 hasn't moved.
  EXPECT_EQ(place("c3"), left);
  EXPECT_EQ(place("c2"), right);
}

/// The card has moved, because another fighter now has more cards.
TEST(BattleTouches, ACardThatHasJustMovedTakesNoTap) {
  // At 100 the fighter u goes from one card to three. The hand of v doesn't change, but his card c
  // has to make room.
  BattleOnScreen show({.records = recordOf(R"(
    {"id": "u", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "u", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 1}, "hp": 9, "hpMax": 9}],
        [1, "SCWRefresh", {"size": 1}], [100, "SCWRefresh", {"size": 3}]]},
    {"id": "v", "type": "BattleFighter", "events": [
        [0, "SpawnUnit", {"id": "v", "owner": "p", "pos": {"side": 1, "rank": 1, "lane": 2}, "hp": 9, "hpMax": 9}],
        [1, "SCWRefresh", {"size": 1, "win": ["c"], "new": [{"id": "c", "cost": 2000}]}]]})")});
  auto& screen = dynamic_cast<BattleMainMediator&>(*show.client.client().scene().topView());
  show.playTo(98);
  const auto place = [&screen] { return screen.find("v", "c")->worldBounds().center(); };
  const Vec2 before = place();
  // A shift of more than 9 units counts as the move. Waiting for it, and not for a fixed time,
  // starts the following pauses at the move itself.
  show.client.hand().waitFor([&] { return (place() - before).length() > 9; }, "its new place", 5);
  for (const double seen : {0.2, 0.5}) {
    // The place is measured again for each tap, after the clock has run, so the tap hits the card
    // wherever it is by then.
    show.client.run(seen).hand().tap(place());
    EXPECT_EQ(show.client.run(0.05).shows("This fight plays by itself"), seen > 0.3);
  }
}

}  // namespace
}  // namespace qel
