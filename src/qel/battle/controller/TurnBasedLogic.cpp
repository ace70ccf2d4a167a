#include "qel/battle/controller/TurnBasedLogic.h"

#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/Unit.h"

namespace qel {

Outcome TurnBasedLogic::canOpen(const BattlePlayer& player) const {
  if (phase() != Phase::Open || _step != Step::Prepare) return refused("OpDisabled");
  return &player == _turn ? kDone : refused("NotYourTurn");
}

Outcome TurnBasedLogic::input(const BattleInput& input) {
  if (input.op != BattleOp::kFinishTurn) return DualPlayerLogic::input(input);
  const BattlePlayer* player = playerOf(input.player);
  if (!player) return refused("UnknownPlayer");
  if (const Outcome possible = canOpen(*player); !possible) return possible;
  finishPreparation();
  return kDone;
}

/// The player with more energy at the start has the first turn; player A on a tie.
void TurnBasedLogic::beginFight() {
  const auto [a, b] = _battle.players();
  _first = b->baseEnergy() > a->baseEnergy() ? b : a;
  BattlePlayer& second = _battle.rival(*_first);
  second.setEnergy(second.energy() + rules::kSecondPlayerEnergy);
  // Energy comes with each turn, and doesn't grow by waiting.
  for (BattlePlayer* player : {a, b}) player->pauseEnergy(true);
  enterTurn(*_first);
}

void TurnBasedLogic::enterTurn(BattlePlayer& player) {
  _turn = &player;
  _step = Step::Prepare;
  // Only combos of this turn count. The player may have interrupted one in the turn before.
  _lastCombo = nullptr;
  for (Unit* unit : player.fighters()) unit->acted = false;
  player.regainEnergy(rules::kTurnEnergy);
  player.recordEnergyStatus();
  _preparationEnd = _battle.time() + std::clamp(_battle.setup.turnPrepareTime, 0.0, rules::kLongestShow);
  _battle.record(player, record::Turn{_round, _preparationEnd - _battle.time()});
  enterPhase(Phase::Open);
}

void TurnBasedLogic::update(int) {
  if (phase() == Phase::Open && _step == Step::Prepare && _battle.time() >= _preparationEnd) finishPreparation();
}

double TurnBasedLogic::nextMoment() const {
  const double next = DualPlayerLogic::nextMoment();
  return _step == Step::Prepare ? std::min(next, _preparationEnd) : next;
}

void TurnBasedLogic::finishPreparation() {
  _step = Step::Strike;
  enterPhase(Phase::Striking);
  strikeNext();
}

/// After the player's combo the preparation is over. After a hero or a wave has entered, it goes on.
void TurnBasedLogic::beginNextPhase() {
  if (_step == Step::Strike) return strikeNext();
  if (_lastCombo == _turn) {
    _lastCombo = nullptr;
    return finishPreparation();
  }
  enterPhase(Phase::Open);
}

void TurnBasedLogic::strikeNext() {
  enterPhase(Phase::Striking);
  if (!hasTarget(*_turn)) _turn->setTarget(_turn->nextTarget());
  for (Unit* unit : _turn->fighters()) {
    if (unit->acted || !unit->canAct() || !_turn->target()) continue;
    SkillUse use;
    use.target = _turn->target();
    startSkillTask(_battle, SkillTask::regular(*unit), std::move(use),
                   [this] { callLater(0, [this] { endPhase(); }); });
    return;
  }
  leaveTurn();
}

void TurnBasedLogic::leaveTurn() {
  BattlePlayer& next = _battle.rival(*_turn);
  if (&next == _first && ++_round > std::max(1, _battle.setup.roundLimit)) {
    if (!_referee.roundsLimited()) finish({"ROUNDS_LIMITED", kBattleSideB, {}});
    return;
  }
  enterTurn(next);
}

}  // namespace qel
