// A player has only one open fight. These tests go through all modes, from the first request to the reward.
#include "server/core/OpenFight.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include "TestServer.h"
#include "protocol/activity.h"
#include "protocol/adventure.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "protocol/practice.h"
#include "protocol/spstage.h"
#include "protocol/teambattle.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "server/features/club/Clubs.h"
#include "support/SourceFolder.h"

namespace qel {
namespace {

/// All modes with fights. A mode that is missing here makes FightModes.AreAllListedInThisTest fail.
const struct Mode {
  // Must equal the name given to the mode's OpenFight, because the last test on modes compares the
  // two.
  const char* name;
  int enter, finish;
  const char* params;
  // The activity whose operations 101 and 102 begin and end the fight; null when the mode has requests of its own.
  const char* activity = nullptr;
  // Entering again continues the fight that the player has left, instead of beginning a new one.
  bool goesOn = false;

  // Wraps the parameters only for modes that run through an activity: "encore" sends its id and,
  // inside "param", the operation 101 or 102. `what` is a copy, so the caller's value stays as it
  // was.
  Value request(bool entering, Value what) const {
    if (!activity) return what;
    what.set("doActivityType", entering ? 101 : 102);
    return Value::map({{"activityId", activity}, {"param", what}});
  }
} kModes[] = {
    {"stage", protocol::stage::kEnterStage, protocol::stage::kFinishStage, R"({"pointId": "M01P02"})"},
    {"hardStage", protocol::stage::kEnterHardStage, protocol::stage::kFinishHardStage, R"({"pointId": "H01P01"})"},
    {"spstage", protocol::spstage::kEnterSpStage, protocol::spstage::kFinishSpStage, R"({"pointId": "GoM01P01"})"},
    {"practice", protocol::practice::kEnterPractice, protocol::practice::kFinishPractice, R"({"pointId": "PM01P01"})"},
    {"adventure", protocol::adventure::kEnterAdventureBattle, protocol::adventure::kFinishAdventureBattle,
     R"({"pointId": "AM028P01"})"},
    {"teambattle", protocol::teambattle::kEnterTeamBattle, protocol::teambattle::kFinishTeamBattle,
     R"({"places": {}})"},
    {"clubGiant", protocol::club::kBeginFight, protocol::club::kEndFight, R"({"pointId": "CB01"})", nullptr, true},
    {"encore", protocol::activity::kDoActivity, protocol::activity::kDoActivity, R"({"pointId": "M01P02"})",
     "Act_Encore"},
};

/// A report in which the player leaves in the first frame. That is a defeat with any seeds, so the same report fits
/// every fight.
Value defeat(const Value& begun) {
  const Value inputs = writeFields(std::vector<RecordedInput>{{1, {"1_1", "Leave"}}});
  // The seed from the answer to the first request says which fight the report is about. Result and
  // inputs must agree, since the server checks one against the other.
  return Value::map({{"battle", begun["data"]["logicSeed"]},
                     {"resultData", Value::map({{"result", kBattleSideB}, {"opData", inputs}})}});
}

class Fights : public TestServer {
 protected:
  // Brings the player to a state in which every mode can be entered. The second change has to wait
  // until the club exists.
  void begin() {
    winCampaign();
    change(kAnn, [](PlayerData& data) {
      data.set("player.level", 80);
      for (const char* id : {"H002", "H007", "H008", "H009", "H012", "H014", "H015", "H019", "H026"})
        data.set(protocol::develop::heroPath(id), json(R"({"level": 70, "quality": 50, "star": 6})"));
      give(data, Amounts{{std::string(CurrencyIdKind::kPower), 100}});
      // In milliseconds, a day from now, so the activity stays open during the test.
      const std::int64_t later = data.world().serverMillis() + 86'400'000;
      data.set("player.activities.activityMap.Act_Encore",
               Value::map({{"timeStamp", Value::map({{"openTs", 1}, {"finishTs", later}})},
                           {"points", Value::map({{"1", "M01P02"}})}}));
    });
    ask(protocol::practice::kOpenPractice);
    ask(protocol::adventure::kEnterAdventureStage);
    ASSERT_EQ(code(protocol::teambattle::kCreateTeam, R"({"rivalId": "TB_1"})"), 0);
    ASSERT_EQ(code(protocol::club::kCreateClubFree, R"({"name": "The Wet Umbrellas", "icon": "clubIcon2"})"), 0);
    change(kAnn, [this](PlayerData& data) {
      // The club's boss must survive more than one fight.
      data.set("player.topHeroesCombat", 100'000'000);
      data.set("player.teams.CLUB_BOSS", json(R"({"waves": [{"1": "H002", "2": "H012"}], "sub": {}})"));
      auto& clubs = server->game().get<Clubs>();
      // Works on a copy; the club changes only when keep() gets it back.
      Club club = *clubs.of(data);
      club.techs = json(R"({"ClubTech_House": {"points": {"Club_Contribute_1": {"level": 3}}}})");
      clubs.keep(club);
    });
  }
};

TEST_F(Fights, AResultCountsForItsOwnFightAndNoOther) {
  begin();
  // All modes run one after another with the same player, so each must also cope with what the
  // modes before it have left.
  for (const Mode& mode : kModes) {
    SCOPED_TRACE(mode.name);
    const Value enter = mode.request(true, json(mode.params));
    const auto report = [&mode](Value what) { return mode.request(false, std::move(what)); };
    const Value old = ask(mode.enter, enter);
    ASSERT_EQ(old["resCode"].integer(), 0);
    // Entering again would only continue this fight, so it has to be reported before a second one
    // can begin. In the other modes the next entry simply replaces it.
    if (mode.goesOn) {
      EXPECT_EQ(ask(mode.enter, enter)["data"]["logicSeed"], old["data"]["logicSeed"]);
      EXPECT_EQ(code(mode.finish, report(defeat(old))), 0);
    }
    const Value now = ask(mode.enter, enter);
    ASSERT_EQ(now["resCode"].integer(), 0);
    // A report about an ended fight gets the same answer as before, until the next fight ends.
    EXPECT_EQ(code(mode.finish, report(defeat(old))), mode.goesOn ? GS_SUCCESS : GS_BATTLE_VERIFY_ERROR1);
    // Claims a victory although the inputs still say that the player left, so the check of the
    // fight contradicts it. The fight stays open, and the true report below is accepted.
    Value claimed = defeat(now);
    claimed.edit("resultData").set("result", kBattleSideA);
    EXPECT_EQ(code(mode.finish, report(claimed)), GS_BATTLE_VERIFY_ERROR2);
    const Value answer = ask(mode.finish, report(defeat(now)));
    EXPECT_EQ(answer["resCode"].integer(), 0) << writeJson(answer);
    EXPECT_EQ(ask(mode.finish, report(defeat(now)))["data"], answer["data"]) << "whoever missed it hears it again";
    // Now refused in all modes: the answer kept for repetition is that of the newer fight.
    EXPECT_EQ(code(mode.finish, report(defeat(old))), GS_BATTLE_VERIFY_ERROR1);
  }
}

TEST_F(Fights, TheFourthFalseReportEndsTheFightAsLost) {
  begin();
  const Mode& stage = kModes[0];
  const Value begun = ask(stage.enter, stage.params);
  Value claimed = defeat(begun);
  claimed.edit("resultData").set("result", kBattleSideA);
  for (int i = 0; i < 3; ++i) EXPECT_EQ(code(stage.finish, claimed), GS_BATTLE_VERIFY_ERROR2) << "may be mistaken";
  // The same false claim as before, but this time the request succeeds and the answer names the
  // other side as the winner.
  const Value answer = ask(stage.finish, claimed);
  EXPECT_EQ(answer["resCode"].integer(), 0);
  EXPECT_EQ(answer["data"]["result"].integer(), kBattleSideB);
}

/// Sanitizers report values that the rules can't compute with.
TEST_F(Fights, ReportsWithImpossibleInputsCauseNoServerError) {
  begin();
  const Mode& stage = kModes[0];
  // Makes 48 fights: four operations, three fields and four numbers. The numbers are the limits of
  // a 32-bit integer and two far beyond them.
  for (const char* op : {"SwitchTarget", "SpawnUnit", "ExertSkill", "ForceRefresh"})
    for (const char* field : {"cell", "idx", "frame"})
      for (const double edge : {-2147483648.0, 2147483647.0, -1e300, 1e18}) {
        const Value begun = ask(stage.enter, stage.params);
        Value input = Value::map({{"player", kAnn}, {"op", op}, {"actor", "a1"}, {field, edge}});
        // The string_view compares the text; two const char* would be compared by address. When
        // another field is under test, the input comes in the ordinary frame 150.
        Value wild = Value::map({{"frame", field == std::string_view("frame") ? edge : 150.0}, {"input", input}});
        Value report = defeat(begun);
        report.edit("resultData").set("opData", Value::list({std::move(wild)}));
        // A refusal and an accepted result are both fine here.
        EXPECT_NE(code(stage.finish, report), GS_SERVER_ERROR) << op << " " << field << " " << edge;
        // begin() gives power only once, which need not last for all these fights.
        grant(CurrencyIdKind::kPower, 20);
      }

  const Mode& hard = kModes[1];
  const Value begun = ask(hard.enter, hard.params);
  Value stuffed = defeat(begun);
  // Keeps the valid input with which the player leaves, so only the bulk added to it, 200 inputs
  // with 4000 letters each, can be the reason for the refusal.
  Value inputs = stuffed["resultData"]["opData"];
  for (int i = 0; i < 200; ++i)
    inputs.push(Value::map({{"frame", 2}, {"input", Value::map({{"player", kAnn}, {"op", std::string(4000, 'x')}})}}));
  stuffed.edit("resultData").set("opData", inputs);
  EXPECT_EQ(code(hard.finish, stuffed), GS_BATTLE_VERIFY_ERROR1) << "nobody plays that";
}

TEST_F(Fights, AFightCountsEvenIfItsActivityHasEndedMeanwhile) {
  begin();
  // Relies on "encore" being the last row of kModes, as other tests rely on "stage" and
  // "hardStage" being the first two. Add new modes between them.
  const Mode& encore = kModes[std::size(kModes) - 1];
  const Value begun = ask(encore.enter, encore.request(true, json(encore.params)));
  ASSERT_EQ(begun["resCode"].integer(), 0);
  change(kAnn, [](PlayerData& data) { data.remove("player.activities.activityMap.Act_Encore"); });
  EXPECT_EQ(code(encore.finish, encore.request(false, defeat(begun))), 0) << "what was begun in time counts";
  EXPECT_NE(code(encore.enter, encore.request(true, json(encore.params))), 0);
}

TEST(FightModes, AreAllListedInThisTest) {
  std::set<std::string> asked;
  for (const Mode& mode : kModes) asked.insert(mode.name);
  // Finds definitions such as const OpenFight kFight("stage" and captures the name in quotes. One
  // written in another way is not seen.
  const std::regex fight(R"re(const OpenFight k\w*\("(\w+)")re");
  std::size_t found = 0;
  for (const auto& entry :
       std::filesystem::recursive_directory_iterator(std::string(QEL_SOURCE_FOLDER) + "/server/features")) {
    if (entry.path().extension() != ".cpp") continue;
    std::ostringstream text;
    text << std::ifstream(entry.path()).rdbuf();
    // Needs a variable, because the matches point into this string while the loop runs.
    const std::string source = text.str();
    for (std::sregex_iterator one(source.begin(), source.end(), fight), end; one != end; ++one, ++found)
      EXPECT_TRUE(asked.contains((*one)[1])) << (*one)[1] << " in " << entry.path() << " needs a line in kModes";
  }
  // Catches the opposite case, a row whose mode is gone or no longer matches the pattern. It also
  // fails when the search finds nothing at all.
  EXPECT_EQ(found, asked.size());
}

/// A game of two rounds that costs ten gold.
class TwoRounds : public TestServer {
 protected:
  static constexpr int kPlay = kChange + 1, kEnd = kChange + 2;
  // Tells the price for paying back and for taking it again. It must be the same ten gold that the
  // handler of kPlay spends.
  const OpenFight game{"game", [](PlayerData&, const Value&) { return Amounts{{"IR_Gold", 10}}; }};

