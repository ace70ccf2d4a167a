#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// The fights of the last tournament that are worth seeing.
class RuxFightReportMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void refresh();
  RuxFightSystem& _system = get<RuxFightSystem>();
};

}  // namespace qel
