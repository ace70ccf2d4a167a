#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/shop/api.h"

namespace qel {

class TopInfoWidget;

/// The screen of all shops, with a tab for each of them. Goods stand on shelves; a tap opens the popup to buy them.
class ShopMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenShop& data);
  Value linkParameters() const override { return writeFields(OpenShop{_shopId}); }

 private:
  void showShop(const std::string& shopId);
  void reveal(const std::string& itemId);
  void refresh();
  void showGoods(Node& node, const ShopGoodsModel& goods);
  void showRenewal();
  void offerNewGoods();
  void onTapGoods(const ShopGoodsModel& goods);

  ShopSystem& _system = get<ShopSystem>();
  TopInfoWidget* _top = nullptr;
  std::string _shopId;
  // Server seconds when the next stock grows; 0 when none does.
  std::int64_t _nextStock = 0;
};

}  // namespace qel
