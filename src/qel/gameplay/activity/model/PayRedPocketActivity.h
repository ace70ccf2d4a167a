#pragma once

#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// A player who buys something for money gets red pockets to give away in the chat: "chargeNumber" {money paid in a
/// day: how many red pockets that brings in all}. The server keeps what the player has "paid" today, and how many red
/// pockets it has "sent" to him.
class PayRedPocketActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"REDPOCKETCHARGE"};
  using BaseActivity::BaseActivity;
  std::string getRedPocketItemId() const { return getActivityConfig()["redPocketItem"].text(); }
  const Value& getChargeNumberMap() const { return getActivityConfig()["chargeNumber"]; }
  /// The most red pockets that a player gets in a day.
  int getOneRedPocketMaxTimes() const {
    return static_cast<int>(_world.config().row<ResetRow>("RedPocketChargeReset").resetValue());
  }
};

}  // namespace qel
