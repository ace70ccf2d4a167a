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

  /// What a feature sells for money: how the Till knows its rows of "Pay", and delivers them.
  struct Goods {
    std::function<bool(PlayerData&, const std::string& payId)> knows;
    std::function<bool(PlayerData&, const std::string& payId)> mayBuy;
    /// Delivers what was paid, perhaps when it can't be bought any more, and returns what has arrived.
    std::function<Value(PlayerData&, const std::string& payId)> deliver;
  };
  void add(Goods goods) { _goods.push_back(std::move(goods)); }

  /// Notes an order for a row of "Pay" before it is paid. Refused when the player can't buy that now.
  Answer order(PlayerData& player, const std::string& payId);
  /// The price of an order that still waits for its money; 0 for any other.
  std::int64_t owed(PlayerData& player, const std::string& orderId) const;
  /// Delivers an order that was paid: {rewards}. `orderId` starts with the payer's role id, so a publisher needs to
  /// tell nothing else.
  Answer paid(const std::string& orderId);

 private:
  Server& _server;
  std::vector<Goods> _goods;
};

}  // namespace qel
