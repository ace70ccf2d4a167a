#include "qel/battle/core/skill/Run.h"

#include <algorithm>

#include "common/Number.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BuffSystem.h"
#include "qel/battle/core/FormationSystem.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/SkillCards.h"
#include "qel/battle/core/skill/SkillRuntime.h"

namespace qel {

Run::Run(SkillRuntime& runtime, std::shared_ptr<const BattleSkill> skill, const SkillAction& action, Unit& actor,
         WorkId id)
    : actor(actor), _runtime(runtime), _skill(std::move(skill)), _action(action), _id(id) {}

Run::~Run() = default;

BattleContext& Run::battle() const { return _runtime.battle; }
double Run::now() const { return battle().timers.now(); }

// --- time

void Run::wakeAt(double time) {
  put(time, 0, [this] { resume(); });
}

void Run::later(double delay, std::function<void()> call) { put(now() + delay, 1, std::move(call)); }

void Run::put(double time, int rank, std::function<void()> call) {
  if (_over) return;
  _pending.push_back({std::max(time, now()), rank, ++_sequence, std::move(call)});
  if (!_waking) arm();
}

void Run::arm() {
  battle().timers.cancel(_timer);
  if (_over || _pending.empty()) return;
  double next = _pending.front().time;
  for (const Pending& pending : _pending) next = std::min(next, pending.time);
  _timer = battle().timers.at(next, [run = shared_from_this()] { run->wake(); });
}

void Run::wake() {
  battle().timers.cancel(_timer);
  _waking = true;
  while (!_over && !_pending.empty()) {
    const auto next = std::min_element(_pending.begin(), _pending.end(), [](const Pending& a, const Pending& b) {
      return std::tie(a.time, a.rank, a.sequence) < std::tie(b.time, b.rank, b.sequence);
    });
    if (next->time > now()) break;
    const std::function<void()> call = std::move(next->call);
    _pending.erase(next);
    call();
  }
  _waking = false;
  if (_over) {
    _steps = {};  // it was stopped in the middle of a step
    return;
  }
  _runtime.settle(*this);
  if (!_over) arm();
}

void Run::resume() {
  if (!_steps.done()) _steps.resume();
}

double Run::battleTime() const { return battle().fightTime(); }
bool Run::againstEnvironment() const { return battle().setup.isPve; }

// --- the skill itself

bool Run::levelZero() const { return _skill->definition.form.levelZero; }
bool Run::awakened() const { return _skill->definition.form.awakened; }
bool Run::debut() const { return _skill->definition.form.debut; }
int Run::level() const { return _skill->data.level; }
const DamageFactor& Run::damageFactor() const { return _skill->damage; }

double Run::factor(std::string_view name, double fallback) const {
  const Value* value = _skill->data.args.find(name);
  return value ? value->number(fallback) : fallback;
}

// --- fighters

std::vector<Unit*> Run::friends() const { return battle().livingUnits(actor.side()); }
std::vector<Unit*> Run::enemies() const { return battle().livingUnits(opposeBattleSide(actor.side())); }

namespace {

std::vector<Unit*> filter(std::vector<Unit*> units, const Selector& which) {
  std::erase_if(units, [&](const Unit* unit) { return !which(*unit); });
  return units;
}

}  // namespace

std::vector<Unit*> Run::friends(const Selector& which) const { return filter(friends(), which); }
std::vector<Unit*> Run::enemies(const Selector& which) const { return filter(enemies(), which); }

std::vector<Unit*> Run::everybody() const {
  std::vector<Unit*> units = friends();
  for (Unit* enemy : enemies()) units.push_back(enemy);
  return units;
}

std::vector<Unit*> Run::firstEnemyRow() const {
  const std::vector<Unit*> all = enemies();  // in cell order, so row by row
  return all.empty() ? all : filter(all, rowOf(*all.front()));
}

std::vector<Unit*> Run::lastEnemyRow() const {
  const std::vector<Unit*> all = enemies();
  return all.empty() ? all : filter(all, rowOf(*all.back()));
}

Selector Run::inBackRow() const {
  return [back = battle().field.capacity() / 3](const Unit& unit) { return unit.position().rank == back; };
}

std::vector<Unit*> Run::pick(int count, std::vector<Unit*> from) {
  std::vector<Unit*> picked;
  while (count-- > 0 && !from.empty()) {
    const int place = random(1, static_cast<int>(from.size())) - 1;
    picked.push_back(from[place]);
    from.erase(from.begin() + place);
  }
  return picked;
}

// --- chance

bool Run::test(double chance) { return probTest(chance, battle().random); }
int Run::random(int low, int high) { return battle().random.random(low, high); }
double Run::chanceOn(const Unit& unit, double chance) const {
  return evalProb1(snapshot(actor), snapshot(unit), chance);
}
bool Run::manages(double chance) { return test(evalProb2(chance)); }

// --- numbers

bool Run::hasBreak(int place) const {
  const std::vector<int>& breaks = actor.data().potentialBreaks;
  return place <= static_cast<int>(breaks.size()) && breaks[place - 1] == 1;
}

int Run::countBreaks() const {
  const std::vector<int>& breaks = actor.data().potentialBreaks;
  return static_cast<int>(std::count(breaks.begin(), breaks.end(), 1));
}

// --- damage and healing

Damage Run::strike(const Unit& unit) { return strike(snapshot(actor), snapshot(unit)); }

Damage Run::strike(const UnitSnapshot& self, const UnitSnapshot& enemy, const DamageFactor& factor) {
  return evalDamage(self, enemy, factor, _skill->data.kind, _use.combo, battle().random);
}

void Run::hit(Unit& unit, const Damage& damage) {
  if (!unit.isAlive()) return;
  const HurtResult result = battle().health().applyDamage(&actor, unit, damage, _id);
  _hurts.push_back({&unit, result.eft, damage.crit, damage.block, result.deadly});
}

void Run::hits(Unit& unit, const Damage& damage, const Hits& hits) {
  for (const Hit& next : hits) {
    const Damage part = damage * next.share;
    if (next.at <= 0)
      hit(unit, part);
    else
      later(next.at, [this, &unit, part] { hit(unit, part); });
  }
}

void Run::heal(Unit& unit, double amount) { battle().health().applyRecovery(unit, amount, _id); }

double Run::recovery(const UnitSnapshot& healer, const UnitSnapshot& healee, RecoveryFactor fallback) const {
  const Value& factors = _skill->data.args["cureFactor"];
  if (factors.isList()) fallback = {factors.at(0).number(), factors.at(1).number()};
  return evalRecovery(healer, healee, fallback);
}

// --- rage, energy and cards

void Run::giveRage(Unit& unit, double amount) {
  if (unit.onField() && unit.visible) battle().rage().recover(unit, amount, _id);
  buff(unit, {.display = {"RPUp"}, .lasts = 3000}, {onlyShown()});
}

void Run::takeRage(Unit& unit, double amount) {
  if (unit.onField() && unit.visible) battle().rage().damage(unit, amount, _id);
  buff(unit, {.display = {"RPDown"}, .lasts = 3000}, {onlyShown()});
}

double Run::energy() const { return floorFixed(actor.owner().energy() / 1000); }

void Run::giveEnergy(double amount, double delay) {
  BattlePlayer& player = actor.owner();
  if (delay <= 0) return player.gainEnergy(amount);
  battle().timers.after(delay,
                        [&player, amount] { player.gainEnergy(amount); });  // also when the skill is over by then
}

void Run::takeEnergy(Unit& unit, double amount) {
  unit.owner().setEnergy(unit.owner().energy() - amount);
  unit.owner().recordEnergyStatus();
}

void Run::renewCard(Unit& unit, int place) {
  if (const SkillData* skill = unit.skill(cardKind(place)); skill && unit.isAlive())
    renewSkillCard(battle(), unit, *skill);
}

// --- buffs

void Run::buff(BattleEntity& target, const BuffWords& words, std::initializer_list<EffectWord> effects) {
  if (target.asUnit() && !target.asUnit()->onField()) return;
  BuffConfig config;
  for (const std::string& display : words.display)
    if (!display.empty()) config.display.push_back(display);
  config.duration = words.lasts;
  config.times = words.until.times;
  config.event = words.until.event;
  config.filter = words.until.filter;
  config.tags = words.tags;
  config.group = words.group;
  config.limit = words.limit;
  BuffEffects made;
  for (const EffectWord& effect : effects) made.push_back(effect.make());
  battle().buffs().apply(target, config, std::move(made), &actor, _id);
}

void Run::buffPlayer(Unit& unit, const BuffWords& words, EffectWord effect) { buff(unit.owner(), words, {effect}); }

int Run::dispel(BattleEntity& target, std::string_view tag, int most) {
  return battle().buffs().dispel(target, tag, _id, most);
}

int Run::strip(BattleEntity& target, std::string_view tag, int most) {
  const int count = dispel(target, tag, most);
  if (count) buff(target, {.display = {"Dispel"}, .lasts = 3600}, {onlyShown()});
  return count;
}

void Run::restartBuffs(BattleEntity& target, std::string_view tag) { battle().buffs().restartTiming(target, tag); }

// --- other skills, other forms

void Run::handOver(Unit& unit, SkillKind kind, Unit* target) { _runtime.handOver(*this, unit, kind, target); }

void Run::transfigure(Unit& unit, std::string_view state, const Look& look) {
  unit.figureState = state;
  unit.model = look.model;
  unit.rarity = look.rarity;
  unit.sect = look.sect;
  unit.tags.clear();
  unit.tags.add(look.tags);
  record::Transfigure event;
  static_cast<record::UnitInfo&>(event) = unit.information();
  battle().record(unit, std::move(event));
}

double& Run::note(std::string_view name) { return battle().buffs().counter(actor.owner(), name); }

bool Run::takeOff(Unit& unit) {
  if (unit.dying || !battle().formation().expelFighter(unit)) return false;
  unit.visible = false;
  battle().field.erase(unit);
  _runtime.stopRunsAround(unit, *this);
  _runtime.clearTriggers(unit);
  return true;
}

bool Run::flee(double duration) {
  if (!takeOff(actor)) return false;
  battle().record(actor, record::Flee{duration, _id});
  return true;
}

bool Run::expel(Unit& unit, std::string_view animation) {
  if (!takeOff(unit)) return false;
  battle().record(unit, record::Expelled{std::string(animation), _id});
  return true;
}

// --- what the scene shows

void Run::mark(Unit& unit, std::string_view role) { battle().record(unit, record::AddRoles{_id, {std::string(role)}}); }

void Run::mark(const std::vector<Unit*>& units, std::string_view role) {
  for (Unit* unit : units) mark(*unit, role);
}

void Run::unmark(const std::vector<Unit*>& units, std::string_view role) {
  for (Unit* unit : units) battle().record(*unit, record::DelRoles{{_id, {std::string(role)}}});
}

void Run::runAndPlay(const BattlePosition& place, std::string_view animation, double runTime) {
  record::Animation sequence;
  record::Animation& run = sequence.seq.emplace_back();
  run.name = "run";
  run.dur = runTime;
  run.loop = -1;
  run.move = {place, runTime};
  sequence.seq.emplace_back().name = animation;
  perform(actor, std::move(sequence));
}

void Run::play(std::string_view animation) {
  record::Animation played;
  played.name = animation;
  perform(actor, std::move(played));
}

void Run::perform(Unit& unit, record::Animation animation) {
  battle().record(unit, record::Perform{_id, std::move(animation)});
}

void Run::say(Unit& unit, std::string_view textKey, double duration, double delay) {
  battle().record(unit, record::Speak{{{std::string(textKey), duration}}, "", delay});
}

void Run::show(Unit& unit, record::PlayVFX effect) { battle().record(unit, std::move(effect)); }

void Run::showEnergyGain() {
  record::PlayVFX effect;
  effect.anim = "CollectEnergy";
  effect.receiver = actor.owner().id();
  show(actor, std::move(effect));
}

// --- lists

namespace {

template <class Less>
std::vector<Unit*> sorted(std::vector<Unit*> units, Less less) {
  std::stable_sort(units.begin(), units.end(), less);
  return units;
}

}  // namespace

std::vector<Unit*> byHealth(std::vector<Unit*> units) {
  return sorted(std::move(units), [](const Unit* a, const Unit* b) { return a->health.ratio() < b->health.ratio(); });
}

std::vector<Unit*> byAttack(std::vector<Unit*> units) {
  return sorted(std::move(units),
                [](const Unit* a, const Unit* b) { return a->attributes.atk.value() > b->attributes.atk.value(); });
}

std::vector<Unit*> first(int count, std::vector<Unit*> units) {
  if (static_cast<int>(units.size()) > count) units.resize(count);
  return units;
}

}  // namespace qel
