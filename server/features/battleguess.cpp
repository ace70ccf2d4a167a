// Guessing: an activity about other people's fights.
#include "protocol/battleguess.h"

#include <algorithm>
#include <string>
#include <vector>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/activity.h"
#include "protocol/arena.h"
#include "protocol/develop.h"
#include "qel/gameplay/battleguess/model/BattleGuessActivity.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/features/activity/Activities.h"
#include "server/features/battleguess/GuessBoard.h"

namespace qel {
namespace {

using namespace protocol::battleguess;
namespace codes = protocol::develop;

const std::string kGuessCoins(CurrencyIdKind::kBattleGuess);

/// The second of the day at which the fights begin.
int fightsBegin(const ActivityRow& row) { return TimeUtil::getSecByString(row.activityConfig["close"].view()); }

// Keeps what a player has of the event under `path` in the player's own data: copies of the
// fights, the bets, and the counts of right guesses and coin purchases. The fights themselves,
// with their stakes and winners, are shared by all players and stand in the GuessBoard.
class Guessing {
 public:
  explicit Guessing(Server& server) : _server(server), _board(server.get<GuessBoard>()) {}

  void begin(PlayerData& player, const std::string& path) {
    for (const char* map : {"fights", "bets"}) player.set(path + map, Value::map());
    player.set(path + "right", 0);
  }

  void newDay(PlayerData& player, const std::string& path, const ActivityRow& row) {
    player.set(path + "dbCoinTimes", 0);
    give(player, Amounts{{kGuessCoins, constant("Bet_DailyCoins").integer()}});
    refresh(player, path, row);
  }

  void refresh(PlayerData& player, const std::string& path, const ActivityRow& row) {
    const auto& time = _server.world().get<TimeUtil>();
    // The day's number times the seconds of a day, less the zone difference, is the local midnight
    // in server seconds. With days of 86,400 seconds, day 20,000 and a difference of 3,600 give
    // 1,727,996,400. The board wants milliseconds, hence the factor of 1000 below.
    const std::int64_t now = time.now(), midnight = time.today() * TimeUtil::kDaySeconds - time.getRemoteZoneDiff();
    _board.addTodaysFights(row.activityConfig["scenes"], (midnight + fightsBegin(row)) * 1000);
    // Follows the drawing, so that a day first seen after the fights' hour has its fights drawn
    // and decided at once. The copies and the payment come later, because both need the winners.
    _board.fightDue();
    // Copies the earlier fights again too, not just new ones, as support and winners change after
    // the drawing. openTs is in milliseconds.
    for (const BattleGuessRecord& fight : _board.fights(player.at(path + "timeStamp.openTs").integer() / 1000, now))
      player.set(path + "fights." + fight.betNumId, writeFields(fight));
    pay(player, path, row);
  }

  Answer act(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
    switch (param["doActivityType"].integer()) {
      case kBet:
        return bet(player, path, row, param);
      case kBuy:
        return buy(player, path, row);
      case kWatch: {
        // An unknown id, a fight still to come and one whose replay has been dropped all give null
        // here, and so the same refusal.
        const Value report = _board.watch(param["betNumId"].text());
        return report.isNull() ? Answer::refuse(protocol::arena::kFightForgotten) : Value::map({{"report", report}});
      }
      default:
        return Answer::refuse(codes::kBadRequest);
    }
  }

  /// Pays for the last bets, and turns the coins that are left into gold, because they are for this event alone.
  void end(PlayerData& player, const std::string& path, const ActivityRow& row) {
    // Wins must be in the bag before the coins are counted, or they would stay behind as coins.
    _board.fightDue();
    pay(player, path, row);
    const std::int64_t left = player.world().get<Bag>().count(kGuessCoins);
    // The gold is sent only if the coins were really taken: spend gives 0 on success. With 250
    // coins left and a rate of 10, the mail holds 2,500 gold.
    if (left <= 0 || spend(player, {{kGuessCoins, left}}) != 0) return;
    sendMail(player, "Mail_Bet_Left", Value::map({{"num", left}}),
             Value::list({rewardEntry(CurrencyIdKind::kGold, left * constant("Bet_CoinGold").integer())}));
  }

 private:
  const Value& constant(std::string_view name) const { return _server.world().config().constant(name); }

