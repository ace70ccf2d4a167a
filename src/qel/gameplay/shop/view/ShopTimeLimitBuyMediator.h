#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/shop/api.h"

namespace qel {

/// A pack that is sold for a time: all that is in it, how many are left, and its price.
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
