#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

/// The notice of the player's camp, with its author and date. Title holders may edit it.
class CampWarNoticeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void refresh();
  CampWarSystem& _system = get<CampWarSystem>();
};

}  // namespace qel
