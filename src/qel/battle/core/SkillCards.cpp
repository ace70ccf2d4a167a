/*
 * Keeps the card windows of fighters filled and records what changed in them. Dealing draws skills
 * at random from each fighter's bag, while renewing puts a given skill into one window and leaves
 * the bag alone. Both ways make a new card with a new id and then record the whole window row once
 * for the fighter.
 */
#include "qel/battle/core/SkillCards.h"

#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/Unit.h"

namespace qel {

namespace {

int windowsFor(const BattlePlayer& player) {
  // Only living fighters count, so the number of windows can change when one falls.
  return rules::cardWindows(std::ranges::count_if(player.fighters(), [](const Unit* unit) { return unit->isAlive(); }));
}

std::shared_ptr<SkillCard> makeCard(Unit& unit, const SkillData& skill) {
  return std::make_shared<SkillCard>("c" + std::to_string(++unit.cardSequence), skill, unit);
}

// The bag holds indexes into the fighter's skills and is refilled only when empty. The fighter
// must have at least one card skill, or there would be nothing to draw; dealSkillCards() passes
// over fighters without one.
const SkillData& draw(BattleContext& battle, Unit& unit) {
  const std::vector<SkillData>& skills = unit.data().skills;
  if (unit.cardBag.empty())
    for (std::size_t i = 0; i < skills.size(); ++i)
      if (isCardSkill(skills[i].kind)) unit.cardBag.push_back(static_cast<int>(i));
  // The random number counts from 1, so with three indexes left a 3 takes the one at place 2.
  const int drawn = battle.random.random(static_cast<int>(unit.cardBag.size())) - 1;
  const SkillData& skill = skills[unit.cardBag[drawn]];
  unit.cardBag.erase(unit.cardBag.begin() + drawn);
  return skill;
}

// The record names the card of each window in order, with an empty id for an empty window, but
// gives details only for the cards in `added`.
void recordWindow(BattleContext& battle, Unit& unit, const std::vector<const SkillCard*>& added,
                  std::vector<std::string> gone, bool renewed) {
  record::SCWRefresh refresh;
  refresh.win.reserve(unit.cards.size());
  for (const auto& card : unit.cards) refresh.win.emplace_back(card ? std::string_view(card->id) : "");
  for (const SkillCard* card : added)
    refresh.added.push_back({card->id, card->skill.id, unit.id(), skillKindName(card->skill.kind), card->actualCost(),
                             card->skill.cost, card->seals, card->skill.level});
  refresh.del = std::move(gone);
  refresh.size = static_cast<int>(unit.cards.size());
  refresh.isRenew = renewed;
  battle.record(unit, std::move(refresh));
}

}  // namespace

void dealSkillCards(BattleContext& battle, BattlePlayer& player) {
  const int windows = windowsFor(player);
  for (Unit* unit : player.fighters()) {
    const auto& skills = unit->data().skills;
    if (std::ranges::none_of(skills, [](const SkillData& skill) { return isCardSkill(skill.kind); })) continue;
    // Windows are added but not taken away here, so a fighter keeps its row when its owner has
    // fewer living fighters.
    if (static_cast<int>(unit->cards.size()) < windows) unit->cards.resize(windows);
    std::vector<const SkillCard*> added;
    std::vector<std::string> gone;
    for (auto& card : unit->cards) {
      // A card that is in use gives up its window too. A running SkillTask shares ownership of its
      // card, so the object outlives the replacement.
      if (card && card->status == CardStatus::Normal) continue;
      if (card) gone.push_back(card->id);
      card = makeCard(*unit, draw(battle, *unit));
      added.push_back(card.get());
    }
    if (!added.empty()) recordWindow(battle, *unit, added, std::move(gone), false);
  }
}

void renewSkillCard(BattleContext& battle, Unit& unit, const SkillData& skill, int window) {
  if (unit.cards.empty()) return;
  auto place =
      std::ranges::find_if(unit.cards, [](const auto& card) { return !card || card->status == CardStatus::Used; });
  // With no free window the card in `window` gives way. It counts from 1 and must not exceed the
  // number of windows, since nothing checks it here.
  if (place == unit.cards.end()) place = unit.cards.begin() + (window - 1);
  std::vector<std::string> gone;
  if (*place) gone.push_back((*place)->id);
  *place = makeCard(unit, skill);
  recordWindow(battle, unit, {place->get()}, std::move(gone), true);
}

void setCardStatus(BattleContext& battle, SkillCard& card, CardStatus status) {
  card.status = status;
  battle.record(card.actor, record::SCard{card.id, status});
}

}  // namespace qel
