/*
 * Finds free cells for fighters, puts the fighters there and takes them off again. Finding cells
 * changes nothing on the field; the allocations go to placeFighters(), and triggerEntry() has to
 * follow it. Leaving takes two steps: exclude() only marks a fighter and queues it, and
 * removeExcluded() takes it out once nothing refers to it, either as expelled or as dead. A dead
 * fighter that revives waits in a second queue until arouse() brings it back.
 */
#include "qel/battle/core/FormationSystem.h"

#include "common/Log.h"
#include "common/Number.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleSetup.h"
#include "qel/battle/core/BattleSkillSystem.h"
#include "qel/battle/core/BuffSystem.h"
#include "qel/battle/core/RageSystem.h"
#include "qel/battle/core/Unit.h"

namespace qel {

FormationSystem::Allocations FormationSystem::allocateCell(const BattlePlayer& player, int cell,
                                                           const UnitData& fighter) const {
  cell = std::abs(cell);
  if (!player.canAddMoreFighters(1)) return {refused("Limited"), {}};
  // hasCell() is asked first, so the field is only searched at a cell that it has.
  if (!_battle.field.hasCell(cell) || _battle.field.at(player.side(), cell)) return {refused("CellNotAvailable"), {}};
  return {kDone, {{cell, &fighter}}};
}

// Serves the members in their order from one list of empty cells, so an earlier member wins a cell
// that two prefer. With cells 2 and 5 empty, a first member with `pos` {2} gets 2, and a second
// with {2, 0} goes to `anywhere`; with just {2}, the second would make the whole plan fail. A
// refusal returns a new plan, so no cells of earlier members are left in it.
FormationSystem::Plan FormationSystem::plan(const BattlePlayer& player,
                                            const std::vector<WaveMember>& formation) const {
  Plan plan;
  if (!player.canAddMoreFighters(static_cast<int>(formation.size()))) return {{refused("Limited"), {}}};
  for (int cell = 1; cell <= _battle.field.capacity(); ++cell)
    if (!_battle.field.at(player.side(), cell)) plan.empty.push_back(cell);
  if (plan.empty.size() < formation.size()) return {{refused("NoEnoughCells"), {}}};

  for (const WaveMember& member : formation) {
    int chosen = 0;
    // Cells are tried in order of preference. A 0 means any cell and ends the search, so whatever
    // comes after it has no effect.
    for (const int wanted : member.pos) {
      if (wanted == 0) break;
      if (std::ranges::find(plan.empty, std::abs(wanted)) == plan.empty.end()) continue;
      chosen = std::abs(wanted);
      break;
    }
    const bool free = member.pos.empty() || (!chosen && std::ranges::find(member.pos, 0) != member.pos.end());
    if (free) {
      plan.anywhere.push_back(&member.fighter);
    } else if (chosen) {
      plan.chosen.cells.push_back({chosen, &member.fighter});
      // Neither later members nor the draws in allocateFormation() may get this cell again.
      std::erase(plan.empty, chosen);
    } else {
      return {{refused("CellNotAvailable"), {}}};
    }
  }
  return plan;
}

bool FormationSystem::hasRoomFor(const BattlePlayer& player, const std::vector<WaveMember>& formation) const {
  return bool(plan(player, formation).chosen);
}

// After a refusal `anywhere` is empty, so nothing is drawn. The preferred cells come first in the
// result, which therefore may not follow the order of the formation.
FormationSystem::Allocations FormationSystem::allocateFormation(const BattlePlayer& player,
                                                                const std::vector<WaveMember>& formation) {
  auto [result, anywhere, empty] = plan(player, formation);
  for (const UnitData* fighter : anywhere) {
    // The draw counts from 1, the index from 0. `empty` can't run out, because plan() has made
    // sure of a cell for each member.
    const int index = _battle.random.random(static_cast<int>(empty.size())) - 1;
    result.cells.push_back({empty[index], fighter});
    // The last cell fills the gap: {3, 5, 8, 9} with index 1 becomes {3, 9, 8}. This order decides
    // which cell the next draw means, so another way of removing would change battles replayed
    // with the same random numbers.
    empty[index] = empty.back();
    empty.pop_back();
  }
  return result;
}

std::vector<Unit*> FormationSystem::spawn(BattlePlayer& player, const std::vector<Allocation>& cells,
                                          std::optional<record::SpawnAnimation> animation) {
  std::vector<Unit*> units = placeFighters(player, cells, std::move(animation));
  triggerEntry(player, units);
  return units;
}

// Places nobody when the player can't take all the fighters. A fighter whose id is in the battle
// already is skipped, so the result may be shorter than `cells`. The loops are separate so that
// the whole group stands on the field before the first record is written, and is recorded before
// skills are built.
std::vector<Unit*> FormationSystem::placeFighters(BattlePlayer& player, const std::vector<Allocation>& cells,
                                                  std::optional<record::SpawnAnimation> animation) {
  std::vector<Unit*> units;
  if (!player.canAddMoreFighters(static_cast<int>(cells.size()))) return units;
  for (const Allocation& place : cells) {
    if (_battle.findUnit(place.fighter->id)) {
      Log("battle").warn("Fighter {} comes twice; left out", place.fighter->id);
      continue;
    }
    Unit& unit = _battle.createUnit(*place.fighter, player);
    _battle.field.place(unit, place.cell);
    player.addFighter(unit);
    units.push_back(&unit);
  }
  for (Unit* unit : units) {
    unit->timeline = &_battle.recorder.newTimeline(unit->id(), "BattleFighter");
    record::SpawnUnit spawned;
    static_cast<record::UnitInfo&>(spawned) = unit->information();
    spawned.anim = animation;
    _battle.record(*unit, std::move(spawned));
  }
  for (Unit* unit : units) _battle.skills().buildSkills(*unit);
  if (!units.empty()) _battle.events.fightersSpawned(player, units);
  return units;
}

// Each fighter's own entry comes first, then one trigger for the whole group. The trigger data
// points to `units`, which belongs to the caller.
void FormationSystem::triggerEntry(BattlePlayer& player, const std::vector<Unit*>& units) {
  if (units.empty()) return;
  for (Unit* unit : units) {
    TriggerData entered;
    entered.actor = unit;
    _battle.skills().trigger(Trigger::SelfEnter, entered);
  }
  TriggerData entered;
  entered.player = &player;
  entered.units = &units;
  _battle.skills().trigger(Trigger::UnitsEnter, entered);
}

// The flag keeps a fighter from being queued twice. `dying` is only ever set here, so a fighter
// that is dying already and then gets expelled still leaves as a dead one.
bool FormationSystem::exclude(Unit& unit, bool dying) {
  if (unit.excluded) return false;
  unit.excluded = true;
  unit.dying = unit.dying || dying;
  _excluded.push_back(&unit);
  return true;
}

bool FormationSystem::removeExcluded() {
  const auto isHeld = [](const Unit* unit) { return unit->references > 0; };
  if (std::ranges::all_of(_excluded, isHeld)) return false;
  std::vector<Unit*> held, expelled, dead;
  for (Unit* unit : _excluded) (isHeld(unit) ? held : unit->dying ? dead : expelled).push_back(unit);
  // The queue is renewed before any event or trigger runs. Fighters that these exclude are added
  // behind the held ones and wait for the next call.
  _excluded = std::move(held);
  if (!expelled.empty()) removeExpelled(expelled);
  if (!dead.empty()) removeDead(dead);
  return !expelled.empty() || !dead.empty();
}

// The first event comes while the fighters are still on the field, the second when they are gone.
void FormationSystem::removeExpelled(const std::vector<Unit*>& units) {
  _battle.events.fightersWillLeave(units);
  for (Unit* unit : units) {
    _battle.skills().clearTriggers(*unit);
    _battle.field.erase(*unit);
    unit->owner().removeFighter(*unit);
    _battle.buffs().cleanup(*unit);
  }
  _battle.events.fightersLeft(units);
}

void FormationSystem::removeDead(const std::vector<Unit*>& units) {
  _battle.events.fightersWillDie(units);
  for (Unit* unit : units) {
    BattlePlayer& owner = unit->owner();
    // Decided before cleanup() can take the revivals away. With `maxRevivals` 2, a fighter that
    // has revived twice stays dead, even if it has a revival left.
    const bool revives = unit->isReviving() && unit->timesRevived < _battle.setup.maxRevivals;
    // Copied, because cleanup() ends the buffs that gave the revivals.
    const std::vector<Health::Revival> revivals = unit->health.revivals;
    owner.removeFighter(*unit);
    _battle.buffs().cleanup(*unit);
    // A fighter that revives keeps its cell.
    if (revives) {
      unit->health.revivals = revivals;
      ++unit->timesRevived;
      // Counted until arouse() lowers the number again. Such a fighter doesn't count as fallen,
      // keeps its triggers and brings no energy.
      ++owner.reviving;
      _reviving.push_back(unit);
      _battle.record(*unit, record::Reviving{});
      continue;
    }
    ++owner.fallen;
    _battle.skills().clearTriggers(*unit);
    _battle.field.erase(*unit);
    _battle.record(*unit, record::Die{});
    if (owner.setup().energy.dieRecover > 0) owner.gainEnergy(owner.setup().energy.dieRecover);
  }
  // A loop of its own, after all the dead have left their players: fighters that die together give
  // each other no rage. Survivors get it once for each death.
  for (const Unit* unit : units) {
    for (Unit* friendly : unit->owner().fighters()) _battle.rage().giveFor(*friendly, "friendDead", 1);
    for (Unit* enemy : _battle.rival(*unit).fighters()) _battle.rage().giveFor(*enemy, "enemyDead", 1);
  }
  _battle.events.fightersDied(units);
  TriggerData died;
  died.units = &units;
  _battle.skills().trigger(Trigger::UnitsDied, died);
}

bool FormationSystem::arouse() {
  // Emptied first, so that fighters queued by the event or the trigger below wait for the next
  // call.
  const std::vector<Unit*> units = std::exchange(_reviving, {});
  for (Unit* unit : units) {
    const Health::Revival revival = unit->health.revivals.back();
    // Further revivals stay for the next death.
    unit->health.revivals.pop_back();
    --unit->owner().reviving;
    const double maximum = unit->health.maximum();
    // A fixed amount goes before the share: `hp` 200 gives 200, while `hp` 0 with `ratio` 0.5
    // gives 500 of 1000. At least 1 is needed, or the fighter would come back without health.
    unit->health.hp = std::clamp(floorFixed(revival.hp > 0 ? revival.hp : revival.ratio * maximum), 1.0, maximum);
    unit->rage.setPoints(0);
    // With these still set, die() and exclude() would ignore the fighter's next death.
    unit->dying = unit->excluded = false;
    unit->owner().addFighter(*unit);
    _battle.record(*unit, record::Revived{unit->health.hp, maximum, 0});
  }
  _battle.events.fightersRevived(units);
  TriggerData revived;
  revived.units = &units;
  _battle.skills().trigger(Trigger::UnitsRevived, revived);
  return true;
}

}  // namespace qel
