#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/shop/api.h"

namespace qel {

/// The popup to buy a pack that is sold for a time: its content, its price, and how many are left.
class ShopTimeLimitBuyMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShopBuy& data);

 private:
  void onClickedBuyBtn();
  ShopSystem& _system = get<ShopSystem>();
  ShopGoodsModel _pack;
};

}  // namespace qel
