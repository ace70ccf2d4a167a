/*
 * Carries a buff from its start to its end. apply() decides whether the target takes it, runs its
 * effects, records it, starts its timer and then joins it to its group. A buff ends by its
 * duration or event count, both through timerEnded(), or by a full group, dispel() or cleanup().
 * Each of these takes the buff out of the holder's list before undoEffects() runs, so that code
 * called by an effect no longer finds it there. Buffs of one group share their timers and run out
 * together.
 */
#include "qel/battle/core/BuffSystem.h"

#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/Unit.h"

namespace qel {

namespace {

// Adds an empty group when the id is new. Nothing here drops an empty group before cleanup() does.
BuffHolder::Group& groupOf(BuffHolder& holder, const std::string& id) {
  for (BuffHolder::Group& group : holder.groups)
    if (group.id == id) return group;
  return holder.groups.emplace_back(BuffHolder::Group{id, {}, {}});
}

}  // namespace

std::shared_ptr<Buff> BuffSystem::apply(BattleEntity& target, BuffConfig description, BuffEffects effects, Unit* source,
                                        RunId runId) {
  if (effects.empty()) throw std::invalid_argument("Invalid arguments: a buff without effects");
  // `closed` is set while cleanup() runs, so an effect that is being undone can't bring a new
  // buff. Targets that aren't units skip the field test.
  if (const Unit* unit = target.asUnit(); target.buffs.closed || (unit && !unit->onField())) return nullptr;
  for (const std::string& tag : target.buffs.immuneTags)
    if (std::ranges::find(description.tags, tag) != description.tags.end()) return nullptr;
  // This test comes last because it writes to the record: a buff refused for another reason must
  // leave no protector entries.
  if (isProtected(target, description, source, runId)) return nullptr;

  const auto buff = std::make_shared<Buff>(std::move(description), std::move(effects), source, target);
  const BuffConfig& config = buff->config;
  buff->id = "b" + std::to_string(++_sequence);
  buff->runId = runId;
  // The buff is active and in the list before its effects start, so an effect that ends buffs can
  // find this one too.
  buff->active = true;
  target.buffs.buffs.push_back(buff);

  record::AddBuff added;
  for (const OptionalEffect& effect : buff->effects)
    if (record::EffectDetail detail = effect.take(_battle, *buff); !detail.name.empty())
      added.eft.push_back(std::move(detail));
  added.id = buff->id;
  added.disp = config.display;
  added.dur = config.duration;
  added.group = config.group;
  added.act = runId;
  _battle.record(target, std::move(added));
  // One of its own effects may have ended the buff.
  if (!buff->active) return nullptr;

  if (buff->isTimed()) startTimer(buff);
  if (!config.group.empty()) {
    BuffHolder::Group& group = groupOf(target.buffs, config.group);
    // New members go to the back, so the front is the oldest. With a limit of 3, the fourth member
    // pushes out the first; a limit of 0 means no limit.
    group.members.push_back(buff);
    if (buff->timer) group.timers.push_back(buff->timer);
    while (config.limit > 0 && static_cast<int>(group.members.size()) > config.limit) {
      // This copy keeps the buff alive once both lists have let go of it.
      const std::shared_ptr<Buff> oldest = group.members.front();
      // The oldest buff goes, but its timer still counts for the group.
      group.members.erase(group.members.begin());
      if (removeFromHolder(*oldest)) {
        // The end is recorded under the run that pushed the buff out, not the one that brought it.
        oldest->runId = runId;
        cancelAndRecord(*oldest);
      }
    }
  }
  // Undoing the oldest buff may in turn have ended the new one.
  return buff->active ? buff : nullptr;
}

// Stops only a "DEBUFF" that comes from the other side. Each living protector gets a record entry,
// but one is enough; with none left, the buff goes through.
bool BuffSystem::isProtected(BattleEntity& target, const BuffConfig& config, Unit* source, RunId runId) {
  Unit* unit = target.asUnit();
  if (!unit || !unit->hasStatus(Status::Protege) || !source || source->side() == unit->side()) return false;
  if (source->hasStatus(Status::IgnoreProtect)) return false;
  if (std::ranges::find(config.tags, "DEBUFF") == config.tags.end()) return false;
  bool found = false;
  for (Unit* protector : unit->owner().fighters()) {
    if (protector == unit || !protector->isAlive() || !protector->hasStatus(Status::Protector)) continue;
    _battle.record(*protector, record::Protector{runId});
    found = true;
  }
  if (found) _battle.record(*unit, record::Protege{runId});
  return found;
}

void BuffSystem::startTimer(const std::shared_ptr<Buff>& buff) {
  // A new timer object for each start lets callbacks and counts that still hold an old one see
  // that it no longer runs.
  const auto timer = buff->timer = std::make_shared<BuffTimer>();
  timer->runs = true;
  // Within a group the timer may outlive its buff. timerEnded() finds the group through the buff's target.
  if (buff->config.duration > 0)
    timer->timerId = _battle.timers.after(buff->config.duration, [this, buff, timer] { timerEnded(buff, timer); });
  if (buff->config.times.value > 0) {
    timer->eventsLeft = buff->config.times.value;
    _counting.push_back({buff, timer});
  }
}

// Reached from the clock and from countEvent(); `runs` lets only the first of them through. In a
// group, buffs of 5000 ms put on at 0 and 3000 both stay until 8000: at 5000 the second timer
// still runs, so nothing ends yet.
void BuffSystem::timerEnded(const std::shared_ptr<Buff>& buff, const std::shared_ptr<BuffTimer>& timer) {
  if (!timer->runs) return;
  timer->runs = false;
  // Needed when the event count was used up while the duration is still waiting.
  _battle.timers.cancel(timer->timerId);
  if (buff->config.group.empty()) {
    if (buff->timer == timer && removeFromHolder(*buff)) cancelAndRecord(*buff);
    return;
  }
  for (BuffHolder::Group& group : buff->target.buffs.groups) {
    if (std::ranges::find(group.timers, timer) == group.timers.end()) continue;
    if (std::ranges::any_of(group.timers, [](const auto& other) { return other->runs; })) return;
    group.timers.clear();
    // The group is emptied first, since undoing effects may put new buffs into it. For the same
    // reason the loop over the groups isn't continued afterwards.
    const auto members = std::exchange(group.members, {});
    for (const auto& member : members)
      if (removeFromHolder(*member)) cancelAndRecord(*member);
    return;
  }
}

void BuffSystem::countEvent(const CountedEvent& event) {
  if (_counting.empty()) return;
  // stopTimers() leaves its entries in this list, so they are dropped here at the next event.
  std::erase_if(_counting, [](const Counting& counting) { return !counting.timer->runs; });
  // All buffs that end now are collected first, so that buffs which they bring don't count this event.
  std::vector<Counting> over;
  for (const Counting& counting : _counting) {
    const BuffTimes& times = counting.buff->config.times;
    // An event or filter that isn't set accepts everything.
    if ((times.event && times.event != event.what) || (times.filter && !times.filter(event))) continue;
    if (--counting.timer->eventsLeft == 0) over.push_back(counting);
  }
  for (const Counting& counting : over) timerEnded(counting.buff, counting.timer);
}

// The caller must hold its own shared_ptr, because erasing may release the list's last one.
bool BuffSystem::removeFromHolder(Buff& buff) {
  auto& buffs = buff.target.buffs.buffs;
  const auto found = std::ranges::find_if(buffs, [&](const auto& other) { return other.get() == &buff; });
  if (found == buffs.end()) return false;
  buffs.erase(found);
  return true;
}

record::ClearedBuff BuffSystem::undoEffects(Buff& buff) {
  record::ClearedBuff cleared{buff.id, buff.config.display, {}};
  if (!buff.active) return cleared;
  // Cleared before the effects are undone, so that a call that comes back for the same buff does
  // nothing.
  buff.active = false;
  // Last taken, first undone.
  for (auto effect = buff.effects.rbegin(); effect != buff.effects.rend(); ++effect)
    if (record::EffectDetail detail = effect->cancel(_battle, buff); !detail.name.empty())
      cleared.eft.push_back(std::move(detail));
  return cleared;
}

void BuffSystem::cancelAndRecord(Buff& buff) {
  if (!buff.active) return;
  record::ClrBuff cleared;
  static_cast<record::ClearedBuff&>(cleared) = undoEffects(buff);
  cleared.act = buff.runId;
  _battle.record(buff.target, std::move(cleared));
}

// Matches are collected before any is removed, because undoing effects can change the list. It is
// in order of arrival, so `most` = 2 picks the two oldest matches.
int BuffSystem::dispel(BattleEntity& target, const Condition& condition, const std::vector<std::string>& display,
                       RunId runId, int most) {
  std::vector<std::shared_ptr<Buff>> gone;
  for (const auto& buff : target.buffs.buffs)
    if ((most <= 0 || static_cast<int>(gone.size()) < most) && condition(*buff)) gone.push_back(buff);
  if (gone.empty()) return 0;

  record::ClrBuffs cleared;
  cleared.disp = display;
  cleared.act = runId;
  for (const auto& buff : gone) {
    // The end of another buff may have removed this one.
    if (!removeFromHolder(*buff)) continue;
    if (buff->config.group.empty()) {
      stopTimers(*buff);
    } else {
      BuffHolder::Group& group = groupOf(target.buffs, buff->config.group);
      std::erase(group.members, buff);
      // A group's timers keep counting for the members that remain and stop only with the last
      // one.
      if (group.members.empty()) stopTimers(group);
    }
    cleared.buffs.push_back(undoEffects(*buff));
  }
  const int count = static_cast<int>(cleared.buffs.size());
  _battle.record(target, std::move(cleared));
  return count;
}

int BuffSystem::dispel(BattleEntity& target, std::string_view tag, RunId runId, int most) {
  return dispel(
      target, [tag](const Buff& buff) { return buff.hasTag(tag); }, {}, runId, most);
}

void BuffSystem::cleanup(BattleEntity& target) {
  target.buffs.closed = true;
  const auto buffs = std::exchange(target.buffs.buffs, {});
  // Groups can hold timers of buffs that were pushed out earlier, which the loop over the buffs
  // below wouldn't reach.
  for (BuffHolder::Group& group : target.buffs.groups) stopTimers(group);
  target.buffs.groups.clear();
  for (const auto& buff : buffs) {
    stopTimers(*buff);
    undoEffects(*buff);
  }
  target.buffs.closed = false;
  if (buffs.empty()) return;
  record::ClrBuffs cleared;
  cleared.all = true;
  _battle.record(target, std::move(cleared));
}

void BuffSystem::stopTimers(Buff& buff) {
  if (!buff.timer) return;
  buff.timer->runs = false;
  _battle.timers.cancel(buff.timer->timerId);
}

void BuffSystem::stopTimers(BuffHolder::Group& group) {
  for (const auto& timer : group.timers) {
    timer->runs = false;
    _battle.timers.cancel(timer->timerId);
  }
  group.timers.clear();
  group.members.clear();
}

void BuffSystem::restartTiming(BattleEntity& target, std::string_view tag) {
  for (const auto& buff : std::vector(target.buffs.buffs)) {
    if (!buff->hasTag(tag) || !buff->timer) continue;
    const std::shared_ptr<BuffTimer> old = buff->timer;
    stopTimers(*buff);
    startTimer(buff);
    // timerEnded() looks for the group by its timer. If the old one stayed here, the new one would
    // run out without ending anything.
    for (BuffHolder::Group& group : target.buffs.groups)
      std::replace(group.timers.begin(), group.timers.end(), old, buff->timer);
    // Recorded again with the same id, but without effects, which go on as they are.
    record::AddBuff again;
    again.id = buff->id;
    again.disp = buff->config.display;
    again.dur = buff->config.duration;
    again.group = buff->config.group;
    _battle.record(target, std::move(again));
  }
}

// The reference stays valid while other counters are added, since std::map doesn't move its
// entries.
double& BuffSystem::counter(const BattleEntity& owner, std::string_view name) {
  return _counters[owner.id() + "." + std::string(name)];
}

}  // namespace qel
