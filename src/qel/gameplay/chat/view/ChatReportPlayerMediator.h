#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/view/ChatViews.h"

namespace qel {

/// A complaint about what somebody wrote.
class ChatReportPlayerMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ReportPlayer& data);
};

}  // namespace qel
