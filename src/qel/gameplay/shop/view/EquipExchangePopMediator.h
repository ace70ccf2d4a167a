#pragma once

#include "qel/gameplay/shop/view/ShopBuyMediator.h"

namespace qel {

/// Sells goods for CurrencyIdKind::kEquip, as many as the player can pay for.
class EquipExchangePopMediator : public ShopBuyMediator {
 public:
  using ShopBuyMediator::ShopBuyMediator;
  void enterWithData(const ShopBuy& data);

 protected:
  int most(const ShopGoodsModel&) const override { return _most; }
  bool tellsNext() const override { return true; }

 private:
  int mostNow(const ShopGoodsModel& goods) const;
  // How many the player could pay for when the popup opened. Stays as it is, so that the slider doesn't change.
  int _most = 0;
};

}  // namespace qel
