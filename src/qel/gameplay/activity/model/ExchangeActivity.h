#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// Things for other things: "ActivityConfig.exchange" names its rows of "ActivityExchange".
class ExchangeActivity : public BaseActivity {
 public:
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;

  struct Exchange {
    std::string id;
    const Value* config = nullptr;
    int index = 0;   // in the activity's list, from 1
    int amount = 0;  // how often it can still be done
    bool isRemind = false;
  };
  /// What is used up comes last.
  std::vector<const Exchange*> getSortExchangeList() const;
  /// From 1; 0 for one that is not listed.
  int getExchangeIndex(std::string_view id) const;
  const Exchange* getExchangeDataById(std::string_view id) const;

 private:
  std::map<std::string, Exchange, std::less<>> _exchanges;
};

}  // namespace qel
