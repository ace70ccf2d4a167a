/*
 * Turns the battle record, event by event, into the state that the screen and the controls ask
 * for. The entry point is `apply`: it sets the battle time from the event's frame, finds the
 * battle, player or fighter that the event's line belongs to, and hands both to a table of small
 * functions that write the new state. These functions use that time as "now", so events have to
 * arrive in the order of the record. The queries change nothing and work out their answers from
 * the fields at the moment of the call.
 */
#include "qel/battle/view/BattleModel.h"

#include <algorithm>

#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/ScriptRecords.h"
#include "qel/battle/core/skill/SkillRecords.h"
#include "qel/battle/view/RecordHandlers.h"

namespace qel {

// The record tells energy only now and then, so the value in between is computed from the last
// report. With 3 energy reported at a speed of 0.5 per second, 4000 ms later it is 3 + 0.5 * 4000
// / 1000 = 5, unless the capacity is lower. Until NewPlayer has set a capacity, the answer is 0.
double BattlePlayerModel::energy(double time) const {
  return std::clamp(_energy + _energySpeed * (time - _since) / 1000, 0.0, energyCapacity);
}

// The pointer stays valid when more players join, because appending to a deque doesn't move its
// elements. The same holds for `role`.
BattlePlayerModel* BattleModel::player(std::string_view id) {
  for (BattlePlayerModel& player : players)
    if (player.id == id) return &player;
  return nullptr;
}

BattleRoleModel* BattleModel::role(std::string_view id) {
  for (BattleRoleModel& role : _roles)
    if (role.id == id) return &role;
  return nullptr;
}

// Taps that came too early and the one being played are skipped, since `isWaiting` is false for
// both.
const Tap* BattleModel::waitingTapOf(std::string_view role) const {
  const auto found =
      std::ranges::find_if(taps, [&](const Tap& tap) { return tap.isWaiting() && tap.input.actor == role; });
  return found == taps.end() ? nullptr : &*found;
}

bool BattleModel::isWaiting(std::string_view role, std::string_view card) const {
  return std::ranges::any_of(
      taps, [&](const Tap& tap) { return tap.isWaiting() && tap.input.actor == role && tap.input.id == card; });
}

const BattlePlayerModel* BattleModel::comboPlayer() const {
  for (const BattlePlayerModel& player : players)
    if (player.combo.running) return &player;
  return nullptr;
}

// Fighters of earlier waves count only as long as they stand, but fallen ones of the current wave
// still add to the whole. With one fighter at 300 of 1000 and another fallen whose `ownHpMax` is
// 1000, the share is 300 / 2000 = 0.15. A team without fighters gets 0, which also avoids a
// division by zero.
double BattleModel::teamHealth(const BattlePlayerModel& player) const {
  double left = 0, whole = 0;
  for (const BattleRoleModel& role : _roles)
    if (role.owner == player.id && (role.wave == player.wave || role.standing())) {
      whole += role.hp > 0 ? role.hpMax : role.ownHpMax;
      // The health of a fighter who fled counts as lost.
      if (role.life != BattleRoleModel::Life::Gone) left += role.hp;
    }
  return whole > 0 ? std::clamp(left / whole, 0.0, 1.0) : 0;
}

// Can be true before the record tells the Finish, and is false again after it, because the phase
// is then Over. An enemy team at zero health isn't enough: a fighter may be reviving, or another
// wave may be due.
bool BattleModel::isWonBy(const BattlePlayerModel& player) const {
  const bool comesBack = std::ranges::any_of(_roles, [&](const BattleRoleModel& role) {
    return role.owner != player.id && role.life == BattleRoleModel::Life::Reviving;
  });
  if (phase != Phase::Fighting || reinforcing || comesBack) return false;
  return std::ranges::all_of(players, [&](const BattlePlayerModel& other) {
    return other.side == player.side || (other.wave >= other.waves && teamHealth(other) <= 0);
  });
}

// Count, costs and recipes stay readable after the end; the next combo's start clears them.
void BattleModel::endCombo(BattlePlayerModel& player) {
  player.combo.running = false;
  player.combo.ended = time;
  lastCombo = player.id;
}

/// What each event changes. The functions capture nothing, so one table serves all battles.
struct BattleModel::Handlers {
  // Handlers get the battle along with their subject, because they need its time and some change
  // its shared state.
  struct OfPlayer {
    BattleModel& battle;
    BattlePlayerModel& player;
  };
  struct OfRole {
    BattleModel& battle;
    BattleRoleModel& role;
  };
  RecordHandlers<BattleModel> main;
  RecordHandlers<OfPlayer> player;
  RecordHandlers<OfRole> role;

