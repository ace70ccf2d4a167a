#include "qel/battle/view/Patience.h"

#include <algorithm>

#include "qel/battle/controller/DualPlayerLogic.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/battle/view/BattleControls.h"
#include "qel/battle/view/LessonModel.h"

namespace qel {

bool Patience::isByHand() const { return _table.simulator.battle().player(own().side).byHand; }

void Patience::advance(bool isPaused) {
  const BattleModel& battle = _table.battle;
  if (!battle.barWaits && battle.phase == BattleModel::Phase::Fighting && isByHand() && !_table.lesson.isScript())
    _table.simulator.input({.player = _table.player, .op = BattleOp::kTakeTime});
  const bool wasFull = std::exchange(_isFull, own().energy(battle.time) >= own().energyCapacity);
  // The player has left the turn to a rival who couldn't use it. With full energy more time would only help the rival,
  // so the player is asked again.
  if (_isFull && !wasFull) _hasPassed = false;
  const bool isSeen = !isPaused && !_table.lesson.teaches() && whyNotOpen(battle, own()) == WhyNot::Nothing;
  if (!_isFull || own().combo.running || !isSeen) _fullSince = battle.time;
  // The rival has begun the turn that the player has left.
  const BattlePlayerModel* acting = battle.comboPlayer();
  if (acting ? acting != &own() : !battle.turn.empty() && battle.turn != own().id) _hasPassed = false;
}

bool Patience::waits(Hands hands) const {
  if (hands != Hands::Free) return hands == Hands::Read;
  if (!isByHand() || _hasPassed || _table.lesson.needsTime(_table.battle, _table.player)) return false;
  const BattlePlayerModel::Combo& scene = own().combo;
  // A called hero is still on the way in and has no cards yet, or it is a turn-based battle and the team attacks by
  // itself.
  if (!scene.running && _table.simulator.battle().logic().phase() != DualPlayerLogic::Phase::Open) return false;
  if (whyNoMore(_table.battle, own()) != WhyNot::Nothing) return false;
  // With full energy more time would only help the rival.
  const bool isLongFull = _table.battle.time - _fullSince > 1000 * kWonders;
  if (!scene.running) return isLongFull || _table.simulator.isAboutToBeTaken();
  const bool isQuiet = std::ranges::none_of(_table.battle.roles(), &BattleRoleModel::works);
  return isQuiet && _table.battle.time > scene.barStart + rules::kPerfectTo;
}

bool Patience::isTimeUnused() const {
  const bool strikesNobody =
      whyNotNow(_table.battle) == WhyNot::Nothing && whyNotOpen(_table.battle, own()) == WhyNot::NoFoes;
  return strikesNobody || _table.simulator.isWordUnused();
}

}  // namespace qel
