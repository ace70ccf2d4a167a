#pragma once

#include <functional>
#include <string>
#include <vector>

#include "server/core/Server.h"

namespace qel {

/// Takes money and hands out what it was for. A publisher's payment tells paid() when money has come; without one the
/// players pay with play money. An order is delivered once, however often it is paid.
class Till {
 public:
  explicit Till(Server& server) : _server(server) {}

  /// What a feature sells by itself, rows of "Pay" that are its own.
  struct Goods {
    std::function<bool(PlayerData&, const std::string& payId)> knows;
    std::function<bool(PlayerData&, const std::string& payId)> mayBuy;
    /// Money has come, perhaps later than it may be bought; answers with what arrived.
    std::function<Value(PlayerData&, const std::string& payId)> deliver;
  };
  void add(Goods goods) { _goods.push_back(std::move(goods)); }

  /// Writes down what somebody is about to pay for: a row of "Pay". Refused for what they can't have now.
  Answer order(PlayerData& player, const std::string& payId);
  /// The price of an order that still waits for its money; 0 for any other.
  std::int64_t owed(PlayerData& player, const std::string& orderId) const;
  /// {rewards}. `orderId` starts with the payer's role id, so the notice needs no more.
  Answer paid(const std::string& orderId);

 private:
  Server& _server;
  std::vector<Goods> _goods;
};

}  // namespace qel
