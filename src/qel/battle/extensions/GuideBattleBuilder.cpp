/*
 * Collects a scripted battle as a list of functions, each with its frame, and runs them on a new
 * recorder in build(). The calls share a current frame, which at() sets. Fighters' places and
 * health are tracked while the script is being written, not in build(), so a fighter has to be
 * spawned before an attack names it as a target.
 */
#include "qel/battle/extensions/GuideBattleBuilder.h"

#include <algorithm>

namespace qel {

using namespace record;

// The function keeps copies of its arguments, because it runs much later, in build().
GuideBattleBuilder& GuideBattleBuilder::guide(const std::string& event, const Value& data) {
  _events.emplace_back(_frame, [=](BattleRecorder& to) { to.record(kBRGuideLine, event, data); });
  return *this;
}

GuideBattleBuilder& GuideBattleBuilder::startBattle() {
  return addObjectEvent(kBRMainLine, Start{.fieldCapacity = kBFCapacity6, .timeLimit = 180000, .breakDisabled = true});
}

GuideBattleBuilder& GuideBattleBuilder::addPlayer(const NewPlayer& player, double energy) {
  _events.emplace_back(_frame, [=](BattleRecorder& to) {
    to.record(to.newTimeline(player.id, "BattlePlayer"), player);
    to.record(player.id, SynE{energy, 0});
  });
  return *this;
}

// Place and health are noted at once, for unitAttack() to read. The cards follow as a second event
// of the same frame, which build() keeps behind the one that creates the fighter's timeline.
GuideBattleBuilder& GuideBattleBuilder::spawnUnit(const UnitInfo& unit, std::vector<SkillCardInfo> cards) {
  _places[unit.id] = unit.pos;
  _health[unit.id] = unit.hp;
  _events.emplace_back(_frame, [=](BattleRecorder& to) {
    SpawnUnit spawned;
    static_cast<UnitInfo&>(spawned) = unit;
    to.record(to.newTimeline(unit.id, "BattleFighter"), spawned);
  });
  return refreshSkillCard(unit.id, std::move(cards));
}

GuideBattleBuilder& GuideBattleBuilder::refreshSkillCard(const std::string& unit, std::vector<SkillCardInfo> cards) {
  // The size is taken here, before the cards are moved away below.
  SCWRefresh refresh{.size = static_cast<int>(cards.size())};
  for (SkillCardInfo& card : cards) {
    card.actor = unit;
    card.rawCost = card.cost;
    refresh.win.push_back(card.id);
  }
  refresh.added = std::move(cards);
  return addObjectEvent(unit, std::move(refresh));
}

GuideBattleBuilder& GuideBattleBuilder::popBubble(const std::string& unit, const std::string& text, double duration,
                                                  bool bursts) {
  return addObjectEvent(unit, Speak{.stmts = {{text, duration}}, .style = bursts ? "boom" : ""});
}

// Needs at least one target. The run id ties together the events of one attack, and the caller's
// frame is restored at the end, so that chained calls go on from there.
GuideBattleBuilder& GuideBattleBuilder::unitAttack(const Attack& attack) {
  // How many milliseconds the run to the target takes.
  constexpr double kRun = 360;
  const RunId runId = ++_lastRunId;
  const int before = _frame;
  at(attack.start);
  const std::string& first = attack.targets.front();
  addObjectEvent(attack.actor, BeginSkill{runId, first, attack.skill, attack.cutIn ? "1#" + attack.skill : ""});
  Animation way;
  // A lone target is approached, up to 0.6 beside the place where it spawned; against several the
  // fighter attacks from where it stands.
  if (attack.targets.size() == 1) {
    Animation& run = way.seq.emplace_back();
    run.name = "run";
    run.dur = kRun;
    run.loop = -1;
    run.move = {_places[first].shifted(-0.6, 0), kRun};
  }
  way.seq.emplace_back().name = attack.animation;
  addObjectEvent(attack.actor, Perform{runId, std::move(way)});
  for (const std::string& target : attack.targets) addObjectEvent(target, AddRoles{runId, {"target"}});
  if (!attack.card.empty()) addObjectEvent(attack.actor, RmSCard{attack.card});
  for (const int frame : attack.hits)
    for (const std::string& target : attack.targets) {
      // Health goes down in the order of the calls, whatever their frames, so attacks on the same
      // target should be added in the order of their hits. With 1,000 health and 400 damage, three
      // hits leave 600, 200 and 1.
      double& health = _health[target];
      // At least 1 hit point is left, because a fighter falls only by a Die event.
      health = std::max(1.0, health - attack.damage);
      at(frame).addObjectEvent(target, Hurt{.raw = attack.damage, .eft = attack.damage, .val = health, .act = runId});
    }
  if (attack.end > 0) at(attack.end).addObjectEvent(attack.actor, EndSkill{runId, "finish"});
  return at(before);
}

BattleRecorder GuideBattleBuilder::build() const {
  auto events = _events;
  // The sort must be stable: events of one frame stay in the order in which they were added, so a
  // timeline exists before anything is written to it.
  std::ranges::stable_sort(events, [](const auto& a, const auto& b) { return a.first < b.first; });
  BattleRecorder record;
  record.newTimeline(kBRGuideLine, "BattleGuideLine");
  for (const auto& [frame, write] : events) {
    int pauses = 0;
    // Pauses are compared with the script's own frames, so they don't shift each other. With
    // pauses of 30 before frame 100 and 50 before 200, frame 99 stays, 100 becomes 130 and 250
    // becomes 330.
    for (const auto& [before, frames] : _pauses) pauses += before <= frame ? frames : 0;
    record.gotoFrame(frame + pauses);
    write(record);
  }
  return record;
}

}  // namespace qel
