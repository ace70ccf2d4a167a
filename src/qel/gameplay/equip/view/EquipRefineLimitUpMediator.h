#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/equip/view/EquipPopups.h"

namespace qel {

class GrowthCostsWidget;

/// How far refining may go for each slot of a piece, and what it takes to go further.
class EquipRefineLimitUpMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const EquipPiece& data);

 private:
  void onClickUpLimit();
  EquipPiece _data;
  // A refined number doesn't count since growth of the piece was taken back, so its limit can't go up.
  bool _rests = false;
};

}  // namespace qel
