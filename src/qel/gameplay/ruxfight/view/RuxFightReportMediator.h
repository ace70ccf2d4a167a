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
  /// Null when a new evening has emptied the list while the popup closes.
  const RuxHighlight* at(int row) const;
  void refresh();
  RuxFightSystem& _system = get<RuxFightSystem>();
};

}  // namespace qel
