#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/equip/view/EquipPopups.h"

namespace qel {

/// A piece was awakened: shows the hero's relation to it before and after, and what the relation gives now.
class EquipEvolveSuccMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const EquipEvolved& data);
};

}  // namespace qel