  TwoRounds() {
    server->game().handle(kPlay, [this](Request request) -> Answer {
      // The price is taken first, so a player without enough gold gets no open fight.
      if (const int code = spend(request.player, {{"IR_Gold", 10}})) return Answer::refuse(code);
      return game.begin(request.player, Value::map(), Value::map({{"round", 1}}));
    });
    server->game().handle(kEnd, [this](Request request) {
      // The function sees the state that begin() got as its last argument. Round 1 begins round 2
      // in its answer, and round 2 ends the game.
      return game.finishGame(request.player, request.params["battle"].integer(), [&](const Value& fight) -> Answer {
        if (fight["round"].integer() == 2) return Value::map({{"won", true}});
        return Value::map({{"next", game.begin(request.player, Value::map(), Value::map({{"round", 2}}))}});
      });
    });
    change(kAnn, [](PlayerData& data) {
      // An empty bag makes the amounts exact. Of the 15 gold, one game leaves 5, too little for
      // another.
      data.set("player.bag", Value::map());
      give(data, Amounts{{"IR_Gold", 15}});
    });
  }
  Value end(const Value& round) { return ask(kEnd, Value::map({{"battle", round["logicSeed"]}})); }
  // Does what a login does with an open fight: returns its price.
  void comeBack() {
    change(kAnn, [this](PlayerData& data) { game.payBack(data); });
  }
};

TEST_F(TwoRounds, ThePriceComesBackAtALoginAndIsTakenAgainForALateResult) {
  const Value first = ask(kPlay)["data"];
  EXPECT_EQ(held("IR_Gold"), 5);
  comeBack();
  // The second login must not pay again: 5 + 10 stays 15.
  comeBack();
  EXPECT_EQ(held("IR_Gold"), 15);
  const Value second = end(first)["data"]["next"];
  EXPECT_EQ(held("IR_Gold"), 15) << "the second round may still be left";
  comeBack();
  EXPECT_EQ(held("IR_Gold"), 15);
  // Leaves 5 gold, so the price that was paid back can't be taken again and the result is refused.
  // The fight stays open until there is enough.
  change(kAnn, [](PlayerData& data) { spend(data, {{"IR_Gold", 10}}); });
  EXPECT_EQ(end(second)["resCode"].integer(), protocol::develop::kNotEnough);
  change(kAnn, [](PlayerData& data) { give(data, Amounts{{"IR_Gold", 10}}); });
  EXPECT_TRUE(end(second)["data"]["won"].boolean());
  // A repeated report gets the stored answer and costs nothing: 15 - 10 leaves 5.
  EXPECT_TRUE(end(second)["data"]["won"].boolean());
  EXPECT_EQ(held("IR_Gold"), 5);
}

TEST_F(TwoRounds, MoneyThatWasPaidBackCountsAsSpentOnce) {
  double spent = 0;
  server->game().onDeed([&spent](PlayerData&, const Deed& deed) {
    if (deed.kind == DeedKind::kSpend) spent += deed.times;
  });
  for (int i = 0; i < 3; ++i) {
    ask(kPlay);
    comeBack();
  }
  ask(kPlay);
  // Four games were begun and three paid back, so only ten gold are really gone.
  EXPECT_EQ(spent, 10);
  const auto buy = [this] { change(kAnn, [](PlayerData& data) { spend(data, {{"IR_Gold", 5}}); }); };
  buy();
  // The five gold that the game left are spent too: 10 + 5.
  EXPECT_EQ(spent, 15);
  comeBack();
  clock.advance(86400);
  buy();
  // On the same day these five would be covered by the ten that came back and had already counted.
  EXPECT_EQ(spent, 20) << "a new day counts anew";
  grant("IR_Gold", 5);
  ask(kPlay);
  clock.advance(86400);
  comeBack();
  buy();
  // The new game counted 10 and this purchase counts 5: 20 + 10 + 5. The gold paid back after
  // midnight covers nothing, since it was spent the day before.
  EXPECT_EQ(spent, 35) << "its quests have not seen yesterday's fight";
}

/// Features pay something for a fight that the player leaves. A fight whose price was already paid back must not be
/// paid twice.
TEST_F(TwoRounds, AFightThatWasPaidBackReturnsNothingWhenThePlayerLeaves) {
  // Hands out what leave() returns: the state of the fight that was left, or null if there is
  // nothing to pay for.
  const auto leave = [this] {
    Value left;
    change(kAnn, [&](PlayerData& data) { left = game.leave(data); });
    return left;
  };
  ask(kPlay);
  comeBack();
  EXPECT_TRUE(leave().isNull());
  EXPECT_EQ(held("IR_Gold"), 15);
  ask(kPlay);
  EXPECT_EQ(leave()["round"].integer(), 1);
  // The fight was left, so a login finds no price to return and the gold stays at 5.
  comeBack();
  EXPECT_EQ(held("IR_Gold"), 5);
}

TEST_F(TwoRounds, ARoundThatThePlayerHasLeftCanNotBeReported) {
  const Value first = ask(kPlay)["data"], answer = end(first);
  // While round 2 is open, the report of round 1 can be repeated and names the same next round.
  EXPECT_EQ(end(first)["data"], answer["data"]);
  change(kAnn, [this](PlayerData& data) { EXPECT_EQ(game.leave(data)["round"].integer(), 2); });
  // The stored answer must go together with round 2. Otherwise it would send the player into a
  // round that no longer exists.
  EXPECT_EQ(end(first)["resCode"].integer(), GS_BATTLE_VERIFY_ERROR1);
  EXPECT_EQ(end(answer["data"]["next"])["resCode"].integer(), GS_BATTLE_VERIFY_ERROR1);
}

TEST_F(TwoRounds, AFightThatBeganYesterdayIsNotOneOfToday) {
  ask(kPlay);
  // Asks for the open fight anew each time, so only the clock differs between the two checks.
  const auto today = [this] { return begunToday(player(), game.opened(player())); };
  EXPECT_TRUE(today());
  clock.advance(24 * 3600);
  EXPECT_FALSE(today());
}

}  // namespace
}  // namespace qel
