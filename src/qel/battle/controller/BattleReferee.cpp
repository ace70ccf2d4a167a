/*
 * Decides when a mode's end rules finish a battle and which side has won. DualPlayerLogic reports
 * deaths, timeouts or changed cards; a rule that applies turns its judges into a result and hands
 * it to DualPlayerLogic::finish(), which keeps only the first one. Death counts stay in the
 * referee between calls.
 */
#include "qel/battle/controller/BattleReferee.h"

#include "common/Log.h"
#include "qel/battle/controller/DualPlayerLogic.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/SkillCard.h"
#include "qel/battle/core/Unit.h"

namespace qel {

BattleReferee::BattleReferee(DualPlayerLogic& logic, const std::vector<VictoryRule>& rules) : _logic(logic) {
  static constexpr std::array kTypes{"TimeOut",    "RoundsLimited", "KeyUnitsDied",
                                     "SideDeaths", "PlayerDeaths",  "OutOfEnergy"};
  for (const VictoryRule& rule : rules) {
    const bool known = std::ranges::find(kTypes, rule.type) != kTypes.end();
    if (known && (rule.type != "KeyUnitsDied" || !rule.unitTag.empty())) {
      // Only the address of the rule is kept, so the list given to the constructor must outlive
      // the referee unchanged.
      _rules.push_back({&rule});
    } else {
      Log("battle").warn("End rule {} is unknown or incomplete; left out", rule.type);
    }
  }
}

int BattleReferee::judgeBattleSide(std::string_view judge) const {
  // Each leading "!" swaps the side once, so "!SideA" gives side B.
  if (judge.starts_with('!')) return opposeBattleSide(judgeBattleSide(judge.substr(1)));
  if (judge == "SideA") return kBattleSideA;
  if (judge == "SideB") return kBattleSideB;
  const auto [a, b] = _logic.battle().players();
  const auto compare = [](double a, double b) { return a > b ? kBattleSideA : a < b ? kBattleSideB : 0; };
  if (judge == "LargerTeam") return compare(a->fighters().size(), b->fighters().size());
  if (judge == "LargerTeam2") {
    const auto all = [](const BattlePlayer& player) {
      return player.fighters().size() + player.fightersInComingWaves() + player.unusedHeroCards();
    };
    return compare(all(*a), all(*b));
  }
  if (judge == "HealthierTeam") {
    const auto health = [](const BattlePlayer& player) {
      std::pair<double, double> sum;
      for (const Unit* unit : player.fighters()) {
        sum.first += unit->health.hp;
        sum.second += unit->health.maximum();
      }
      return sum;
    };
    const auto ofA = health(*a), ofB = health(*b);
    // Compares the shares of health left by cross-multiplying, which avoids dividing by an empty
    // team's zero. With 300 of 400 against 500 of 1000, 300000 beats 200000, so side A is
    // healthier. If either team has no fighters, both products are 0 and it's a tie.
    return compare(ofA.first * ofB.second, ofB.first * ofA.second);
  }
  return 0;
}

int BattleReferee::resultOf(const VictoryRule& rule) const {
  const bool wins = !rule.winner.empty();
  // The first judge that doesn't tie settles it. Loser judges are read only when there are no
  // winner judges.
  for (const std::string& judge : wins ? rule.winner : rule.loser)
    if (const int side = judgeBattleSide(judge)) return wins ? side : opposeBattleSide(side);
  if (wins || !rule.loser.empty()) return kBattleDraw;
  // Without judges, the side named in the rule loses.
  return opposeBattleSide(rule.side);
}

bool BattleReferee::decide(const VictoryRule& rule, const char* reason) {
  return _logic.finish({reason, resultOf(rule), {}});
}

bool BattleReferee::ask(std::string_view type, const char* reason) {
  for (const Rule& rule : _rules)
    if (rule.data->type == type) return decide(*rule.data, reason);
  return false;
}

bool BattleReferee::unitsDied(const std::vector<Unit*>& units) {
  for (Rule& rule : _rules) {
    const VictoryRule& data = *rule.data;
    const bool byTag = data.type == "KeyUnitsDied";
    if (!byTag && data.type != "SideDeaths" && data.type != "PlayerDeaths") continue;
    // Deaths add up over calls: with a count of 3, two deaths now and one later meet the rule. A
    // count of 0 works as 1.
    for (const Unit* unit : units) rule.deaths += byTag ? unit->tags.has(data.unitTag) : unit->side() == data.side;
    if (rule.deaths < std::max(1, data.count)) continue;
    // Without judges this rule can't tell who wins, so it doesn't end the battle.
    if (byTag && data.winner.empty() && data.loser.empty()) continue;
    if (decide(data, byTag ? "KEY_UNITS_DIED" : "DEATHS_OVER_LIMIT")) return true;
  }
  return false;
}

bool BattleReferee::skillCardsChanged(const BattlePlayer& player) {
  for (const Rule& rule : _rules) {
    if (rule.data->type != "OutOfEnergy" || rule.data->side != player.side()) continue;
    std::optional<double> cheapest;
    for (const Unit* unit : player.fighters())
      for (const auto& card : unit->cards)
        if (card && card->status == CardStatus::Normal && !card->isSealed())
          cheapest = std::min(cheapest.value_or(card->actualCost()), card->actualCost());
    // Without any playable card the rule doesn't apply, and energy equal to the cheapest cost is
    // still enough.
    if (cheapest && *cheapest > player.energy()) return decide(*rule.data, "OUT_OF_ENERGY");
  }
  return false;
}

}  // namespace qel
