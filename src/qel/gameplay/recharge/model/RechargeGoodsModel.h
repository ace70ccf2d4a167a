#pragma once

#include <cstdint>
#include <string>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// What a row of "Mall" or "MonthCard" costs.
double moneyPrice(World& world, const Value& row);

/// Diamonds that are sold for money: a row of "Mall", and whether the player has bought it before.
class RechargeGoodsModel {
 public:
  RechargeGoodsModel(World& world, const std::string& id);

  const std::string& getProductId() const { return _id; }
  std::string getPayId() const { return _config["Pay"].text(); }
  int getPosition() const { return _config["Position"].asInt(); }
  double getPrice() const { return _price; }
  /// Diamonds that also count as VIP experience.
  std::int64_t getNumber() const { return _config["Getnumber"].integer(); }
  /// Diamonds that come on top with every purchase.
  std::int64_t getGiftNumber() const { return _config["Giftnumber"].integer(); }
  /// Diamonds that only the first purchase brings.
  std::int64_t getFirstBuyNumber() const { return _config["Firstbuynumber"].integer(); }
  bool getIsFirstRecharge() const { return _isFirstRecharge; }
  void setIsFirstRecharge(bool first) { _isFirstRecharge = first; }

 private:
  std::string _id;
  RowOf<"Mall"> _config;
  double _price;
  bool _isFirstRecharge = true;
};

}  // namespace qel
