/*
 * Mirrors the server's state of the scratch card and the texts and reward of its last result. Each
 * update goes through synchronize, which overwrites only what the data contains, and the getters
 * read the stored values. The status alone decides whether the activity reports a reward to get.
 */
#pragma once

#include <string>

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

// The numbers are those that the server sends in "scratchStatus", so they must not be changed on
// this side alone.
enum class ScratchStatus : int { kNotScratch = 0, kBeginScratch = 1, kScratched = 2 };

/// The operations of ScratchersActivity, for "doActivityType".
enum ScratchAction : int {
  kBeginScratching = 101,
  kEndScratching = 102,
  // Switches whether cards are scratched automatically.
  kSwitchAuto = 103,
  // Scratches a card automatically.
  kScratchAutomatically = 104,
};

/// A scratch card for each day, and the result of the last card.
class ScratchersActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"LOTTERY"};
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override {
    BaseActivity::synchronize(data);
    if (data.contains("scratchStatus")) _scratchStatus = data["scratchStatus"].asInt();
    if (data.contains("isAutoScratch")) _isAuto = data["isAutoScratch"].boolean();
    if (data.contains("totalScratchNum")) _totalScratchNum = data["totalScratchNum"].asInt();
    const Value& result = data["result"];
    // Pairs each member with its key, so that one loop fills all four. A key that is absent keeps
    // the text of the previous result.
    for (const auto& [field, key] : {std::pair(&_rewardId, "rewardId"),
                                     {&_goodDescId, "goodDesc"},
                                     {&_badDescId, "badDesc"},
                                     {&_outComeId, "outcomeId"}})
      if (result.contains(key)) *field = result[key].text();
  }
  // A card that was begun but not ended still counts, and so does the initial state before the
  // first update, because only kScratched turns this off.
  bool hasRewardToGet() const override { return getScratchStatus() != ScratchStatus::kScratched; }
  ScratchStatus getScratchStatus() const { return static_cast<ScratchStatus>(_scratchStatus); }
  bool getIsAuto() const { return _isAuto; }
  int getTotalScratchNum() const { return _totalScratchNum; }
  const std::string& getRewardId() const { return _rewardId; }
  const std::string& getGoodDescId() const { return _goodDescId; }
  const std::string& getBadDescId() const { return _badDescId; }
  const std::string& getOutComeId() const { return _outComeId; }

 private:
  int _scratchStatus = 0, _totalScratchNum = 0;
  bool _isAuto = false;
  std::string _rewardId, _goodDescId, _badDescId, _outComeId;
};

}  // namespace qel
