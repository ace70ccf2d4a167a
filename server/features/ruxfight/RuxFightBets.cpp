// Bets on who wins Top Billing.
#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/ruxfight.h"
#include "server/core/Goods.h"
#include "server/features/ruxfight/RuxFightHost.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::ruxfight;
namespace codes = protocol::develop;

namespace {

// The server's secret {role id: how much stronger than Entrant::strength a player is in this mode, as a logarithm}.
constexpr const char* kAdvantages = "billingFlairs";

/// How many stakes a right bet brings. `chance` is how likely it is right, `losers` how likely those players win who
/// could lose on purpose for it. 0 when nobody may bet, because these players decide too much.
double oddOf(const Value& rules, double chance, double losers) {
  // How many stakes a bet may bring on average once these players have lost on purpose. More would be worth the prizes
  // of the first places, which they lose by that.
  constexpr double kMostAfterLosing = 1.35;
  // If these players win more often than this, a bet on a player who never wins would bring hardly more than one on the
  // favourite.
  constexpr double kMostLosers = 2.0 / 3;
  if (losers > kMostLosers) return 0;
  const double share = rules["share"].number();
  // The lowest chance that counts: a bet on a less likely player brings no more.
  const double likely = std::max(chance, share / rules["highest"].number());
  const double pays = std::max(share / likely, rules["lowest"].number());
  return floorFixed(std::min(pays, kMostAfterLosing * (1 - losers) / likely) * 10) / 10;
}

}  // namespace

double RuxFightHost::shownStrength(const Entrant& one) const {
  return one.strength * std::exp(std::as_const(_server).secret(kAdvantages)[one.rid].number());
}

/// Learns from each fight which players are better in this mode than their strength says. Players who watch know it, so
/// the odds have to know it, too.
void RuxFightHost::learnFrom(const RuxEvening& evening, const RuxBout& bout) {
  // The share of a surprise that is learned. It is small, so that luck evens out. A fight with three heroes a side
  // tells as much as three fights with one.
  const bool threes = evening.round > kFirstRounds;
  const double learned = threes ? 0.024 : 0.008;
  const double sharpness = threes ? RuxOdds::kThreeSharpness : RuxOdds::kOneSharpness;
  Value& advantages = _server.secret(kAdvantages);
  if (advantages.isNull()) advantages = Value::map();
  const std::string &winner = bout.winner(), &loser = bout.loser();
  const double chance =
      Neighbours::chance(shownStrength(*evening.find(winner)), shownStrength(*evening.find(loser)), sharpness);
  const double change = learned * (1 - chance);
  advantages.set(winner, advantages[winner].number() + change);
  advantages.set(loser, advantages[loser].number() - change);
}

void RuxFightHost::beginOdds(Odds& odds, const RuxEvening& evening) {
  // Measured on whole evenings: in the last rounds a real player sends only his best heroes, so the strongest player of
  // a list wins more often than his average says.
  constexpr double kBestHeroes = 1.02;
  const Value& advantages = std::as_const(_server).secret(kAdvantages);
  std::vector<double> strengths;
  odds.runningRids.clear();
  for (const Entrant& one : evening.entrants) {
    odds.runningRids.push_back(one.rid);
    if (Neighbours::isNeighbour(one.rid)) {
      strengths.push_back(shownStrength(one));
      continue;
    }
    // Real players may have lost on purpose, so what the server has learned about them makes them only stronger. They
    // may also have grown since joining the list, so their strength is read anew.
    const double advantage = std::max(advantages[one.rid].number(), 0.0);
    strengths.push_back(kBestHeroes * strengthOf(one.rid) * std::exp(advantage));
  }
  odds.running = std::make_unique<RuxOdds>(std::move(strengths), _server.world().random().bits());
  odds.begun = _server.world().get<TimeUtil>().now();
  odds.changed = false;
}

void RuxFightHost::takeOdds(Odds& odds) {
  const std::vector<double> chances = odds.running->chances();
  odds.chances.clear();
  for (std::size_t i = 0; i < chances.size(); ++i) odds.chances[odds.runningRids[i]] = chances[i];
  odds.running.reset();
}

