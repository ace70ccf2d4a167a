/*
 * Draws each day's fights, gathers the stakes on them, has them fought when their time comes and
 * replays them afterwards. A day is drawn once and stored under its number, which is also the
 * front part of each fight's id, so an id alone leads back to its day. An empty winRid means that
 * a fight is undecided; fightDue fills it in, together with the recorded fight that watch needs.
 * Contests must have been added as modes before their fights are drawn or fought.
 */
#include "server/features/battleguess/GuessBoard.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Number.h"
#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "server/features/arena/ArenaReports.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

// Cuts off and never rounds up: 1.879 becomes 1.87.
double floorToHundredths(double value) { return floorFixed(value * 100) / 100; }

}  // namespace

GuessBoard::Mode::Candidates GuessBoard::bestNeighbours(
    Contest& contest, std::size_t most, const std::function<double(const std::string& roleId)>& combat) const {
  Mode::Candidates best;
  for (const std::string& rid : contest.places(1, contest.size()))
    if (best.fighters.size() < most && Neighbours::isNeighbour(rid)) best.fighters.push_back({rid, combat(rid)});
  // Measured on real fights by season and theme. Where substitutes or single heroes fight, strength decides less.
  const Value& measured = _server.world().config().constant("Bet_Odds")["sharpness"];
  best.sharpness = measured[contest.rules().battle["Id"].view()].number(best.sharpness);
  return best;
}

void GuessBoard::addTodaysFights(const Value& scenes, std::int64_t time) {
  const std::string today = std::to_string(_server.world().get<TimeUtil>().dayNumber(time / 1000));
  // Each refresh of a player comes here, so an existing day is left as it is, and all players bet
  // on the same fights.
  if (_days.find(today)) return;
  // Results stay, for players who come back late and have yet to be paid. Fights can be watched for so many days only.
  constexpr std::int64_t kShown = 7;
  for (const std::string& id : _days.ids()) {
    const std::vector<Fight>& old = _days.find(id)->fights;
    // On day 100, day 92 loses its replays (92 + 7 < 100) and day 93 keeps them. Days with nothing
    // to drop are not opened for editing.
    if (std::stoll(id) + kShown < std::stoll(today) &&
        std::ranges::any_of(old, [](const Fight& fight) { return fight.fought.has_value(); }))
      for (Fight& fight : _days.edit(id).fights) fight.fought.reset();
  }

  DayOfFights list;
  for (const Value& scene : scenes.items()) {
    std::optional<Fight> fight = draw(scene.text(), list);
    // Falls back on the first scene; if that has no pair left either, the day gets one fight
    // fewer.
    if (!fight) fight = draw(scenes.at(0).text(), list);
    if (!fight) continue;
    // Numbers the fights that were really drawn, without gaps: 20000_1, 20000_2. fightOf and
    // addStake cut the day off at the underscore.
    fight->record.betNumId = today + "_" + std::to_string(list.fights.size() + 1);
    fight->record.recordTime = time;
    list.fights.push_back(std::move(*fight));
  }
  _days.edit(today) = std::move(list);
}

/// Draws a fight between two players who are in no other fight of the day, and so equal that nobody can be sure of the
/// winner. Nothing when the mode has no such players.
std::optional<GuessBoard::Fight> GuessBoard::draw(const std::string& sceneType, const DayOfFights& list) const {
  const auto mode = _modes.find(sceneType);
  if (mode == _modes.end()) return std::nullopt;
  Mode::Candidates candidates = mode->second.candidates();
  std::erase_if(candidates.fighters, [&](const Fighter& one) {
    return std::ranges::any_of(list.fights,
                               [&](const Fight& fight) { return fight.record.sideOf(one.roleId) != nullptr; });
  });
  const Value& rules = _server.world().config().constant("Bet_Odds");
  const double closest = rules["closest"].number(), share = rules["share"].number();
  // Points into candidates.fighters, which must not change from here on.
  std::vector<std::pair<const Fighter*, const Fighter*>> pairs;
  const auto chanceOf = [&](const auto& pair) {
    return Neighbours::chance(pair.first->combat, pair.second->combat, candidates.sharpness);
  };
  // Takes the fighters in both orders, so that the lot also decides who is the attacker. A
  // `closest` of 0.4 admits chances from 0.4 to 0.6.
  for (const Fighter& one : candidates.fighters)
    for (const Fighter& other : candidates.fighters)
      if (const double chance = chanceOf(std::pair(&one, &other));
          one.roleId != other.roleId && chance >= closest && chance <= 1 - closest)
        pairs.emplace_back(&one, &other);
  if (pairs.empty()) return std::nullopt;
  const auto& pair = oneOf(_server.world().random(), pairs);
  const double chance = chanceOf(pair);
  // Dividing by the chance makes both sides pay back about the same share on average. With a share
  // of 0.9 and a chance of 0.56, the odds are 0.9 / 0.56 = 1.60 and 0.9 / 0.44 = 2.04.
  const auto side = [&](const Fighter& fighter, double wins) {
    const Resident who = _server.get<Neighbours>().resident(fighter.roleId);
    return BattleGuessPlayer{.rid = fighter.roleId,
                             .nickname = who.name,
                             .headImg = who.head,
                             .headFrame = who.headFrame,
                             .odds = floorToHundredths(share / wins)};
  };
  Fight fight;
  fight.record.sceneType = sceneType;
  fight.record.themeId = candidates.theme;
  fight.record.attBattlePlayer = side(*pair.first, chance);
  fight.record.defBattlePlayer = side(*pair.second, 1 - chance);
  // Comes after both sides are set, as it writes their support rates.
  addNeighboursStakes(fight, chance);
  return fight;
}

