#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

class TabBtnWidget;

/// The till, with a tab for each page.
class RechargeMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenRecharge& data);
  void showTab(RechargeTab tab);

 private:
  void showPurse();
  TabBtnWidget* _tabs = nullptr;
};

}  // namespace qel
