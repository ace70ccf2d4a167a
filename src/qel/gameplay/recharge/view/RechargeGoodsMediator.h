#pragma once

#include "qel/base/BaseViewMediator.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

/// Heaps of Prisms on the keys of a till, and the bill that tells all before anybody pays.
class RechargeGoodsMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();

 private:
  void choose(std::size_t place);
  void refresh();

  RechargeAndVipSystem& _system = get<RechargeAndVipSystem>();
  std::size_t _chosen = 0;
};

}  // namespace qel
