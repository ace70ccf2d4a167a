/*
 * Chooses a combo's cards from a plan made in advance, and leaves the choice to GenericStrategy
 * when there is no plan or it can't go on. The first choose() after beforeBeginning() makes the
 * plan; each planned card then leaves it from the front as it is chosen.
 */
#include "qel/battle/ai/ComboHumanStrategy.h"

#include "qel/battle/core/Unit.h"

namespace qel {

/// Draws one random number, and a second one if it plans a combo.
std::vector<GenericStrategy::Choice> ComboHumanStrategy::makePlan() {
  const auto& recipes = _player.setup().comboSeqs;
  if (_random.rand() > _setup.comboProbability || recipes.empty()) return {};

  std::vector<Choice> cards;
  for (Unit* unit : _player.fighters())
    for (int window = 1; window <= static_cast<int>(unit->cards.size()); ++window)
      if (isPlayable(*unit, window)) cards.push_back({unit, window});

  const int count = static_cast<int>(recipes.size());
  const int start = _random.random(count);
  std::vector<Choice> best;
  int bestTotal = 0;
  for (int i = 1; i <= count; ++i) {
    // The random start changes which recipe is seen first, and so which of two equally expensive
    // ones wins. With 3 recipes and a start of 2, the indexes are 0, 1, 2.
    const std::vector<int>& costs = recipes[(i + start) % count];
    int total = 0;
    for (const int cost : costs) total += cost;
    // Energy counts in thousandths of a cost point: a total of 5 needs 5000.
    if (total <= bestTotal || _player.energy() < total * 1000) continue;
    std::vector<Choice> plan;
    std::vector<bool> taken(cards.size());
    for (const int cost : costs) {
      std::size_t next = 0;
      while (next < cards.size() &&
             (taken[next] || cards[next].actor->card(cards[next].window)->actualCost() != cost * 1000))
        ++next;
      if (next == cards.size()) break;
      taken[next] = true;
      plan.push_back(cards[next]);
    }
    if (plan.size() < costs.size()) continue;
    best = std::move(plan);
    bestTotal = total;
  }
  return best;
}

bool ComboHumanStrategy::isStillPlayable(const Choice& choice) const {
  const SkillCard* card = choice.actor->card(choice.window);
  // Cards leave the plan only at the front, so its last one still belongs to the last id.
  return card && card->id == _cards.back() && card->status == CardStatus::Normal && !card->isSealed() &&
         choice.actor->isAlive();
}

GenericStrategy::Choice ComboHumanStrategy::choose() {
  // An empty plan is kept as well, so chance decides once per combo and not at every card.
  if (!_plan) {
    _plan = makePlan();
    _cards.clear();
    for (const Choice& choice : *_plan) _cards.push_back(choice.actor->card(choice.window)->id);
  }
  // If the last card of the plan can't be played any more, the recipe can't be completed, and the plan is no use.
  if (_plan->empty() || !isStillPlayable(_plan->back()) || !isPlayable(*_plan->front().actor, _plan->front().window))
    return GenericStrategy::choose();
  const Choice next = _plan->front();
  _plan->erase(_plan->begin());
  return next;
}

}  // namespace qel
