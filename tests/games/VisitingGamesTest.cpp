// Whole games played in milliseconds by simulated players of three kinds.
#include <gtest/gtest.h>

#include "games/SimulatedPlayers.h"
#include "support/Tables.h"

namespace qel {
namespace {

struct Measured {
  // The median score, and the share of plays that reached the end.
  double score = 0, ended = 0;
};

// Plays 21 games with one skill. `make` builds a game from a seed, `ended` judges it once it is
// over, and the type of the game selects the overload of play().
template <class Make, class Ended>
Measured measure(Make make, Ended ended, const PlayerSkill& skill) {
  // An odd number, so that the median is the score of the play in the middle.
  constexpr int kPlays = 21;
  int reached = 0;
  const double score = medianOf(kPlays, [&](int seed) {
    // Game and player get different seeds, for example 37 and 1 in the first play, so their random
    // numbers don't run alike.
    auto game = make(seed * 37);
    play(game, skill, seed);
    reached += ended(game);
    return game.getScore();
  });
  return {score, reached / static_cast<double>(kPlays)};
}

/// Checks that better players score more, and each about as much as the rewards expect.
template <class Make, class Ended>
void expectScores(Make make, Ended ended, int clumsy, int fair, int good, double goodReachesEnd) {
  // The three skills meet the same 21 games, because measure() uses the same seeds each time.
  // Differences between the medians therefore come from the player.
  const Measured lowest = measure(make, ended, kClumsy), middle = measure(make, ended, kFair);
  const Measured best = measure(make, ended, kGood);
  EXPECT_NEAR(lowest.score, clumsy, clumsy * 0.35);
  EXPECT_NEAR(middle.score, fair, fair * 0.3);
  EXPECT_NEAR(best.score, good, good * 0.15);
  EXPECT_LT(lowest.score, middle.score);
  // Allows the fair player to come out slightly ahead, since medians of 21 plays still vary: with
  // a best score of 1000 he may reach just under 1020.
  EXPECT_LT(middle.score, best.score * 1.02);
  // The share moves in steps of 1/21. A limit of 0.8 needs 17 plays (0.81), 0.95 needs 20, 0.7
  // needs 15, and 1 needs all of them.
  EXPECT_GE(best.ended, goodReachesEnd);
}

TEST(VisitingGames, BetterPlayersScoreMoreInBouquets) {
  expectScores([](int seed) { return ProposalGame(testConfig(), seed); },
               [](const ProposalGame& game) { return game.getClickedList().size() > 30; }, 890, 1230, 1480, 1);
}

TEST(VisitingGames, GoodPlayersBeatTheBossOfTheBackdropDash) {
  expectScores([](int seed) { return BreakoutGame(testConfig(), "StageBreakPoint_1", seed); },
               [](const BreakoutGame& game) { return game.isBossBeaten(); }, 590, 1000, 1320, 0.8);
}

TEST(VisitingGames, GoodPlayersReachTheEndOfHoops) {
  expectScores([](int seed) { return CircusGame(testConfig(), 1, seed); },
               [](const CircusGame& game) { return game.isEnded(); }, 5000, 6350, 7250, 0.95);
}

TEST(VisitingGames, GoodPlayersReachTheEndOfSarviksRun) {
  expectScores([](int seed) { return SarvikGameController(testConfig(), seed); },
               [](const SarvikGameController& game) { return game.hasReachedEnd(); }, 560, 1150, 1350, 0.7);
}

// --- Bouquets

/// Taps all things with this id as soon as they come, until `done` returns true.
template <class Done>
void catchAll(ProposalGame& game, std::string_view id, Done done) {
  // `done` is asked again before each tap, so the game stops in exactly the wanted state even when
  // several matching things are on the screen. If the play ends first, the caller's checks have to
  // notice it.
  while (!game.isOver() && !done()) {
    game.advance(0.05);
    // A copy, so that the loop stays valid whatever a tap does to the game's own list.
    const std::vector<ProposalGame::Bubble> bubbles = game.bubbles();
    for (const ProposalGame::Bubble& bubble : bubbles)
      if (bubble.id == id && !done()) game.tap(bubble.number);
  }
}

TEST(Bouquets, AfterTwelveFlowersInARowEverythingCountsTwice) {
  ProposalGame game(testConfig(), 5);
  // Stops one flower short of the full row: 11 daisies at 5 points each give 55.
  catchAll(game, "Daisy", [&] { return game.lit() == 11; });
  EXPECT_EQ(game.getCharm(), 55);
  EXPECT_FALSE(game.isFullLove());
  catchAll(game, "Daisy", [&] { return game.isFullLove(); });
  // catchAll() returns right after the twelfth tap without advancing, so none of the 5 seconds has
  // passed.
  EXPECT_EQ(game.getFullLoveTimeLeft(), 5);
  const int before = game.getCharm();
  catchAll(game, "Daisy", [&] { return game.getCharm() > before; });
  // A daisy now brings 10 instead of 5.
  EXPECT_EQ(game.getCharm(), before + 10);
  for (const ProposalGame::Bubble& bubble : game.bubbles()) EXPECT_NE(bubble.id, "Cabbage");
  game.advance(5);
  EXPECT_FALSE(game.isFullLove());
  EXPECT_EQ(game.lit(), 0);
}

TEST(Bouquets, ACabbageEndsTheRowAndNeverMakesTheScoreNegative) {
  ProposalGame game(testConfig(), 5);
  // Three daisies give 15, little enough for one cabbage to bring the score down to 0.
  catchAll(game, "Daisy", [&] { return game.getCharm() == 15; });
  catchAll(game, "Cabbage", [&] { return game.lit() == 0; });
  EXPECT_EQ(game.getCharm(), 0);
}

TEST(Bouquets, TheHighestPossibleScoreFollowsFromTheCaughtThings) {
  const Value flowers = Value::list({"Daisy", "Rose", "Cabbage", "Bouquet", "Nonsense"});
  // Each kind counts once, at the doubled value: 2 * 55 = 110. The cabbage and the unknown id add
  // nothing.
  EXPECT_EQ(ProposalGame::mostCharm(testConfig(), flowers), 2 * (5 + 10 + 40));
}

TEST(Bouquets, ShufflingAGroupLeavesItsLastThingInPlace) {
  Random random(9);
  ProposalEnemyGroup group(testConfig(), random, "MP_3a");
  for (int shuffles = 0; shuffles < 20; ++shuffles) {
    group.firstCreateEnemy();
    // Places count from 1, so 8 is the last of the eight things.
    EXPECT_EQ(group.getEnemyIdByIndex(8), "Bouquet");
    EXPECT_EQ(group.getEnemyCount(), 8);
  }
  // A place beyond the end gives the same thing as the first place.
  EXPECT_EQ(group.getEnemyIdByIndex(99), group.getEnemyIdByIndex(1));
}

// --- Sarvik's Run

TEST(SarviksRun, ATapJustBeforeSarvikLandsMakesHimJumpAgain) {
  SarvikGameController game(testConfig(), 1);
  game.tap();
  game.advance(0.2);
  // Too early, so this tap doesn't count.
  game.tap();
  game.advance(0.25);
  // The jump was over within 0.45 seconds. Had the early tap been kept, he would be in the air
  // again.
  EXPECT_EQ(game.getPlayer().getState(), SarvikModelState::kRun);
  EXPECT_FALSE(game.getPlayer().isLeft());
  game.tap();
  game.advance(0.35);
  game.tap();
  game.advance(0.1);
  // Again 0.45 seconds after a jump began, but this time the tap at 0.35 was kept until he landed,
  // so he is already in the next jump.
  EXPECT_EQ(game.getPlayer().getState(), SarvikModelState::kJump);
  EXPECT_FALSE(game.getPlayer().isLeft());
}

TEST(SarviksRun, SarvikCanStillBeatAnEnemyThatHeHasRunThroughUnhurt) {
  // After his unique skill Sarvik can't be hurt for a moment. Meanwhile an enemy runs into him.
  int beaten = 0;
  // The situation depends on chance, so seeds are tried until one play shows it.
  for (int seed = 1; seed <= 40 && beaten == 0; ++seed) {
    SarvikGameController game(testConfig(), seed);
    const auto meets = [&game](const SarvikModelBasic& thing) {
      // Leaves out the one kind of enemy that a jump doesn't beat, and enemies that he has already
      // met.
      return thing.isEnemy() && thing.type != SarvikModelType::kEnemyEave && !thing.met &&
             thing.getBoundingBox().touches(game.getPlayer().getBoundingBox());
    };
    const auto safeAmongThem = [&] {
      const auto& street = game.getEnemyList();
      return game.getPlayer().invincible() && std::ranges::any_of(street, meets);
    };
    // Taps every half second, but not while he is invincible: the jump that is tested has to start
    // from inside the enemy.
    for (int tick = 0; !game.isOver() && !safeAmongThem(); ++tick, game.advance(1.0 / 60))
      if (tick % 30 == 0 && !game.getPlayer().invincible()) game.tap();
    // Drops the earlier events, so that only an enemy beaten by the next tap is counted.
    game.takeEvents();
    game.tap();
    game.advance(2.0 / 60);
    for (const auto& event : game.takeEvents()) beaten += event.kind == SarvikGameController::Event::kBeaten;
  }
  EXPECT_GE(beaten, 1);
}

TEST(SarviksRun, ACoverProtectsSarvikFromOneHit) {
  SarvikPlayer player;
  player.setHp(5);
  // Health is capped: 5 becomes 2. The first hit takes the cover, and the next one is deadly even
  // though it is larger than what is left.
  EXPECT_EQ(player.getHp(), 2);
  player.hurt(1);
  EXPECT_FALSE(player.isProtect());
  player.hurt(3);
  EXPECT_TRUE(player.isDied());
}

TEST(SarviksRun, TheServerRefusesDistancesAndPickUpsThatAreImpossible) {
  // `more` is the part of the score that the picked up things don't explain. Three gold and one
  // gift give 90, so 40 more makes 130.
  const auto report = [](const char* point, int gold, int gifts, int more = 0) {
    return Value::map({{"score", 20 * gold + 30 * gifts + more},
                       {"maxPointId", point},
                       {"killEnemy", 0},
                       {"picks", Value::map({{"R_Sarvik_Gold", gold}, {"R_Sarvik_Gift", gifts}})}});
  };
  const auto possible = [](const Value& report, double seconds) {
    return SarvikGameController::isPossible(testConfig(), report, seconds);
  };
  // Exactly at the limit: slightly less time or one more piece of gold is refused below, the gold
  // even after 60 seconds.
  EXPECT_TRUE(possible(report("Storey_2", 3, 1), 8));
  EXPECT_FALSE(possible(report("Storey_2", 3, 1), 7.9));
  EXPECT_FALSE(possible(report("Storey_2", 4, 1), 60));
  EXPECT_FALSE(possible(report("Storey_1", 1, 1), 60));
  EXPECT_FALSE(possible(report("Storey_1", -1, 0), 60));
  EXPECT_FALSE(possible(report("Storey_99", 0, 0), 999));
  // 8 seconds allow 8 * 5 = 40 points beyond the pick-ups, so 41 is too many. A score below the
  // worth of the pick-ups is refused as well.
  EXPECT_TRUE(possible(report("Storey_2", 3, 1, 40), 8)) << "five points for each second";
  EXPECT_FALSE(possible(report("Storey_2", 3, 1, 41), 8)) << "without beaten enemies there are no other points";
  EXPECT_FALSE(possible(report("Storey_2", 3, 1, -1), 8));
}

// --- Backdrop Dash

TEST(BackdropDash, ACardThatBeatsTwoEnemiesGivesEnergyBack) {
  BreakoutGame game(testConfig(), "StageBreakPoint_1", 3);
  bool two = false;
  for (; !game.isOver() && !two; game.advance(1.0 / 60)) {
    if (!game.role().isInPicture()) continue;
    int inReach = 0;
    // Counts enemies from 29 behind him to 229 ahead that have one health left.
    for (const BreakoutGame::Foe& foe : game.foes())
      inReach += foe.health == 1 && std::abs(foe.x - game.role().x() - 100) < 129;
    if (inReach < 2 || !game.canUse(1)) continue;
    const double before = game.getEnergy();
    const int beaten = game.useCard(1);
    ASSERT_GE(beaten, 2);
    // The card costs 2, and each beaten enemy after the first gives 1 back, up to 5 in all: with 3
    // before and two beaten, 2 remain.
    EXPECT_NEAR(game.getEnergy(), std::min(before - 2 + beaten - 1, 5.0), 1e-9);
    // The card can't be used again until its stroke is over.
    EXPECT_FALSE(game.canUse(1));
    two = true;
  }
  // Without this check the test would pass even if two enemies never came within reach together.
  EXPECT_TRUE(two);
}

TEST(BackdropDash, NoEnemyHurtsTarvikInTheFirstSeconds) {
  for (int seed = 1; seed <= 40; ++seed) {
    BreakoutGame game(testConfig(), "StageBreakPoint_1", seed);
    for (double seconds = 0; seconds < 2.5; seconds += 1.0 / 60) game.advance(1.0 / 60);
    EXPECT_EQ(game.data().getRoleHurtCount(), 0) << seed;
  }
}

TEST(BackdropDash, EnemiesStandStillWhileTarvikIsOutOfThePicture) {
  BreakoutGame game(testConfig(), "StageBreakPoint_1", 3);
  while (game.role().isInPicture()) game.advance(1.0 / 60);
  const std::vector<BreakoutGame::Foe> before = game.foes();
  // An empty street would leave the comparison below with nothing to check.
  ASSERT_FALSE(before.empty());
  game.advance(0.5);
  // He must still be away after the half second, or the enemies could have moved again.
  ASSERT_FALSE(game.role().isInPicture());
  ASSERT_EQ(game.foes().size(), before.size());
  for (std::size_t i = 0; i < before.size(); ++i) EXPECT_EQ(game.foes()[i].x, before[i].x);
}

TEST(BackdropDash, ARoadThatIsTappedWhileTarvikIsAwayCountsWhenHeComesBack) {
  BreakoutGame game(testConfig(), "StageBreakPoint_1", 3);
  while (game.role().isInPicture()) game.advance(1.0 / 60);
  // Picks another of the three roads: 1 gives 2, 2 gives 3, and 3 gives 1.
  const int met = game.role().getRoad(), wanted = met % 3 + 1;
  game.changeRoad(wanted);
  EXPECT_EQ(game.role().getRoad(), met) << "Tarvik falls on the road where he was hit";
  while (!game.role().isInPicture()) game.advance(1.0 / 60);
  EXPECT_EQ(game.role().getRoad(), wanted);
  while (!game.isOver()) game.advance(1.0 / 60);
  EXPECT_EQ(game.getEnergy(), 5) << "the most energy that there can be";
}

TEST(BackdropDash, ACardThatReachesNoEnemyCostsNoEnergy) {
  BreakoutGame game(testConfig(), "StageBreakPoint_1", 3);
  const double light = game.getEnergy();
  ASSERT_TRUE(game.canUse(0));
  // -1 means that the card wasn't played. No time passes in this test, so the energy must be
  // exactly the same.
  EXPECT_EQ(game.useCard(0), -1);
  EXPECT_EQ(game.getEnergy(), light);
  EXPECT_TRUE(game.canUse(0)) << "the card is not spent";
}

TEST(BackdropDash, TheServerAcceptsABeatenBossOnlyWithEnoughBeatenEnemies) {
  const auto possible = [](int others, int bosses, bool caught, double seconds = 46) {
    const Value kills = Value::map({{"BE_Watch", others}, {"BE_Ostrin", bosses}});
    const Value report = Value::map({{"kills", kills}, {"caught", caught}, {"time", 45000}, {"isWin", true}});
    return BreakoutGame::isPossible(testConfig(), "StageBreakPoint_1", report, seconds);
  };
  // 34 other enemies are just enough for a beaten boss. The boss has to appear once in the kills
  // and `caught` has to be set: either one alone is refused, and so are two bosses.
  EXPECT_TRUE(possible(34, 1, true));
  EXPECT_FALSE(possible(33, 1, true));
  EXPECT_FALSE(possible(40, 1, false));
  EXPECT_FALSE(possible(40, 0, true));
  EXPECT_FALSE(possible(80, 2, true));
  // A play without the boss needs no such number of beaten enemies, but it still has to last long
  // enough.
  EXPECT_TRUE(possible(3, 0, false));
  EXPECT_FALSE(possible(3, 0, false, 20)) << "nobody reaches the boss so soon";
}

TEST(BackdropDash, AfterABumpTarvikIsFartherBackAndSafeForAWhile) {
  const BreakoutPoint point(testConfig(), "StageBreakPoint_1");
  NewBreakoutRoleObject role(point);
  role.doHurtAction(30);
  EXPECT_EQ(role.getHp(), 70);
  EXPECT_FALSE(role.canHurt());
  // The limit of 5 seconds keeps the test from hanging if he never comes back.
  for (double seconds = 0; seconds < 5 && !role.isInPicture(); seconds += 1.0 / 60) role.step(1.0 / 60);
  EXPECT_EQ(role.x(), NewBreakoutRoleObject::kStartX);
  // Being back in the picture doesn't end his protection; it wears off within the next 1.5
  // seconds.
  EXPECT_FALSE(role.canHurt());
  role.step(1.5);
  EXPECT_TRUE(role.canHurt());
}

// --- Hoops

TEST(Hoops, RunningUnderneathAHoopCostsNothing) {
  CircusGame game(testConfig(), 1, 1);
  while (game.role().getPositionX() < 1136) game.advance(0.1);
  // The life was lost to the arrow that comes with the hoop.
  EXPECT_LT(game.lives(), 3);
  // Nobody taps here, so he only runs below the hoop, which earns no points either.
  EXPECT_EQ(game.getScore(), 0);
}

TEST(Hoops, OnlyAFallInterruptsAJump) {
  Animaltrainer role(testConfig(), 0);
  EXPECT_TRUE(role.changeToState("jump"));
  // A jump can't be started anew from within itself either.
  for (const char* state : {"runing", "idle", "jump"}) EXPECT_FALSE(role.changeToState(state));
  EXPECT_TRUE(role.changeToState("dead"));
  EXPECT_FALSE(role.changeToState("runing"));
  // The forced change skips the rules of changeToState(), which has just refused to leave "dead".
  role.changeForceToState("runing");
  EXPECT_EQ(role.getCurRoleState(), "runing");
}

// --- Pipes

/// Lays each pipe at the end of the water. One that doesn't fit there goes to a corner.
int layStraightOn(PlumberBoard& game, int pipes, double seconds = 2) {
  for (int i = 0; i < pipes; ++i) {
    const PlumberBoard::Square head = game.head();
    const char to = game.headDirection();
    // Water that flows up enters the next pipe from below, so that pipe needs an opening 'd'. The
    // code "fd" fits from every side.
    const char opening = to == 'u' ? 'd' : to == 'd' ? 'u' : to == 'l' ? 'r' : 'l';
    const std::string& code = game.nextPipe().code;
    const bool fits = code == "fd" || code.find(opening) != std::string::npos;
    game.layPipe(
        fits ? PlumberBoard::Square{head.column + (to == 'r') - (to == 'l'), head.row + (to == 'u') - (to == 'd')}
             : PlumberBoard::Square{1, 8});
    game.advance(seconds);
  }
  return game.getScore();
}

TEST(Pipes, TheFirstBoardsScoreWellWhenEachPipeIsLaidAtTheEndOfTheWater) {
  PlumberBoard first(testConfig(), "PlumberPoint1", 1), second(testConfig(), "PlumberPoint2", 1);
  EXPECT_EQ(layStraightOn(first, 16), 3700);
  EXPECT_EQ(layStraightOn(second, 13), 3100);
  constexpr double kHaste = 0.3;
  PlumberBoard hasty(testConfig(), "PlumberPoint1", 1);
  const Value& most = testConfig().getDataByNameIdAndKey("Activity", "Act_Pipes", "ActivityConfig")["MaxScore"];
  // Haste is the hard case, because the limit grows with time: 16 pipes at 0.3 seconds allow only
  // 4.8 seconds' worth of points on top of the start value.
  EXPECT_LE(layStraightOn(hasty, 16, kHaste), most["start"].number() + most["second"].number() * 16 * kHaste)
      << "the server accepts the score";
}

TEST(Pipes, RunningWaterReachesAPipeThatIsLaidMeanwhile) {
  // The water comes from column 11, row 4, and flows up.
  PlumberBoard game(testConfig(), "PlumberPoint1", 1);
  EXPECT_TRUE(game.layPipe({11, 5}));
  // The first pipe touches the water and scores at once; the second scores only when the water
  // gets there.
  EXPECT_EQ(game.getScore(), 100);
  // The water is still in the first pipe.
  EXPECT_TRUE(game.layPipe({11, 6}));
  EXPECT_EQ(game.getScore(), 100);
  game.advance(1);
  EXPECT_EQ(game.getScore(), 200);
  // The second pipe is a bend that turns the water to the left.
  EXPECT_EQ(game.headDirection(), 'l');
}

TEST(Pipes, RemovingAPipeLetsTheWaterRunAnew) {
  PlumberBoard game(testConfig(), "PlumberPoint1", 1);
  layStraightOn(game, 4);
  // The fourth pipe is golden, and the water flows from it into the cross.
  EXPECT_EQ(game.getScore(), 1300);
  ASSERT_TRUE(game.toggleSpanner());
  // The square is empty, so the spanner is put away without being used up.
  EXPECT_FALSE(game.removePipe({1, 1}));
  EXPECT_FALSE(game.holdsSpanner());
  EXPECT_EQ(game.getResetTimes(), 3);
  // The failed attempt on the empty square put the spanner away, so it has to be taken up again.
  game.toggleSpanner();
  // The water tap can't be removed, and the player still holds the spanner.
  EXPECT_FALSE(game.removePipe({11, 4}));
  EXPECT_TRUE(game.holdsSpanner());
  EXPECT_TRUE(game.removePipe({11, 6}));
  // Without the second pipe the water ends in the first one again, and only that pipe's 100 points
  // remain of the 1300.
  EXPECT_EQ(game.getScore(), 100);
  EXPECT_EQ(game.head(), (PlumberBoard::Square{11, 5}));
  EXPECT_EQ(game.getResetTimes(), 2);
}

TEST(Pipes, TheClockCanPauseAndThePlayEndsOnlyWhenTheWaterHasStopped) {
  PlumberBoard game(testConfig(), "PlumberPoint1", 1);
  game.advance(164.95);
  EXPECT_EQ(game.getTimeLeft(), 16);
  game.pauseTimer(true);
  // Far more than the 16 seconds left, so a clock that ran on would have ended the play.
  game.advance(100);
  EXPECT_EQ(game.getTimeLeft(), 16);
  game.pauseTimer(false);
  game.layPipe({11, 5});
  // Asks for the end while the water is still in the pipe just laid; the play is over 0.2 seconds
  // later.
  game.finish();
  game.advance(0.1);
  // The water is still running.
  EXPECT_FALSE(game.isOver());
  game.advance(0.1);
  EXPECT_TRUE(game.isOver());
}

}  // namespace
}  // namespace qel
