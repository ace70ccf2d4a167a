#include "qel/battle/ai/GenericStrategy.h"

#include "qel/battle/core/Unit.h"

namespace qel {

namespace {

// The number of skills after which the computer ends a combo, unless its rule spends all energy.
constexpr int kUsualCombo = 3;
// When the computer taps for a bad, a good and a perfect grade: milliseconds after the combo bar has opened.
constexpr double kTapMoments[3] = {300, 1500, 1100};

}  // namespace

GenericStrategy::GenericStrategy(DualPlayerLogic& logic, BattlePlayer& player, std::int64_t seed, Send send)
    : _logic(logic), _player(player), _setup(player.setup().ai), _random(seed), _send(std::move(send)) {}

void GenericStrategy::step() {
  _knownChanges = _logic.changes();
  _restsUntil = 0;
  const ComboScheduler* combo = _logic.combo();
  if (combo && &combo->player() == &_player) return continueCombo(*combo);
  _plannedFor = 0;
  _isComboLongEnough = false;
  if (combo) return interruptCombo(*combo);
  if (_logic.phase() != DualPlayerLogic::Phase::Open) return rest();
  if (!_logic.canOpen(_player)) return rest(_logic.opensAt(_player));
  // After bringing a hero, the strategy lets the rival begin next, as after a combo.
  if (std::exchange(_summoned, false)) _mayBeginFrom = _logic.battle().time() + rules::kRivalOnly;
  if (_logic.battle().time() >= _mayBeginFrom) begin();
}

bool GenericStrategy::isAboutToOpen() const {
  return _logic.canOpen(_player) && !_summoned && _logic.battle().time() >= _mayBeginFrom && ruleInForce();
}

void GenericStrategy::takeOver() {
  const ComboScheduler* combo = _logic.combo();
  if (combo ? &combo->player() != &_player : !_logic.canOpen(_player)) return;
  follow(ruleInForce());
  // The turn has begun, so it's too late to save energy for any of the rules.
  if (!_rule && !_setup.rules.empty()) follow(&_setup.rules.front());
  if (!_rule) return;
  _plannedFor = 0;
  beforeBeginning();
  play();
}

/// Rests until two frames before the player has that much energy, because energy grows in steps with rounding errors.
void GenericStrategy::restForEnergy(double needed) {
  const double speed = _player.energySpeed() / 1000;
  if (speed > 0) needed = _logic.battle().time() + (needed - _player.energy()) / speed - 2 * rules::kFrame;
  rest(speed > 0 ? needed : std::numeric_limits<double>::infinity());
}

double GenericStrategy::energyFor(const AIRule& rule) const { return std::min(rule.energy, _player.energyCapacity()); }

const AIRule* GenericStrategy::ruleInForce() const {
  for (const AIRule& rule : _setup.rules)
    if (holds(rule)) return &rule;
  return nullptr;
}

bool GenericStrategy::holds(const AIRule& rule) const {
  if (_player.energy() < energyFor(rule)) return false;
  if (_player.waveNumber() < rule.army) return false;
  const auto& fighters = _player.fighters();
  return !rule.rageMax ||
         std::ranges::any_of(fighters, [](const Unit* unit) { return bool(unit->canFireUniqueSkill()); });
}

GenericStrategy::Actions::Actions(const AIRule& rule) {
  for (const std::string& action : rule.actions) {
    summon |= action == "ALTERNATE_SUMMON";
    cards |= action == "SKILL_NORMAL";
    uniques |= action == "SKILL_UNIQUE";
    spendAll |= action == "ENERGY_CLEAR";
  }
}

/// Plays by this rule from now on. What it allows is read only when the rule changes, which is rare.
void GenericStrategy::follow(const AIRule* rule) {
  if (rule && rule != _rule) _allowed = Actions(*rule);
  _rule = rule;
}

/// Whether the fighter's own rules allow an action, too. A fighter without rules may do everything.
bool GenericStrategy::allows(const Unit& unit, bool Actions::*action) const {
  const auto own = _setup.fighterRules.find(unit.id());
  if (own == _setup.fighterRules.end() || own->second.empty()) return true;
  for (const AIRule& rule : own->second)
    if (holds(rule)) return Actions(rule).*action;
  return false;
}

void GenericStrategy::begin() {
  follow(ruleInForce());
  if (!_rule) {
    double needed = std::numeric_limits<double>::infinity();
    for (const AIRule& rule : _setup.rules)
      if (_player.energy() < energyFor(rule)) needed = std::min(needed, energyFor(rule));
    return restForEnergy(needed);
  }
  beforeBeginning();
  if (_allowed.summon && summon()) return;
  if (!play()) nothingPlayable();
}

/// Brings a hero onto the lowest free cell, from each of the hero cards in turn.
bool GenericStrategy::summon() {
  if (!_player.canAddMoreFighters(1) || !_logic.isOperationEnabled(_player.id(), BattleOp::kSpawnUnit)) return false;
  const int slots = static_cast<int>(_player.heroCards().size());
  for (int i = 0; i < slots; ++i) {
    const int slot = (_summonSlot + i) % slots;
    const auto& card = _player.heroCards()[slot];
    if (!card) continue;
    for (int cell = 1; cell <= _logic.battle().field.capacity(); ++cell) {
      if (_logic.battle().field.at(_player.side(), cell)) continue;
      BattleInput input{_player.id(), BattleOp::kSpawnUnit};
      input.idx = slot + 1;
      input.id = card->id;
      input.cell = cell;
      _summonSlot = (slot + 1) % slots;
      return _summoned = bool(_send(input));
    }
  }
  return false;
}

void GenericStrategy::continueCombo(const ComboScheduler& combo) {
  if (!_rule) follow(ruleInForce());
  if (!_rule) return;
  if (_plannedFor != combo.count()) {
    _plannedFor = combo.count();
    _isComboLongEnough = !_allowed.spendAll && combo.count() >= kUsualCombo;
    if (!_isComboLongEnough) _nextTap = tapTime(combo);
  }
  if (_isComboLongEnough) return rest();
  if (_logic.battle().time() < _nextTap) return rest(_nextTap);
  // When no fighter can play, the strategy rests until something changes, such as a fighter that is free again. Energy
  // doesn't grow meanwhile.
  if (!play() && _player.isEnergyPaused()) rest();
}

/// Battle time of the next tap. Draws one random number for how well it is timed.
double GenericStrategy::tapTime(const ComboScheduler& combo) {
  const ComboChance chance =
      _player.fighters().empty() ? ComboChance{} : _player.fighters().front()->data().comboChance;
  const double sum = std::max(1, chance.bad + chance.good + chance.perfect);
  const int grade = _random.discreteRandom({chance.bad / sum, (chance.bad + chance.good) / sum});
  return std::min(combo.barStart() + kTapMoments[grade - 1], combo.barEnd() + std::min(0.0, _rule->interval));
}

/// Interrupts the rival's combo once it has two skills.
void GenericStrategy::interruptCombo(const ComboScheduler& combo) {
  if (combo.count() < 2 || !_logic.battle().setup.breakingEnabled || !combo.canBeInterrupted()) return rest();
  double needed = std::numeric_limits<double>::infinity();
  for (const AIRule& rule : _setup.rules) {
    if (!rule.rageMax || !Actions(rule).uniques) continue;
    for (const Unit* unit : _player.fighters()) {
      if (!unit->canFireUniqueSkill()) continue;
      if (_player.energy() < unit->data().breakEnergy) {
        needed = std::min(needed, unit->data().breakEnergy);
        continue;
      }
      BattleInput input{_player.id(), BattleOp::kExertUniqueSkill};
      input.actor = unit->id();
      _send(input);
      return;
    }
  }
  restForEnergy(needed);
}

bool GenericStrategy::isPlayable(const Unit& unit, int window) const {
  // The rage comes first, because that is quickly checked, and most fighters have too little.
  if (window == 0) return unit.rage.isFull() && unit.canFireUniqueSkill() && allows(unit, &Actions::uniques);
  const SkillCard* card = unit.card(window);
  return card && card->checkAvailability() && card->actualCost() <= _player.energy() && allows(unit, &Actions::cards);
}

GenericStrategy::Choice GenericStrategy::choose() {
  std::vector<Choice> cards, uniques;
  const bool playsCards = _allowed.cards && (!_logic.combo() || _logic.combo()->minimalLevel() <= 1);
  for (Unit* unit : _player.fighters()) {
    if (_allowed.uniques && isPlayable(*unit, 0)) uniques.push_back({unit, 0});
    for (int window = 1; playsCards && window <= static_cast<int>(unit->cards.size()); ++window)
      if (isPlayable(*unit, window)) cards.push_back({unit, window});
  }
  const std::vector<Choice>& pool = cards.empty() || (!uniques.empty() && !_rule->uniqueLast) ? uniques : cards;
  if (pool.empty()) return {};
  if (_rule->costliestFirst && &pool == &cards) {
    const auto cost = [](const Choice& choice) { return choice.actor->card(choice.window)->actualCost(); };
    return *std::ranges::max_element(pool, [&](const Choice& a, const Choice& b) { return cost(a) < cost(b); });
  }
  return _rule->inCellOrder ? pool.front() : pool[_random.random(static_cast<int>(pool.size())) - 1];
}

bool GenericStrategy::play() {
  const Choice choice = choose();
  if (!choice) return false;
  aim();
  BattleInput input{_player.id(), choice.window ? BattleOp::kExertSkill : BattleOp::kExertUniqueSkill};
  input.actor = choice.actor->id();
  input.idx = choice.window;
  if (choice.window) input.id = choice.actor->card(choice.window)->id;
  return bool(_send(input));
}

void GenericStrategy::aim() {
  if (_player.isTargetChosen() && _player.target()->isAlive()) return;
  const std::string_view mode = _rule->targetMode;
  const bool again = mode == "RANDOM_PER_ACTION" || (mode == "RANDOM_ON_START" && _player.target() != _lastTarget);
  if (again) _send({_player.id(), BattleOp::kSwitchTarget});
  _lastTarget = _player.target();
}

}  // namespace qel
