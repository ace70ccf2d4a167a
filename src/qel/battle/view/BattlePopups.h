/*
 * Declares two battle popups, each of which closes with an answer of its own type.
 */
#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/battle/view/BattleEndView.h"

namespace qel {

class BattlePauseMediator : public AnsweringPopup<BattlePauseAnswer> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const BattlePause& data);
};

class BattleResultMediator : public AnsweringPopup<BattleResultAnswer> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const BattleResultCard& data);
  // Does nothing, so a touch on the mask can't close the result without an answer.
  void onTouchMaskLayer() override {}
};

}  // namespace qel
