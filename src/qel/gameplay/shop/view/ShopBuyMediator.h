#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/shop/api.h"

namespace qel {

class CostWidget;
class CountSliderWidget;

/// Sells one kind of goods: the player chooses how many, and sees the price of all. If they are sold out, the popup
/// tells when more will come.
class ShopBuyMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShopBuy& data);

 protected:
  /// The most purchases at once; 1 for goods with unlimited stock.
  virtual int most(const ShopGoodsModel& goods) const;
  /// Whether the popup tells when the stock grows, even while some are left.
  virtual bool tellsNext() const { return false; }

 private:
  void reload();
  void refresh();
  void onClickedBuyBtn();

  ShopSystem& _system = get<ShopSystem>();
  ShopGoodsModel _goods;
  CountSliderWidget* _amount = nullptr;
  CostWidget* _cost = nullptr;
};

}  // namespace qel
