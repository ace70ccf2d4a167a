// The Seat War as players meet it: a camp, seats, the rewards of the day, and weeks that go on while nobody is online.
#include <gtest/gtest.h>

#include <set>

#include "protocol/campwar.h"

#include "TestServer.h"
#include "engine/net/GameLink.h"
#include "engine/net/LocalNetwork.h"
#include "legs/TimeUtil.h"
#include "protocol/Frame.h"
#include "protocol/arena.h"
#include "protocol/debug.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "qel/gameplay/campwar/model/SeatHall.h"
#include "server/features/campwar/CampWarHost.h"
#include "server/features/debug/DebugOperations.h"
#include "support/Calendar.h"

namespace qel {
namespace {

using namespace protocol::campwar;

// Tests the Seat War through requests, with Ann in Group_1. Moving the clock does nothing by
// itself: marches, fights and the ends of weeks are worked out when the server polls or gets its
// next request, so the tests open the hall after a jump in time.
class CampWarTest : public TestServer {
 protected:
  // Monday is a rest day on which marches are refused, so the tests begin on Tuesday at noon.
  CampWarTest() {
    toWeekday(2, 12);
    joinCamp(kAnn, "Group_1");
  }
  /// Goes on to the next time at which it is this weekday and hour. Weekday 1 is Monday.
  void toWeekday(int weekday, int hour) {
    // Goes in steps of whole hours, so minutes and seconds stay as they are. When weekday and hour
    // already fit, the clock doesn't move at all.
    const auto& time = server->game().world().get<TimeUtil>();
    while (time.remoteDate(time.now()).hour != hour || time.getWeek(time.now()) != weekday) clock.advance(3600);
  }
  /// Gives a player nine strong heroes and all that he needs for the Seat War, and lets him join a camp.
  void joinCamp(const std::string& who, const char* camp) {
    // Nine heroes fill three armies of three, which is the limit before any tech is bought.
    change(who, [](PlayerData& data) {
      data.set("player.level", 60);
      for (const char* id : {"H002", "H007", "H009", "H012", "H014", "H015", "H026", "H035", "H016"})
        data.set(protocol::develop::heroPath(id), json(R"({"level": 60, "star": 5, "quality": 50})"));
    });
    winCampaign(who);
    EXPECT_EQ(code(protocol::arena::kEnterGroup, Value::map({{"groupId", camp}}), who), 0);
  }
  /// All that a client gets when it opens the hall: a Record of protocol/campwar.h.
  Value openHall(const std::string& who = kAnn) {
    // Many tests call this without using the answer, just to let the server carry out what has
    // become due.
    const Value answer = ask(kQueryMapInfo, "{}", who);
    EXPECT_EQ(answer["resCode"].integer(), 0);
    return answer["data"];
  }
  // The tests meet three states: "1" is at home, "3" sits on a seat, and "5" recovers after a
  // defeat.
  static std::string stateOf(const Value& record, int team) {
    return record["gbPlayer"]["teams"][std::to_string(team)]["state"].text();
  }
  /// The nearest foreign seat that army 1 can walk to from home.
  std::int64_t nearestForeignSeat() {
    // Works on Ann's map and for camp 1. For Bob the result fits only in tests where he is in
    // Group_1, too.
    const Value map = openHall()["mapInfo"];
    const SeatHall hall(testConfig(), map["mapConfigId"].text());
    SeatHall::Owners owners;
    // The owners must be in the order of hall.seats(), because the hall looks them up by place and
    // not by key.
    for (const SeatHall::Seat& seat : hall.seats())
      owners.push_back(SeatHall::campOf(map["gbCellInfoMap"][std::to_string(seat.key)]["campId"].view()));
    std::int64_t best = 0;
    // Larger than any way on a map of 49 seats, so the first seat that can be reached replaces it.
    std::size_t steps = 99;
    for (int place = 0; place < static_cast<int>(owners.size()); ++place) {
      // An empty way means that the seat can't be reached. Of several ways of the same length, the
      // one with the lowest place wins, and 0 is returned when there is none.
      const std::size_t way = hall.way(owners, 1, hall.homeOf(1), place).size();
      if (owners[static_cast<std::size_t>(place)] != 1 && way > 0 && way < steps)
        best = hall.seat(place).key, steps = way;
    }
    return best;
  }
  /// Marches until the army sits on the seat. Several tries are needed, because each fight costs health and any can be
  /// lost.
  void takeSeat(const std::string& who, int team, int key) {
    // One set of parameters serves three requests: "now" ends a recovery at once for oil, and "to"
    // is for the march. Ending recoveries and marching both cost oil, so most callers grant plenty
    // first.
    const Value one = Value::map({{"team", team}, {"to", key}, {"now", true}});
    // A try brings the army home, heals it and sends it off again. The order matters, because an
    // army that is away can't start and one that is too hurt is refused. Nine tries take at most
    // 90 minutes of the clock.
    for (int tries = 0; tries < 9; ++tries) {
      ask(kQueryTakeAwayTeam, one, who);
      // The answer isn't checked, because on the first try the army is usually at home and there
      // is nothing to call back.
      clock.advance(300);
      ask(kHpCure, one, who);
      ask(kTeamGoMarch, one, who);
      // A step takes 20 seconds, so 300 seconds are enough for a way of 15 steps.
      clock.advance(300);
      if (const Value army = openHall(who)["gbPlayer"]["teams"][std::to_string(team)]; army["state"].text() == "3")
        return;
    }
    ADD_FAILURE() << who << " never gets to " << key;
  }
  /// Letters of this kind, the newest first.
  std::vector<Value> letters(std::string_view kind, const std::string& who = kAnn) {
    // The kind is compared with a part of the name, so a short one can match several kinds of
    // letters.
    std::vector<Value> found;
    const Value mails = ask(protocol::mailbox::kAllMails, "{}", who)["data"]["mails"];
    for (const Value& mail : mails.items())
      if (mail["mail"].text().find(kind) != std::string::npos) found.push_back(mail);
    return found;
  }
  int march(int team, std::int64_t to) { return code(kTeamGoMarch, Value::map({{"team", team}, {"to", to}})); }
  /// How many of Ann's armies sit on seats.
  std::int64_t countOwnSeats(const Value& record) {
    // Counts armies and not seats: a seat with two of her armies would add 2.
    std::int64_t count = 0;
    for (const auto& [key, cell] : record["mapInfo"]["gbCellInfoMap"].members())
      for (const Value& rid : cell["rids"].items()) count += rid.view() == kAnn;
    return count;
  }
};

TEST(SeatHallTest, WaysLeadThroughOwnSeatsAndAroundRails) {
  const SeatHall hall(testConfig(), "GBMap6_6");
  SeatHall::Owners owners = hall.firstOwners();
  // A key is the row times 1,000 plus the column, as in 4001 for row 4 and column 1. The hall
  // itself counts places, so keys are translated here.
  const auto at = [&](int key) { return hall.placeOf(key); };
  const auto own = [&](int key) { owners[static_cast<std::size_t>(at(key))] = 1; };
  EXPECT_EQ(hall.homeOf(1), at(6000));
  // A way lists the seats that are stepped on, without the start. The neighbour of home is
  // therefore one step away.
  EXPECT_EQ(hall.way(owners, 1, at(6000), at(5000)).size(), 1u);
  EXPECT_TRUE(hall.way(owners, 1, at(6000), at(4000)).empty()) << "somebody else's seat lies between";
  // Camp 1 now holds a chain from home to 4001. Seat 4002 lies right beside it and still can't be
  // reached.
  for (const int key : {5000, 4000, 4001}) own(key);
  EXPECT_EQ(hall.way(owners, 1, at(6000), at(4002)).size(), 0u) << "the rail has no gap there";
  own(3001);
  // The five steps are 5000, 4000, 4001, 3001 and 3002. All but the last must belong to the camp
  // already.
  EXPECT_EQ(hall.way(owners, 1, at(6000), at(3002)).size(), 5u) << "an aisle opens to the middle";
  EXPECT_TRUE(hall.connected(owners, 1)[static_cast<std::size_t>(at(3001))]);
  // 5000 is the link between home and the rest. Without it 3001 still belongs to camp 1 but is no
  // longer connected.
  owners[static_cast<std::size_t>(at(5000))] = 2;
  EXPECT_FALSE(hall.connected(owners, 1)[static_cast<std::size_t>(at(3001))]) << "no way home";
  // Rows go from 0 to 6, so 7000 is no seat. Callers must check for -1 before they use the place
  // as an index.
  EXPECT_EQ(hall.placeOf(7000), -1);
  EXPECT_EQ(hall.placeOf(-1), -1);
}

TEST(SeatHallTest, EveryPlayerSeesTheOwnHomeAtTheSamePosition) {
  constexpr struct {
    const char* camp;
    int x, y;
  } kHomes[] = {{"Group_1", 6, 0}, {"Group_2", 6, 6}, {"Group_3", 0, 6}, {"Group_4", 0, 0}};
  for (const auto& [camp, x, y] : kHomes) {
    // On the client's map each camp sees its own home in the same corner, whatever corner it has
    // on the server.
    EXPECT_EQ(CampWarChangeShowPosData(x, y, camp, 7), (SeatPosition{6, 0})) << camp;
    // Turns a position into the shown one and back again. The two functions must undo each other,
    // or a touch on the map would name a different seat.
    const SeatPosition shown = CampWarChangeShowPosData(2, 5, camp, 7);
    EXPECT_EQ(campWarServerPosition(shown.x, shown.y, camp, 7), (SeatPosition{2, 5})) << camp;
  }
}

TEST_F(CampWarTest, AnArmyTakesASeatThatEarnsGoods) {
  Value hall = openHall();
  // The map has 7 * 7 seats.
  EXPECT_EQ(hall["mapInfo"]["gbCellInfoMap"].size(), 49u);
  EXPECT_EQ(hall["gbPlayer"]["teams"].size(), 3u) << "three armies stand ready";
  EXPECT_GE(held("IR_PlayerTech"), 100) << "the welcome gift";
  // The base levels build on each other, so the second is refused while the first is missing,
  // although it is asked for first here.
  EXPECT_EQ(code(kBaseTechUnlock, R"({"id": "GBMap6_6_Base_2"})"), protocol::develop::kBadRequest)
      << "one after the other";
  EXPECT_EQ(code(kBaseTechUnlock, R"({"id": "GBMap6_6_Base_1"})"), 0);
  // The first level uses up the whole welcome gift. The sketches counted later are therefore
  // earnings.
  EXPECT_EQ(held("IR_PlayerTech"), 0);

  // 6006 is the home of Group_2.
  EXPECT_EQ(march(1, 6006), kNoWay) << "homes can't be taken";
  const std::int64_t to = nearestForeignSeat();
  const Value way = ask(kQueryCellInfo, Value::map({{"xy", to}}))["data"]["ways"]["1"];
  const std::int64_t oil = held("IR_GBMine"), steps = way["steps"].integer();
  ASSERT_EQ(march(1, to), 0);
  // A march is paid at its start with 10 oil for each step.
  EXPECT_EQ(held("IR_GBMine"), oil - 10 * steps);
  EXPECT_EQ(march(1, to), kChanged) << "it is on its way";
  // Each step takes 20 seconds, and one second more makes sure that the army has arrived.
  clock.advance(20 * steps + 1);
  server->poll();
  hall = openHall();
  EXPECT_EQ(hall["newReport"].integer(), 1);
  ASSERT_EQ(countOwnSeats(hall), 1) << "heroes of level 60 beat a guard";

  const Value reports = ask(kQuerySelfBattleReport)["data"]["reports"];
  ASSERT_EQ(reports.size(), 1u);
  EXPECT_TRUE(reports.at(0)["taken"].boolean());
  const Value fight = ask(kQueryBattleReport, Value::map({{"id", reports.at(0)["reportId"]}}))["data"]["fight"];
  EXPECT_FALSE(fight["records"].empty()) << "it can be watched";
  // Reading the list of reports has cleared the mark for new ones.
  EXPECT_EQ(openHall()["newReport"].integer(), 0);

  clock.advance(4 * 3600);
  const std::int64_t gold = held("IR_Gold"), sketches = held("IR_PlayerTech");
  EXPECT_EQ(code(kObtainReward, "{}"), 0);
  // The seat itself may bring more sketches.
  const std::int64_t four = held("IR_PlayerTech") - sketches;
  // Four hours bring 4 * 20 = 80. The limit of 79 leaves room for rounding.
  EXPECT_GE(four, 79) << "the base earns 20 an hour";
  EXPECT_GT(held("IR_Gold"), gold);
  EXPECT_EQ(code(kObtainReward, "{}"), kNothingStored);
  // Twenty hours pass, but the store stops at sixteen. That is four times the four hours measured
  // before, so the amount is compared with 4 * four.
  clock.advance(20 * 3600);
  openHall();
  const std::int64_t before = held("IR_PlayerTech");
  ask(kObtainReward);
  EXPECT_NEAR(static_cast<double>(held("IR_PlayerTech") - before), 4.0 * static_cast<double>(four), 5)
      << "the store holds the earnings of sixteen hours";
}

TEST_F(CampWarTest, AStoreThatStayedEmptyFillsLater) {
  openHall();
  // The player has neither a seat nor a base that earns anything yet.
  clock.advance(20 * 3600);
  openHall();
  EXPECT_EQ(code(kObtainReward, "{}"), kNothingStored);
  ASSERT_EQ(code(kBaseTechUnlock, R"({"id": "GBMap6_6_Base_1"})"), 0);
  clock.advance(2 * 3600);
  EXPECT_EQ(code(kObtainReward, "{}"), 0);
  // Two hours at 20 each. The welcome gift was spent on the base, so the purse holds nothing else.
  EXPECT_NEAR(static_cast<double>(held("IR_PlayerTech")), 40, 1) << "the base earns 20 an hour";
}

/// When the date jumps back and forth, each date fills the store only once.
TEST_F(CampWarTest, NoHourFillsTheStoreTwice) {
  // The base earns 20 an hour, and the store holds the earnings of 16 hours.
  constexpr std::int64_t kFull = 16 * 20;
  // Collects the store and returns the sketches that were in it. It reads them from the answer,
  // because the grant and the purchase below change what the player holds.
  const auto visit = [this] {
    server->poll();
    // A new season can come with another map, so the base level is named after the current one.
    const std::string base = openHall()["mapInfo"]["mapConfigId"].text() + "_Base_1";
    std::int64_t sketches = 0;
    const Value taken = ask(kObtainReward)["data"]["rewards"];
    for (const Value& one : taken.items())
      if (one["code"].view() == "IR_PlayerTech") sketches += one["amount"].integer();
    // A new season begins without the base.
    grant("IR_PlayerTech", 1000);
    // The answer isn't checked: in the same season the base is already there and the request is
    // refused.
    ask(kBaseTechUnlock, Value::map({{"id", base}}));
    return sketches;
  };
  // The first visit sets up the base, so that it earns from here on.
  visit();
  // The date goes ahead and back twice, and the visits of all four turns are added up. One day
  // ahead must pay one store of 320 at most, eight days ahead two of them, 640, because a week
  // ends on the way.
  for (const auto& [days, most] : {std::pair(1, kFull), {8, 2 * kFull}}) {
    std::int64_t sketches = 0;
    for (int turn = 0; turn < 4; ++turn) {
      shiftDate(clock, turn % 2 ? -days * 86400 : days * 86400);
      sketches += visit();
    }
    EXPECT_GE(sketches, kFull) << days;
    EXPECT_LE(sketches, most) << days << " days ahead: that date, and the end of its week";
  }
  // The visit a day later takes what has gathered since the jumps, so that the next one measures a
  // plain day.
  clock.advance(86400);
  visit();
  clock.advance(86400);
  EXPECT_EQ(visit(), kFull) << "later it goes on";
}

TEST_F(CampWarTest, ABeatenArmyRecoversForAnHour) {
  openHall();
  grant("IR_GBMine", 10'000);
  // A hero of level 1 without companions makes a defeat likely soon.
  change(kAnn, [](PlayerData& data) {
    data.set(protocol::develop::heroPath("H002"), json(R"({"level": 1, "star": 1, "quality": 10})"));
  });
  ASSERT_EQ(code(kSaveGbTeams, R"({"teams": {"1": {"1": "H002"}, "2": {}, "3": {}}})"), 0) << "alone against three";
  const std::int64_t to = nearestForeignSeat();
  ASSERT_EQ(march(1, to), 0);
  // The heroes of an army on its way can't be changed, not even by a request that empties it.
  EXPECT_EQ(code(kSaveGbTeams, R"({"teams": {"1": {}}})"), kChanged);
  clock.advance(200);
  Value hall = openHall();
  // The army may win this fight, so it marches on until it loses one.
  for (int lucky = 0; stateOf(hall, 1) == "3" && lucky < 20; ++lucky) {
    ask(kHpCure, R"({"team": 1})");
    march(1, nearestForeignSeat());
    clock.advance(200);
    hall = openHall();
  }
  EXPECT_EQ(stateOf(hall, 1), "5");
  // A beaten army keeps a twentieth of its health, so it exists but is too hurt to march until it
  // is healed.
  EXPECT_NEAR(hall["gbPlayer"]["teams"]["1"]["health"].number(), 0.05, 1e-9);
  const std::int64_t oil = held("IR_GBMine");
  EXPECT_EQ(code(kQueryTakeAwayTeam, R"({"team": 1, "now": true})"), 0) << "oil ends the recovery at once";
  // The defeat is at most 200 seconds old, so more than 56 minutes of the hour are left to pay
  // for.
  EXPECT_GT(oil - held("IR_GBMine"), 50) << "a drop for each minute of the hour";
  EXPECT_EQ(stateOf(openHall(), 1), "1");
  EXPECT_EQ(march(1, nearestForeignSeat()), kTooHurt);
  // Health belongs to the heroes. Moving H002 to army 2 takes the wounds along, so a change of
  // armies heals nobody.
  ASSERT_EQ(code(kSaveGbTeams, R"({"teams": {"2": {"1": "H002"}, "1": {"1": "H007"}}})"), 0);
  EXPECT_LT(openHall()["gbPlayer"]["teams"]["2"]["health"].number(), 0.1) << "wounds come along to another army";
  EXPECT_EQ(code(kAutoGBTeamup, "{}"), 0);
  ASSERT_EQ(code(kSaveGbTeams, R"({"teams": {"1": {"1": "H002"}, "2": {}, "3": {}}})"), 0);
  EXPECT_LT(openHall()["gbPlayer"]["teams"]["1"]["health"].number(), 0.1) << "also when all are placed anew";
  // Healing lifts the refusal, and the same army may march at once.
  EXPECT_EQ(code(kHpCure, R"({"team": 1})"), 0);
  EXPECT_EQ(march(1, nearestForeignSeat()), 0);
  EXPECT_EQ(code(kQueryTakeAwayTeam, R"({"team": 1})"), 0) << "a change of mind within fifteen seconds";
  // The army had walked for no time at all, so it is home again almost immediately.
  clock.advance(2);
  EXPECT_EQ(stateOf(openHall(), 1), "1");
}

TEST_F(CampWarTest, AHeroBelongsToOneArmyOnly) {
  const Value before = openHall()["gbPlayer"]["teams"];
  // The teams are refused for a hero in two armies, a hero that the player doesn't have, an army 4
  // that doesn't exist yet, a position 7, and a fourth hero. The last is about the number of
  // heroes: the next test puts three of them on positions up to 5.
  constexpr const char* kRefusedTeams[] = {R"({"teams": {"1": {"1": "H002"}, "2": {"1": "H002"}}})",
                                           R"({"teams": {"1": {"1": "H099"}}})", R"({"teams": {"4": {"1": "H002"}}})",
                                           R"({"teams": {"1": {"7": "H002"}}})",
                                           R"({"teams": {"1": {"1": "H002", "2": "H007", "3": "H009", "4": "H012"}}})"};
  for (const char* teams : kRefusedTeams) EXPECT_EQ(code(kSaveGbTeams, teams), protocol::develop::kBadRequest) << teams;
  // A refused request must leave no half of its change behind. The first one above names two
  // armies, and army 1 alone would have been acceptable.
  for (const char* team : {"1", "2"})
    EXPECT_EQ(openHall()["gbPlayer"]["teams"][team]["heroes"], before[team]["heroes"])
        << "who was refused has changed none";
  // Army 2 is left empty on purpose for the march below. An army without heroes can't start.
  EXPECT_EQ(code(kSaveGbTeams, R"({"teams": {"1": {"1": "H002"}, "2": {}, "3": {"2": "H007"}}})"), 0);
  EXPECT_EQ(code(kTeamGoMarch, R"({"team": 2, "to": 6001})"), protocol::develop::kBadRequest) << "nobody marches";
  EXPECT_EQ(code(kAutoGBTeamup, "{}"), 0);
}

TEST_F(CampWarTest, TechsBringAnotherHeroForEachArmyAndAFourthArmy) {
  openHall();
  grant("IR_PlayerTech", 50'000);
  // The levels must be bought in ascending order.
  for (int level = 1; level <= 5; ++level)
    ASSERT_EQ(code(kBaseTechUnlock, Value::map({{"id", "GBMap6_6_Base_" + std::to_string(level)}})), 0) << level;
  // Three heroes are still the limit here, and army 2 stays empty.
  ASSERT_EQ(code(kSaveGbTeams, R"({"teams": {"1": {"1": "H002", "4": "H009", "5": "H012"}, "2": {}, "3": {}}})"), 0);
  grant("IR_GBMine", 10'000);
  const auto seat = static_cast<int>(nearestForeignSeat());
  takeSeat(kAnn, 1, seat);
  ASSERT_EQ(code(kSaveGbTeams, R"({"teams": {"3": {"2": "H007"}}})"), 0);
  clock.advance(3600);
  openHall();
  auto& war = server->game().get<CampWarHost>();
  // Gives the heroes who aren't in an army half their health. The time is the present, so no
  // recovery since an earlier moment is added.
  for (const char* hero : {"H014", "H015", "H026", "H035", "H016"})
    war.members().edit(kAnn).fighters[hero] = {.hp = 0.5, .time = war.time()};
  // Raises the limit by one hero. The server fills up armies that have heroes and leaves the empty
  // one empty.
  ASSERT_EQ(code(kPlayerTechLevelUp, R"({"id": "GBT_P_Squeeze"})"), 0);
  const Value record = openHall(), &teams = record["gbPlayer"]["teams"];
  EXPECT_EQ(teams.size(), 3u) << "only more heroes in each";
  std::set<std::string> marching;
  // Army 1 grows from three to four and army 3 from one to two.
  for (const auto& [army, heroes] : {std::pair{"1", 4u}, {"2", 0u}, {"3", 2u}}) {
    EXPECT_EQ(teams[army]["heroes"].size(), heroes) << army;
    for (const auto& [position, hero] : teams[army]["heroes"].members())
      EXPECT_TRUE(marching.insert(hero.text()).second) << hero.text() << " is in two armies";
  }
  EXPECT_EQ(teams["1"]["state"].text(), "3") << "it keeps its seat";
  EXPECT_EQ(ask(kGetGBTeamInfo, Value::map({{"rid", kAnn}, {"team", 1}}))["data"]["heroes"].size(), 4u);
  // One hero at full health and a newcomer at half make (1 + 0.5) / 2 = 0.75.
  EXPECT_NEAR(teams["3"]["health"].number(), 0.75, 0.01) << "whoever joins keeps the wounds";
  const Value raised = ask(kPlayerTechLevelUp, R"({"id": "GBT_P_Usher"})");
  EXPECT_EQ(raised["data"]["gbPlayer"]["teams"].size(), 4u) << "at once";
}

/// The armies on a seat fight one after the other, the healthiest first, whatever their numbers are. Here the weaker
/// one wounds the attacker before he meets the stronger one.
TEST_F(CampWarTest, OddsKnowThatTheSecondArmyMeetsAWoundedRival) {
  joinCamp(kBob, "Group_1");
  for (const std::string who : {kAnn, kBob}) openHall(who);
  auto& war = server->game().get<CampWarHost>();
  // Writes an army straight into the records, with one health for the whole team and a fixed
  // strength, so the odds depend on nothing else.
  const auto army = [&](const std::string& owner, int number, double combat, double health) -> CampWarArmy& {
    CampWarArmy& army = war.armies().edit(owner + ":" + std::to_string(number));
    army = {.rid = owner, .number = number, .hp = {{"all", health}}, .updatedUntil = war.time(), .combat = combat};
    return army;
  };
  const CampWarArmy& own = army(kAnn, 1, 1000, 1);
  constexpr int kPlace = 5;
  // The weaker army has full health and the stronger one 0.9, so the weaker one fights first,
  // whatever its number is.
  const auto chance = [&](int weaker, int stronger) {
    army(kBob, weaker, 500, 1);
    army(kBob, stronger, 1000, 0.9);
    // Both of Bob's armies are put on the same seat without a march.
    war.changeWeek().sitting = {{std::string(kBob) + ":1", kPlace}, {std::string(kBob) + ":2", kPlace}};
    return war.chance(own, kPlace);
  };
  EXPECT_NEAR(chance(1, 2), 0.27, 0.01) << "0.56 against the stronger one alone";
  // Swapping the numbers 1 and 2 must give exactly the same odds. An order by number would fail
  // here.
  EXPECT_DOUBLE_EQ(chance(1, 2), chance(2, 1));
}

/// A request writes only the records of its own player, and those of the hall when something happens there. It loads no
/// other player's data.
TEST_F(CampWarTest, ARequestChangesNoRecordsOfOtherPlayers) {
  // One neighbour in Ann's own camp and two in another one, so that records of both kinds could
  // change by mistake.
  for (const char* who : {"2_1", "3_1", "4_1"}) {
    joinCamp(who, who[0] == '2' ? "Group_1" : "Group_2");
    openHall(who);
  }
  openHall();
  grant("IR_GBMine", 1000);
  const Server& game = server->game();
  // Copies the Seat War's records. They are compared by value, so writing the same content again
  // doesn't count as a change.
  const auto kept = [&game] {
    std::map<std::string, Value> records;
    for (const std::string& key : game.secretKeys("seat")) records[key] = game.secret(key);
    return records;
  };
  const std::string to = std::to_string(nearestForeignSeat());
  // The flag says whether the request may also write the record of the hall, as marches and
  // returns do. They run in this order, because the return needs the march before it.
  const struct {
    int opcode;
    std::string params;
    bool changesHall;
  } kAsked[] = {
      {kHeartbeat, "{}", false},
      {kQueryCellInfo, R"({"xy": )" + to + "}", false},
      {kSaveGbTeams, R"({"teams": {"2": {"1": "H002"}, "1": {"1": "H007"}, "3": {"1": "H009"}}})", false},
      {kBaseTechUnlock, R"({"id": "GBMap6_6_Base_1"})", false},
      {kTeamGoMarch, R"({"team": 1, "to": )" + to + "}", true},
      {kQueryTakeAwayTeam, R"({"team": 1})", true},
  };
  for (const auto& [opcode, params, changesHall] : kAsked) {
    const auto before = kept();
    // A second passes before each request, so a record that merely notes the time would be
    // noticed, too.
    clock.advance(1);
    EXPECT_EQ(code(opcode, params.c_str()), 0) << opcode;
    // A record that is new or different must carry Ann's id in its key, or be the hall when that
    // is allowed.
    for (const auto& [key, record] : kept())
      if (const auto old = before.find(key); old == before.end() || !(old->second == record))
        EXPECT_TRUE(key.find(kAnn) != std::string::npos || (changesHall && key == "seatWeek.hall"))
            << opcode << " writes " << key;
  }
  // Removes what is stored about two of the others. Ann's hall and her march must work without
  // these records.
  for (const std::string& key : game.secretKeys("seat"))
    if (key.find(".2_1") != std::string::npos || key.find(".3_1") != std::string::npos)
      change(kAnn, [&](PlayerData&) { server->game().secret(key) = Value(); });
  EXPECT_EQ(openHall()["gbPlayer"]["teams"].size(), 3u);
  EXPECT_EQ(march(2, nearestForeignSeat()), 0);
}

/// Four weeks in which a player comes on three evenings. Neighbours go on fighting, every Monday brings rewards, and
/// then a new season begins.
TEST_F(CampWarTest, ASeasonHasFourWeeks) {
  Value hall = openHall();
  const std::int64_t first = hall["season"]["number"].integer();
  int weeks = 0, most = 0, least = 49;
  // The limit of weeks ends the loop if the season doesn't, and the check below then fails instead
  // of the test running on.
  while (hall["season"]["number"].integer() == first && weeks <= 5) {
    // She has to march in each week, because a week's letter goes only to players who did.
    ASSERT_EQ(march(1, nearestForeignSeat()), 0);
    toWeekday(7, 20);
    hall = openHall();
    for (const auto& [id, camp] : hall["mapInfo"]["camps"].members()) {
      // Keeps the extremes over all camps and weeks, so one camp that collapses or takes over in a
      // single week is enough to fail.
      most = std::max(most, camp["seats"].asInt());
      least = std::min(least, camp["seats"].asInt());
      EXPECT_GT(camp["points"].number(), 10'000) << id;
    }
    // On Monday the week is settled: the hall is dark, marches are refused, and each camp has
    // three holders of titles.
    toWeekday(1, 6);
    hall = openHall();
    EXPECT_TRUE(hall["season"]["dark"].boolean());
    EXPECT_EQ(code(kTeamGoMarch, R"({"team": 1, "to": 6001})"), kRestDay);
    for (const auto& [id, camp] : hall["mapInfo"]["camps"].members()) EXPECT_EQ(camp["titleRids"].size(), 3u);
    toWeekday(2, 12);
    hall = openHall();
    ++weeks;
  }
  EXPECT_LE(weeks, 4);
  EXPECT_GE(least, 2) << "nobody is driven out";
  EXPECT_LE(most, 25) << "nobody takes it all";
  EXPECT_GT(most, 8);
  // The base is part of a season and starts at 0 in the next one.
  EXPECT_EQ(hall["gbPlayer"]["base"].integer(), 0);
  // One letter for each week that was played, and a single one for the season.
  EXPECT_EQ(letters("Mail_CampWar_Phase").size(), static_cast<std::size_t>(weeks));
  EXPECT_EQ(letters("Mail_CampWar_Season").size(), 1u);
}

/// What was due is kept even when the request itself is refused. Otherwise the next request would have to compute all
/// these fights again.
TEST_F(CampWarTest, DueEventsRunEvenIfTheRequestIsRefused) {
  openHall();
  const auto& war = server->game().get<CampWarHost>();
  // Kept as a number, because `war` refers to the live host and its week changes below.
  const std::int64_t monday = war.week().monday;
  clock.advance(7 * 86400);
  // -1 is no seat, so the request itself fails. The check after it shows that the week was moved
  // on all the same.
  EXPECT_EQ(code(kQueryCellInfo, R"({"xy": -1})"), protocol::develop::kBadRequest);
  EXPECT_EQ(war.week().monday, monday + 7 * 86400 * 1000);
}

/// A seat earns nothing while no chain of seats of its own camp leads home.
TEST_F(CampWarTest, ASeatWithoutAWayHomeEarnsNothing) {
  toWeekday(2, 6);
  joinCamp(kBob, "Group_4");
  for (const char* who : {kAnn, kBob}) openHall(who), grant("IR_GBMine", 10'000, who);
  // Army 1 takes the seat beside home and army 2 the one behind it, so the seat at 4000 depends on
  // 5000.
  for (const int key : {5000, 4000}) takeSeat(kAnn, key == 5000 ? 1 : 2, key);
  // The seat stays with the camp after the army has left, and so the link to 4000 remains.
  ASSERT_EQ(code(kQueryTakeAwayTeam, R"({"team": 1})"), 0) << "a guard defends the empty seat";
  // 360 seconds are a tenth of an hour, so 1,000 gold an hour appear as 100.
  const auto earned = [this] {
    const double before = openHall()["gbPlayer"]["stored"]["IR_Gold"].number();
    clock.advance(360);
    return openHall()["gbPlayer"]["stored"]["IR_Gold"].number() - before;
  };
  EXPECT_NEAR(earned(), 100, 0.1) << "1,000 gold an hour";
  // Bob comes from his corner and goes around 4000 to take 5000. Ann's army 2 still sits on its
  // seat, but the chain to her home is cut.
  for (const int key : {1000, 2000, 3000, 3001, 4001, 5001, 5000}) takeSeat(kBob, 1, key);
  EXPECT_NEAR(earned(), 0, 0.1);
  takeSeat(kAnn, 1, 5000);
  const double health = openHall()["gbPlayer"]["teams"]["1"]["health"].number();
  const Value heroes = ask(kQuerySelfBattleReport)["data"]["reports"].at(0)["attacker"]["heroes"];
  double left = 0;
  // The average of what her heroes had left at the end of the fight.
  for (const Value& hero : heroes.items()) left += hero["left"].number() / static_cast<double>(heroes.size());
  EXPECT_LT(left, 0.99) << "his are as strong as hers";
  // If the fight had left 0.6, the army would now have (1 + 0.6) / 2 = 0.8.
  EXPECT_NEAR(health, (1 + left) / 2, 0.01) << "who takes a seat gets back half of what the fight has cost";
  // Both her seats are held by armies now and connected again, so they bring more than the one did
  // before.
  EXPECT_GT(earned(), 100);
}

/// The players with the most honour of last week get titles, real players before neighbours. They may write the camp's
/// notice, and nobody overwrites another's words by mistake.
TEST_F(CampWarTest, TitleHoldersWriteTheNotice) {
  joinCamp(kBob, "Group_1");
  for (const char* who : {kAnn, kBob}) {
    openHall(who);
    // Without a title even the 0 that replaces any notice doesn't help.
    EXPECT_EQ(code(kUpdateGroupNotice, R"({"notice": "Sit", "createTime": 0})", who), protocol::develop::kBadRequest);
    // Both need honour from this week, or they would get no title on Monday.
    ASSERT_EQ(code(kTeamGoMarch, Value::map({{"team", 1}, {"to", nearestForeignSeat()}}), who), 0);
    clock.advance(200);
  }
  toWeekday(1, 6);
  for (const char* who : {kAnn, kBob}) ASSERT_TRUE(openHall(who)["groupNotice"]["canUpdate"].boolean());
  // `read` is the time of the notice that the writer saw last, or -1 for none. The server compares
  // it with the current notice. The second that passes before each try gives every notice a time
  // of its own.
  const auto write = [this](const char* words, std::int64_t read, const std::string& who) {
    clock.advance(1);
    return code(kUpdateGroupNotice, Value::map({{"notice", words}, {"createTime", read}}), who);
  };
  ASSERT_EQ(write("The aisles first", -1, kAnn), 0);
  EXPECT_EQ(write("Mind the gap", -1, kBob), kNoticeChanged) << "there was no notice when he began";
  const std::int64_t first = ask(kGetGroupNotice)["data"]["groupNotice"]["createTime"].integer();
  EXPECT_EQ(write("Cushions first", first, kBob), 0);
  EXPECT_EQ(write("The boxes first", first, kAnn), kNoticeChanged) << "Bob wrote since";
  EXPECT_EQ(ask(kGetGroupNotice)["data"]["groupNotice"]["notice"].text(), "Cushions first");
  EXPECT_EQ(write("The boxes first", 0, kAnn), 0) << "0 replaces any notice";
  // An empty text is allowed and takes the notice down.
  EXPECT_EQ(write("", 0, kAnn), 0);
  EXPECT_EQ(ask(kGetGroupNotice)["data"]["groupNotice"]["notice"].text(), "") << "she has taken it down";
}

TEST_F(CampWarTest, ALetterToTheCampWaitsForPlayersWhoAreOffline) {
  joinCamp(kBob, "Group_1");
  for (const char* who : {kAnn, kBob}) openHall(who);
  ASSERT_EQ(march(1, nearestForeignSeat()), 0);
  toWeekday(1, 6);
  openHall();
  const std::size_t before = letters("Mail_CampWar_Letter", kBob).size();
  // Looks at the stored mailbox directly. Asking for the letters would deliver the waiting ones
  // and spoil the comparison.
  const auto kept = [this] { return server->game().readSecret(kBob, "mails").size(); };
  const std::size_t keptBefore = kept();
  for (const char* words : {"The aisles first", "Then the boxes"})
    ASSERT_EQ(code(kSendGroupBattleMail, Value::map({{"title", ""}, {"text", words}, {"xy", -1}})), 0);
  // The third player joins a minute after the letters were written, so they aren't meant for this
  // one.
  clock.advance(60);
  joinCamp("3_1", "Group_1");
  openHall("3_1");
  EXPECT_EQ(kept(), keptBefore) << "nobody is loaded for a letter";
  // The first login delivers both letters, and the second must not add them again.
  for (int logins = 0; logins < 2; ++logins) {
    clock.advance(60);
    for (const char* who : {kBob, "3_1"}) ask(kRequestPlayerInfo, "{}", who);
    EXPECT_EQ(letters("Mail_CampWar_Letter", kBob).size(), before + 2) << "both, once";
    EXPECT_EQ(letters("Mail_CampWar_Letter", "3_1").size(), 0u) << "written before this one came";
  }
}

TEST_F(CampWarTest, ALetterIsDeliveredOnlyAfterTheWritersRequest) {
  LocalNetwork network(*server);
  GameLink link(network, clock);
  // The reader needs a real account and connection, because players served through ask don't count
  // as online.
  const auto login = *server->accounts().login("reader", "owl");
  const std::string reader = std::to_string(login.id) + "_1";
  joinCamp(reader, "Group_1");
  for (const std::string& who : {std::string(kAnn), reader}) openHall(who);
  ASSERT_EQ(march(1, nearestForeignSeat()), 0);
  toWeekday(1, 6);
  openHall();
  link.open({"local", 0, reader, login.ticket});
  link.request(kRequestPlayerInfo, encodeRequest({reader, "dev", {}}), [](auto, auto) {});
  // Ten rounds let the login travel to the server and back. Each round polls the server, the
  // network and the link.
  for (int i = 0; i < 10; ++i) clock.advance(0.1), server->poll(), network.poll(), link.poll();
  ASSERT_EQ(server->game().online().size(), 1u);
  const auto kept = [&] { return server->game().readSecret(reader, "mails").size(); };
  const std::size_t before = kept();
  // Ann's request ends before the letter reaches the reader's mailbox. The next poll of the server
  // delivers it, even though the reader is online all the time.
  ASSERT_EQ(code(kSendGroupBattleMail, Value::map({{"title", ""}, {"text", "The aisles first"}, {"xy", -1}})), 0);
  EXPECT_EQ(kept(), before);
  server->poll();
  EXPECT_EQ(kept(), before + 1);
}

TEST_F(CampWarTest, PlayersWhoHaveLeftTheHallGetNoPushesAfterTheClockWentBack) {
  // An audience of its own, so the test can tell exactly who has been noted and when.
  SeatAudience audience(server->game());
  audience.noteLooking(kAnn);
  EXPECT_NE(audience.find(kAnn), nullptr);
  shiftDate(clock, -3600);
  // The note is now 58 minutes in the future. Its age is negative, and a check for a large age
  // alone would keep her in the hall for another hour.
  clock.advance(120);
  EXPECT_EQ(audience.find(kAnn), nullptr);
  EXPECT_FALSE(audience.noteLooking(kAnn)) << "all is told anew";
}

/// Two armies sit on one seat: only the fight against the last one takes it.
TEST_F(CampWarTest, ASeatIsTakenFromItsLastArmy) {
  toWeekday(2, 6);
  joinCamp(kBob, "Group_4");
  for (const char* who : {kAnn, kBob}) openHall(who), grant("IR_GBMine", 10'000, who);
  // Bob's army 1 moves forward seat by seat and ends on 3000, where army 2 joins it.
  for (const int key : {1000, 2000, 3000}) takeSeat(kBob, 1, key);
  takeSeat(kBob, 2, 3000);
  for (const int key : {5000, 4000}) takeSeat(kAnn, 1, key);
  change(kAnn, [this](PlayerData&) {
    // Leaves each hero of both armies a tenth of the health, written straight into the army
    // records, so that Ann can win two fights in a row.
    for (const char* army : {"seatArmy.2_1:1", "seatArmy.2_1:2"}) {
      Value hurt = Value::map();
      for (const auto& [position, hero] : server->game().secret(army)["heroes"].members()) hurt.set(hero.text(), 0.1);
      server->game().secret(army).set("hp", hurt);
    }
  });
  takeSeat(kAnn, 1, 3000);
  const Value reports = ask(kQuerySelfBattleReport)["data"]["reports"];
  // The newest report comes first. Number 0 is the fight that took the seat, and number 1 the one
  // before, which was won against the first of the two armies.
  ASSERT_GE(reports.size(), 2u);
  EXPECT_TRUE(reports.at(0)["taken"].boolean());
  EXPECT_TRUE(reports.at(1)["won"].boolean());
  EXPECT_FALSE(reports.at(1)["taken"].boolean()) << "somebody else sat there yet";
}

TEST_F(CampWarTest, AnArmyKeepsItsHeroesWhenTheStoredTeamIsLost) {
  ASSERT_EQ(march(2, nearestForeignSeat()), 0);
  const auto heroes = [this] {
    return ask(kGetGBTeamInfo, Value::map({{"rid", kAnn}, {"team", 2}}))["data"]["heroes"];
  };
  const Value before = heroes();
  ASSERT_GT(before.size(), 0u);
  const std::string key = std::string("seatTeam.") + kAnn + ":2";
  // Takes the stored team out and leaves an empty value in its place, as if the record had been
  // lost.
  const Value stored = std::exchange(server->game().secret(key), Value());
  EXPECT_EQ(heroes(), before);
  // Asking for the army has also written the record again, with the same content as before.
  EXPECT_EQ(server->game().secret(key), stored) << "so fights need not load her data again";
}

TEST_F(CampWarTest, AnArmyThatIsCalledBackWalksBack) {
  toWeekday(2, 6);
  openHall();
  grant("IR_GBMine", 10'000);
  takeSeat(kAnn, 1, 5000);
  // The way leads over the own seat 5000, two steps of 20 seconds.
  ASSERT_EQ(march(2, 4000), 0);
  clock.advance(10);
  ASSERT_EQ(code(kQueryTakeAwayTeam, R"({"team": 2})"), 0);
  const Value way = ask(kQueryAllMarch)["data"]["marches"]["1_1:2"];
  EXPECT_EQ(way["fromXy"].integer(), 4000) << "as if it had been there";
  // The way back is complete from 4000 to home, although the army had covered just a quarter of
  // it.
  EXPECT_EQ(way["way"], json("[5000, 6000]"));
  const std::int64_t now = server->game().world().serverMillis();
  EXPECT_EQ(way["endMillis"].integer(), now + 10'000) << "as long as it has walked";
  // The whole way takes 40 seconds and 10 of them remain, so the start is set 30 seconds into the
  // past. A client can draw the army at the right point from these two times.
  EXPECT_EQ(way["startMillis"].integer(), now + 10'000 - 40'000) << "so three quarters of the way lie behind it";
  clock.advance(11);
  EXPECT_EQ(stateOf(openHall(), 2), "1");
}

/// An army that finds its seat full walks home, and its oil comes back. That holds for foreign seats and for those of
/// the own camp.
TEST_F(CampWarTest, AnArmyThatFindsItsSeatFullGetsItsOilBack) {
  toWeekday(2, 6);
  openHall();
  grant("IR_GBMine", 10'000);
  takeSeat(kAnn, 1, 5000);
  // The seat still belongs to the camp afterwards and has room for an army.
  ASSERT_EQ(code(kQueryTakeAwayTeam, R"({"team": 1})"), 0);
  clock.advance(60);
  ASSERT_EQ(stateOf(openHall(), 1), "1");
  // Empties the store, so that the oil found there later is what came back from the march.
  ask(kObtainReward);
  const std::int64_t before = held("IR_GBMine");
  // Both start while the seat is free, so neither is refused. The first to arrive gets it.
  for (const int team : {2, 3}) ASSERT_EQ(march(team, 5000), 0);
  EXPECT_EQ(held("IR_GBMine"), before - 20);
  clock.advance(60);
  const Value hall = openHall();
  EXPECT_EQ(stateOf(hall, 2), "3");
  EXPECT_EQ(stateOf(hall, 3), "1");
  // The oil comes back through the store and has to be collected. Two marches cost 20, and one of
  // them is returned.
  EXPECT_EQ(ask(kObtainReward)["resCode"].integer(), 0);
  EXPECT_EQ(held("IR_GBMine"), before - 10);
  EXPECT_EQ(march(3, 5000), kChanged) << "whoever sees it taken stays at home";
}

/// Some seats hide a reward. It is for the first camp that takes the seat, and there for every player who has marched.
TEST_F(CampWarTest, RewardsUnderSeatsAreForPlayersWhoHaveMarched) {
  toWeekday(2, 6);
  joinCamp(kBob, "Group_1");
  joinCamp("3_1", "Group_1");
  for (const char* who : {kAnn, kBob, "3_1"}) openHall(who), grant("IR_GBMine", 5'000, who);
  // Seat 3001 lies behind these, so Ann and Bob first build the way to it together.
  for (const int key : {5000, 4000}) takeSeat(kAnn, 1, key);
  takeSeat(kBob, 1, 4001);
  // No reward has been found so far.
  EXPECT_EQ(code(kObtainBattleRewards, "{}"), protocol::develop::kConditionMissing);
  takeSeat(kAnn, 1, 3001);
  EXPECT_EQ(openHall()["found"].size(), 1u);
  EXPECT_EQ(ask(kQueryCellInfo, R"({"xy": 3001})")["data"]["reports"].at(0)["xy"].integer(), 3001)
      << "the seat has a report of the fight";
  // The third player is in the same camp but hasn't sent an army.
  EXPECT_EQ(openHall("3_1")["gbPlayer"]["waiting"].integer(), 0);
  for (const char* who : {kAnn, kBob}) {
    EXPECT_EQ(openHall(who)["gbPlayer"]["waiting"].integer(), 1)
        << "also for members who did not take part in this fight";
    EXPECT_EQ(code(kObtainBattleRewards, "{}", who), 0) << who;
    EXPECT_EQ(code(kObtainBattleRewards, "{}", who), protocol::develop::kConditionMissing) << "once";
  }
  EXPECT_EQ(code(kObtainBattleRewards, "{}", "3_1"), protocol::develop::kConditionMissing) << "who stayed at home";

  // Goes through Monday into a new week, in which the way has to be built again.
  toWeekday(1, 6);
  toWeekday(2, 6);
  for (const char* who : {kAnn, kBob}) openHall(who), grant("IR_GBMine", 5'000, who);
  takeSeat(kBob, 1, 5000);
  for (const int key : {4000, 4001, 3001}) takeSeat(kAnn, 1, key);
  EXPECT_EQ(code(kObtainBattleRewards, "{}"), 0) << "last week's are not counted among these";
  toWeekday(1, 6);
  // The week has ended, but Bob can still collect the reward that was found in it, once.
  EXPECT_EQ(code(kObtainBattleRewards, "{}", kBob), 0) << "what he has left lying";
  EXPECT_EQ(code(kObtainBattleRewards, "{}", kBob), protocol::develop::kConditionMissing);
}

TEST_F(CampWarTest, ADebugOperationEndsTheSeason) {
  const std::int64_t season = openHall()["season"]["number"].integer();
  ASSERT_EQ(code(kBaseTechUnlock, R"({"id": "GBMap6_6_Base_1"})"), 0);
  clock.advance(8 * 3600);
  // Eight hours at 20 each make 160, with room for rounding. The season must end with something in
  // the store.
  ASSERT_GE(openHall()["gbPlayer"]["stored"]["IR_PlayerTech"].number(), 159);
  ASSERT_EQ(march(1, nearestForeignSeat()), 0);
  const std::int64_t glass = held("IR_CrystalStone");
  // The request below is for debugging and has to be allowed on this server first.
  server->game().get<DebugOperations>().allow();
  EXPECT_EQ(code(protocol::debug::kDebugOperation, R"({"op": 452, "values": {}})"), 0);
  // No hall has been opened since the season ended, so the letter doesn't depend on that.
  EXPECT_EQ(letters("Mail_CampWar_Season").size(), 1u) << "the letter comes with any request";
  const Value hall = openHall();
  EXPECT_EQ(hall["season"]["number"].integer(), season + 1);
  EXPECT_EQ(hall["season"]["week"].integer(), 1);
  EXPECT_FALSE(hall["season"]["dark"].boolean()) << "it is Tuesday, still";
  EXPECT_EQ(stateOf(hall, 1), "1");
  EXPECT_EQ(hall["gbPlayer"]["stored"]["IR_PlayerTech"].number(), 0) << "the store begins anew, too";
  EXPECT_EQ(held("IR_PlayerTech"), 100) << "the welcome gift";
  const std::vector<Value> sent = letters("Mail_CampWar_Season");
  ASSERT_EQ(sent.size(), 1u);
  // The Glass isn't paid out when the season ends. It lies in the letter until she claims it.
  EXPECT_EQ(held("IR_CrystalStone"), glass);
  EXPECT_EQ(code(protocol::mailbox::kMailRewards, Value::map({{"mailId", sent.front()["id"]}})), 0);
  EXPECT_GE(held("IR_CrystalStone"), glass + 1) << "what was left has become Glass";
}

/// The earlier version emptied the store when the season ended, and noted in the letter what had been in it.
TEST_F(CampWarTest, ASeasonLetterOfAnEarlierVersionPaysForStoredGoods) {
  openHall();
  server->game().get<DebugOperations>().allow();
  ASSERT_EQ(code(protocol::debug::kDebugOperation, R"({"op": 452, "values": {}})"), 0);
  // The number is written before the mailbox is asked for, because the letter is made from this
  // record at that moment.
  server->game().secret("seatFarewell.1_1").set("left", 5000);
  const std::vector<Value> sent = letters("Mail_CampWar_Season");
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_GE(sent.front()["rewards"].at(0)["amount"].integer(), 50);
}

TEST_F(CampWarTest, TwoNeighboursFollowAPlayersArmy) {
  openHall();
  ASSERT_EQ(march(1, nearestForeignSeat()), 0);
  // Counts the marches of Ann's camp. Her own army has long arrived by then, so these are
  // neighbours.
  const auto friends = [this] {
    const Value marches = ask(kQueryAllMarch)["data"]["marches"];
    int count = 0;
    for (const auto& [key, march] : marches.members()) count += march["campId"].view() == "Group_1";
    return count;
  };
  clock.advance(601);
  EXPECT_EQ(friends(), 1);
  clock.advance(600);
  EXPECT_EQ(friends(), 2) << "the second, and who marches every 20 minutes";
}

/// Whoever calls an army back soon after the start gets its oil back; later the army can't be called back.
TEST_F(CampWarTest, AnArmyCanTurnBackOnlySoonAfterItsStart) {
  openHall();
  const std::int64_t oil = held("IR_GBMine");
  ASSERT_EQ(march(1, nearestForeignSeat()), 0);
  const std::int64_t left = held("IR_GBMine");
  clock.advance(16);
  // A refusal must not pay anything back either.
  EXPECT_EQ(code(kQueryTakeAwayTeam, R"({"team": 1})"), kTooLate);
  EXPECT_EQ(held("IR_GBMine"), left);
  ASSERT_EQ(march(2, nearestForeignSeat()), 0);
  clock.advance(14);
  EXPECT_EQ(code(kQueryTakeAwayTeam, R"({"team": 2})"), 0);
  EXPECT_EQ(held("IR_GBMine"), left);
  // Without this the check before would mean nothing: if marches were free, the oil would be the
  // same as well.
  EXPECT_LT(left, oil);
}

TEST_F(CampWarTest, TurningBackSoonIsFreeOnTheWayToAnOwnSeat) {
  toWeekday(2, 6);
  openHall();
  grant("IR_GBMine", 10'000);
  for (const int key : {5000, 4000}) takeSeat(kAnn, 1, key);
  const std::int64_t oil = held("IR_GBMine");
  // One step to a seat of the own camp costs 10 oil like any other.
  ASSERT_EQ(march(2, 5000), 0);
  EXPECT_EQ(held("IR_GBMine"), oil - 10);
  clock.advance(5);
  ASSERT_EQ(code(kQueryTakeAwayTeam, R"({"team": 2})"), 0);
  EXPECT_EQ(held("IR_GBMine"), oil);
  // Army 1 sits on 4000. The first call sends it home, and the second, five seconds later, turns
  // it around to its seat. Neither may pay back oil, because nothing was paid for this way.
  for (const char* way : {"home", "back to its seat"}) {
    ASSERT_EQ(code(kQueryTakeAwayTeam, R"({"team": 1})"), 0) << way;
    EXPECT_EQ(held("IR_GBMine"), oil) << "who was called home has paid nothing";
    clock.advance(5);
  }
  ASSERT_EQ(march(2, 5000), 0);
  clock.advance(16);
  // On the way to an own seat the call works even after fifteen seconds, when one to a foreign
  // seat would be too late. The oil is lost then.
  ASSERT_EQ(code(kQueryTakeAwayTeam, R"({"team": 2})"), 0);
  EXPECT_EQ(held("IR_GBMine"), oil - 10) << "after fifteen seconds it has cost something";
}

TEST_F(CampWarTest, ASeatShowsTheCurrentNameOfItsPlayer) {
  joinCamp(kBob, "Group_2");
  openHall();
  grant("IR_GBMine", 10'000);
  takeSeat(kAnn, 1, 5000);
  // The name changes while the army already sits there, so a name copied at the start of the march
  // would be out of date.
  change(kAnn, [](PlayerData& data) { data.set("player.nickname", "Umbrella"); });
  const Value seat = openHall(kBob)["mapInfo"]["gbCellInfoMap"]["5000"];
  EXPECT_EQ(seat["armies"].at(0)["nickname"].view(), "Umbrella") << writeJson(seat);
}

TEST_F(CampWarTest, NeighboursFitThePlayersWhoAreStillActive) {
  change(kAnn, [](PlayerData& data) { data.set("player.topHeroesCombat", 1000); });
  // Three players of another camp, a hundred times as strong as Ann, who don't come back.
  for (const char* gone : {"10_1", "11_1", "12_1"})
    change(gone, [](PlayerData& data) {
      data.set("player.topHeroesCombat", 100'000);
      data.set("player.groupId", "Group_2");
    });
  // The others have been away for a week when the week after next begins.
  for (int day = 0; day < 14; ++day) clock.advance(86400), server->poll(), openHall();
  auto& war = server->game().get<CampWarHost>();
  ASSERT_FALSE(war.camp(2).neighbourArmies.empty());
  // Neighbours made to match the absent players would be near 100,000. Those that fit Ann stay far
  // below the limit.
  for (const std::string& army : war.camp(2).neighbourArmies) EXPECT_LT(war.armies().find(army)->combat, 10'000);
}

/// A week's prizes and honour are only for players who have marched in that week.
TEST_F(CampWarTest, AWeekPaysOnlyPlayersWhoHaveMarchedInIt) {
  joinCamp(kBob, "Group_1");
  for (const char* who : {kAnn, kBob}) openHall(who), grant("IR_GBMine", 10'000, who);
  ASSERT_EQ(code(kTeamGoMarch, Value::map({{"team", 1}, {"to", nearestForeignSeat()}}), kBob), 0);
  clock.advance(5);
  // He turns back after five seconds, so this march doesn't count for the week.
  ASSERT_EQ(code(kQueryTakeAwayTeam, R"({"team": 1})", kBob), 0) << "he never gets there";
  takeSeat(kAnn, 1, 5000);
  const std::int64_t honour = openHall()["gbPlayer"]["honour"].integer();
  EXPECT_GT(honour, 0);
  // The army is called back and takes the same seat again. The honour it has earned must survive
  // that.
  takeSeat(kAnn, 1, 5000);
  EXPECT_GE(openHall()["gbPlayer"]["honour"].integer(), honour) << "a second march costs nothing of it";
  // A date that is wrong for a moment, as after an empty battery, ends no week.
  for (const double days : {-9000, 9000}) shiftDate(clock, days * 86400), server->poll();
  EXPECT_GE(openHall()["gbPlayer"]["honour"].integer(), honour);
  EXPECT_EQ(letters("Mail_CampWar_Phase").size(), 0u);
  toWeekday(1, 6);
  openHall();
  openHall(kBob);
  // The wrong dates have sent no letter of their own, so the right end of the week brings the
  // first one.
  EXPECT_EQ(letters("Mail_CampWar_Phase").size(), 1u);
  EXPECT_EQ(letters("Mail_CampWar_Phase", kBob).size(), 0u);
  EXPECT_EQ(openHall()["gbPlayer"]["honour"].integer(), 0) << "it begins anew";
  toWeekday(1, 4);
  clock.advance(7200);
  openHall();
  EXPECT_EQ(letters("Mail_CampWar_Phase").size(), 1u) << "she has not marched again";
}

TEST_F(CampWarTest, ADateThatWasWrongForAMinuteChangesNothing) {
  // Turns the season into text, so that any difference in any other field shows.
  const auto season = [this] {
    Value season = openHall()["season"];
    // Leave the bells out: those that rang on the wrong date don't ring again.
    season.erase("bellMillis");
    return writeJson(season);
  };
  // Covers two days of fighting, the rest day and the day of the opening. A day ahead of Sunday
  // lies in the next week, which is where most could go wrong.
  for (const int weekday : {6, 7, 1, 2}) {
    toWeekday(weekday, 20);
    const std::string before = season();
    for (const double days : {1, -1}) shiftDate(clock, days * 86400), openHall();
    EXPECT_EQ(season(), before) << weekday;
  }
  const double points = openHall()["mapInfo"]["camps"]["Group_1"]["points"].number();
  EXPECT_GT(points, 0);
  // The points must also go on growing. A hall that stood still until the wrong date had come
  // would pass the checks above.
  clock.advance(3600);
  EXPECT_GT(openHall()["mapInfo"]["camps"]["Group_1"]["points"].number(), points);
}

/// The date was ahead by hours or days, but still in the same week.
TEST_F(CampWarTest, TheHallGoesOnAtOnceAfterTheClockWasAhead) {
  // Writes down the camp of each seat in the order of the map, as one text to compare.
  const auto owners = [this] {
    std::string owners;
    const Value cells = openHall()["mapInfo"]["gbCellInfoMap"];
    for (const auto& [key, cell] : cells.members()) owners += cell["campId"].text() + " ";
    return owners;
  };
  for (const double hours : {5., 30.}) {
    shiftDate(clock, hours * 3600);
    const std::string ahead = owners();
    shiftDate(clock, -hours * 3600);
    // What was decided while the clock was ahead stays, so fights aren't taken back when the date
    // is right again.
    EXPECT_EQ(owners(), ahead) << hours;
    int marches = 0;
    // Looks once a minute for half an hour. Some army must set out in that time, although the date
    // that was seen before is still hours away.
    for (int minute = 0; minute < 30; ++minute) clock.advance(60), marches += !openHall()["marches"].empty();
    EXPECT_GT(marches, 0) << hours;
  }
}

TEST_F(CampWarTest, AnArmyOnItsWayAtTheEndOfTheWeekGetsItsOilBackAndCounts) {
  openHall();
  const auto& time = server->game().world().get<TimeUtil>();
  // Ten seconds before the week ends. A march takes at least 20 seconds, so the army can't arrive
  // in time.
  clock.advance(static_cast<double>(time.weekBegins(time.now()) + 7 * 86400 - time.now() - 10));
  grant("IR_GBMine", 1000);
  const std::int64_t oil = held("IR_GBMine");
  ASSERT_EQ(march(1, nearestForeignSeat()), 0);
  EXPECT_LT(held("IR_GBMine"), oil);
  // Ten seconds into the new week.
  clock.advance(20);
  EXPECT_EQ(stateOf(openHall(), 1), "1");
  // The march was begun in the old week and not called back, so it counts for its letter.
  const std::vector<Value> paid = letters("Mail_CampWar_Phase");
  ASSERT_EQ(paid.size(), 1u);
  EXPECT_EQ(paid[0]["customData"]["places"].text().find("you"), std::string::npos)
      << "without honour she has no place of her own";
  // The oil of the broken march comes back through the store, and the purse is as full as before.
  ASSERT_EQ(code(kObtainReward, "{}"), 0);
  EXPECT_EQ(held("IR_GBMine"), oil);
}

TEST_F(CampWarTest, EachRankOfAWeekGetsItsOwnPrize) {
  toWeekday(2, 6);
  openHall();
  grant("IR_GBMine", 10'000);
  takeSeat(kAnn, 1, 5000);
  // Monday before five in the morning still belongs to Sunday.
  toWeekday(7, 4);
  // Go to the last minute of the week, in which no army marches any more.
  clock.advance(3540 - static_cast<double>(server->game().world().get<TimeUtil>().now() % 3600));
  // Map, season and both ranks are read before the week ends, because they can be different
  // afterwards.
  const std::string map = openHall()["mapInfo"]["mapConfigId"].text(),
                    season = openHall()["mapInfo"]["seasonId"].text();
  const int own = ask(kGetGroupBattleRank)["data"]["own"].asInt();
  const Value camps = ask(kRequestRank)["data"]["camps"];
  // Places count from 1, and 0 would mean that the camp isn't in the list.
  int camp = 0;
  for (std::size_t place = 0; place < camps.size(); ++place)
    if (camps.at(place)["id"].view() == "Group_1") camp = static_cast<int>(place) + 1;
  EXPECT_GT(own, 1);
  clock.advance(3600);
  openHall();
  const auto prisms = [](const Value& rewards) {
    std::int64_t sum = 0;
    for (const Value& reward : rewards.items())
      if (reward["code"].view() == "IR_Diamond") sum += reward["amount"].integer();
    return sum;
  };
  // Finds the band that holds the place, both ends included, and adds up its Prisms. A place
  // outside the bands gets 0.
  const auto prize = [&](const Value& bands, int place) {
    for (const Value& id : bands.items()) {
      const Value& band = testConfig().getRecordById("RankReward", id.view());
      if (band["Rank"].at(0).integer() <= place && place <= band["Rank"].at(1).integer())
        return prisms(testConfig().getDataByNameIdAndKey("Reward", band["Reward"].view(), "Content"));
    }
    return std::int64_t{0};
  };
  const std::vector<Value> paid = letters("Mail_CampWar_Phase");
  ASSERT_EQ(paid.size(), 1u);
  // The letter joins two prizes, one for the camp's place and one for the player's own.
  EXPECT_EQ(prisms(paid[0]["rewards"]),
            prize(testConfig().getDataByNameIdAndKey("GBCMap", map, "GroupRank"), camp) +
                prize(testConfig().getDataByNameIdAndKey("GBCSeason", season, "PlayerHonourRank"), own))
      << "camp " << camp << ", own place " << own;
  EXPECT_EQ(paid[0]["rewards"].size(), 2u) << "Prisms and Glass, each once";
  const std::string places = paid[0]["customData"]["places"].text();
  EXPECT_NE(places.find("camp came in at place " + std::to_string(camp)), std::string::npos) << places;
  EXPECT_NE(places.find("you at place " + std::to_string(own)), std::string::npos) << places;
}

/// On Tuesday evening a bell rings. It brings points to camps that hold the right seats.
TEST_F(CampWarTest, ABellBringsPointsToTheCampThatHoldsItsSeats) {
  const Value map = openHall()["mapInfo"];
  const SeatHall hall(testConfig(), map["mapConfigId"].text());
  // The event names marks on the map, and the hall turns them into places. This map has two of
  // them.
  const auto places = hall.marked(testConfig().getDataByNameIdAndKey("GBCEvent", "Event_Event_D1_3", "Param")["point"]);
  ASSERT_EQ(places.size(), 2u);
  toWeekday(2, 20);
  clock.advance(3590);
  openHall();
  // Gives both seats to camp 1 in the stored week. The list is read, changed and written back as a
  // whole.
  change(kAnn, [&](PlayerData&) {
    Value& week = server->game().secret("seatWeek.hall");
    auto owners = readFields<std::vector<int>>(week["owners"]);
    for (const int place : places) owners.at(static_cast<std::size_t>(place)) = 1;
    week.set("owners", writeFields(owners));
  });
  const auto points = [this] { return openHall()["mapInfo"]["camps"]["Group_1"]["points"].number(); };
  const double before = points();
  // The bell rings within these thirty seconds, and the points must jump by at least 20,000.
  clock.advance(30);
  EXPECT_GE(points(), before + 20'000);
}

}  // namespace
}  // namespace qel
