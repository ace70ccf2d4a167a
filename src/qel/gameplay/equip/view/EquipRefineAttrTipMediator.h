#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/equip/view/EquipPopups.h"

namespace qel {

/// Everything that refining can give a piece of that kind.
class EquipRefineAttrTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const EquipPiece& data);
};

}  // namespace qel
