#pragma once

#include "qel/gameplay/shop/view/ShopBuyMediator.h"

namespace qel {

/// The counter for costume Snippets. They are paid with what is left of costumes, and that limits how many.
class EquipExchangePopMediator : public ShopBuyMediator {
 public:
  using ShopBuyMediator::ShopBuyMediator;
  void enterWithData(const ShopBuy& data);

 protected:
  int most(const ShopGoodsModel&) const override { return _most; }
  bool tellsNext() const override { return true; }

 private:
  int mostNow(const ShopGoodsModel& goods) const;
  // What the purse allowed on opening; nothing changes under the slider.
  int _most = 0;
};

}  // namespace qel
