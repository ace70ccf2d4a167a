#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// Things for other things: "ActivityConfig.exchange" names its rows of "ActivityExchange". The server keeps
/// "exchangeAmount" {row: times left} and "remindExchangeId", a list.
class ExchangeActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"EXCHANGE"};
  static constexpr int kSwap = 101, kRemind = 102;
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  /// One that the player wants to be reminded of.
  bool hasRewardToGet() const override;

  struct Exchange {
    std::string id;
    const Value* config = nullptr;
    // In the activity's list, from 1.
    int index = 0;
    // How often it can still be done.
    int amount = 0;
    bool isRemind = false;
  };
  /// It is still offered, and the player can pay.
  bool isPossible(const Exchange& exchange) const;
  /// What is used up comes last.
  std::vector<const Exchange*> getSortExchangeList() const;
  /// From 1; 0 for one that is not listed.
  int getExchangeIndex(std::string_view id) const;
  const Exchange* getExchangeDataById(std::string_view id) const;

 private:
  std::map<std::string, Exchange, std::less<>> _exchanges;
};

}  // namespace qel
