/*
 * Keeps one fighter's state by applying events of the record to it one by one. appear() sets the
 * starting values; later events add and clear buffs, whose effects pass through apply(), or change
 * the hand of cards. Buffs and cards meet in the seals: a status effect can name a card and tell
 * its new count of seals.
 */
#include "qel/battle/view/BattleRoleModel.h"

#include <algorithm>

#include "common/Number.h"

namespace qel {

void BattleRoleModel::appear(const record::UnitInfo& info) {
  proto = info.proto;
  name = info.name;
  owner = info.owner;
  trait = info.trait;
  figure = info.model.empty() ? info.proto : info.model;
  home = info.pos;
  cell = info.cell;
  level = info.level;
  star = info.star;
  hp = info.hp;
  hpMax = ownHpMax = info.hpMax;
  rp = info.rp;
  rpMax = info.rpMax;
  hasUnique = info.hasUniqueSkill;
  interruptCost = info.breakEnergy;
  life = Life::Standing;
}

// --- buffs

void BattleRoleModel::addBuff(const record::AddBuff& event, double time) {
  auto buff = std::ranges::find_if(_buffs, [&](const Buff& b) { return b.id == event.id; });
  // A buff that the fighter has already begins anew.
  if (buff == _buffs.end()) buff = _buffs.insert(buff, Buff{});
  *buff = {event.id, event.group, event.disp, time, event.dur > 0 ? time + event.dur : 0};
  for (const record::EffectDetail& effect : event.eft) apply(effect, true);
}

void BattleRoleModel::clearBuff(const record::ClearedBuff& cleared) {
  const auto buff = std::ranges::find_if(_buffs, [&](const Buff& b) { return b.id == cleared.id; });
  // An unknown id leaves the fighter as it is, and the effects that come with the event are
  // ignored too.
  if (buff == _buffs.end()) return;
  // Moved out first, because erase() ends the life of the element while its group and end are
  // still needed below.
  const Buff gone = std::move(*buff);
  _buffs.erase(buff);
  // The group keeps its longest time, even if the buff that has brought it is gone.
  for (Buff& other : _buffs)
    if (!gone.group.empty() && other.group == gone.group) other.ends = std::max(other.ends, gone.ends);
  for (const record::EffectDetail& effect : cleared.eft) apply(effect, false);
}

// _survived is kept, so a skill run that has already used up an extra life doesn't cost another
// one later.
void BattleRoleModel::clearBuffs() {
  _buffs.clear();
  _statuses.clear();
  shield = 0;
  extraLives = 0;
  _growth = 0;
  for (Card& card : _cards) card.seals = 0;
}

/// Effects of shields, extra lives and seals tell the new total. Those of a status come once for each buff with it.
void BattleRoleModel::apply(const record::EffectDetail& effect, bool begins) {
  if (effect.name == "Shield") {
    shield = effect.val;
  } else if (effect.name == "NeverDie") {
    extraLives = effect.val;
  } else if (effect.name == "Resize") {
    // A difference, not a total: 0.3 is added when the buff begins and taken off when it ends, so
    // several such buffs add up.
    _growth += begins ? effect.val : -effect.val;
  } else if (statusOf(effect.name)) {
    if (Card* sealed = card(effect.card)) sealed->seals = effect.seals;
    int& count = _statuses[effect.name];
    count += begins ? 1 : -1;
    // has() asks just whether the entry exists, so it must go at 0. With two buffs of one status,
    // the first to end leaves 1 and the status stays.
    if (count <= 0) _statuses.erase(effect.name);
  }
}

double BattleRoleModel::endOf(const Buff& buff) const {
  double end = buff.ends;
  if (buff.group.empty()) return end;
  for (const Buff& other : _buffs)
    if (other.group == buff.group) end = std::max(end, other.ends);
  return end;
}

bool BattleRoleModel::shows(std::string_view display) const {
  return std::ranges::any_of(
      _buffs, [&](const Buff& buff) { return std::ranges::find(buff.displays, display) != buff.displays.end(); });
}

// --- cards

BattleRoleModel::Card* BattleRoleModel::card(std::string_view id) {
  const auto found = std::ranges::find_if(_cards, [&](const Card& card) { return card.id == id; });
  return found == _cards.end() ? nullptr : &*found;
}

void BattleRoleModel::removeCard(std::string_view id) {
  std::erase_if(_cards, [&](const Card& card) { return card.id == id; });
}

void BattleRoleModel::refreshCards(const record::SCWRefresh& event) {
  // The highest cost that fits on a card, in points, because a record may say anything.
  constexpr double kDearest = 99;
  windows = std::max(event.size, static_cast<int>(event.win.size()));
  for (const std::string& gone : event.del) removeCard(gone);
  for (const record::SkillCardInfo& added : event.added) {
    // A card that the fighter holds already keeps its cost, level and seals.
    if (card(added.id)) continue;
    // Costs come in thousandths: 2500 gives 2.5 points, and the card shows 2.
    const double points = std::clamp((added.rawCost > 0 ? added.rawCost : added.cost) / 1000, 0.0, kDearest);
    _cards.push_back(
        {added.id, added.model, 0, static_cast<int>(floorFixed(points)), added.seals, added.level, event.isRenew});
  }
  for (Card& card : _cards) {
    const auto place = std::ranges::find(event.win, card.id);
    card.place = place == event.win.end() ? 0 : static_cast<int>(place - event.win.begin()) + 1;
  }
  // Cards outside the window have got place 0 above and are dropped, even if this event has just
  // added them.
  std::erase_if(_cards, [](const Card& card) { return card.place == 0; });
  // Sorted after the places are set, so a card's index here differs from its place. Cards of equal
  // cost keep their order.
  std::ranges::stable_sort(_cards, [](const Card& a, const Card& b) { return a.cost < b.cost; });
}

}  // namespace qel
