#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/equip/view/EquipPopups.h"

namespace qel {

/// A hero and a piece of equipment have grown closer: the bond before and after, and what it gives now.
class EquipEvolveSuccMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const EquipEvolved& data);
};

}  // namespace qel
