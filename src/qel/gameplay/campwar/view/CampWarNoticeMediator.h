#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"

namespace qel {

/// What hangs on the camp's door, signed and dated. Title holders may write it.
class CampWarNoticeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void refresh();
  CampWarSystem& _system = get<CampWarSystem>();
};

}  // namespace qel
