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

class RechargeSubscribeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void updateView();
  void onClickBuy();
  RechargeAndVipSystem& _system = get<RechargeAndVipSystem>();
};

/// What somebody who pays may like, with how much is missing for it. Closes when nothing is left to tell.
class ChargeGuideMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}

 private:
  void refresh();
};

}  // namespace qel
