#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// The player exchanges items for others: "ActivityConfig.exchange" names the rows of "ActivityExchange". The server
/// keeps "exchangeAmount" {row: times left} and "remindExchangeId", a list.
class ExchangeActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"EXCHANGE"};
  // Operations: to make an exchange, and to switch its reminder on or off.
  static constexpr int kSwap = 101, kRemind = 102;
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  /// Whether the player can make an exchange of which he wants to be reminded.
  bool hasRewardToGet() const override;

  struct Exchange {
    std::string id;
    const Value* config = nullptr;
    // The place in the activity's list, from 1.
    int index = 0;
    // How often the player can still make this exchange.
    int amount = 0;
    bool isRemind = false;
  };
  /// Whether the player can make the exchange: he has not used it up, and can pay for it.
  bool isPossible(const Exchange& exchange) const;
  /// All exchanges in the order of the activity's list, but those that are used up come last.
  std::vector<const Exchange*> getSortExchangeList() const;
  /// The place in the activity's list, from 1; 0 for an exchange that is not listed.
  int getExchangeIndex(std::string_view id) const;
  const Exchange* getExchangeDataById(std::string_view id) const;

 private:
  std::map<std::string, Exchange, std::less<>> _exchanges;
};

}  // namespace qel
