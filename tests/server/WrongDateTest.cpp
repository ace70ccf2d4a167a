// A device's date is sometimes wrong. All that this has caused must end when the date is right again.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "TestServer.h"
#include "common/Log.h"
#include "legs/TimeUtil.h"
#include "protocol/activity.h"
#include "protocol/arena.h"
#include "protocol/campwar.h"
#include "protocol/crossarena.h"
#include "protocol/develop.h"
#include "protocol/ladder.h"
#include "protocol/mailbox.h"
#include "protocol/monthsign.h"
#include "protocol/recharge.h"
#include "protocol/shop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/monthsign/model/MonthSign.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/neighbours/Neighbours.h"
#include "support/Calendar.h"
#include "support/HonestRequests.h"
#include "support/NotEmpty.h"

namespace qel {
namespace {

namespace develop = protocol::develop;

class WrongDate : public TestServer {
 protected:
  /// Sends every request of all features. Returns the result codes by request.
  std::map<std::string, std::int64_t> askEverything() {
    ask(kRequestPlayerInfo);
    server->poll();
    std::map<std::string, std::int64_t> answers;
    for (const HonestRequests* feature : HonestRequests::all()) {
      change(kAnn, [&](PlayerData& data) {
        data.set("player.level", 80);
        for (const char* currency : {"IR_Diamond", "IR_Gold"})
          data.set(std::string("player.bag.") + currency + ".count", 50'000'000);
        data.set("player.bag.IR_Power.count", 300);
        if (feature->needs.player) feature->needs.player(data);
        if (feature->needs.server) feature->needs.server(server->game());
      });
      for (const HonestRequest& request : feature->requests) {
        clock.advance(1);
        answers[std::to_string(request.opcode) + " " + request.params] = code(request.opcode, request.params);
      }
    }
    return answers;
  }
  /// The result codes on a Tuesday in four weeks, for a player who came so many days before it for the first time.
  std::map<std::string, std::int64_t> answersAfter(double days) {
    start();
    winCampaign(kBob);
    winCampaign();
    clock.advance((29 - days) * 86400);
    askEverything();
    clock.advance(days * 86400);
    return askEverything();
  }
};

TEST_F(WrongDate, RequestsWorkAgainOnTheRightDate) {
  Log::setSink([](auto, auto, auto) {});
  const ManualClock begun = clock;
  const auto rightDate = answersAfter(29);
  clock = begun;
  for (const auto& [request, answer] : notEmpty(answersAfter(-29))) {
    // These requests may fail for other reasons, such as who the rivals are, where an army stands, or what a shop
    // offers.
    constexpr int kByChance[] = {protocol::arena::kArenaRevenge,  protocol::arena::kGetAllOnekeyStronger,
                                 protocol::campwar::kTeamGoMarch, protocol::campwar::kQueryTakeAwayTeam,
                                 protocol::campwar::kHpCure,      protocol::shop::kShopBuy,
                                 protocol::crossarena::kBoost};
    if (rightDate.at(request) == 0 && std::ranges::find(kByChance, std::stoi(request)) == std::end(kByChance))
      EXPECT_EQ(answer, 0) << request.substr(0, 200);
  }
  Log::setSink({});
}

/// Seasons and weeks go on as before, in whatever direction and however far the date was wrong.
class WrongDateOfContests : public WrongDate {
 protected:
  static constexpr int kTechItems = 20'000;
  /// Ann takes part in all contests. It is Tuesday, when none of them pauses.
  WrongDateOfContests() {
    clock.advance(86400);
    ask(kRequestPlayerInfo);
    winCampaign();
    change(kAnn, [](PlayerData& ann) { ann.set("player.level", 60); });
    EXPECT_EQ(code(protocol::arena::kEnterGroup, R"({"groupId": "Group_1"})"), 0);
    // After two weeks the Arena pauses on the next day, and it paused a week ago. The test below shows both dates.
    for (int week = 0; week < 2; ++week) visit(), clock.advance(7 * 86400);
    visit();
    grant("IR_PlayerTech", kTechItems);
    for (const char* box : {"GBMap6_6_Base_1", "GBMap6_6_Base_2"})
      EXPECT_EQ(code(protocol::campwar::kBaseTechUnlock, Value::map({{"id", box}})), 0);
    EXPECT_EQ(code(protocol::campwar::kPlayerTechLevelUp, R"({"id": "GBT_P_Elbows"})"), 0);
  }
  /// The state of all contests as Ann finds it.
  std::map<std::string, std::int64_t> visit() {
    server->poll();
    ask(kRequestPlayerInfo);
    const Value hall = ask(protocol::campwar::kQueryMapInfo.opcode)["data"];
    const Value &season = hall["season"], &own = hall["gbPlayer"];
    ask(protocol::ladder::kSeason.opcode);
    return {{"rivals in the Arena", rivals(protocol::arena::kArenaData.opcode, "{}")},
            {"rivals in the Camp Arena", rivals(protocol::arena::kArenaData.opcode, R"({"arenaType": "groupArena"})")},
            {"rivals on the World Stage", rivals(protocol::crossarena::kCrossArenaData.opcode, "{}")},
            {"season on the Ladder", player().at("player.rtpkInfo.season").integer()},
            {"season of the Seat War", season["number"].integer()},
            {"its week", season["week"].integer()},
            {"whether it pauses", season["dark"].present()},
            {"level of the box", own["base"].integer()},
            {"level of an own tech", own["techs"]["GBT_P_Elbows"].integer()},
            // These two grow by themselves, so only their lower part is compared.
            {"levels of the camp's techs, up to three", std::min<std::int64_t>(levels(hall["techs"]), 3)},
            {"tech items, up to what was left", std::min<std::int64_t>(held("IR_PlayerTech"), kTechItems - 1000)}};
  }
  std::int64_t rivals(int opcode, const char* params) {
    return static_cast<std::int64_t>(ask(opcode, params)["data"]["rivals"].size());
  }
  static std::int64_t levels(const Value& techs) {
    std::int64_t levels = 0;
    for (const auto& [id, tech] : techs.members()) levels += tech["level"].integer();
    return levels;
  }
  /// Crystals in the bag and in letters.
  std::int64_t crystals() {
    std::int64_t crystals = held("IR_CrystalStone");
    const Value mails = ask(protocol::mailbox::kAllMails.opcode)["data"]["mails"];
    for (const Value& mail : mails.items())
      for (const Value& one : mail["rewards"].items())
        if (one["code"].view() == "IR_CrystalStone") crystals += one["amount"].integer();
    return crystals;
  }
};

TEST_F(WrongDateOfContests, SeasonsAndRivalsStayAsTheyWere) {
  const auto before = visit();
  // Whether somebody visits while the date is wrong. It changes each time.
  bool looks = false;
  // The date is wrong by minutes, to the Arena's pause, to another weekday, to another week, to a time before the
  // server began, and to another year.
  for (const double days : {0.003, 1., -1., 3., -7., 7., -30., 365., 30., 365.}) {
    shiftDate(clock, days * 86400);
    looks ? void(visit()) : server->poll();
    shiftDate(clock, -days * 86400);
    for (const auto& [what, count] : visit())
      EXPECT_EQ(count, before.at(what)) << what << " after " << days << " days" << (looks ? ", looked at" : "");
    looks = !looks;
  }
  const Value& rules = testConfig().constant("GB_SeasonChange");
  EXPECT_LE(crystals(), 1.5 * kTechItems / rules["Rate"].number())
      << "the tech items that came back were turned into crystals once";
}

/// A day that was already lived on a wrong date brings nothing when it really comes. All other days bring what they
/// always do.
TEST_F(WrongDate, ADayThatAWrongDateHasShownBringsNothingWhenItComes) {
  constexpr double kMinutes = 0.003, kBeforeFive = 4.95;
  constexpr int kEvenings = 10;
  const struct {
    double days, hour;
  } kCases[] = {{0, 20}, {1, 20}, {3, 20}, {7, 20}, {365, 20}, {-5, 20}, {-365, 20}, {kMinutes, kBeforeFive}};
  const ManualClock monday = clock;
  for (const auto& [days, hour] : kCases) {
    // A wrong date after the last of these evenings brings one more day.
    const int brought = days > kEvenings ? kEvenings + 1 : kEvenings;
    clock = monday;
    start();
    int begun = 0, reset = 0;
    server->game().onNewDay([&](PlayerData&) { ++begun; });
    resetBy(server->game(), "Arena_ChallengeTimes", [&](PlayerData&) { ++reset; });
    const auto visit = [&] { server->poll(), ask(kRequestPlayerInfo); };
    visit();
    begun = reset = 0;
    // Go on to Wednesday.
    clock.advance((48 + hour - 20) * 3600);
    shiftDate(clock, days * 86400);
    visit();
    shiftDate(clock, -days * 86400);
    visit();
    clock.advance((20 - hour) * 3600);
    for (int evening = 0; evening < kEvenings; ++evening) visit(), clock.advance(86400);
    EXPECT_EQ(begun, brought) << days << " days at " << hour;
    EXPECT_EQ(reset, brought) << days << " days at " << hour;
  }
}

/// When the date jumps between today and tomorrow, that makes only two days.
TEST_F(WrongDate, DailyRewardsComeOnceForEachDate) {
  ask(kRequestPlayerInfo);
  winCampaign();
  change(kAnn, [](PlayerData& ann) {
    ann.set("player.level", 30);
    const Value later = ann.world().serverMillis() + 20 * 86'400'000LL;
    ann.set("player.mallInfo.monthCards.MC_Welfare",
            Value::map({{"endTimes", later}, {"lastRewardTimes", 0}, {"lastDuration", 30}}));
    ann.set("player.privilegeInfo.member", Value::map({{"endTime", later}, {"rewardTime", 0}}));
  });
  const auto inActivity = [](const char* id, Value param) {
    param.set("doActivityType", 101);
    return Value::map({{"activityId", id}, {"param", std::move(param)}});
  };
  const std::string chapter = world().get<Stages>().getStage(StageType::kElite)->getMapByIndex(1)->getId();
  const struct {
    const char* what;
    int opcode;
    Value params;
  } kDaily[] = {
      {"window", protocol::monthsign::kGetDailyReward, Value::map()},
      {"supper", protocol::activity::kDoActivity, inActivity("Act_Meals", Value::map({{"index", 2}}))},
      {"share of a month card", protocol::recharge::kMonthCardReward, Value::map({{"id", "MC_Welfare"}})},
      {"gift of a member", protocol::recharge::kPrivilegeReward, Value::map({{"type", "member"}})},
      {"diamonds of a chapter", protocol::stage::kGetMapDiamond, Value::map({{"mapId", chapter}})},
  };
  std::map<std::string, int> times;
  for (int visit = 0; visit < 8; ++visit) {
    ask(kRequestPlayerInfo);
    change(kAnn, [](PlayerData& ann) { ann.set("player.bag.IR_Power", Value::map({{"count", 100}, {"time", 0}})); });
    for (const auto& [what, opcode, params] : kDaily) times[what] += code(opcode, params) == 0;
    for (int evening = 1; evening <= 8; ++evening)
      times["present of the eight evenings"] +=
          code(protocol::activity::kDoActivity, inActivity("EightDaysCheckIn", Value::map({{"targetDay", evening}}))) ==
          0;
    shiftDate(clock, visit % 2 ? -86400 : 86400);
    server->poll();
  }
  EXPECT_EQ(times.size(), std::size(kDaily) + 1);
  for (const auto& [what, count] : times) EXPECT_EQ(count, 2) << what;
}

TEST_F(WrongDate, StaminaRecoversOnceForEachHour) {
  ask(kRequestPlayerInfo);
  const auto spendAll = [&] {
    const std::int64_t stamina = held(CurrencyIdKind::kPower);
    change(kAnn, [&](PlayerData& ann) { EXPECT_EQ(spend(ann, {{std::string(CurrencyIdKind::kPower), stamina}}), 0); });
    return stamina;
  };
  spendAll();
  std::int64_t recovered = 0;
  for (int visit = 0; visit < 8; ++visit) {
    shiftDate(clock, visit % 2 ? -86400 : 86400);
    server->poll();
    ask(kRequestPlayerInfo);
    recovered += spendAll();
  }
  const std::int64_t full = world().get<Bag>().recoveryLimit(CurrencyIdKind::kPower);
  EXPECT_EQ(recovered, full) << "one night's";
  clock.advance(2 * 86400);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(spendAll(), full) << "and then time goes on";
}

/// Rewards that wait for a time don't wait for the wrong date. But jumping back and forth brings no free recruits twice
/// either.
TEST_F(WrongDate, NothingWaitsForAWrongDateToCome) {
  ask(kRequestPlayerInfo);
  winCampaign();
  change(kAnn, [](PlayerData& ann) {
    ann.set("player.level", 60);
    give(ann, Amounts{{"IR_Stone", 1'000'000}, {"IR_Gold", 100'000'000}});
  });
  const auto isFree = [&] { return code(develop::kFreeRecruit, R"({"poolId": "HeroDiamondOnce"})") == 0; };
  const auto readsBook = [&] { return code(develop::kUpSectCatalog, R"({"sectId": "Sect_2"})"); };
  int free = 0;
  for (int visit = 0; visit < 8; ++visit) {
    free += isFree();
    if (visit % 2) EXPECT_EQ(readsBook(), 0);
    shiftDate(clock, (visit % 2 ? -31 : 31) * 86400);
    ask(kRequestPlayerInfo);
  }
  EXPECT_EQ(free, 2) << "one for each date";
  EXPECT_EQ(readsBook(), 0);
  EXPECT_FALSE(isFree());
  clock.advance(3 * 86400);
  ask(kRequestPlayerInfo);
  EXPECT_TRUE(isFree());
}

/// The date shows another month or year for a minute.
TEST_F(WrongDate, SignInWindowsStayOpen) {
  ask(kRequestPlayerInfo);
  winCampaign();
  change(kAnn, [](PlayerData& ann) { ann.set("player.level", 20); });
  // Go on to August.
  clock.advance(5 * 86400);
  for (int evening = 1; evening <= 4; ++evening) {
    clock.advance(86400);
    ask(kRequestPlayerInfo);
    EXPECT_EQ(code(protocol::monthsign::kGetDailyReward, "{}"), 0);
    for (const double days : {35, 365, -35}) {
      shiftDate(clock, days * 86400);
      server->poll();
      ask(kRequestPlayerInfo);
      if (evening % 2 == 0) ask(protocol::monthsign::kGetDailyReward);
      shiftDate(clock, -days * 86400);
      server->poll();
      ask(kRequestPlayerInfo);
      EXPECT_EQ(MonthSign(world()).getMonthSignInSum(), evening) << "after " << days << " days";
      EXPECT_NE(code(protocol::monthsign::kGetDailyReward, "{}"), 0) << "it is still the same evening";
    }
  }
}

/// Data of earlier versions doesn't say to which month the windows belong. The first start after an update may show
/// another month.
TEST_F(WrongDate, SignInWindowsOfAnEarlierVersionStayOpen) {
  ask(kRequestPlayerInfo);
  change(kAnn, [](PlayerData& ann) {
    const auto& time = ann.world().get<TimeUtil>();
    const Value windows = Value::map({{"1", 2}, {"2", 2}, {"3", 2}});
    ann.set("player.checkin", Value::map({{"signed", time.today()}, {"records", windows}}));
  });
  for (const double days : {35, -35}) {
    shiftDate(clock, days * 86400);
    server->poll();
    ask(kRequestPlayerInfo);
    EXPECT_EQ(MonthSign(world()).getMonthSignInSum(), days > 0 ? 0 : 3);
  }
}

/// Each evening the date also shows the sixth for a minute.
TEST_F(WrongDate, EachDateOpensOneSignInWindow) {
  ask(kRequestPlayerInfo);
  winCampaign();
  change(kAnn, [](PlayerData& ann) { ann.set("player.level", 20); });
  clock.advance(6 * 86400);
  constexpr int kSixth = 5;
  for (int evening = 0; evening < 8; ++evening) {
    int opened = 0;
    for (const double days : {0, kSixth - evening, evening - kSixth}) {
      shiftDate(clock, days * 86400);
      server->poll();
      ask(kRequestPlayerInfo);
      opened += code(protocol::monthsign::kGetDailyReward, "{}") == 0;
    }
    EXPECT_EQ(opened, evening == 0 ? 2 : evening == kSixth ? 0 : 1) << evening;
    clock.advance(86400);
  }
}

TEST_F(WrongDate, AWrongDateDoesNotAgeTheNeighbours) {
  for (const double days : {-9000, -40, 400}) {
    start();
    ask(kRequestPlayerInfo);
    clock.advance(5 * 86400);
    const auto& town = server->game().get<Neighbours>();
    shiftDate(clock, days * 86400);
    for (int i = 0; i < 8; ++i) clock.advance(3 * 3600), server->poll(), ask(kRequestPlayerInfo);
    shiftDate(clock, -days * 86400);
    server->poll();
    ask(kRequestPlayerInfo);
    EXPECT_NEAR(town.age(), 6, 0.01) << days;
  }
}

/// A tablet whose battery was empty starts with a date of long ago.
TEST_F(WrongDate, LettersSentOnAWrongDateAreKept) {
  ask(kRequestPlayerInfo);
  const auto letters = [&] { return ask(protocol::mailbox::kAllMails.opcode)["data"]["mails"].size(); };
  const std::size_t before = letters();
  shiftDate(clock, -9000 * 86400);
  ask(kRequestPlayerInfo);
  change(kAnn, [](PlayerData& ann) { sendMail(ann, "Mail_Arena", {}, Value::list({rewardEntry("IR_Gold", 700)})); });
  shiftDate(clock, 9000 * 86400);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(letters(), before + 1);
  clock.advance(29 * 86400);
  ask(kRequestPlayerInfo);
  const std::int64_t gold = held(CurrencyIdKind::kGold);
  EXPECT_EQ(code(protocol::mailbox::kMailRewards, R"({"mailId": 2})"), 0) << "it stays as long as any";
  EXPECT_EQ(held(CurrencyIdKind::kGold), gold + 700);
}

/// A player who earns rewards in every week of the calendar and claims none of them.
TEST_F(WrongDate, LettersOfActivitiesComeOnce) {
  constexpr int kCalendar = 8;
  // Letters of activities, by their ids.
  std::map<std::int64_t, Value> letters;
  const auto visitAfter = [&](double days) {
    clock.advance(days * 86400);
    server->poll();
    ask(kRequestPlayerInfo);
    const Value mails = ask(protocol::mailbox::kAllMails.opcode)["data"]["mails"];
    for (const Value& mail : mails.items())
      if (mail["customData"].has("activityId")) letters.emplace(mail["id"].integer(), mail);
  };
  // Amounts by activity and item.
  using Goods = std::map<std::string, std::int64_t>;
  const auto eightWeeks = [&](bool isWrongOften) {
    start();
    winCampaign();
    change(kAnn, [](PlayerData& ann) { ann.set("player.level", 80); });
    letters.clear();
    visitAfter(3 * 7);
    for (int week = 0; week < kCalendar; ++week) {
      change(kAnn, [](PlayerData& ann) {
        for (const std::string_view currency :
             {CurrencyIdKind::kPower, CurrencyIdKind::kDiamond, CurrencyIdKind::kGold})
          ann.did({DeedKind::kSpend, 2000, {currency}});
        for (const std::string_view deed : {DeedKind::kPay, DeedKind::kDraw, DeedKind::kWinStage, DeedKind::kBuy})
          ann.did({deed, 100});
        for (const std::string_view friends : {"2_1", "3_1", "4_1"}) ann.did({DeedKind::kDuel, 1, {friends}});
      });
      if (isWrongOften) visitAfter(kCalendar * 7), visitAfter(-kCalendar * 7);
      visitAfter(7);
    }
    Goods goods;
    for (const auto& [id, mail] : letters)
      for (const Value& one : mail["rewards"].items())
        goods[mail["customData"]["activityId"].text() + " " + one["code"].text()] += one["amount"].integer();
    return goods;
  };
  const ManualClock begun = clock;
  const Goods right = eightWeeks(false);
  EXPECT_GT(right.size(), 30u);
  clock = begun;
  Goods wrong = eightWeeks(true);
  // Some tasks are drawn at random, so the amounts may differ a little.
  for (const auto& [thing, amount] : right) {
    EXPECT_LT(static_cast<double>(wrong[thing]), 1.5 * static_cast<double>(amount)) << thing;
    EXPECT_GT(1.5 * static_cast<double>(wrong[thing]), static_cast<double>(amount)) << thing;
  }
  EXPECT_EQ(wrong.size(), right.size());
}

}  // namespace
}  // namespace qel
