#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/shop/api.h"

namespace qel {

class CostWidget;
class CountSliderWidget;

/// The counter: one thing, how many of it, and the price of all. What is sold out says when more comes, if any does.
class ShopBuyMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShopBuy& data);

 protected:
  /// The most purchases at once. Without a limit in the shop it is one, or as many as can be paid.
  virtual int most(const ShopGoodsModel& goods) const;
  /// Whether it tells when more comes although some are left.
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
