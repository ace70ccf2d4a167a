#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/equip/controller/RefineLimitOffer.h"
#include "qel/gameplay/equip/view/EquipPopups.h"

namespace qel {

/// Shows up to which limit refining can raise each number of a piece, and raises these limits.
class EquipRefineLimitUpTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const EquipPiece& data);

 private:
  void showLimit(const RefineLimitOffer::Limit& limit);
  void onClickUpLimit();
  EquipPiece _data;
};

}  // namespace qel