std::vector<RuxFightOddPlayer> RuxFightHost::oddsOf(const PlayerData& player, const std::string& key) {
  constexpr std::int64_t kRest = 60;
  // How many stakes a bet on a real player may bring. More would reward saving up growth until bets are closed; with
  // less, everybody would seem to be a favourite.
  constexpr double kMostOnPlayers = 8;
  const RuxEvening& evening = *_evenings.find(key);
  Odds& odds = _odds[key];
  if (!odds.running &&
      (odds.chances.empty() || (odds.changed && _server.world().get<TimeUtil>().now() - odds.begun >= kRest)))
    beginOdds(odds, evening);
  if (odds.chances.empty()) {
    odds.running->play(RuxOdds::kEvenings);
    takeOdds(odds);
  }
  const Value& rules = _server.world().config().constant("RUX_GambleOdds");
  std::vector<std::pair<double, const Entrant*>> order;
  for (const Entrant& one : evening.entrants) {
    const auto chance = odds.chances.find(one.rid);
    if (one.listed || !Neighbours::isNeighbour(one.rid))
      order.emplace_back(chance == odds.chances.end() ? -1 : chance->second, &one);
  }
  std::ranges::stable_sort(order, [](const auto& one, const auto& other) { return one.first > other.first; });
  // The player could lose on purpose for the bet, and so could a friend. Among all other real players the likeliest
  // winner is taken for that friend.
  const auto losersFor = [&](const std::string& on) {
    double own = 0, others = 0;
    for (const auto& [chance, one] : order) {
      if (Neighbours::isNeighbour(one->rid) || one->rid == on) continue;
      double& most = one->rid == player.roleId() ? own : others;
      most = std::max(most, chance);
    }
    return own + others;
  };
  const auto bet =
      std::ranges::find_if(evening.bets, [&](const RuxEvening::Bet& one) { return one.who == player.roleId(); });
  std::vector<RuxFightOddPlayer> list;
  for (const auto& [chance, one] : order) {
    const Resident who = _server.get<Neighbours>().resident(one->rid);
    RuxFightOddPlayer row{.rid = one->rid, .nickName = who.name, .headId = who.head, .frameId = who.headFrame};
    row.rank = static_cast<int>(list.size()) + 1;
    row.level = who.level;
    row.isNew = chance < 0;
    if (!row.isNew) row.odd = oddOf(rules, chance, losersFor(one->rid));
    if (!Neighbours::isNeighbour(one->rid)) row.odd = std::min(row.odd, kMostOnPlayers);
    if (bet != evening.bets.end() && bet->on == one->rid) {
      row.bettingType = bet->type;
      row.odd = bet->odd;
    }
    list.push_back(std::move(row));
  }
  return list;
}

/// The key of the list on which the player has bet, else of the player's own list.
std::string RuxFightHost::betKey(const PlayerData& player) const {
  const std::int64_t day = today();
  for (int list = 1; const RuxEvening* evening = _evenings.find(keyOf(day, list)); ++list)
    for (const RuxEvening::Bet& bet : evening->bets)
      if (bet.who == player.roleId()) return keyOf(day, list);
  return keyOf(player, day);
}

Answer RuxFightHost::odds(PlayerData& player) {
  if (evening(player).empty()) return Answer::refuse(kNoContestYet);
  return Value::map({{"odds", writeFields(oddsOf(player, betKey(player)))}});
}

Answer RuxFightHost::bet(PlayerData& player, const std::string& rid, int type, double shown) {
  if (evening(player).empty()) return Answer::refuse(kNoContestYet);
  const std::string key = betKey(player);
  const RuxEvening& evening = *_evenings.find(key);
  const std::int64_t second = secondOf(evening);
  // After the first round bets stay closed, even if the clock goes back.
  if (evening.fought > 0 || second < _plan.betsBegin || second >= _plan.betsEnd) return Answer::refuse(kBetsClosed);
  const std::vector<RuxFightOddPlayer> list = oddsOf(player, key);
  if (std::ranges::any_of(list, [](const RuxFightOddPlayer& one) { return one.bettingType >= 0; }))
    return Answer::refuse(kHasBet);
  const auto on = std::ranges::find_if(list, [&](const RuxFightOddPlayer& one) { return one.rid == rid; });
  if (on == list.end() || type < 0 || type > 1) return Answer::refuse(codes::kBadRequest);
  // The odds have fallen since the client has read them.
  if (on->odd < shown) return Answer::refuse(kOddsFell);
  if (on->odd <= 0) return Answer::refuse(codes::kBadRequest);
  const Value& cost = stakeOfBet(_server.world(), type);
  if (const int code = spend(player, Amounts{{cost["item"].text(), cost["Cost"].integer()}}))
    return Answer::refuse(code);
  _evenings.edit(key).bets.push_back({player.roleId(), rid, type, on->odd});
  return Value::map({{"odds", writeFields(oddsOf(player, key))}});
}

}  // namespace qel