  Answer bet(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
    const std::string id = param["betNumId"].text(), rid = param["rid"].text();
    const auto coins = countOf(param["coins"]);
    const auto& stakes = constant("Bet_Stakes").items();
    const BattleGuessRecord* fight = _board.find(id);
    if (!fight || !fight->sideOf(rid) ||
        std::ranges::none_of(stakes, [&](const Value& stake) { return stake.integer() == coins; }))
      return Answer::refuse(codes::kBadRequest);
    // A fight may be decided before its time, when the clock was ahead and has shown who wins.
    if (fight->recordTime <= _server.world().serverMillis() || !fight->winRid.empty())
      return Answer::refuse(kBetsClosed);
    if (fight->sideOf(player.roleId()) && rid != player.roleId()) return Answer::refuse(kAgainstYourself);
    const std::string at = path + "bets." + id;
    if (!player.at(at).isNull()) return Answer::refuse(kGuessedAlready);
    // The last step that can refuse. The bet and the stake are written after it, so a refused bet
    // leaves no trace on the board.
    if (const int code = spend(player, {{kGuessCoins, coins}})) return Answer::refuse(code);
    // The empty winRid marks the bet as not yet paid; pay fills it in.
    player.set(at, writeFields(BattleGuessBet{.betRid = rid, .winRid = {}, .coins = coins}));
    _board.addStake(id, rid, coins);
    refresh(player, path, row);
    return {};
  }

  Answer buy(PlayerData& player, const std::string& path, const ActivityRow& row) {
    const auto& activity = modelOf<BattleGuessActivity>(player, row);
    const BattleGuessActivity::Offer offer = activity.offer();
    if (offer.soldOut() || !activity.canStillGuess()) return Answer::refuse(codes::kNoTimesLeft);
    player.set(path + "dbCoinTimes", offer.used + 1);
    return trade(player, {{std::string(CurrencyIdKind::kDiamond), offer.price}}, Amounts{{kGuessCoins, offer.coins}});
  }

  /// Pays for the bets that were decided since the player was last here.
  void pay(PlayerData& player, const std::string& path, const ActivityRow& row) {
    // Copied first, because the loop below writes into the same map that members() goes through.
    std::vector<std::pair<std::string, BattleGuessBet>> bets;
    for (const auto& [id, bet] : player.at(path + "bets").members())
      bets.emplace_back(id, readFields<BattleGuessBet>(bet));
    for (const auto& [id, bet] : bets) {
      const BattleGuessRecord* fight = _board.find(id);
      if (!bet.winRid.empty() || !fight || fight->winRid.empty()) continue;
      // Marks the bet as settled, right or wrong, so that the next refresh passes over it.
      player.set(path + "bets." + id + ".winRid", fight->winRid);
      const bool right = bet.betRid == fight->winRid;
      if (right) {
        // The odds include the stake, which isn't given back apart: 50 coins at 1.85 make 92.5, so
        // 92 are paid. The side is looked up by role, as the two may have changed places before
        // the fight.
        const auto won = static_cast<std::int64_t>(floorFixed(bet.coins * fight->sideOf(bet.betRid)->odds));
        give(player, Amounts{{kGuessCoins, won}});
        player.add(path + "right", 1);
      }
      // Rows with 0 times are for wrong guesses. The count rises bet by bet, so several wins paid
      // in one go still meet each row: going from 2 to 4 passes the row for 3.
      const auto times = right ? player.at(path + "right").integer() : 0;
      for (const Value& reward : row.activityConfig["rewards"].items()) {
        if (reward["times"].integer() != times) continue;
        if (right) sendMail(player, "Mail_Bet", Value::map({{"num", times}}), reward["reward"].view());
        if (!right) give(player, reward["reward"].view());
      }
    }
  }

  Server& _server;
  GuessBoard& _board;
};

}  // namespace

namespace features {

void battleguess(Server& server) {
  auto& guessing = server.get<Guessing>();
  const auto with = [&guessing](auto work) {
    return [&guessing, work](PlayerData& player, const std::string& path, const ActivityRow& row) {
      (guessing.*work)(player, path, row);
    };
  };
  auto& activities = server.get<Activities>();
  activities.add("Bet_Config",
                 {.begin = [&guessing](PlayerData& player, const std::string& path,
                                       const ActivityRow&) { guessing.begin(player, path); },
                  .newDay = with(&Guessing::newDay),
                  .refresh = with(&Guessing::refresh),
                  .act = [&guessing](PlayerData& player, const std::string& path, const ActivityRow& row,
                                     const Value& param) { return guessing.act(player, path, row, param); },
                  .lists = {"fights"},
                  .end = with(&Guessing::end)});
  const auto& row = server.world().config().row<ActivityRow>(BattleGuessActivity::kId);
  // Decides the fights each day at their hour, and then refreshes the players so that they are
  // paid. The hour is read once, when the feature is set up.
  every(server, "battleguess.curtain", TimeUtil::kDaySeconds, fightsBegin(row) - TimeUtil::kResetSeconds,
        [&](std::int64_t) {
          server.get<GuessBoard>().fightDue();
          server.forEverybody([&](PlayerData& player) { activities.refresh(player, BattleGuessActivity::kId, ""); });
        });
}

}  // namespace features
}  // namespace qel
