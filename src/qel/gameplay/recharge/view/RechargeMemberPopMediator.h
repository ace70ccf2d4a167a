#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

/// Shows the daily reward or the head frame of a privilege.
class RechargeMemberPopMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowPrivilege& data);
};

}  // namespace qel
