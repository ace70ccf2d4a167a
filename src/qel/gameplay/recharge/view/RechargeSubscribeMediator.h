#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

/// Sells the privilege "subscribe" for a month: what it gives, and its price.
class RechargeSubscribeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void updateView();
  void onClickBuy();
  RechargeAndVipSystem& _system = get<RechargeAndVipSystem>();
};

}  // namespace qel
