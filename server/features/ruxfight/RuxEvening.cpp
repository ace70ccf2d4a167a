/*
 * Does the bookkeeping of one list of players through an evening: who meets whom, what a fight is
 * worth, and who stands where. pairUp() reads the points that count() has added up from bouts
 * settled by decide(), so each round has to be counted before the next is paired. For the last
 * rounds `eight` must be filled before pairEight(), and rankEight() must come after count(), which
 * would sort its order away again. arrangeForms() stands apart and spreads a player's heroes over
 * the rounds. Chance enters only through the `lot` that callers pass.
 */
#include "server/features/ruxfight/RuxEvening.h"

#include <algorithm>
#include <set>
#include <tuple>

#include "common/Number.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

namespace {

constexpr int kTeam = RuxFightPlan::kFinalTeam, kFinals = kLastRound - kFirstRounds;

}  // namespace

// The loser earns points for the health that the winner has lost; his own remaining health doesn't
// count. If the attacker wins with 0.57 left, he gets 20 + 5 and the defender 4, as both shares
// are rounded down. `over` is left to the caller.
void RuxBout::decide(bool attackerWon, double attackerLeft, double defenderLeft) {
  constexpr int kVictory = 20, kHealth = 10;
  const auto tenth = [](double health) { return static_cast<int>(floorFixed(std::clamp(health, 0.0, 1.0) * kHealth)); };
  atkWin = attackerWon ? 1 : 0;
  atkScore = attackerWon ? kVictory + tenth(attackerLeft) : tenth(1 - defenderLeft);
  defScore = attackerWon ? tenth(1 - attackerLeft) : kVictory + tenth(defenderLeft);
}

// The pointer leads into `bouts`, so it is valid only until that vector changes. Null means that
// the player has no bout in this round.
const RuxBout* RuxRound::of(std::string_view rid) const {
  const auto found = std::ranges::find_if(bouts, [&](const RuxBout& bout) { return bout.isOf(rid); });
  return found == bouts.end() ? nullptr : &*found;
}

const RuxEvening::Entrant* RuxEvening::find(std::string_view rid) const {
  const auto found = std::ranges::find_if(entrants, [&](const Entrant& one) { return one.rid == rid; });
  return found == entrants.end() ? nullptr : &*found;
}

int RuxEvening::placeOf(std::string_view rid) const {
  const auto found = std::ranges::find(places, rid);
  return found == places.end() ? 0 : static_cast<int>(found - places.begin()) + 1;
}

int RuxEvening::people() const {
  return static_cast<int>(
      std::ranges::count_if(entrants, [](const Entrant& one) { return !Neighbours::isNeighbour(one.rid); }));
}

RuxEvening::Pairs RuxEvening::pairUp(const std::vector<const RuxRound*>& before,
                                     const std::function<double()>& lot) const {
  // Each meeting is stored both ways, so a lookup needn't care who attacked.
  std::set<std::pair<std::string, std::string>> met;
  for (const RuxRound* round : before)
    for (const RuxBout& bout : round->bouts) {
      met.emplace(bout.fight.attacker, bout.fight.defender);
      met.emplace(bout.fight.defender, bout.fight.attacker);
    }
  // Points are negated so that the ascending sort puts the highest first: 50 and 30 become -50 and
  // -30. `lot` is drawn once for each entrant, in the order of the list.
  std::vector<std::tuple<int, double, std::string>> order;
  for (const Entrant& one : entrants) order.emplace_back(-one.points, lot(), one.rid);
  std::ranges::sort(order);
  std::vector<std::string> left;
  for (auto& [points, chance, rid] : order) left.push_back(std::move(rid));

  Pairs pairs;
  // With an odd number of entrants the last one left over gets no pair.
  while (left.size() > 1) {
    const std::string one = left.front();
    left.erase(left.begin());
    // `left` is sorted, so the first fresh rival is also the nearest in points.
    const auto fresh = std::ranges::find_if(left, [&](const std::string& rid) { return !met.contains({one, rid}); });
    if (fresh != left.end()) {
      pairs.emplace_back(one, *fresh);
      left.erase(fresh);
      continue;
    }
    // `one` has met everybody who is left. So the nearest pair that suits is split, and all four get a new rival.
    const std::string other = left.front();
    left.erase(left.begin());
    // Searching from the back finds the pairs made last, which are nearest in points. With E and F
    // left and (C, D) suitable, the result is (C, E) and (F, D).
    const auto split = std::find_if(pairs.rbegin(), pairs.rend(), [&](const auto& pair) {
      return !met.contains({one, pair.first}) && !met.contains({other, pair.second});
    });
    // No pair can be split this way, so the two meet again rather than go without a fight.
    if (split == pairs.rend()) {
      pairs.emplace_back(one, other);
    } else {
      // `split` must be used up before emplace_back, which may move the vector's storage.
      const std::string second = std::exchange(split->second, one);
      pairs.emplace_back(other, second);
    }
  }
  return pairs;
}

