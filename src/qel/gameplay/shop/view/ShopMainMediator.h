#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/shop/api.h"

namespace qel {

class TopInfoWidget;

/// The stall: goods on boards, their prices below, one tab a shop. A tap puts a thing on the counter.
class ShopMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenShop& data);
  Value whereabouts() const override { return writeFields(OpenShop{_shopId}); }

 private:
  void showShop(const std::string& shopId);
  void reveal(const std::string& itemId);
  void refresh();
  void showGoods(Node& node, const ShopGoodsModel& goods);
  void showRenewal();
  void offerRenewal();
  void onTapGoods(const ShopGoodsModel& goods);

  ShopSystem& _system = get<ShopSystem>();
  TopInfoWidget* _top = nullptr;
  std::string _shopId;
  // Server seconds; 0 when nothing is on its way.
  std::int64_t _nextStock = 0;
};

}  // namespace qel
