/*
 * Runs a battle between two players as a sequence of phases. start() prepares the teams and opens
 * the fight; input() checks a player's operation and may turn the open phase into a combo, an
 * interruption or a spawn; step() moves timers, teams and the combo on by one frame. These actions
 * lead back through endPhase(), which deals with the fallen, the time limit and due waves before
 * the next phase begins. `_changes` tells step() when teams need checking, and once `_result` is
 * set, step() and input() do nothing more.
 */
#include "qel/battle/controller/DualPlayerLogic.h"

#include "common/Log.h"
#include "qel/battle/controller/PreemptiveLogic.h"
#include "qel/battle/controller/TurnBasedLogic.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/RageSystem.h"
#include "qel/battle/core/SkillCards.h"
#include "qel/battle/core/Unit.h"

namespace qel {

std::unique_ptr<DualPlayerLogic> makeBattleLogic(BattleContext& battle) {
  if (battle.setup.mode == "TurnBased") return std::make_unique<TurnBasedLogic>(battle);
  // An unknown mode is logged and then played as "Preemptive".
  if (battle.setup.mode != "Preemptive") Log("battle").warn("Unknown battle mode: {}", battle.setup.mode);
  return std::make_unique<PreemptiveLogic>(battle);
}

DualPlayerLogic::DualPlayerLogic(BattleContext& battle)
    : _battle(battle), _referee(*this, battle.setup.victory), _waves(battle) {
  battle.setLogic(*this);
  // The return value isn't needed here: a rule that decides has already set `_result` through
  // finish().
  _connections.push_back(
      battle.events.fightersDied.connect([this](const std::vector<Unit*>& units) { _referee.unitsDied(units); }));
}

// --- running

void DualPlayerLogic::start() {
  _battle.recorder.record(kBRMainLine,
                          record::Start{0, _battle.field.capacity(), isTimed() ? _battle.setup.timeLimit : 0,
                                        !_battle.setup.breakingEnabled});
  for (BattlePlayer* player : _battle.players()) {
    player->timeline = &_battle.recorder.newTimeline(player->id(), "BattlePlayer");
    _battle.record(*player,
                   record::NewPlayer{player->id(), player->side(), player->baseEnergy(), player->energyCapacity(),
                                     player->setup().prof, static_cast<int>(player->setup().waves.size())});
  }
  for (const EnvironmentData& environment : _battle.setup.environments)
    _battle.skills().buildEnvironment(environment.side, environment.skills);
  for (const BattlePlayer* player : _battle.players())
    _battle.skills().buildEnvironment(player->side(), player->setup().skills);
  // The fight opens in this callback, once the waves are prepared, so code after start() mustn't
  // rely on dealt cards or an open phase.
  _waves.prepare([this] {
    _battle.startFight();
    _battle.events.goFighting();
    _battle.recorder.record(kBRMainLine, record::GoFighting{});
    for (BattlePlayer* player : _battle.players()) {
      player->restartSpawnCooldown();
      player->fillHeroCards();
      dealSkillCards(_battle, *player);
    }
    enterPhase(Phase::Open);
    // A team may have nobody to fight with from the outset, so this can end the battle before
    // beginFight().
    checkTeams();
    if (!_result) beginFight();
  });
}

void DualPlayerLogic::step() {
  if (_result) return;
  // Teams are checked only when something has happened, which is rare: otherwise nobody falls and nobody taunts.
  if (_battle.timers.run(_battle.time() + rules::kFrame)) ++_changes;
  if (_result) return;
  if (_battle.formation().processExcludingFighters()) ++_changes;
  // Stores the current count and compares the previous one: with 4 checked and 6 now, 6 is stored
  // and the teams are checked. Changes made further down in this step are seen by the next one.
  if (std::exchange(_checkedChanges, _changes) != _changes || guided) checkTeams();
  if (!_battle.isFighting() || _result) return;
  if (_battle.fightTime() >= _nextSecond) {
    _nextSecond += 1000;
    if (_battle.rageGrowsBySecond()) {
      ++_changes;
      for (BattlePlayer* player : _battle.players())
        for (Unit* unit : player->fighters()) _battle.rage().giveFor(*unit, "second", 1);
    }
  }
  if (_combo && _phase == Phase::Combo && _combo->isOver()) endCombo();
  if (!_result) update(1);
  if (!_result && _phase == Phase::Open) {
    if (arouseFighters()) ++_changes, checkTeams();
    // The time limit and due waves act here only in the open phase. A combo or a spawn runs to its
    // end first and meets the same checks in endPhase().
    if (isTimedOut() || !_waves.due().empty()) endPhase();
  }
  // Whatever a configuration asks for, no battle runs for ever.
  if (!_result && _battle.time() > rules::kLongestBattle) {
    Log("battle").warn("Battle {} would not end", _battle.setup.configId);
    timeOut();
  }
}

// Passes several frames at once while nothing is due, and returns their number. 0 means that the
// caller has to use step(), for instance because there are changes that step() hasn't checked yet.
int DualPlayerLogic::passQuietFrames(double until, int most) {
  if (_result || guided || _changes != _checkedChanges) return 0;
  double time = _battle.time() + rules::kFrame;
  if (time >= _battle.timers.next()) return 0;
  const double next = std::min(_battle.timers.next(), nextMoment());
  if (time >= next) return 0;
  int frames = 1;
  // Adds frames while the following one still lies before `next`. From 1000 with `next` at 1090,
  // the frames end at 1033.3 and 1066.7; a third would reach 1100, so 2 are passed. The last frame
  // may go beyond `until`, and at least one frame is passed whatever `until` and `most` say.
  for (; frames < most && time < until && time + rules::kFrame < next; ++frames) time += rules::kFrame;
  // No timer is due by `time`, so this only moves the clock. Seconds passed on the way are then
  // skipped without giving rage; where rage grows by the second, nextMoment() stops before the
  // next one.
  _battle.timers.run(time);
  while (_battle.fightTime() >= _nextSecond) _nextSecond += 1000;
  update(frames);
  return frames;
}

double DualPlayerLogic::nextMoment() const {
  const double start = _battle.time() - _battle.fightTime();
  double next = rules::kLongestBattle;
  // A moment of 5000 counts as 4999, so the frame that reaches it goes through step(). From 5001
  // on it is ignored, or a moment already past would prevent skipping for good.
  const auto consider = [&](double moment) {
    // A millisecond of tolerance, because adding up frames of a thirtieth of a second gives rounding errors.
    if (_battle.time() < moment + 1) next = std::min(next, moment - 1);
  };
  if (_battle.rageGrowsBySecond()) consider(start + _nextSecond);
  consider(start + _battle.setup.timeLimit);
  // After this moment no skill can follow, so isOver() may change its answer without any timer. A
  // bar that waits for running skills gives infinity and sets no bound.
  if (_combo) consider(_combo->barEnd() + rules::kNetworkGrace);
  for (const BattlePlayer* player : _battle.players())
    if (const WaveData* wave = player->comingWave()) consider(start + wave->time);
  return next;
}

void DualPlayerLogic::callLater(double duration, std::function<void()> callback) {
  // Callbacks still pending when the battle ends are dropped, so none of them can enter another
  // phase after the result.
  _battle.timers.after(duration, [this, callback = std::move(callback)] {
    if (!_result) callback();
  });
}

// The order matters: the fallen are removed and the revived woken before teams are judged, a
// wipe-out comes before the time limit, and the time limit before new waves.
void DualPlayerLogic::endPhase() {
  _battle.formation().processExcludingFighters();
  arouseFighters();
  checkTeams();
  if (_result) return;
  if (isTimedOut()) return timeOut();
  const std::vector<BattlePlayer*> due = _waves.due();
  if (due.empty()) return beginNextPhase();
  enterPhase(Phase::Reinforcing);
  // When the reinforcements are in place, the whole sequence runs again, since the time may be up
  // or another wave due by then.
  _waves.reinforce(due, [this] {
    if (_result) return;
    for (BattlePlayer* player : _battle.players()) dealSkillCards(_battle, *player);
    endPhase();
  });
}

/// Lets revived fighters act again. New cards are dealt for them, because they have missed the last deal.
bool DualPlayerLogic::arouseFighters() {
  if (!_battle.formation().arouseRevivingFighters()) return false;
  for (BattlePlayer* player : _battle.players()) dealSkillCards(_battle, *player);
  return true;
}

bool DualPlayerLogic::isTimedOut() const {
  // A limit of 0 means that there is none.
  return isTimed() && _battle.setup.timeLimit > 0 && _battle.fightTime() >= _battle.setup.timeLimit;
}

void DualPlayerLogic::timeOut() {
  // Without a "TimeOut" rule, side B wins when the time is up.
  if (!_referee.timedOut()) finish({"TIME_OUT", kBattleSideB, {}});
}

bool DualPlayerLogic::finish(BattleResult result) {
  if (_result) return false;
  _result = std::move(result);
  _phase = Phase::Finished;
  _battle.recorder.record(kBRMainLine,
                          record::Finish{_result->result, _result->reason, _battle.recorder.currentFrame()});
  return true;
}

/// A player without fighters and without another wave has lost. The others get a new target when theirs has gone, or
/// when an enemy taunts.
void DualPlayerLogic::checkTeams() {
  // If both players are wiped out at once, the first one in the list loses, because the loop stops
  // at the first result.
  for (BattlePlayer* player : _battle.players()) {
    if (_result) return;
    if (player->isWipedOut() && !player->comingWave()) finish({"WIPE_OUT", opposeBattleSide(player->side()), {}});
    Unit* target = player->nextTarget();
    const bool drawn = hasTarget(*player) && target != player->target() && target->taunt.value() > 0;
    if (drawn) _battle.record(*target, record::Taunted{});
    if (drawn || !hasTarget(*player)) player->setTarget(target);
  }
}

// --- targets

bool DualPlayerLogic::hasTarget(const BattlePlayer& player) { return player.target() && player.target()->isAlive(); }

BattlePlayer* DualPlayerLogic::playerOf(std::string_view id) const {
  for (BattlePlayer* player : _battle.players())
    if (player->id() == id) return player;
  return nullptr;
}

// --- operations

Outcome DualPlayerLogic::isOperationEnabled(std::string_view id, std::string_view op) const {
  const BattlePlayer* player = playerOf(id);
  if (!player) return refused("UnknownPlayer");
  if (_result) return refused("AlreadyFinished");
  if (op == BattleOp::kSpawnUnit) {
    if (player->spawnCooldown() > 0) return refused("CoolingDown");
    return canOpen(*player);
  }
  // In the player's own combo a card is let through here, and ComboScheduler::canAppend() judges
  // its timing. Otherwise the card would open a combo, so the phase must allow that.
  if (op == BattleOp::kExertSkill && !(_phase == Phase::Combo && &_combo->player() == player)) return canOpen(*player);
  return kDone;
}

Outcome DualPlayerLogic::input(const BattleInput& input) {
  BattlePlayer* player = playerOf(input.player);
  if (!player) return refused("UnknownPlayer");
  if (_result) return refused("AlreadyFinished");
  // Counted before the operation is looked at, so even a refused input makes the next step() check
  // the teams and keeps passQuietFrames() from skipping.
  ++_changes;
  const std::string_view op = input.op;
  if (op == BattleOp::kLeave) return leave(*player, input.detail);
  if (op == BattleOp::kAuto) {
    // BattleSimulator switches the computer's strategy on and off.
    player->byHand = !input.on;
    return kDone;
  }
  if (op == BattleOp::kTakeTime) {
    player->takesTime = true;
    _battle.record(*player, record::TakesTime{});
    return kDone;
  }
  // Leaving, switching the computer on or off and kTakeTime also work before the fight; the
  // operations below don't.
  if (!_battle.isFighting()) return refused("NotStarted");
  if (op == BattleOp::kSwitchTarget) return switchTarget(*player, input.cell);
  if (op == BattleOp::kExertSkill) return exertSkill(*player, input);
  if (op == BattleOp::kExertUniqueSkill) return exertUniqueSkill(*player, input);
  if (op == BattleOp::kSpawnUnit) return exertHeroCard(*player, input);
  if (op == BattleOp::kForceRefresh) return forceRefresh(*player);
  return refused("NoResponder");
}

Outcome DualPlayerLogic::canOpen(const BattlePlayer&) const {
  return _phase == Phase::Open ? kDone : refused("OpDisabled");
}

Outcome DualPlayerLogic::switchTarget(BattlePlayer& player, int cell) {
  Unit* target = player.nextTarget();
  bool isChosen = false;
  // A taunting enemy overrides whatever cell the player asked for.
  if (target && target->taunt.value() > 0) {
    _battle.record(*target, record::Taunted{});
  } else if (cell == 0) {
    std::vector<Unit*> front;
    for (Unit* unit : _battle.livingUnits(opposeBattleSide(player.side())))
      if (front.empty() || unit->position().rank == front.front()->position().rank) front.push_back(unit);
    // The front is made up of the living enemies in the same rank as the first one listed.
    // random() counts from 1, hence the subtraction.
    if (!front.empty()) target = front[_battle.random.random(static_cast<int>(front.size())) - 1];
  } else if (Unit* wanted = _battle.field.at(opposeBattleSide(player.side()), std::abs(cell));
             wanted && wanted->isAlive()) {
    // Only a living enemy on the given cell counts as chosen. For an empty cell or a fallen enemy,
    // the target from nextTarget() stays.
    target = wanted;
    isChosen = true;
  }
  player.setTarget(target, isChosen);
  return kDone;
}

Outcome DualPlayerLogic::exertSkill(BattlePlayer& player, const BattleInput& input) {
  const Unit* actor = player.fighter(input.actor);
  if (!actor) return refused("NoMatchedActor");
  // The id must match as well as the window, so a tap on a card that has been replaced meanwhile
  // doesn't play the new one. Windows count from 1.
  if (!actor->card(input.idx) || actor->card(input.idx)->id != input.id) return refused("NoMatchedCard");
  if (const Outcome possible = actor->card(input.idx)->checkAvailability(); !possible) return possible;
  if (!hasTarget(player)) return refused("NoPrimaryTarget");
  return playTask(player, SkillTask::card(actor->cards[input.idx - 1]));
}

Outcome DualPlayerLogic::exertUniqueSkill(BattlePlayer& player, const BattleInput& input) {
  Unit* actor = player.fighter(input.actor);
  if (!actor) return refused("NoMatchedActor");
  if (const Outcome possible = actor->canFireUniqueSkill(); !possible) return possible;
  if (!hasTarget(player)) return refused("NoPrimaryTarget");
  // During the rival's combo a unique skill is an attempt to interrupt it; during the player's own
  // it joins as the next skill.
  if (_combo && &_combo->player() != &player) return breakCombo(player, *actor);
  return playTask(player, SkillTask::unique(*actor));
}

Outcome DualPlayerLogic::playTask(BattlePlayer& player, SkillTask task) {
  if (_phase == Phase::Combo && &_combo->player() == &player) {
    const Outcome joined = _combo->append(std::move(task));
    // Asked after the payment, because the energy left may no longer buy any card.
    if (joined) _referee.skillCardsChanged(player);
    return joined;
  }
  if (const Outcome possible = canOpen(player); !possible) return possible;
  // The price is checked first, because the start of a combo is recorded before its first skill is paid.
  if (task.skillCard() && task.skillCard()->actualCost() > player.energy()) return refused("EnergyNotEnough");
  enterPhase(Phase::Combo);
  _combo = std::make_unique<ComboScheduler>(_battle, player);
  // If this is refused, the empty combo stays until step() finds it over, and finish() then gives
  // nothing for it.
  const Outcome begun = _combo->append(std::move(task));
  if (begun) _referee.skillCardsChanged(player);
  return begun;
}

Outcome DualPlayerLogic::breakCombo(BattlePlayer& player, Unit& actor) {
  if (!_battle.setup.breakingEnabled || _phase != Phase::Combo || !_combo->canBeInterrupted())
    return refused("CanNotBeInterrupted");
  // The last condition to be checked, so a refused interruption costs nothing.
  if (!player.consumeEnergy(actor.data().breakEnergy)) return refused("EnergyNotEnough");
  player.recordEnergyStatus();
  _combo->interrupt();
  // The phase changes before the combo is closed, so that `_combo` isn't used as a running combo
  // during the pause.
  enterPhase(Phase::Interrupting);
  closeCombo();
  // The callback holds references, so the player and the fighter must still exist after the pause,
  // even if the fighter has fallen.
  callLater(rules::kInterruptPause, [this, &player, &actor] {
    // The early ways out go through endPhase(), or the battle would stay in the interrupting
    // phase. The energy paid for the interruption isn't given back.
    if (isTimedOut()) return endPhase();
    if (!hasTarget(player)) player.setTarget(player.nextTarget());
    // The fighter who interrupts may have fallen meanwhile.
    if (!actor.canFireUniqueSkill() || !player.target()) return endPhase();
    enterPhase(Phase::Combo);
    _combo = std::make_unique<ComboScheduler>(_battle, player);
    _combo->append(SkillTask::unique(actor, true));
  });
  return kDone;
}

void DualPlayerLogic::endCombo() {
  // Read before closeCombo(), which destroys the scheduler.
  _lastCombo = &_combo->player();
  _lastComboEnd = _battle.time();
  closeCombo();
  // Comes after closeCombo(), because finish() has just dealt new cards and the rule must judge
  // those. If it ends the battle, endPhase() returns early.
  _referee.skillCardsChanged(*_lastCombo);
  endPhase();
}

// `_combo` is already empty while finish() runs, so whatever finish() triggers finds no running
// combo. The temporary keeps the scheduler alive until then.
void DualPlayerLogic::closeCombo() { std::exchange(_combo, nullptr)->finish(); }

Outcome DualPlayerLogic::exertHeroCard(BattlePlayer& player, const BattleInput& input) {
  if (const Outcome enabled = isOperationEnabled(player.id(), BattleOp::kSpawnUnit); !enabled) return enabled;
  const BattlePlayer::HeroCard* card = player.heroCard(input.idx, input.id);
  if (!card) return refused("NoMatchedCard");
  const UnitData& fighter = *card->fighter;
  // The card and the cooldown are used up only after the spawn has succeeded, so a refused cell
  // costs the player nothing.
  const Outcome spawned = spawnFighter(player, input.cell, fighter);
  if (!spawned) return spawned;
  player.restartSpawnCooldown();
  player.eraseHeroCard(fighter.id);
  player.fillHeroCards();
  return kDone;
}

Outcome DualPlayerLogic::spawnFighter(BattlePlayer& player, int cell, const UnitData& fighter) {
  if (_phase != Phase::Open) return refused("OpDisabled");
  const auto place = _battle.formation().allocateCell(player, cell, fighter);
  if (!place) return place.outcome;
  const std::vector<Unit*> units = _battle.formation().spawn(player, place.cells, std::nullopt);
  if (units.empty()) return refused("SpawnFailed");
  enterPhase(Phase::Spawning);
  // Energy doesn't grow while a hero enters, so neither side gains by it.
  for (BattlePlayer* each : _battle.players()) each->pauseEnergy(true);
  Unit* unit = units.front();
  callLater(rules::kSpawnDuration, [this, &player, unit] { this->afterSpawning(player, *unit); });
  return kDone;
}

void DualPlayerLogic::afterSpawning(BattlePlayer& player, Unit& unit) {
  dealSkillCards(_battle, player);
  checkTeams();
  if (_result) return;
  const auto goOn = [this] {
    for (BattlePlayer* each : _battle.players()) each->pauseEnergy(false);
    endPhase();
  };
  // The debut skill is left out when the time is up, the unit has none or can't act, or there is
  // no target; the battle then goes straight on.
  if (isTimedOut() || !unit.skill(SkillKind::Debut) || !unit.canAct() || !player.target()) return goOn();
  SkillUse use;
  use.target = player.target();
  // goOn() is put off to a timer, so the phase doesn't end inside the skill's own callback.
  startSkillTask(_battle, SkillTask::debut(unit), std::move(use), [this, goOn] { callLater(0, goOn); });
}

Outcome DualPlayerLogic::forceRefresh(BattlePlayer& player) {
  if (player.refreshChances <= 0) return refused("NoChances");
  // Only the player's own combo prevents this; during the rival's it is allowed.
  if (_combo && &_combo->player() == &player) return refused("PlayerIsOperating");
  // The chance is used up even when no other hero is left to show.
  --player.refreshChances;
  return player.refreshHeroCards();
}

Outcome DualPlayerLogic::leave(BattlePlayer& player, const Value& detail) {
  finish({"PLAYER_LEFT", opposeBattleSide(player.side()), detail});
  return kDone;
}

}  // namespace qel