RuxEvening::Pairs RuxEvening::pairEight() const {
  Pairs pairs;
  // Indices count from 0, so (0, 7) is the first against the eighth. `at` throws if `eight` holds
  // fewer than eight ids.
  for (const auto& [one, other] : {std::pair(0, 7), std::pair(3, 4), std::pair(2, 5), std::pair(1, 6)})
    pairs.emplace_back(eight.at(static_cast<std::size_t>(one)), eight.at(static_cast<std::size_t>(other)));
  return pairs;
}

void RuxEvening::count(const RuxRound& round) {
  for (const RuxBout& bout : round.bouts) {
    // A bout without a result has to be skipped, since winner() would name the defender for it.
    // For the others, both players must be entrants, because find() isn't tested for null.
    if (bout.atkWin < 0) continue;
    find(bout.fight.attacker)->points += bout.atkScore;
    find(bout.fight.defender)->points += bout.defScore;
    ++find(bout.winner())->wins;
    ++find(bout.loser())->loses;
  }
  std::vector<std::tuple<int, double, std::string>> order;
  // Strength isn't negated: of two players with equal points, the weaker one is placed higher.
  for (const Entrant& one : entrants) order.emplace_back(-one.points, one.strength, one.rid);
  std::ranges::sort(order);
  places.clear();
  for (auto& [points, strength, rid] : order) places.push_back(std::move(rid));
}

void RuxEvening::rankEight(const std::vector<const RuxRound*>& finals) {
  // {number of the last round that the player has fought, whether that was won}. Victories aren't counted, because a
  // round may be missing after a damage.
  const auto reached = [&](const std::string& rid) {
    // Stays {0, false} for somebody without a bout. Pairs compare the round first, so {3, true} is
    // above {3, false}, and that is above {2, true}.
    std::pair<std::size_t, bool> last;
    for (std::size_t round = 0; round < finals.size(); ++round)
      if (const RuxBout* bout = finals[round]->of(rid)) last = {round + 1, bout->winner() == rid};
    return last;
  };
  std::ranges::stable_sort(
      eight, [&](const std::string& one, const std::string& other) { return reached(one) > reached(other); });
  // Overwrites the top of `places`, so the same eight must already stand there, or others would be
  // lost from it.
  std::ranges::copy(eight, places.begin());
}

RuxForms arrangeForms(const std::vector<std::string>& best, const std::function<double(const std::string&)>& lot,
                      RuxForms forms, int from) {
  const auto arrange = [&](int first, int last, std::size_t heroes, std::size_t size) {
    // {how often the hero has fought, order, id}. The order is by lot first, and for heroes who have fought by
    // strength, so the strongest are the first to fight again.
    std::vector<std::tuple<int, double, std::string>> pool;
    // Only the strongest `heroes` enter the pool; the rest of `best` is never sent by this call.
    for (std::size_t i = 0; i < std::min(heroes, best.size()); ++i) pool.emplace_back(0, lot(best[i]), best[i]);
    for (int round = first; round <= last; ++round) {
      std::vector<std::string>& team = forms[std::to_string(round)];
      if (round >= from) {
        std::ranges::sort(pool);
        team.clear();
        for (std::size_t i = 0; i < std::min(size, pool.size()); ++i) team.push_back(std::get<2>(pool[i]));
      }
      // Rounds that are kept count as well, so heroes already used there wait behind those who
      // haven't fought. With three heroes and ten rounds of one, each fights once by lot, then
      // they repeat by strength, and the strongest fights four times.
      for (auto& [fought, order, id] : pool) {
        if (std::ranges::find(team, id) == team.end()) continue;
        ++fought;
        order = static_cast<double>(std::ranges::find(best, id) - best.begin());
      }
    }
  };
  arrange(1, kFirstRounds, kFirstRounds, 1);
  // A new pool starts here, so fights in the first rounds don't tire anybody for the last ones.
  arrange(kFirstRounds + 1, kFirstRounds + kFinals, kFinals * kTeam, kTeam);
  std::vector<std::string>& substitutes = forms[std::to_string(RuxFightPlan::kOver)];
  substitutes.clear();
  // Substitutes are the next strongest after those for the last rounds: with three rounds of
  // three, the tenth to twelfth hero. With nine or fewer there are none. They are chosen anew
  // whatever `from` is.
  for (std::size_t i = kFinals * kTeam; i < std::min<std::size_t>(best.size(), (kFinals + 1) * kTeam); ++i)
    substitutes.push_back(best[i]);
  return forms;
}

}  // namespace qel