  // The plus sign turns each lambda into a plain function pointer, so one that captures something
  // doesn't compile.
  Handlers() {
    using namespace record;
    main.on(+[](BattleModel& m, const Start& e) {
      m.fieldCapacity = e.fieldCapacity > 0 ? e.fieldCapacity : kBFCapacity6;
      m.timeLimit = e.timeLimit;
      m.hasInterruptions = !e.breakDisabled;
      m.barWaits = e.breakDisabled;
    });
    main.on(+[](BattleModel& m, const Ready&) { m.phase = Phase::Ready; });
    main.on(+[](BattleModel& m, const GoFighting&) { m.phase = Phase::Fighting, m.fightStart = m.time; });
    main.on(+[](BattleModel& m, const ReinforceDone&) { m.reinforcing = false; });
    main.on(+[](BattleModel& m, const Finish& e) { m.phase = Phase::Over, m.end = e; });

    player.on(+[](OfPlayer& p, const NewPlayer& e) {
      p.player.side = e.side;
      p.player.prof = e.prof;
      p.player.energyCapacity = e.energyCapacity;
      p.player.waves = e.waves;
      // The speed is 0 at first, so energy stands still until a SynE event brings one.
      p.player.setEnergy(e.baseEnergy, 0, p.battle.time);
    });
    player.on(+[](OfPlayer& p, const WaveComing&) {
      // The counter starts at 0, so the first wave becomes 1. A wave that arrives before the fight
      // doesn't hold the battle up; a later one does, until ReinforceDone.
      ++p.player.wave;
      p.battle.reinforcing = p.battle.phase == Phase::Fighting;
    });
    // Nothing to do: what a player's buffs change is told with the energy.
    player.on(+[](OfPlayer&, const AddBuff&) {});
    player.on(+[](OfPlayer&, const ClrBuff&) {});
    player.on(+[](OfPlayer&, const ClrBuffs&) {});
    player.on(+[](OfPlayer& p, const SynE& e) { p.player.setEnergy(e.energy, e.speed, p.battle.time); });
    player.on(+[](OfPlayer& p, const Trgt& e) { p.player.target = e.id; });
    player.on(+[](OfPlayer& p, const TakesTime&) { p.battle.barWaits = true; });
    // Replaces the whole struct, so costs, recipes and the interruption mark of the last combo are
    // gone.
    player.on(+[](OfPlayer& p, const BeginCombo&) { p.player.combo = {.running = true}; });
    player.on(+[](OfPlayer& p, const Combo& e) {
      BattlePlayerModel::Combo& combo = p.player.combo;
      combo.running = true;
      combo.count = e.count;
      combo.bonus = e.bonus;
      if (e.points > 0) combo.costs.push_back(e.points);
      if (e.recipe > 0) combo.recipes.push_back(e.recipe);
      combo.actor = e.actor;
      combo.level = e.level;
      combo.minimalLevel = e.minimalLevel;
      // The event gives the bar's start relative to itself. At time 10000 with a `barStart` of 300
      // and a `bar` of 1200, the bar runs from 10300 to 11500.
      combo.barStart = p.battle.time + e.barStart;
      combo.barLength = e.bar;
      combo.barEnd = combo.barStart + e.bar;
      combo.next = std::max(combo.barStart, p.battle.time + rules::kComboGap);
    });
    player.on(+[](OfPlayer& p, const EndCombo& e) {
      p.battle.endCombo(p.player);
      p.player.combo.isInterrupted = e.broken;
    });
    player.on(+[](OfPlayer& p, const StartComboCD&) { p.player.combo = {.running = true}; });
    player.on(+[](OfPlayer& p, const EndComboCD&) { p.battle.endCombo(p.player); });
    player.on(+[](OfPlayer& p, const Turn& e) {
      p.battle.round = e.round;
      p.battle.turn = p.player.id;
      p.battle.turnEnds = p.battle.time + e.prepare;
    });
    player.on(+[](OfPlayer& p, const HeroCards& e) {
      p.player.heroCooldownEnds = p.battle.time + e.cooldown;
      p.player.heroCards = e.cards;
      p.player.heroesLeft = e.left;
      p.player.heroChances = e.chances;
    });

    role.on(+[](OfRole& r, const SpawnUnit& e) {
      r.role.appear(e);
      // A fighter takes the wave its owner has at this moment, so WaveComing has to precede the
      // fighters of that wave; otherwise `teamHealth` would file them under the previous one.
      if (const BattlePlayerModel* owner = r.battle.player(e.owner)) r.role.wave = owner->wave;
    });
    role.on(+[](OfRole& r, const Transfigure& e) {
      // Kept because `appear` may overwrite it; it is put back if the event names no side.
      const BattlePosition home = r.role.home;
      r.role.appear(e);
      if (!r.role.home.side) r.role.home = home;
    });
    role.on(+[](OfRole& r, const BeginSkill& e) {
      ++r.role.runningSkills;
      // Entries stay after the skill has ended, so a late hit still finds its striker.
      r.battle._actors[e.act] = r.role.id;
      r.role.setBusyFor(e.dur, r.battle.time);
    });
    role.on(+[](OfRole& r, const NewTarget& e) { r.role.setBusyFor(e.dur, r.battle.time); });
    role.on(+[](OfRole& r, const EndSkill&) {
      // Die and RmUnit set the count to 0, and an EndSkill that follows must not make it negative.
      r.role.runningSkills = std::max(0, r.role.runningSkills - 1);
      BattlePlayerModel* owner = r.battle.player(r.role.owner);
      // Only ever moves the end later: a bar that ended at 11500 now ends at 12000 if the skill
      // stops then.
      if (r.battle.barWaits && owner) owner->combo.barEnd = std::max(owner->combo.barEnd, r.battle.time);
    });
    role.on(+[](OfRole& r, const AddBuff& e) { r.role.addBuff(e, r.battle.time); });
    role.on(+[](OfRole& r, const ClrBuff& e) { r.role.clearBuff(e); });
    role.on(+[](OfRole& r, const ClrBuffs& e) {
      if (e.all) return r.role.clearBuffs();
      for (const ClearedBuff& buff : e.buffs) r.role.clearBuff(buff);
    });
    role.on(+[](OfRole& r, const Hurt& e) {
      // The striker stays empty if the hit has a `kind` of its own or its skill is unknown.
      const auto work = r.battle._actors.find(e.act);
      r.role.struckBy = work == r.battle._actors.end() || !e.kind.empty() ? "" : work->second;
      // A negative value leaves the health as it was.
      if (e.val >= 0) r.role.hp = e.val;
      // Only a deadly hit that the fighter survives takes less than it brings.
      if (!e.deadly && !e.immune && e.raw - e.shield > e.eft + 0.5) r.role.survive(e.blow());
      r.role.shield = std::max(0.0, r.role.shield - e.shield);
    });
    // `shldVal` is what remains of the shield, whereas Hurt tells how much to take off it.
    role.on(+[](OfRole& r, const Reflected& e) { r.role.hp = e.val, r.role.shield = e.shldVal; });
    role.on(+[](OfRole& r, const Absorb& e) { r.role.hp = e.val; });
    role.on(+[](OfRole& r, const Cured& e) { r.role.hp = e.val; });
    role.on(+[](OfRole& r, const MaxHpChanged& e) { r.role.hp = e.hp, r.role.hpMax = e.hpMax; });
    role.on(+[](OfRole& r, const InstantDeath& e) {
      r.role.hp = e.val;
      if (!e.deadly) r.role.survive(e.act);
    });
    role.on(+[](OfRole& r, const SynRp& e) { r.role.rp = e.val; });
    role.on(+[](OfRole& r, const RecRp& e) { r.role.rp = e.val; });
    role.on(+[](OfRole& r, const Die&) {
      r.role.life = BattleRoleModel::Life::Fallen, r.role.hp = 0, r.role.runningSkills = 0;
    });
    // Health stays at 0 until Revived, which is why `isWonBy` looks for this state separately.
    role.on(+[](OfRole& r, const Reviving&) { r.role.life = BattleRoleModel::Life::Reviving; });
    role.on(+[](OfRole& r, const Revived& e) {
      r.role.life = BattleRoleModel::Life::Standing;
      r.role.hp = e.hp;
      r.role.hpMax = e.hpMax;
      r.role.rp = e.rp;
    });
    role.on(+[](OfRole& r, const Flee&) { r.role.life = BattleRoleModel::Life::Gone; });
    role.on(+[](OfRole& r, const Expelled&) { r.role.life = BattleRoleModel::Life::Gone; });
    role.on(+[](OfRole& r, const SCWRefresh& e) { r.role.refreshCards(e); });
    role.on(+[](OfRole& r, const RmSCard& e) { r.role.removeCard(e.id); });
    role.on(+[](OfRole& r, const RmUnitCard&) { r.role.removeCards(); });
    role.on(+[](OfRole& r, const SCWReset&) { r.role.removeCards(); });
    // The fighter stays in the list as Gone, so its id can still be found, and a new SpawnUnit
    // with that id reuses the entry.
    role.on(+[](OfRole& r, const RmUnit&) {
      r.role.life = BattleRoleModel::Life::Gone;
      r.role.runningSkills = 0;
      r.role.removeCards();
    });
    role.on(+[](OfRole& r, const SCard& e) {
      if (BattleRoleModel::Card* card = r.role.card(e.id)) card->status = e.st;
    });
  }
};

// Time moves on even if the event turns out to be unknown or is ignored.
bool BattleModel::apply(const Timeline& line, const RecordedEvent& event) {
  static const Handlers handlers;
  time = event.frame() * rules::kFrame;
  if (line.id == kBRMainLine) return handlers.main(*this, event);
  if (line.type == "BattlePlayer") {
    // Unlike a fighter, a player is created by whichever event names it first.
    if (!player(line.id)) players.emplace_back().id = line.id;
    Handlers::OfPlayer subject{*this, *player(line.id)};
    return handlers.player(subject, event);
  }
  // Events of a fighter that hasn't entered yet are ignored.
  if (event.name() == record::SpawnUnit::kName && !role(line.id)) _roles.emplace_back().id = line.id;
  BattleRoleModel* found = role(line.id);
  if (!found) return false;
  Handlers::OfRole subject{*this, *found};
  return handlers.role(subject, event);
}

}  // namespace qel
