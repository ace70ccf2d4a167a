#pragma once

#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// A player who buys something gets envelopes to give away in the chat: "chargeNumber" {money of a day: envelopes in
/// all}. The server keeps "paid" and "sent" of today.
class PayRedPocketActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"REDPOCKETCHARGE"};
  using BaseActivity::BaseActivity;
  std::string getRedPocketItemId() const { return getActivityConfig()["redPocketItem"].text(); }
  const Value& getChargeNumberMap() const { return getActivityConfig()["chargeNumber"]; }
  /// Envelopes a day.
  int getOneRedPocketMaxTimes() const {
    return static_cast<int>(_world.config().row<ResetRow>("RedPocketChargeReset").resetValue());
  }
};

}  // namespace qel
