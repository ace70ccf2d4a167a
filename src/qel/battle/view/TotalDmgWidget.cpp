/*
 * Sums damage while at least one begin() still lacks its end(), popping the label at each hit; the
 * last end() lets it linger, then flattens it.
 */
#include "qel/battle/view/TotalDmgWidget.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Digits.h"
#include "engine/widgets/Label.h"
#include "qel/battle/view/BattleNumbers.h"

namespace qel {

TotalDmgWidget::TotalDmgWidget() : _label(&make<Label>("", digitStyle("zongshanghai", 44))) {
  setTouchable(false);
  setVisible(false);
}

void TotalDmgWidget::begin() {
  // Only the first begin() resets, which also stops a vanishing still under way that would hide
  // the new sum.
  if (_running == 0) clear();
  ++_running;
}

void TotalDmgWidget::addDamageCount(double raw) {
  if (_running == 0) return;
  _sum += raw;
  _label->setText(pointsText(_sum));
  setVisible(true);
  stopActions();
  setScale(1.25f);
  run(scaleTo(0.16f, 1).eased(Ease::outQuad));
}

void TotalDmgWidget::end() {
  if (_running == 0 || --_running > 0) return;
  run(sequence({delay(0.9f), scaleTo(0.18f, {1.1f, 0}).eased(Ease::inQuad), hide()}));
}

void TotalDmgWidget::clear() {
  _running = 0;
  _sum = 0;
  stopActions();
  setVisible(false);
}

}  // namespace qel
