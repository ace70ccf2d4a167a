#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// The leader sets the conditions for joining the club.
class ClubAuditLimitTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubAuditLimit& data);

 private:
  void refresh();
  ClubAuditLimit _highest;
  ClubAuditCondition _condition;
};

}  // namespace qel
