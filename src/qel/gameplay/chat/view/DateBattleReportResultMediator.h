#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/view/ChatViews.h"

namespace qel {

/// Who won a fight that somebody showed, and the way to watch it.
class DateBattleReportResultMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShownReport& data);
};

}  // namespace qel
