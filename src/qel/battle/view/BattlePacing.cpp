#include "qel/battle/view/BattlePacing.h"

#include <algorithm>

#include "qel/battle/controller/DualPlayerLogic.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/battle/view/BattleControls.h"
#include "qel/battle/view/LessonModel.h"

namespace qel {

bool BattlePacing::isByHand() const { return _context.simulator.battle().player(own().side).byHand; }

void BattlePacing::advance(bool isPaused) {
  const BattleModel& battle = _context.battle;
  if (!battle.barWaits && battle.phase == BattleModel::Phase::Fighting && isByHand() && !_context.lesson.isScript())
    _context.simulator.input({.player = _context.player, .op = BattleOp::kTakeTime});
  const bool wasFull = std::exchange(_isFull, own().energy(battle.time) >= own().energyCapacity);
  // The player has left the turn to a rival who couldn't use it. With full energy more time would only help the rival,
  // so the player is asked again.
  if (_isFull && !wasFull) _hasPassed = false;
  const bool isSeen = !isPaused && !_context.lesson.teaches() && whyNotOpen(battle, own()) == WhyNot::Nothing;
  if (!_isFull || own().combo.running || !isSeen) _fullSince = battle.time;
  // The rival has begun the turn that the player has left.
  const BattlePlayerModel* acting = battle.comboPlayer();
  if (acting ? acting != &own() : !battle.turn.empty() && battle.turn != own().id) _hasPassed = false;
}

bool BattlePacing::waits(Hands hands) const {
  if (hands == Hands::Read) return true;
  if (hands == Hands::Busy || !isByHand() || _hasPassed || _context.lesson.needsTime(_context.battle, _context.player))
    return false;
  const BattlePlayerModel::Combo& combo = own().combo;
  // A called hero is still on the way in and has no cards yet, or it is a turn-based battle and the team attacks by
  // itself.
  if (!combo.running && _context.simulator.battle().logic().phase() != DualPlayerLogic::Phase::Open) return false;
  if (whyNoMore(_context.battle, own()) != WhyNot::Nothing) return false;
  // With full energy more time would only help the rival, but a called hero needs it.
  const bool isLongFull = hands == Hands::Free && _context.battle.time - _fullSince > 1000 * kWondersAfter;
  if (!combo.running) return isLongFull || _context.simulator.isComputerAboutToPlay();
  const bool isQuiet = std::ranges::none_of(_context.battle.roles(), &BattleRoleModel::runningSkills);
  return isQuiet && _context.battle.time > combo.barStart + rules::kPerfectTo;
}

bool BattlePacing::isTimeUnused() const {
  const bool strikesNobody =
      whyNotNow(_context.battle) == WhyNot::Nothing && whyNotOpen(_context.battle, own()) == WhyNot::NoFoes;
  return strikesNobody || _context.simulator.hasComputerNothingToPlay();
}

}  // namespace qel
