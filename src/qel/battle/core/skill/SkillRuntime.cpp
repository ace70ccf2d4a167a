/*
 * Runs the skills of a battle on its timers. Skills that fighters use come through start() as
 * Casts and keep their actor busy until freeActor(); reactions, scheduled actions and effects go
 * through actAtOnce() and keep nobody busy. Runs under way are in _runs until finish() takes them
 * out, reports to whoever started the skill and lets a waiting synchronized effect begin. Being
 * released and being over are separate states: a run can free its actor and still have steps to
 * do. Callbacks and reactions can change the lists, so several loops work on copies.
 */
#include "qel/battle/core/skill/SkillRuntime.h"

#include <cmath>

#include "common/Log.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BuffSystem.h"
#include "qel/battle/core/SkillTask.h"

namespace qel {
namespace {

/// Makes a skill from data that belongs to no fighter. The skill keeps the data.
std::shared_ptr<BattleSkill> skillOf(SkillData data) {
  // `data` has to be declared before `skill`, because members are constructed in that order and
  // the skill is built from it.
  struct Kept {
    explicit Kept(SkillData data) : data(std::move(data)), skill(this->data) {}
    const SkillData data;
    BattleSkill skill;
  };
  const auto kept = std::make_shared<Kept>(std::move(data));
  // Shares ownership of the whole Kept while pointing at its skill, so the data lives as long as
  // any copy of this pointer.
  return {kept, &kept->skill};
}

}  // namespace

std::unique_ptr<BattleSkillSystem> makeSkillSystem(BattleContext& battle) {
  return std::make_unique<SkillRuntime>(battle);
}

SkillRuntime::~SkillRuntime() {
  // Steps are destroyed before the fighters that they refer to.
  for (const auto& run : _runs) run->_steps = {};
}

void SkillRuntime::buildSkills(Unit& unit) {
  unit.battleSkills.reserve(unit.data().skills.size());
  for (const SkillData& data : unit.data().skills) {
    unit.battleSkills.push_back(std::make_shared<BattleSkill>(data));
    listen(&unit, unit.side(), unit.battleSkills.back());
  }
}

void SkillRuntime::buildEnvironment(int side, const std::vector<SkillData>& skills) {
  for (const SkillData& data : skills) listen(nullptr, side, std::make_shared<BattleSkill>(data));
}

void SkillRuntime::listen(Unit* unit, int side, const std::shared_ptr<BattleSkill>& skill) {
  for (const SkillAction& action : skill->definition.actions) {
    if (!action.trigger && !action.schedule) continue;
    const auto listener = std::make_shared<Listener>(Listener{unit, side, skill, &action});
    if (action.trigger) {
      _listeners[static_cast<std::size_t>(*action.trigger)].push_back(listener);
    } else {
      _scheduled.push_back(listener);
      // A moment that is due right now still counts.
      schedule(listener, std::nextafter(battle.timers.now(), -1.0));
    }
  }
}

void SkillRuntime::schedule(const std::shared_ptr<Listener>& listener, double after) {
  const std::optional<double> next = listener->action->schedule->next(after);
  if (!next) return;
  listener->timer = battle.timers.at(*next, [this, listener, moment = *next] {
    // The next moment is set up before the reaction. If the reaction clears the triggers,
    // clearTriggers() then cancels that timer too; the other way round, the schedule would go on.
    schedule(listener, moment);
    react(*listener, std::make_shared<Reaction::Event>());
  });
}

void SkillRuntime::clearTriggers(Unit& unit) {
  const auto isIts = [&](const std::shared_ptr<Listener>& listener) {
    if (listener->unit != &unit) return false;
    battle.timers.cancel(listener->timer);
    return true;
  };
  for (Listeners& listeners : _listeners) std::erase_if(listeners, isIts);
  std::erase_if(_scheduled, isIts);
}

RunId SkillRuntime::start(SkillUse use) {
  Unit& actor = *use.actor;
  std::shared_ptr<BattleSkill> skill;
  for (const auto& owned : actor.battleSkills)
    if (owned->data.kind == use.kind) skill = owned;
  // A fighter without a skill of that kind uses the plain attack.
  if (!skill) {
    SkillData plain;
    plain.id = "PLAIN_ATTACK";
    plain.proto = plain.id;
    plain.kind = use.kind;
    skill = skillOf(std::move(plain));
    actor.battleSkills.push_back(skill);
  }
  const RunId id = battle.newRunId();
  const SkillAction* action = skill->definition.entry(actor.figureState);
  Unit* target = use.target ? use.target : anyTargetFor(actor);
  // Used when there is no action or no target. The run still begins, and its busy time ends after
  // 0 milliseconds, so the callbacks in `use` are not left waiting.
  static const SkillAction kNothing{"main", [](Run&) { return Steps(); }, 0};
  if (!action || !target) action = &kNothing;
  const auto run = std::make_shared<Cast>(*this, skill, *action, actor, target ? *target : actor, id, use.actcnt);
  run->_use = std::move(use);
  begin(run, target);
  return id;
}

void SkillRuntime::begin(const std::shared_ptr<Run>& run, Unit* target) {
  const SkillAction& action = run->_action;
  _runs.push_back(run);
  run->_start = battle.timers.now() + (action.cutIn.empty() ? 0 : kCutInTime);
  const double busy = startSteps(*run, target);
  battle.record(run->actor, record::BeginSkill{run->_id, target ? target->id() : "",
                                               run->_skill->data.id + ":" + action.name, action.cutIn, busy});
}

double SkillRuntime::startSteps(Run& run, Unit* target) {
  const SkillAction& action = run._action;
  const double now = battle.timers.now();
  run._arrival = run._start + (action.runs ? kRunTime : 0);
  run._held = {&run.actor};
  if (target && target != &run.actor) run._held.push_back(target);
  // Counted down again in releaseUnits(). An actor that is its own target is in the list once, so
  // it is counted once.
  for (Unit* unit : run._held) ++unit->references;
  run._goesTo = target;

  // Room for a few hits, the next step and the end.
  run._pending.reserve(8);
  run._steps = action.play(run);
  run.wakeAt(action.opensDuringCutIn ? now : run._start);
  const bool hasEnd = action.duration != kUntilDone;
  // Rank 2 marks the end of the busy time, which endIfDone() doesn't count as work left to do. A
  // plain reference to the run is enough, because finish() clears what is pending.
  if (hasEnd) run.addPending(run._arrival + action.duration, 2, [this, &run] { freeActor(run, "done"); });
  run.setTimer();
  // Counted from now, so with a cut-in and a run to the target, a duration of 1867 gives
  // kCutInTime + kRunTime + 1867. For kUntilDone the length isn't known yet, and 0 is reported.
  return hasEnd ? run._arrival + action.duration - now : 0;
}

void SkillRuntime::retargetSkills(const Unit& fallen) {
  for (const auto& run : std::vector(_runs)) {
    if (run->_over || run->_goesTo != &fallen) continue;
    // Removes the buffs that the run has given to its own actor. When it begins anew, it gives them again.
    const auto given = [&](const Buff& buff) { return buff.runId == run->_id; };
    battle.buffs().dispel(run->actor, given, {}, run->_id);
    if (Unit* next = anyTargetFor(run->actor))
      beginAnew(run, *next);
    else
      drop(*run);
  }
}

void SkillRuntime::drop(Run& run) {
  SkillUse& use = run._use;
  if (use.dropped) {
    // `dropped` takes the place of both callbacks: finish() then calls it as `ended`, and
    // freeActor() finds no `released`.
    use.released = {};
    use.ended = std::move(use.dropped);
  }
  finish(run, false, "abort");
}

void SkillRuntime::beginAnew(const std::shared_ptr<Run>& run, Unit& target) {
  // Doesn't go through finish(), since the use goes on: the callbacks move to the new run, which
  // keeps the id, so stop() still finds it. The references are given back here because
  // startSteps() takes new ones.
  releaseUnits(*run);
  run->_over = true;
  battle.timers.cancel(run->_timer);
  const auto next =
      std::make_shared<Cast>(*this, run->_skill, run->_action, run->actor, target, run->_id, run->_use.actcnt);
  next->_use = std::move(run->_use);
  next->_use.target = &target;
  // A cut-in that still lasts isn't shortened: with a start at 3000, now 2500 gives 3000, and now
  // 3400 gives 3400.
  next->_start = std::max(run->_start, battle.timers.now());
  std::ranges::replace(_runs, run, std::static_pointer_cast<Run>(next));

  const double busy = startSteps(*next, &target);
  battle.record(run->actor, record::NewTarget{run->_id, target.id(), busy});
}

void SkillRuntime::releaseUnits(Run& run) {
  for (Unit* unit : run._held) --unit->references;
  run._held.clear();
}

void SkillRuntime::endIfDone(Run& run) {
  if (run._over) return;
  // The run is idle when its steps have ended, the skills it started are over, and nothing but the
  // end of the busy time is pending.
  const bool idle = run._steps.done() && run._unfinishedRuns == 0 &&
                    std::ranges::none_of(run._pending, [](const auto& next) { return next.rank < 2; });
  if (!idle) return;
  // No timer frees the actor in this case. With a fixed duration, the run isn't finished here
  // before that timer has released it.
  if (run._action.duration == kUntilDone) freeActor(run, "done");
  if (run._released) finish(run, true, "done");
}

void SkillRuntime::freeActor(Run& run, const char* reason) {
  // Runs from actAtOnce() are released from the start, so they leave no EndSkill record.
  if (run._released) return;
  run._released = true;
  _idleSince = battle.timers.now();
  releaseUnits(run);
  battle.record(run.actor, record::EndSkill{run._id, reason});
  if (run._use.released) run._use.released();
}

void SkillRuntime::finish(Run& run, bool completed, const char* reason) {
  if (run._over) return;
  // _runs may hold the last reference, and the run is still needed after it is erased there.
  const std::shared_ptr<Run> self = run.shared_from_this();
  run._over = true;
  run._pending.clear();
  battle.timers.cancel(run._timer);
  // While _waking is set, the call may come from the run's own steps, and a coroutine must not be
  // destroyed while it is running.
  if (!run._waking) run._steps = {};
  std::erase(_runs, self);
  freeActor(run, reason);
  if (!completed)
    for (const RunId other : run._startedRuns) stop(other, reason);
  if (run._use.ended) run._use.ended({run._id, completed, std::move(run._hurts), run._use.target});
  // Effects wait in the order they came, and the first whose actor is free of synchronized effects
  // starts. When that one finishes, its own finish() looks for the next.
  const auto next = std::ranges::find_if(_locked, [this](const auto& one) { return !isLocked(*one); });
  if (next == _locked.end()) return;
  const std::shared_ptr<Run> freed = *next;
  _locked.erase(next);
  actAtOnce(freed);
}

void SkillRuntime::stop(RunId runId, const char* reason) {
  for (const auto& run : _runs)
    if (run->_id == runId) return finish(*run, false, reason);
}

void SkillRuntime::stopActionsOf(Unit& unit, const char* reason) {
  // Waiting effects go first, or the finish() calls below could start them.
  std::erase_if(_locked, [&](const auto& run) { return &run->actor == &unit; });
  for (const auto& run : std::vector(_runs))
    if (&run->actor == &unit) finish(*run, false, reason);
}

void SkillRuntime::stopRunsAround(const Unit& unit, const Run& except) {
  // A run that has released its units holds nobody, so it isn't stopped here.
  for (const auto& run : std::vector(_runs))
    if (run.get() != &except && std::ranges::find(run->_held, &unit) != run->_held.end())
      finish(*run, false, "affected");
}

double SkillRuntime::duration(const Unit& actor, SkillKind kind) const {
  // The estimate for skills whose duration is kUntilDone.
  constexpr double kUsually = 2000;
  for (const auto& skill : actor.battleSkills) {
    if (skill->data.kind != kind) continue;
    const SkillAction* action = skill->definition.entry(actor.figureState);
    if (!action) return 0;
    return (action->duration == kUntilDone ? kUsually : action->duration) + (action->runs ? kRunTime : 0) +
           (action->cutIn.empty() ? 0 : kCutInTime);
  }
  return rules::kPlainDuration;
}

bool SkillRuntime::isIdle() const {
  return std::ranges::all_of(_runs, [](const auto& run) { return run->_released; });
}

void SkillRuntime::trigger(Trigger trigger, const TriggerData& data) {
  const bool ownOnly = trigger == Trigger::SelfEnter || trigger == Trigger::SelfWillDie;
  const Listeners& listeners = _listeners[static_cast<std::size_t>(trigger)];
  // Collected first, because a reaction may add and remove listeners.
  Listeners woken;
  woken.reserve(listeners.size());
  for (const auto& listener : listeners)
    if (ownOnly ? listener->unit == data.actor : !listener->action->ownSkillsOnly || actorOf(*listener) == data.actor)
      woken.push_back(listener);
  if (woken.empty()) return;

  const auto event = std::make_shared<Reaction::Event>(Reaction::Event{
      data.actor, data.target, data.player ? data.player->side() : 0, {}, data.kind, data.actcnt, data.grade, {}});
  if (data.units) event->units = *data.units;
  if (data.report) event->hurts = data.report->hurts;
  // `woken` keeps the listeners alive, so one that an earlier reaction has removed still reacts to
  // this event.
  for (const auto& listener : woken) react(*listener, event);
}

Unit* SkillRuntime::actorOf(const Listener& listener) const {
  if (listener.unit) return listener.unit;
  const std::vector<Unit*> side = battle.livingUnits(listener.side);
  return side.empty() ? nullptr : side.front();
}

void SkillRuntime::react(const Listener& listener, std::shared_ptr<const Reaction::Event> event) {
  if (Unit* actor = actorOf(listener))
    actAtOnce(std::make_shared<Reaction>(*this, listener.skill, *listener.action, *actor, battle.newRunId(),
                                         std::move(event)));
}

void SkillRuntime::runEffect(std::string_view definition, const Value& args, Unit& actor) {
  SkillData data;
  data.id = data.proto = definition;
  data.kind = SkillKind::Passive;
  data.args = args;
  const auto skill = skillOf(std::move(data));
  const SkillAction* action = skill->definition.entry("");
  // The run made below is no Cast, so an action that runs to a target can't be played.
  if (!action || action->runs) return Log("battle").warn("{} is no effect", definition);
  actAtOnce(std::make_shared<Run>(*this, skill, *action, actor, battle.newRunId()));
}

bool SkillRuntime::isLocked(const Run& run) const {
  // The run that is asked about must not be in _runs yet, or it would lock itself out.
  return run._action.synchronized && std::ranges::any_of(_runs, [&](const auto& other) {
           return other->_action.synchronized && &other->actor == &run.actor;
         });
}

void SkillRuntime::actAtOnce(const std::shared_ptr<Run>& run) {
  if (isLocked(*run)) return _locked.push_back(run);
  run->_arrival = battle.timers.now();
  // Reactions and effects keep nobody busy.
  run->_released = true;
  _runs.push_back(run);
  // wake() runs the steps within this call, so no timer is needed yet.
  run->_waking = true;
  run->_steps = run->_action.play(*run);
  if (!run->_steps.done()) run->wakeAt(run->_arrival);
  run->wake();
}

void SkillRuntime::startOtherSkill(Run& from, Unit& unit, SkillKind kind, Unit* target) {
  // The target is chosen before the skill starts, because passive skills that react to it ask for the target.
  if (!target || !target->isAlive()) target = anyTargetFor(unit);
  if (!target || !unit.isAlive() || !unit.skill(kind)) return;
  // Counted up before the task starts, so that `ended` can't count down first.
  ++from._unfinishedRuns;
  SkillUse use;
  use.target = target;
  use.actcnt = from._use.actcnt;
  use.combo = from._use.combo;
  // Owning the parent keeps it alive until the report comes. The hurts then join the parent's, so
  // that they appear in its own report.
  use.ended = [this, parent = from.shared_from_this()](const SkillReport& report) {
    parent->_hurts.insert(parent->_hurts.end(), report.hurts.begin(), report.hurts.end());
    --parent->_unfinishedRuns;
    endIfDone(*parent);
  };
  // The id is kept so that finish() can stop the started run when this one is broken off.
  from._startedRuns.push_back(startSkillTask(battle, SkillTask::startedBySkill(unit, kind), std::move(use), {}));
}

Unit* SkillRuntime::anyTargetFor(const Unit& unit) const {
  Unit* target = unit.owner().target();
  return target && target->isAlive() ? target : unit.owner().nextTarget();
}

}  // namespace qel