/// Adds the stakes of a hundred neighbours, before any player comes. Most of them bet on the stronger side.
void GuessBoard::addNeighboursStakes(Fight& fight, double chance) const {
  constexpr int kNeighbours = 100;
  // Squaring widens the lead: a chance of 0.6 gives 0.36 / (0.36 + 0.16), so about 69 of 100 bet
  // on the attacker, while 0.5 stays even.
  const double leaning = chance * chance / (chance * chance + (1 - chance) * (1 - chance));
  const Value& stakes = _server.world().config().constant("Bet_Stakes");
  GeneralRandom& random = _server.world().random();
  for (int i = 0; i < kNeighbours; ++i) {
    const bool attacker = random.rand() < leaning;
    const int stake = random.random(1, static_cast<int>(stakes.size()));
    (attacker ? fight.attackerCoins : fight.defenderCoins) += stakes.at(static_cast<std::size_t>(stake - 1)).integer();
  }
  fight.updateSupport();
}

void GuessBoard::Fight::updateSupport() {
  // The neighbours' stakes are in before the first call, so the sum is above zero as long as the
  // configured stakes are.
  const auto all = static_cast<double>(attackerCoins + defenderCoins);
  record.attBattlePlayer.supportRate = floorToHundredths(static_cast<double>(attackerCoins) / all);
  // Taken from the first rate after its cut, not from the coins: with 200 of 300 coins on the
  // attacker, that is 1 - 0.66, where the defender's own coins would give 0.33.
  record.defBattlePlayer.supportRate = floorToHundredths(1 - record.attBattlePlayer.supportRate);
}

void GuessBoard::fightDue() {
  const std::int64_t now = _server.world().serverMillis();
  const auto due = [now](const Fight& fight) { return fight.record.winRid.empty() && fight.record.recordTime <= now; };
  for (const std::string& id : _days.ids()) {
    const DayOfFights& list = *_days.find(id);
    // Looks before editing, so that days without due fights are left alone; this runs at each
    // refresh.
    if (std::ranges::none_of(list.fights, due)) continue;
    for (Fight& fight : _days.edit(id).fights) {
      if (!due(fight)) continue;
      BattleGuessRecord& record = fight.record;
      // Some rules favour one side of the stage. So lots decide who has which side, once nobody can bet any more.
      if (_server.world().random().rand() < 0.5) {
        // The whole player moves, with odds and support, and the coins follow. Bets name a role
        // and not a side, so they still hold.
        std::swap(record.attBattlePlayer, record.defBattlePlayer);
        std::swap(fight.attackerCoins, fight.defenderCoins);
      }
      // at() throws when the mode of this scene hasn't been added.
      fight.fought =
          _modes.at(record.sceneType).fight(record.themeId, record.attBattlePlayer.rid, record.defBattlePlayer.rid);
      record.winRid = fight.fought->won ? record.attBattlePlayer.rid : record.defBattlePlayer.rid;
    }
  }
}

std::vector<BattleGuessRecord> GuessBoard::fights(std::int64_t from, std::int64_t to) const {
  std::vector<BattleGuessRecord> records;
  const auto& time = _server.world().get<TimeUtil>();
  // Goes by whole days with both ends included, so today's fights are listed even when they are
  // later than `to`.
  for (std::int64_t day = time.dayNumber(from); day <= time.dayNumber(to); ++day)
    if (const DayOfFights* list = _days.find(std::to_string(day)))
      for (const Fight& fight : list->fights) records.push_back(fight.record);
  return records;
}

const GuessBoard::Fight* GuessBoard::fightOf(std::string_view battleId) const {
  const DayOfFights* list = _days.find(battleId.substr(0, battleId.find('_')));
  if (!list) return nullptr;
  const auto found =
      std::ranges::find_if(list->fights, [&](const Fight& fight) { return fight.record.betNumId == battleId; });
  return found == list->fights.end() ? nullptr : &*found;
}

const BattleGuessRecord* GuessBoard::find(std::string_view battleId) const {
  const Fight* fight = fightOf(battleId);
  return fight ? &fight->record : nullptr;
}

void GuessBoard::addStake(std::string_view battleId, std::string_view rid, int coins) {
  // Expects a fight that find knows and one of its two roles, since whoever isn't the attacker
  // counts as the defender. Guessing::bet checks both beforehand.
  for (Fight& fight : _days.edit(battleId.substr(0, battleId.find('_'))).fights) {
    if (fight.record.betNumId != battleId) continue;
    (fight.record.attBattlePlayer.rid == rid ? fight.attackerCoins : fight.defenderCoins) += coins;
    fight.updateSupport();
  }
}

Value GuessBoard::watch(std::string_view battleId) const {
  const Fight* fight = fightOf(battleId);
  if (!fight || !fight->fought) return {};
  const auto mode = _modes.find(fight->record.sceneType);
  if (mode == _modes.end()) return {};
  // The rounds are worked out again from the stored fight, with the constant of its own mode. If
  // that gives no records, the answer is null, as for a forgotten fight.
  const Value records = replayFight(_server.world(), *fight->fought, mode->second.punish)["records"];
  if (records.isNull()) return {};
  ArenaReport report = arenaReport(_server, *fight->fought, "arena");
  if (const std::string& theme = fight->record.themeId; !theme.empty())
    report.attacker.stage = report.defender.stage = Value(theme).asInt();
  return writeFields(ArenaFight{report, records});
}

}  // namespace qel
