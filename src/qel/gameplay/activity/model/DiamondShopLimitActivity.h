#pragma once

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// Goods for less than they usually cost, a few of each: "ActivityConfig.goods" names rows of "ActivitySale". The
/// server keeps "sold" {place from 0: how many}.
class DiamondShopLimitActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"TIME_LIMIT_SALE"};
  static constexpr int kBuy = 201;
  struct Sale {
    // How many the player has bought, and how many he may buy.
    int saleNums = 0, limitSum = 0;
    // The share of the original price that is left to pay.
    double discount = 1;
    std::int64_t originalPrice = 0;
    // The price of one piece.
    Amount price;
    std::string rewardId;
    bool isSoldOut() const { return limitSum <= saleNums; }
  };
  DiamondShopLimitActivity(World& world, std::string id) : BaseActivity(world, std::move(id)) {
    for (const Value& goods : getActivityConfig()["goods"].items()) {
      const auto row = world.config().requireRow<"ActivitySale">(goods.view());
      _items.push_back({0, row["Limit"].asInt(), row["Discount"].number(), row["OriginalPrice"].integer(),
                        readFields<Amount>(row["Cost"]), row["Reward"].text()});
    }
  }
  void synchronize(const Value& data) override {
    BaseActivity::synchronize(data);
    for (std::size_t i = 0; i < _items.size(); ++i)
      if (const Value& sold = data["sold"][std::to_string(i)]; !sold.isNull()) _items[i].saleNums = sold.asInt();
  }
  bool hasRedPoint() const override { return true; }

  const std::vector<Sale>& getItemList() const { return _items; }
  double getMinDiscount() const {
    double least = 1;
    for (const Sale& sale : _items) least = std::min(least, sale.discount);
    return least;
  }

 private:
  std::vector<Sale> _items;
};

}  // namespace qel
