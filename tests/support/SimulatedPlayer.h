#pragma once

#include <algorithm>
#include <functional>
#include <random>
#include <string>
#include <vector>

#include "qel/battle/controller/ComboScheduler.h"
#include "qel/battle/controller/DualPlayerLogic.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/battle/core/Unit.h"

namespace qel {

/// How a SimulatedPlayer plays a battle.
struct PlayStyle {
  // The energy with which a combo is begun.
  double startEnergy = 6000;
  // The longest pause before a combo, in milliseconds.
  double slowness = 400;
  // The shares of taps that come too early and of those with good timing. All others are perfect.
  double early = 0.3, good = 0.4;
  /// Cards are aimed at the enemy for whom this returns most. Without it the battle chooses the target.
  std::function<double(const Unit&)> targetScore = {};
  // The costs of the first cards of each combo, in thousands of energy. Where no such card can be played, any other is.
  std::vector<int> firstCosts = {};
  // Energy that is never spent.
  double reservedEnergy = 0;
  // Whether unique skills are played.
  bool playsUniques = true;
  // Plays unique skills before cards, although no card can follow them. Otherwise they come last.
  bool uniquesFirst = false;
  // The battle waits for each tap, as it does on the screen. A combo begins only when energy is full or the rival is
  // about to begin.
  bool battleWaits = false;
};

/// An enemy's attack for each point of health that is left: high for those who hit hard and fall soon.
inline double danger(const Unit& enemy) { return enemy.data().values.atk / enemy.health.hp; }

/// kHasty plays like a newcomer, who taps whatever can be played. kTaught plays like somebody who knows the lessons:
/// cards first, aimed at the most dangerous enemy, and with better timing. kSlow lets the battle wait for each tap.
inline const PlayStyle kHasty{.startEnergy = 1000, .slowness = 1500, .early = 0.8, .good = 0.15, .uniquesFirst = true};
inline const PlayStyle kTaught{.targetScore = danger};
inline const PlayStyle kSlow{.slowness = 0, .battleWaits = true};

/// Plays the first side of a running battle as a person would, by taps on cards and unique skills.
class SimulatedPlayer {
 public:
  SimulatedPlayer(BattleSimulator& battle, std::string player, const PlayStyle& style, unsigned seed)
      : _battle(battle), _player(std::move(player)), _style(style), _random(seed) {}

  void playToTheEnd() {
    if (_style.battleWaits) _battle.input({.player = _player, .op = BattleOp::kTakeTime});
    while (!_battle.result()) _battle.step(), play();
  }

 private:
  struct Card {
    const Unit* unit;
    // The place of the card, from 1; 0 for a unique skill.
    int window;
    // In thousands of energy.
    int cost;
  };

  double now() const { return _battle.battle().time(); }
  double chance() { return std::uniform_real_distribution<>(0, 1)(_random); }
  const BattlePlayer& own() const { return _battle.battle().player(kBattleSideA); }

  void play() {
    if (_battle.result() || !_battle.battle().isFighting()) return;
    const DualPlayerLogic& logic = _battle.battle().logic();
    const ComboScheduler* combo = logic.combo();
    if (combo && &combo->player() == &own()) {
      if (_skillsAtLastTap != combo->count())
        _skillsAtLastTap = combo->count(), _nextTap = combo->barStart() + tapDelay();
      if (now() >= _nextTap && (!_style.battleWaits || _battle.battle().skills().isIdle())) tap(combo);
      return;
    }
    _skillsAtLastTap = 0;
    if (combo || !logic.canOpen(own()) || !isReady()) {
      _comboStart = 0;
      return;
    }
    if (_comboStart == 0) _comboStart = now() + _style.slowness * chance();
    if (now() >= _comboStart) _playedCosts.clear(), tap(nullptr);
  }

  bool isReady() const {
    if (!_style.battleWaits) return own().energy() >= _style.startEnergy;
    return own().energy() >= own().energyCapacity() || _battle.isComputerAboutToPlay();
  }

  /// How long the next tap waits after the start of the bar, in milliseconds.
  double tapDelay() {
    if (_style.battleWaits) return rules::kGoodTo + rules::kFrame;
    const double luck = chance();
    if (luck < _style.early) return 350 + 100 * chance();
    if (luck < _style.early + _style.good) return rules::kGoodFrom + 250 * chance();
    return rules::kPerfectFrom + (rules::kPerfectTo - rules::kPerfectFrom) * chance();
  }

  void tap(const ComboScheduler* combo) {
    std::vector<Card> cards, uniques;
    const bool cardsFollow = !combo || combo->minimalLevel() <= 1;
    for (const Unit* unit : own().fighters()) {
      if (_style.playsUniques && unit->canFireUniqueSkill()) uniques.push_back({unit, 0, 0});
      for (int window = 1; cardsFollow && window <= static_cast<int>(unit->cards.size()); ++window) {
        const SkillCard* card = unit->card(window);
        if (card && card->checkAvailability() && card->actualCost() <= own().energy() - _style.reservedEnergy)
          cards.push_back({unit, window, static_cast<int>(card->actualCost() / 1000)});
      }
    }
    const bool playsUnique = cards.empty() || (_style.uniquesFirst && !uniques.empty());
    const std::vector<Card>& choice = playsUnique ? uniques : cards;
    if (choice.empty()) return;
    Card card = choice[static_cast<std::size_t>(chance() * static_cast<double>(choice.size())) % choice.size()];
    if (!playsUnique && _playedCosts.size() < _style.firstCosts.size()) {
      const auto fits = std::ranges::find(choice, _style.firstCosts[_playedCosts.size()], &Card::cost);
      if (fits != choice.end()) card = *fits;
    }
    aim();
    BattleInput input{.player = _player, .op = card.window ? BattleOp::kExertSkill : BattleOp::kExertUniqueSkill};
    input.actor = card.unit->id();
    input.idx = card.window;
    if (card.window) input.id = card.unit->card(card.window)->id;
    if (_battle.input(input)) _playedCosts.push_back(card.cost);
  }

  void aim() {
    if (!_style.targetScore) return;
    const Unit* best = nullptr;
    for (const Unit* enemy : _battle.battle().player(kBattleSideB).fighters())
      if (enemy->isAlive() && (!best || _style.targetScore(*enemy) > _style.targetScore(*best))) best = enemy;
    if (!best || best == own().target()) return;
    BattleInput input{.player = _player, .op = BattleOp::kSwitchTarget};
    input.cell = best->cell();
    _battle.input(input);
  }

  BattleSimulator& _battle;
  std::string _player;
  PlayStyle _style;
  std::mt19937 _random;
  // The battle time at which the next combo begins, or 0, and that of the next tap in the running combo.
  double _comboStart = 0, _nextTap = 0;
  // How many skills the running combo had at the last tap.
  int _skillsAtLastTap = 0;
  // The costs of the cards played in this combo.
  std::vector<int> _playedCosts;
};

}  // namespace qel
