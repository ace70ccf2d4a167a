#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

/// A privilege closer by: its gift, or its head frame.
class RechargeMemberPopMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowPrivilege& data);
};

}  // namespace qel
