/*
 * Runs one use of a skill as a coroutine on battle time. Awaiting a moment or delaying a call puts
 * an entry in `_pending`; one timer is set for the earliest entry, and wake() makes the due calls
 * in a fixed order before it sets the next timer. Between waits the steps call the functions here,
 * which pick fighters, draw numbers and hand damage, buffs and rage to the battle's systems. What
 * the scene shows is only recorded. Once `_over` is set, no pending call is added or made.
 */
#include "qel/battle/core/skill/Run.h"

#include <algorithm>

#include "common/Number.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BuffSystem.h"
#include "qel/battle/core/FormationSystem.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/RageSystem.h"
#include "qel/battle/core/SkillCards.h"
#include "qel/battle/core/skill/SkillRuntime.h"

namespace qel {

// The skill is shared with the run, but the action and the actor are held by reference and have to
// outlive it.
Run::Run(SkillRuntime& runtime, std::shared_ptr<const BattleSkill> skill, const SkillAction& action, Unit& actor,
         RunId id)
    : actor(actor), _runtime(runtime), _skill(std::move(skill)), _action(action), _id(id) {}

Run::~Run() = default;

BattleContext& Run::battle() const { return _runtime.battle; }
double Run::now() const { return battle().timers.now(); }

// --- time

void Run::wakeAt(double time) {
  addPending(time, 0, [this] { resume(); });
}

void Run::delayCall(double delay, std::function<void()> call) { addPending(now() + delay, 1, std::move(call)); }

void Run::addPending(double time, int rank, std::function<void()> call) {
  if (_over) return;
  // A time in the past becomes now: a wait until 300 that is asked for at 500 is due at 500. The
  // sequence number keeps calls of equal time and rank in the order in which they were added.
  _pending.push_back({std::max(time, now()), rank, ++_sequence, std::move(call)});
  // While wake() is making calls it looks through the list again after each one and sets the timer
  // itself at the end.
  if (!_waking) setTimer();
}

// Replaces the old timer, so that a run has one at most. The list is unsorted, hence the search
// for the earliest time.
void Run::setTimer() {
  battle().timers.cancel(_timer);
  if (_over || _pending.empty()) return;
  double next = _pending.front().time;
  for (const Pending& pending : _pending) next = std::min(next, pending.time);
  // The timer is cancelled when the run ends, so `this` stays valid.
  _timer = battle().timers.at(next, [this] { wake(); });
}

void Run::wake() {
  // Keeps this object alive, because one of the calls may end the run.
  const std::shared_ptr<Run> self = shared_from_this();
  battle().timers.cancel(_timer);
  // From here on addPending() only adds to the list, and the loop below also makes new calls that
  // are due at once.
  _waking = true;
  while (!_over && !_pending.empty()) {
    // At the same time a step (rank 0) goes before a delayed hit (rank 1), even if the hit was
    // added first.
    const auto next = std::ranges::min_element(_pending, [](const Pending& a, const Pending& b) {
      return std::tie(a.time, a.rank, a.sequence) < std::tie(b.time, b.rank, b.sequence);
    });
    if (next->time > now()) break;
    // The call is taken out before it is made, because it may add to `_pending`, which can move
    // the elements and leave `next` invalid.
    const std::function<void()> call = std::move(next->call);
    // _pending has no order, so the last call fills the gap.
    *next = std::move(_pending.back());
    _pending.pop_back();
    call();
  }
  _waking = false;
  if (_over) {
    // The run was stopped by one of its own steps, so they can be destroyed only now.
    _steps = {};
    return;
  }
  // This may end the run, so `_over` is tested again before a new timer is set.
  _runtime.endIfDone(*this);
  if (!_over) setTimer();
}

void Run::resume() {
  // A wait has ended, so from now on the skill keeps its target even if that fighter falls.
  _goesTo = nullptr;
  if (!_steps.done()) _steps.resume();
}

// A step that calls this still runs on to its next wait. With `_over` set, addPending() refuses
// that wait, and wake() destroys the steps after the call has returned.
void Run::exitSkill() { _runtime.finish(*this, true, "exit"); }
double Run::battleTime() const { return battle().fightTime(); }
bool Run::isBattleForPVE() const { return battle().setup.isPve; }

// --- the skill itself

bool Run::levelZero() const { return _skill->definition.form.levelZero; }
bool Run::awakened() const { return _skill->definition.form.awakened; }
bool Run::debut() const { return _skill->definition.form.debut; }
int Run::level() const { return _skill->data.level; }
const DamageFactor& Run::dmgFactor() const { return _skill->damage; }

double Run::arg(std::string_view name, double fallback) const {
  const Value* value = _skill->data.args.find(name);
  return value ? value->number(fallback) : fallback;
}

// --- fighters

std::vector<Unit*> Run::friendUnits() const { return battle().livingUnits(actor.side()); }
std::vector<Unit*> Run::enemyUnits() const { return battle().livingUnits(opposeBattleSide(actor.side())); }

namespace {

std::vector<Unit*> filter(std::vector<Unit*> units, const Selector& which) {
  std::erase_if(units, [&](const Unit* unit) { return !which(*unit); });
  return units;
}

}  // namespace

std::vector<Unit*> Run::friendUnits(const Selector& which) const { return filter(friendUnits(), which); }
std::vector<Unit*> Run::enemyUnits(const Selector& which) const { return filter(enemyUnits(), which); }

std::vector<Unit*> Run::allUnits() const {
  // The actor's side comes first, so the order of the list depends on who acts.
  std::vector<Unit*> units = friendUnits();
  for (Unit* enemy : enemyUnits()) units.push_back(enemy);
  return units;
}

Unit* Run::nextTarget() const { return _runtime.anyTargetFor(actor); }

std::vector<Unit*> Run::randomN(int count, std::vector<Unit*> from) {
  std::vector<Unit*> picked;
  // Stops early when the list runs out: a count of 5 with 3 fighters makes 3 draws and returns all
  // 3. A count of 0 or less makes no draw.
  while (count-- > 0 && !from.empty()) {
    const int place = random(1, static_cast<int>(from.size())) - 1;
    picked.push_back(from[place]);
    // Nobody is picked twice. erase() keeps the others in order, so equal draws pick equal
    // fighters on every device.
    from.erase(from.begin() + place);
  }
  return picked;
}

// --- chance

bool Run::probTest(double chance) { return qel::probTest(chance, battle().random); }
int Run::random(int low, int high) { return battle().random.random(low, high); }
double Run::evalProbValue1(const Unit& unit, double chance) const { return evalProb1(actor, unit, chance); }
double Run::evalProbValue2(double chance) const { return evalProb2(chance); }

// --- numbers

bool Run::hasPotentialBreak(int place) const {
  const std::vector<int>& breaks = actor.data().potentialBreaks;
  // With the breaks {1, 0, 1} the places 1 and 3 are active, 2 is not, and 4 is past the end and
  // gives false. Places start at 1, so 0 must not be passed.
  return place <= static_cast<int>(breaks.size()) && breaks[place - 1] == 1;
}

int Run::potentialBreak() const {
  const std::vector<int>& breaks = actor.data().potentialBreaks;
  return static_cast<int>(std::ranges::count(breaks, 1));
}

// --- damage and healing

Damage Run::evalDamage(const Unit& unit) { return evalDamage(loadUnit(actor), loadUnit(unit)); }

Damage Run::evalDamage(const UnitSnapshot& self, const UnitSnapshot& enemy, const DamageFactor& factor) {
  // Kind and combo come from this run, whatever snapshots are passed in. The draws come from the
  // battle's shared random numbers, so moving this call changes the results of later ones.
  return qel::evalDamage(self, enemy, factor, _skill->data.kind, _use.combo, battle().random);
}

void Run::applyHPDamage(Unit& unit, const Damage& damage) {
  // A hit on a fallen fighter leaves no entry in `_hurts` and doesn't count as having struck.
  if (!unit.isAlive()) return;
  // Cleared before the damage is dealt, so that a target who falls from this very hit isn't taken
  // for one lost on the way, which would start the skill anew.
  _goesTo = nullptr;
  const HurtResult result = battle().health().applyDamage(&actor, unit, damage, _id);
  _hurts.push_back({&unit, result.eft, damage.crit, damage.block, result.deadly});
}

// Splits one evaluated damage into hits without further draws. With the shares 0.4 at 0 and 0.6 at
// 300, the first part lands within this call and the second 300 milliseconds later. Late hits wait
// in `_pending`, so they are dropped if the run ends first. Each one tests again whether the
// fighter is alive.
void Run::applyHPMultiDamage(Unit& unit, const Damage& damage, const Hits& hits) {
  for (const Hit& next : hits) {
    const Damage part = damage * next.share;
    if (next.at <= 0)
      applyHPDamage(unit, part);
    else
      delayCall(next.at, [this, &unit, part] { applyHPDamage(unit, part); });
  }
}

void Run::applyHPRecovery(Unit& unit, double amount) { battle().health().applyRecovery(unit, amount, _id); }

double Run::evalRecovery(const UnitSnapshot& healer, const UnitSnapshot& healee, RecoveryFactor fallback,
                         double extra) const {
  const Value& factors = _skill->data.args["cureFactor"];
  // The row replaces both parts of the fallback, but `extra` is added either way: a `cureFactor`
  // of [1.2, 100] with 50 extra gives {1.2, 150}.
  if (factors.isList()) fallback = {factors.at(0).number(), factors.at(1).number()};
  return qel::evalRecovery(healer, healee, {fallback.a, fallback.b + extra});
}

void Run::applyInstantDeath(Unit& unit) { battle().health().applyInstantDeath(&actor, unit, _id); }

// --- rage, energy and cards

void Run::applyRP(Unit& unit, double amount) {
  applyRPRecovery(unit, amount);
  // The rage itself has changed above; this buff only carries the sign for the scene.
  applyBuff(unit, {.display = {"RPUp"}, .duration = 3000}, {effect::statusEffect()});
}

void Run::applyRPDown(Unit& unit, double amount) {
  applyRPDamage(unit, amount);
  applyBuff(unit, {.display = {"RPDown"}, .duration = 3000}, {effect::statusEffect()});
}

void Run::applyRPRecovery(Unit& unit, double amount) {
  // Fighters who are off the field or invisible keep their rage as it is.
  if (unit.onField() && unit.visible) battle().rage().recover(unit, amount, _id);
}

void Run::applyRPDamage(Unit& unit, double amount) {
  if (unit.onField() && unit.visible) battle().rage().damage(unit, amount, _id);
}

// Only whole points count: 2500 gives 2.
double Run::getEnergy(const BattlePlayer& player) const { return floorFixed(player.energy() / 1000); }
void Run::increaseEnergy(BattlePlayer& player, double amount) { player.gainEnergy(amount); }

void Run::decreaseEnergy(BattlePlayer& player, double amount) {
  player.setEnergy(player.energy() - amount);
  // Recorded after the change, so that the record is made with the new amount.
  player.recordEnergyStatus();
}

void Run::delayIncreaseEnergy(double delay, BattlePlayer& player, double amount) {
  // Uses the battle's timers instead of `_pending` and captures no `this`, so the energy still
  // comes when the run is gone. The player has to outlive the timer.
  battle().timers.after(delay, [&player, amount] { player.gainEnergy(amount); });
}

void Run::renewSkillCard(Unit& unit, int place) {
  // A place without a card gives null, and a fallen fighter gets no card back. The prefix `qel::`
  // below is needed, because the plain name would find this member function.
  if (const SkillData* skill = unit.skill(cardKind(place)); skill && unit.isAlive())
    qel::renewSkillCard(battle(), unit, *skill);
}

// --- buffs

void Run::applyBuff(BattleEntity& target, BuffConfig config, BuffEffects effects) {
  // Only fighters have to be on the field. A target that is no unit passes this test.
  if (target.asUnit() && !target.asUnit()->onField()) return;
  // Callers may pass an empty display name for a buff that shows nothing.
  std::erase_if(config.display, [](const std::string& display) { return display.empty(); });
  battle().buffs().apply(target, std::move(config), std::move(effects), &actor, _id);
}

int Run::dispelBuff(BattleEntity& target, std::string_view tag, int most) {
  const auto goes = [&](const Buff& buff) {
    return buff.hasTag(tag) && (buff.source == &actor || !buff.hasTag("UNDISPELABLE"));
  };
  return battle().buffs().dispel(target, goes, {}, _id, most);
}

int Run::dispel(BattleEntity& target, std::string_view tag, int most) {
  const int count = dispelBuff(target, tag, most);
  // Shown only if a buff was really removed.
  if (count) applyBuff(target, {.display = {"Dispel"}, .duration = 3600}, {effect::statusEffect()});
  return count;
}

void Run::resetBuffsTiming(BattleEntity& target, std::string_view tag) { battle().buffs().restartTiming(target, tag); }

// --- other skills, other forms

void Run::execActiveSkill(Unit& unit, SkillKind kind, Unit* target) {
  _runtime.startOtherSkill(*this, unit, kind, target);
}

void Run::transfigure(Unit& unit, std::string_view figureState, const Look& look) {
  unit.figureState = figureState;
  unit.model = look.model;
  unit.rarity = look.rarity;
  unit.sect = look.sect;
  // The new tags replace the old ones; without clear() the fighter would keep those of its former
  // form.
  unit.tags.clear();
  unit.tags.add(look.tags);
  record::Transfigure event;
  // Copies the fighter's information into the base part of the event. This has to come after the
  // changes above, or the scene would get the old form.
  static_cast<record::UnitInfo&>(event) = unit.information();
  battle().record(unit, std::move(event));
}

double& Run::playerNumber(std::string_view name) { return battle().buffs().counter(actor.owner(), name); }

bool Run::removeFromField(Unit& unit) {
  // Nothing has changed yet when this gives false, so flee() and expel() can return without a
  // record.
  if (unit.dying || !battle().formation().expelFighter(unit)) return false;
  unit.visible = false;
  battle().field.erase(unit);
  // The fighter is off the field by now, so its runs and triggers are cleared last.
  _runtime.stopRunsAround(unit, *this);
  _runtime.clearTriggers(unit);
  return true;
}

bool Run::flee(double duration) {
  if (!removeFromField(actor)) return false;
  battle().record(actor, record::Flee{duration, _id});
  return true;
}

bool Run::expel(Unit& unit, std::string_view animation) {
  if (!removeFromField(unit)) return false;
  battle().record(unit, record::Expelled{std::string(animation), _id});
  return true;
}

// --- what the battle scene shows

void Run::assignRoles(Unit& unit, std::string_view role) {
  battle().record(unit, record::AddRoles{_id, {std::string(role)}});
}

void Run::assignRoles(const std::vector<Unit*>& units, std::string_view role) {
  for (Unit* unit : units) assignRoles(*unit, role);
}

void Run::unassignRoles(const std::vector<Unit*>& units, std::string_view role) {
  for (Unit* unit : units) battle().record(*unit, record::DelRoles{{_id, {std::string(role)}}});
}

// Builds a sequence of two parts, the run and then the animation. It is only a record for the
// scene: the actor's position in the battle isn't changed here.
void Run::performSkillAnimation(const BattlePosition& place, std::string_view animation, double runTime) {
  record::Animation sequence;
  record::Animation& run = sequence.seq.emplace_back();
  run.name = "run";
  run.dur = runTime;
  run.loop = -1;
  run.move = {place, runTime};
  // `run` must not be used after this line, because adding an element may move the first one.
  sequence.seq.emplace_back().name = animation;
  perform(actor, std::move(sequence));
}

void Run::runTo(Unit& whom, const std::pair<double, double>& ranksAndLanes, std::string_view animation) {
  _goesTo = &whom;
  performSkillAnimation(unitPos(whom, ranksAndLanes), animation);
}

void Run::runToRow(Unit& whom, double ranks, std::string_view animation, double lane) {
  _goesTo = &whom;
  // Only the rank follows the fighter: for one in rank 2, `ranks` 1 leads to rank 3 in the given
  // lane, whatever lane the fighter stands in.
  performSkillAnimation({whom.side(), whom.position().rank + ranks, lane}, animation);
}

void Run::perform(std::string_view animation) {
  record::Animation played;
  played.name = animation;
  perform(actor, std::move(played));
}

void Run::perform(Unit& unit, record::Animation animation) {
  battle().record(unit, record::Perform{_id, std::move(animation)});
}

void Run::speak(Unit& unit, std::string_view textKey, double duration, double delay) {
  speak(unit, {{std::string(textKey), duration}}, "", delay);
}

void Run::speak(Unit& unit, std::vector<record::Statement> lines, std::string_view style, double delay) {
  battle().record(unit, record::Speak{std::move(lines), std::string(style), delay});
}

void Run::emote(Unit& unit, std::string_view emotion, double duration, double delay) {
  battle().record(unit, record::Emote{std::string(emotion), duration, delay});
}

void Run::playVFX(Unit& unit, record::PlayVFX effect) { battle().record(unit, std::move(effect)); }

void Run::actionMirror(Unit& unit, Value data) { battle().record(unit, record::ActionMirror{std::move(data)}); }

void Run::playGlobalVFX(record::PlayVFX effect) { battle().recorder.record(kBRMainLine, std::move(effect)); }

void Run::showCollectEnergy() {
  record::PlayVFX effect;
  effect.anim = "CollectEnergy";
  effect.receiver = actor.owner().id();
  playVFX(actor, std::move(effect));
}

// --- what a skill did

Reaction::HurtSum Reaction::sumSkillHurts() const {
  return sumSkillHurts([](const Unit&) { return true; });
}

// Counts hits, not fighters: one hit by two blows adds both to `eft`. A critical blow of 300 and a
// deadly one of 200 give crit true, deadly 1 and eft 500.
Reaction::HurtSum Reaction::sumSkillHurts(const Selector& which) const {
  HurtSum sum;
  for (const SkillHurt& hurt : event.hurts) {
    if (!which(*hurt.unit)) continue;
    sum.crit |= hurt.crit;
    sum.block |= hurt.block;
    sum.deadly += hurt.deadly;
    sum.eft += hurt.eft;
  }
  return sum;
}

// --- lists

std::vector<Unit*> sortBy(std::vector<Unit*> units, char order, double UnitSnapshot::*property) {
  std::vector<std::pair<double, Unit*>> keyed;
  // Each snapshot is taken once, before sorting. For '>' the numbers are negated instead of
  // reversing the result, so equal fighters keep their order: 0.5, 0.9, 0.5 becomes 0.9 and then
  // both 0.5 as they stood.
  for (Unit* unit : units) keyed.emplace_back(UnitSnapshot(*unit).*property * (order == '>' ? -1 : 1), unit);
  std::ranges::stable_sort(keyed, [](const auto& a, const auto& b) { return a.first < b.first; });
  for (std::size_t i = 0; i < units.size(); ++i) units[i] = keyed[i].second;
  return units;
}

std::vector<Unit*> slice(const std::vector<Unit*>& units, int first, int last) {
  const int size = static_cast<int>(units.size());
  // From 5 fighters, 2 to 3 gives the second and third. With `first` beyond the end, or `last`
  // before `first`, both bounds meet and the list is empty.
  first = std::clamp(first - 1, 0, size);
  return {units.begin() + first, units.begin() + std::clamp(last, first, size)};
}

}  // namespace qel
