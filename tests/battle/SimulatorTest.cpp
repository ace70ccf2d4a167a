/*
 * Fights whole battles from a setup and two seeds and compares what comes out, above all the JSON
 * text of the records. Equal setups and seeds must give equal texts, whether a battle is run in
 * one go, stepped frame by frame, started from a setup read back from JSON or replayed from its
 * inputs. Other tests check which inputs are refused and that spoiled setups still end within a
 * limit of frames. Inputs are refused until the fighting has begun, so tests that play by hand
 * first step to that point.
 */
#include <gtest/gtest.h>

#include "battle/Teams.h"
#include "common/Json.h"
#include "common/Log.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleSkillSystem.h"
#include "qel/battle/core/Unit.h"

namespace qel {
namespace {

// Two battles count as equal when these texts are equal, so every recorded event and its place
// matter. The tests compare them with EXPECT_TRUE and ==, since EXPECT_EQ would print both whole
// records on a failure.
std::string recordOf(const BattleSimulator& battle) { return writeJson(battle.records().dumpRecords()); }

std::string fight(const BattleSetup& setup, BattleSeeds seeds = {11, 12}) {
  BattleSimulator battle(setup, seeds);
  battle.run();
  return recordOf(battle);
}

// A difference in one of the five fights is enough to make the whole text differ, so an effect
// that shows rarely has five chances to appear.
std::string fiveFights(const BattleSetup& setup) {
  std::string records;
  for (int seed = 0; seed < 5; ++seed) records += fight(setup, {seed, seed});
  return records;
}

/// Steps until the fight has begun.
void untilFighting(BattleSimulator& battle) {
  // Only the last event of the first timeline is looked at, so call this on a battle that has not
  // begun to fight. A timeline without events ends the loop at once.
  while (!battle.records().timelines().front().events.empty() &&
         battle.records().timelines().front().events.back().name() != "GoFighting")
    battle.step();
}

BattleSetup playedByHand() {
  BattleSetup setup = battleOf();
  setup.playerA.ai.enabled = setup.playerB.ai.enabled = false;
  return setup;
}

// Takes the id from the card that lies at the unit's first place right now, because an input must
// name both the place and the id. The unit must be on the field and hold a card there. Make the
// input just before it is sent, as the card may change with the next steps.
BattleInput card(const BattleSimulator& battle, const char* unit, const char* player = "player1") {
  BattleInput input{player, "ExertSkill", unit, 1};
  input.id = battle.battle().findUnit(unit)->card(1)->id;
  return input;
}

TEST(Simulator, TheSameSeedsGiveTheSameRecord) {
  for (const char* mode : {"Preemptive", "TurnBased"}) {
    BattleSetup setup = battleOfHeroes();
    setup.mode = mode;
    if (setup.mode == "TurnBased") setup.playerA.ai.kind = setup.playerB.ai.kind = AIKind::Turns;
    const std::string record = fight(setup);
    EXPECT_TRUE(record == fight(setup)) << mode;
    // Each seed is changed alone, the second from 12 to 13 and then the first from 11 to 12. A
    // seed without any effect would be noticed.
    EXPECT_TRUE(record != fight(setup, {11, 13})) << mode;
    EXPECT_TRUE(record != fight(setup, {12, 12})) << mode;
    // A setup that was sent as JSON starts the same battle.
    EXPECT_TRUE(record == fight(readFields<BattleSetup>(parseJson(writeJson(writeFields(setup))).value))) << mode;
  }
}

TEST(Simulator, ReplaysWhatAPersonDid) {
  // Combos last longer for players who take their time than for automatic play.
  for (const bool takesTime : {false, true}) {
    BattleSetup setup = battleOfHeroes();
    setup.comboTimeout = 500;
    setup.playerA.ai = computer(AIKind::ComboHuman);
    setup.playerA.ai.comboProbability = 0.8;
    setup.playerA.comboSeqs = {{1, 2}, {3, 2}, {1, 1, 1}};
    // The computer player is fully set up but starts switched off. The Auto inputs further down
    // switch it, and then its kind and combos matter.
    setup.playerA.ai.enabled = false;
    setup.playerA.energy.base = 8000;
    BattleSimulator battle(setup, {5, 6});
    untilFighting(battle);
    BattleInput autoPlay{"player1", "Auto"};
    EXPECT_TRUE(battle.input({"player1", "SwitchTarget"}));
    if (takesTime) EXPECT_TRUE(battle.input({"player1", "TakeTime"}));
    EXPECT_TRUE(battle.input(card(battle, "a2")));
    while (!battle.battle().skills().isIdle()) battle.step();
    // The skill of a2 is over by now. The next card must be accepted exactly when TakeTime was
    // sent, and refused otherwise.
    EXPECT_EQ(bool(battle.input(card(battle, "a3"))), takesTime);
    for (int part = 0; part < 5; ++part) {
      // 200 frames are about 6.7 seconds at 30 frames a second. The switch is flipped after each
      // part, so the history holds changes at five different frames, and the replay must make each
      // at the right one.
      for (int i = 0; i < 200; ++i) battle.step();
      autoPlay.on = !autoPlay.on;
      EXPECT_TRUE(battle.input(autoPlay));
    }
    battle.run();

    // The history goes through its stored form and back, so a field that gets lost on the way
    // leads to a different replay. The replay also needs the same setup and seeds, or the same
    // inputs would meet another battle.
    const auto history = readFields<std::vector<RecordedInput>>(writeFields(battle.inputHistory()));
    const auto again = replayBattle(setup, {5, 6}, history);
    EXPECT_TRUE(recordOf(battle) == recordOf(*again)) << takesTime;
    EXPECT_EQ(writeJson(writeFields(battle.summary())), writeJson(writeFields(again->summary())));
  }
}

TEST(Simulator, RestoredRecordsReadLikeNewOnes) {
  BattleSimulator battle(battleOf(), {1, 2});
  battle.run();
  BattleRecorder restored;
  ASSERT_TRUE(restored.restoreRecords(parseJson(recordOf(battle)).value));
  EXPECT_TRUE(writeJson(restored.dumpRecords()) == recordOf(battle));
  EXPECT_EQ(restored.totalFrames(), battle.records().totalFrames());
  const RecordedEvent& spawned = restored.find("a1")->events.front();
  // An ASSERT, because the next lines dereference the result. For an event of another type the
  // result is null, which the check for Hurt relies on.
  ASSERT_TRUE(spawned.as<record::SpawnUnit>());
  EXPECT_EQ(spawned.as<record::SpawnUnit>()->pos.side, kBattleSideA);
  EXPECT_EQ(spawned.as<record::SpawnUnit>()->anim->name, "init");
  EXPECT_FALSE(spawned.as<record::Hurt>());

  // These texts are all valid JSON but do not have the shape of a record, from a missing list of
  // timelines to an id that is a number.
  for (const char* broken : {"{}", "[]", R"({"timelines":[]})", R"({"timelines":[{"id":"$MAIN","events":[[1]]}]})",
                             R"({"timelines":[{"id":"a1","events":[]}]})", R"({"timelines":[{"id":5,"events":{}}]})"})
    EXPECT_FALSE(restored.restoreRecords(parseJson(broken).value)) << broken;
  // Restoring either works as a whole or changes nothing: after six refused texts the recorder
  // still holds the first battle.
  EXPECT_TRUE(writeJson(restored.dumpRecords()) == recordOf(battle));
}

TEST(Simulator, RefusesWithAReason) {
  BattleSetup setup = playedByHand();
  // Makes player2 a computer player, whose inputs must be refused, while player1 is still played
  // by hand.
  setup.playerB.ai.enabled = true;
  setup.playerA.refreshChances = 1;
  BattleSimulator battle(setup, {1, 2});
  EXPECT_STREQ(battle.input(BattleInput{"player1", "SwitchTarget"}).reason, "NotStarted");
  untilFighting(battle);

  // One input keeps the right id but names a wrong place, the other keeps the right place but
  // names an unknown id. Both parts must match, so either mistake alone has to be refused.
  BattleInput wrongPlace = card(battle, "a1");
  wrongPlace.idx = -7;
  BattleInput noCard = card(battle, "a1");
  noCard.id = "c999";
  struct {
    BattleInput input;
    const char* reason;
  } const cases[] = {
      {{"nobody", "SwitchTarget"}, "UnknownPlayer"},
      {{"player2", "SwitchTarget"}, "ComputerPlayer"},
      {{"player1", "Cheat"}, "NoResponder"},
      {{"player1", "ResetEnergy"}, "NoResponder"},
      {{"player1", "ExertSkill", "b1", 1}, "NoMatchedActor"},
      {{"player1", "ExertSkill", "a1", 99}, "NoMatchedCard"},
      {wrongPlace, "NoMatchedCard"},
      {noCard, "NoMatchedCard"},
      {{"player1", "ExertUniqueSkill", "a1"}, "RageNotEnough"},
      {{"player1", "SpawnUnit", "", 1, "H999"}, "CoolingDown"},
      {{"player1", "ForceRefresh"}, "NoMoreCards"},
      {{"player1", "ForceRefresh"}, "NoChances"},
      {{"player1", "FinishTurn"}, "NoResponder"},
  };
  // All cases share one battle and no frame passes between them, so their order counts: the same
  // ForceRefresh is first refused with NoMoreCards and then with NoChances.
  for (const auto& each : cases) EXPECT_STREQ(battle.input(each.input).reason, each.reason) << each.input.op;
  // Leaving ends the battle at once. The result can be read without another step, and the side
  // that stayed has won.
  EXPECT_TRUE(battle.input({"player1", "Leave"}));
  EXPECT_EQ(battle.result()->reason, "PLAYER_LEFT");
  EXPECT_EQ(battle.result()->result, kBattleSideB);
  EXPECT_STREQ(battle.input({"player1", "Leave"}).reason, "AlreadyFinished");
}

TEST(Simulator, EveryBattleEnds) {
  std::vector<std::string> warnings;
  // The sink holds a reference to the local list, so it must be replaced before the test returns.
  Log::setSink([&](LogLevel, std::string_view, std::string_view line) { warnings.emplace_back(line); });
  struct {
    const char* name;
    std::function<void(BattleSetup&)> spoil;
    // The exact number is expected: an additional warning fails a case just as a missing one does.
    int warnings;
  } const cases[] = {
      {"nobody acts and time never ends", [](BattleSetup& s) { s.timeLimit = 0, s.playerA.ai = s.playerB.ai = {}; }, 1},
      {"endless time", [](BattleSetup& s) { s.timeLimit = 1e300, s.playerA.ai = s.playerB.ai = {}; }, 1},
      {"no fighters", [](BattleSetup& s) { s.playerA.waves.clear(), s.playerB.waves.clear(); }, 2},
      {"empty waves", [](BattleSetup& s) { s.playerB.waves = std::vector<WaveData>(500); }, 0},
      {"one cell for all",
       [](BattleSetup& s) {
         for (auto& m : s.playerA.waves[0].formation) m.pos = {3};
       },
       1},
      {"no such cells",
       [](BattleSetup& s) {
         for (auto& m : s.playerA.waves[0].formation) m.pos = {77, -9};
       },
       1},
      {"too many fighters", [](BattleSetup& s) { s.playerA.waves[0] = wave("a", 40); }, 1},
      {"the same fighter twice", [](BattleSetup& s) { s.playerB.waves[0].formation[1].fighter.id = "b1"; }, 1},
      {"the same player twice", [](BattleSetup& s) { s.playerB.id = s.playerA.id; }, 0},
      {"unknown mode and rules",
       [](BattleSetup& s) {
         // The mode and the two rules lead to three warnings together, and the battle must be
         // fought all the same.
         s.mode = "Chess";
         s.victory = {{"Whim"}, {"KeyUnitsDied"}};
       },
       3},
      {"no health, no attack",
       [](BattleSetup& s) {
         for (auto& m : s.playerA.waves[0].formation) m.fighter.hpMax = -5, m.fighter.values.atk = -1e9;
       },
       0},
      {"endless shows",
       [](BattleSetup& s) {
         s.playerA.waves[0].preShow = Value::map({{"duration", 1e18}});
       },
       0},
      {"endless turns",
       [](BattleSetup& s) {
         // Nobody acts and each turn would wait for 1e18, so only an upper limit can bring this
         // battle to its end.
         s.mode = "TurnBased";
         s.roundLimit = 2000000000;
         s.turnPrepareTime = 1e18;
         s.playerA.ai = s.playerB.ai = {};
       },
       1},
      {"no cards",
       [](BattleSetup& s) {
         for (auto& m : s.playerA.waves[0].formation) m.fighter.skills.clear();
       },
       0},
  };
  for (const auto& each : cases) {
    BattleSetup setup = battleOf();
    each.spoil(setup);
    // Cleared before the battle is built, so that warnings from the constructor are counted as
    // well as those from run().
    warnings.clear();
    BattleSimulator battle(setup, {3, 4});
    battle.run();
    // 20 minutes at 30 frames a second are 36,000 frames, and one more is allowed.
    EXPECT_LE(battle.frame(), 30 * 60 * 20 + 1) << each.name;
    EXPECT_EQ(static_cast<int>(warnings.size()), each.warnings)
        << each.name << ": " << (warnings.empty() ? "" : warnings.back());
  }
  Log::setSink({});
}

/// Servers and stored battles may send anything: whatever a field holds, the battle is fought to its end.
TEST(Simulator, WrongFieldsBreakNothing) {
  Log::setSink([](LogLevel, std::string_view, std::string_view) {});
  const std::string setup = writeJson(writeFields(battleInWaves()));
  // Where each plain value of the JSON begins and ends.
  std::vector<std::pair<std::size_t, std::size_t>> values;
  // Each colon is taken as the end of a field's name, with the value right behind it. Objects and
  // arrays are skipped, as the fields inside them have colons of their own. In
  // {"time":5000,"id":"b1"} this finds 5000 and "b1" with its quotes. It needs JSON without spaces
  // after the colons and without colons or escaped quotes in the strings.
  for (std::size_t at = setup.find(':'); at != std::string::npos; at = setup.find(':', at + 1)) {
    const char first = setup[at + 1];
    if (first == '{' || first == '[') continue;
    values.emplace_back(at + 1, first == '"' ? setup.find('"', at + 2) + 1 : setup.find_first_of(",}", at));
  }
  static constexpr const char* kWrong[] = {"-1",   "0",    "0.001", "3",  "1e9",          "-1e300", "1e300",
                                           "\"\"", "true", "null",  "{}", "[[1, \"x\"]]", "\"b1\""};
  // Static, so that a repeated test tries other values.
  static Random random(5);
  for (int i = 0; i < 40; ++i) {
    std::string wrong = setup;
    // Goes from the last value to the first: a replacement may be longer or shorter than the old
    // text, and this way it moves only text that has already been dealt with. Steps of 1 to 400
    // values leave most of the setup intact, so that wrong fields meet right ones.
    for (int place = static_cast<int>(values.size()); place > 0; place -= random.random(1, 400)) {
      const auto [begin, end] = values[place - 1];
      wrong.replace(begin, end - begin, kWrong[random.random(static_cast<int>(std::size(kWrong))) - 1]);
    }
    SCOPED_TRACE(i);
    BattleSimulator battle(readFields<BattleSetup>(parseJson(wrong).value), {i, i});
    battle.run();
    EXPECT_LE(battle.frame(), 30 * 60 * 20 + 1);
  }
  Log::setSink({});
}

/// Changes one attribute after the other. The battles must then have other records.
TEST(Simulator, EveryAttributeChangesBattles) {
  const std::string plain = fiveFights(battleOfHeroes());
  // The attribute lists are expanded into one change for each name, so an attribute that is added
  // to a list is tested without further work here. Whole numbers grow by 50 and others by 1,
  // because adding 1 to a whole number might be too little to show. X is defined anew for each
  // list, as their entries have different parameters.
  const std::map<std::string, std::function<void(FightValues&)>> changes{
#define X(name, initial, whole) {#name, [](FightValues& values) { values.name += whole ? 50 : 1; }},
      QEL_FIGHT_ATTRIBUTES(X)
#undef X
#define X(name, whole) {#name, [](FightValues& values) { values.name[SkillKind::Card1] += whole ? 50 : 1; }},
          QEL_KIND_ATTRIBUTES(X)
#undef X
#define X(name) {#name, [](FightValues& values) { values.name["TANK"] = 0.4; }},
              QEL_TARGET_ATTRIBUTES(X)
#undef X
  };
  for (const auto& [name, change] : changes) {
    BattleSetup setup = battleOfHeroes();
    for (WaveMember& member : setup.playerA.waves[0].formation) {
      change(member.fighter.values);
      // A threshold and its factor work only as a pair, so the test of one must also set the
      // other. With a slaythreshold of 0.9, for example, slayfactor counts against targets with at
      // most 90% of their health, which is soon reached in a fight.
      if (name == "slayfactor") member.fighter.values.slaythreshold = 0.9;
      if (name == "fatalfactor") member.fighter.values.fatalthreshold = 0.9;
      if (name == "slaythreshold") member.fighter.values.slayfactor = 0.5;
      if (name == "fatalthreshold") member.fighter.values.fatalfactor = 0.5;
    }
    EXPECT_TRUE(fiveFights(setup) != plain) << name;
  }
}

/// Guides wrap the battle's logic. They see every input and may stop the time.
TEST(Simulator, AnotherLogicMayWrapThatOfTheBattle) {
  struct SlowLogic : BattleLogic {
    explicit SlowLogic(std::unique_ptr<BattleLogic> logic) : logic(std::move(logic)) {}
    void start() override { logic->start(); }
    // Passes on every second call: the first finds frames at 0 and does nothing, the second finds
    // 1 and steps the battle.
    void step() override { frames++ % 2 ? logic->step() : void(); }
    Outcome input(const BattleInput& input) override {
      inputs += input.op != "Leave";
      return logic->input(input);
    }
    Outcome isOperationEnabled(std::string_view player, std::string_view op) const override {
      return logic->isOperationEnabled(player, op);
    }
    bool finish(BattleResult result) override { return logic->finish(std::move(result)); }
    const std::optional<BattleResult>& result() const override { return logic->result(); }
    DualPlayerLogic& core() override { return logic->core(); }
    std::unique_ptr<BattleLogic> logic;
    int frames = 0, inputs = 0;
  };
  SlowLogic* slow = nullptr;
  BattleSimulator battle(battleOf(), {1, 2}, [&](std::unique_ptr<BattleLogic> logic) {
    auto made = std::make_unique<SlowLogic>(std::move(logic));
    // The plain pointer is kept before the battle takes over the object. It is valid only as long
    // as the battle lives.
    slow = made.get();
    return made;
  });
  battle.run();
  // The test sends no input itself, so the inputs counted here are those of the computer players,
  // which pass through the wrapper too.
  EXPECT_GT(slow->inputs, 10);
  // The battle's time runs at half speed. After 301 frames it has made 150 steps, or 5000 ms;
  // doubled, that is 10,000 against 10,033 for the frames. The difference is at most one frame of
  // 33.3 ms, which 40 covers.
  EXPECT_NEAR(battle.battle().time() * 2, battle.frame() * 1000.0 / 30, 40);
}

TEST(Simulator, SkippingQuietFramesChangesNothing) {
  // run() skips frames in which nothing happens. These battles have many kinds of events that come after a wait, and
  // must be the same when every frame is stepped.
  BattleSetup waves = battleInWaves(), turns = battleOfHeroes(), cuts = battleOfHeroes(), ends = battleOf(3);
  waves.playerA.ai.kind = AIKind::ComboHuman;
  waves.playerA.ai.comboProbability = 0.5;
  waves.playerA.comboSeqs = {{1, 2}, {3, 2}};
  turns.mode = "TurnBased";
  // 7777 ms are 233.31 frames, so the wait ends between two frames. Skipping must then go on at
  // the same frame as stepping does.
  turns.turnPrepareTime = 7777;
  turns.playerA.ai = turns.playerB.ai = {};
  // This side saves its energy to interrupt the first combo.
  cuts.playerB.ai.rules[0].rageMax = true;
  cuts.playerB.ai.rules[0].energy = 10000;
  cuts.playerB.energy.speedRate = 0.7;
  for (WaveMember& member : cuts.playerB.waves[0].formation) {
    member.fighter.rp = 1000;
    member.fighter.breakEnergy = 7600;
  }
  // This limit also falls between two frames, at 937.02, and so does the arrival of the second
  // wave, at 103.68.
  ends.timeLimit = 31234;
  ends.playerA.ai = {};
  ends.playerB.waves.push_back(wave("c", 2));
  ends.playerB.waves[1].time = 3456;
  for (WaveMember& member : ends.playerB.waves[1].formation) {
    member.pos = {};
    // These fighters come late. Their rage for each second must not count the time before.
    member.fighter.rageRules["second"] = {0, 30};
  }
  ends.playerB.ai.rules[0].actions = {"SKILL_NORMAL"};
  for (const BattleSetup& setup : {waves, turns, cuts, ends}) {
    for (int seed = 0; seed < 5; ++seed) {
      // Steps through every frame, while fight() uses run() with its skipping. The seeds must be
      // the same on both sides of the comparison.
      BattleSimulator stepped(setup, {seed, seed});
      while (!stepped.result()) stepped.step();
      EXPECT_TRUE(recordOf(stepped) == fight(setup, {seed, seed})) << setup.mode << setup.timeLimit << " " << seed;
    }
  }
}

/// The side that is stepped first must have no advantage.
TEST(Simulator, OfTwoEqualTeamsEachWinsHalfTheFights) {
  // With so many battles the share varies by 2 in 100.
  constexpr int kFights = 600;
  int first = 0;
  for (int seed = 0; seed < kFights; ++seed) {
    BattleSimulator battle(battleOf(), {seed, seed});
    battle.run();
    // Only a win of player1 alone is counted. A fight with another list of winners, even an empty
    // one, counts against the share.
    first += battle.winners() == std::vector<std::string>{"player1"};
  }
  // The share may lie between 44 and 56 in 100, that is 264 to 336 wins, or about three times the
  // usual variation to either side. The seeds are fixed, so the result changes only when the
  // battles do.
  EXPECT_NEAR(100.0 * first / kFights, 50, 6);
}

TEST(Simulator, TheSummaryAlsoCountsFightersWhoNeverEntered) {
  BattleSetup setup = battleOf(3);
  setup.playerB.waves.push_back(wave("late", 2));
  setup.playerB.ai = {};
  // Five seconds must be too short to defeat the first wave, so that the late fighters never
  // enter.
  setup.timeLimit = 5000;
  BattleSimulator battle(setup, {1, 1});
  battle.run();
  EXPECT_EQ(battle.result()->reason, "TIME_OUT");
  // When the time is up, player2 wins although nobody plays for it.
  EXPECT_EQ(battle.winners(), std::vector<std::string>{"player2"});
  EXPECT_EQ(battle.summary().players["player2"].unitsTotal, 3);
  // With true the summary adds the 2 fighters of the late wave to the 3 that entered, and noDebut
  // tells them apart.
  const BattleSummary all = battle.summary(true);
  EXPECT_EQ(all.players.at("player2").unitsTotal, 5);
  EXPECT_TRUE(all.units.at("late1").noDebut);
  EXPECT_FALSE(all.units.at("b1").noDebut);
}

}  // namespace
}  // namespace qel
