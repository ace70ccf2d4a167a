/*
 * Keeps the state of one player: its fighters sorted by cell, its hero cards and the bench behind
 * them, its energy and its target. Heroes move from the front of the bench to empty card places,
 * and exchanged ones go back to its end. Changes that the battle scene has to show are recorded on
 * the player's timeline, but some methods leave the recording to their caller, as setEnergy() and
 * growEnergy() do. The bench and the cards point into the setup, which has to outlive the player.
 */
#include "qel/battle/core/BattlePlayer.h"

#include "common/Number.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/Unit.h"

namespace qel {

// A fighter capacity of 0 or less means the whole field, and a larger one is cut to it: on a field
// of 6, 0 gives 6, 4 gives 4 and 9 gives 6. A negative energy capacity counts as 0, because
// std::clamp needs a lower bound that isn't above the upper one.
BattlePlayer::BattlePlayer(BattleContext& battle, const PlayerSetup& setup, int side)
    : BattleEntity(setup.id, side),
      byHand(!setup.ai.enabled),
      refreshChances(setup.refreshChances),
      energySpeedRate(setup.energy.speedRate),
      _battle(battle),
      _setup(setup),
      _capacity(setup.fighterCapacity > 0 ? std::min(setup.fighterCapacity, battle.field.capacity())
                                          : battle.field.capacity()),
      _heroCards(rules::kHeroCardSlots),
      _energy(std::clamp(setup.energy.base, 0.0, std::max(0.0, setup.energy.capacity))) {
  for (const UnitData& fighter : setup.substitutes) _bench.push_back(&fighter);
}

int BattlePlayer::fieldRows() const { return _battle.field.capacity() / 3; }

Unit* BattlePlayer::fighter(std::string_view id) const {
  for (Unit* unit : _fighters)
    if (unit->id() == id) return unit;
  return nullptr;
}

void BattlePlayer::addFighter(Unit& unit) {
  // Relies on the fighter having its cell already. With cells 1, 2 and 5 taken, one on cell 3 goes
  // before the last.
  const auto place = std::ranges::find_if(_fighters, [&](const Unit* other) { return other->cell() > unit.cell(); });
  _fighters.insert(place, &unit);
}

void BattlePlayer::removeFighter(Unit& unit) { std::erase(_fighters, &unit); }

int BattlePlayer::fightersInComingWaves() const {
  int count = 0;
  // Starts with the wave that comes next: for waves of 3, 2 and 4 fighters and `_wave` 1 the
  // result is 6.
  for (std::size_t i = _wave; i < _setup.waves.size(); ++i) count += static_cast<int>(_setup.waves[i].formation.size());
  return count;
}

const BattlePlayer::HeroCard* BattlePlayer::heroCard(int place, std::string_view id) const {
  if (place < 1 || place > static_cast<int>(_heroCards.size())) return nullptr;
  const auto& card = _heroCards[place - 1];
  // The id has to match as well, so a place that now shows another hero gives null.
  return card && card->id == id ? &*card : nullptr;
}

int BattlePlayer::unusedHeroCards() const {
  int count = static_cast<int>(_bench.size());
  for (const auto& card : _heroCards) count += card.has_value();
  return count;
}

void BattlePlayer::fillHeroCards() {
  bool changed = false;
  for (auto& card : _heroCards) {
    if (card || _bench.empty()) continue;
    card = HeroCard{_bench.front()->id, _bench.front()};
    _bench.erase(_bench.begin());
    changed = true;
  }
  if (changed) recordHeroCards();
}

void BattlePlayer::eraseHeroCard(std::string_view id) {
  for (auto& card : _heroCards)
    if (card && card->id == id) card.reset();
  recordHeroCards();
}

// The old cards join the end of the bench before new ones are drawn from its front, so waiting
// heroes come first. With two places showing A and B while D waits, the places then show D and A,
// and B waits. `refreshChances` isn't lowered here.
Outcome BattlePlayer::refreshHeroCards() {
  if (_bench.empty()) return refused("NoMoreCards");
  for (auto& card : _heroCards) {
    if (!card) continue;
    _bench.push_back(card->fighter);
    card.reset();
  }
  fillHeroCards();
  return kDone;
}

void BattlePlayer::recordHeroCards() {
  record::HeroCards cards;
  for (const auto& card : _heroCards) {
    // Added for an empty place too, so that a card's index in the record matches its place.
    record::HeroCard& shown = cards.cards.emplace_back();
    if (card)
      shown = {card->id,
               card->fighter->proto,
               card->fighter->model,
               card->fighter->trait,
               card->fighter->star,
               card->fighter->level};
  }
  cards.left = static_cast<int>(_bench.size());
  cards.chances = refreshChances;
  cards.cooldown = spawnCooldown();
  _battle.record(*this, std::move(cards));
}

double BattlePlayer::spawnCooldown() const { return std::max(0.0, _nextSpawn - _battle.time()); }
// Stores a moment of battle time, so the cooldown runs out without a timer.
void BattlePlayer::restartSpawnCooldown() { _nextSpawn = _battle.time() + rules::kSpawnCooldown; }

void BattlePlayer::setEnergy(double value) { _energy = std::clamp(value, 0.0, std::max(0.0, energyCapacity())); }

// Takes all or nothing: when the energy falls short, it stays as it was. The caller has to record
// the change.
bool BattlePlayer::consumeEnergy(double amount) {
  if (amount > _energy) return false;
  setEnergy(_energy - amount);
  return true;
}

void BattlePlayer::gainEnergy(double amount) {
  // With a growth rate of 1.2, an amount of 500 adds 600. A negative rate counts as 0, so a gain
  // can't cost energy.
  setEnergy(_energy + amount * std::max(0.0, energyGrowthRate.value()));
  recordEnergyStatus();
}

double BattlePlayer::energySpeed() const {
  return isEnergyPaused() ? 0
                          : rules::kEnergyPerFrame * rules::kFramesPerSecond * std::max(0.0, energySpeedRate.value());
}

void BattlePlayer::recordEnergyStatus() { _battle.record(*this, record::SynE{_energy, energySpeed()}); }

void BattlePlayer::pauseEnergy(bool paused) {
  const bool before = isEnergyPaused();
  // Pauses are counted, so two overlapping ones need two calls with false before energy grows
  // again. A surplus call with false doesn't go below 0.
  _pauses = std::max(0, _pauses + (paused ? 1 : -1));
  if (before != isEnergyPaused()) recordEnergyStatus();
}

/// Adds up frame by frame, because one multiplication would round differently.
void BattlePlayer::growEnergy(int frames) {
  if (isEnergyPaused()) return;
  const double growth = rules::kEnergyPerFrame * std::max(0.0, energySpeedRate.value());
  double energy = _energy;
  // Stops once the capacity is reached; setEnergy() then cuts off what the last frame added beyond
  // it.
  for (; frames > 0 && energy < energyCapacity(); --frames) energy += growth;
  setEnergy(energy);
}

void BattlePlayer::setTarget(Unit* target, bool isChosen) {
  // Set before the early return, because a person may choose the enemy that is already the target.
  _isTargetChosen = isChosen;
  if (target == _target) return;
  _target = target;
  if (target) _battle.record(*this, record::Trgt{target->id(), target->cell()});
}

// The comparison is strict, so among equal taunts the first in cell order wins: living enemies
// with taunts 0, 2 and 2 give the second.
Unit* BattlePlayer::nextTarget() const {
  Unit* target = nullptr;
  double taunt = 0;
  for (Unit* unit : _battle.rival(*this).fighters()) {
    // Hardly any fighter taunts, so this quick test rules out most of them.
    if (target && unit->taunt.value() <= taunt) continue;
    if (!unit->isAlive()) continue;
    target = unit;
    // Without the floor at 0, an enemy with taunt 0 would displace an earlier one with taunt -1.
    taunt = std::max(0.0, unit->taunt.value());
  }
  return target;
}

}  // namespace qel
