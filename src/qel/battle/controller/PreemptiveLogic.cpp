#include "qel/battle/controller/PreemptiveLogic.h"

#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleRules.h"

namespace qel {

Outcome PreemptiveLogic::canOpen(const BattlePlayer& player) const {
  if (phase() != Phase::Open) return refused("OpDisabled");
  if (!_lastCombo) return kDone;
  const double since = _battle.time() - _lastComboEnd;
  if (since < rules::kComboGap) return refused("TooEarly");
  // For a moment after a combo only the rival may begin, so that both sides take turns.
  return _lastCombo == &player && since < rules::kRivalOnly ? refused("RivalFirst") : kDone;
}

double PreemptiveLogic::opensAt(const BattlePlayer& player) const {
  return _lastComboEnd + (_lastCombo == &player ? rules::kRivalOnly : rules::kComboGap) - 1;
}

void PreemptiveLogic::update(int frames) {
  for (BattlePlayer* player : _battle.players()) player->growEnergy(frames);
}

}  // namespace qel
