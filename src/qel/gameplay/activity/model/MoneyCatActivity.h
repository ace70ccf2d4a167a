#pragma once

#include <map>
#include <string>
#include <vector>

#include "config/Rows.h"
#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// Once a week the player can stake diamonds and gets back more than he has staked: once in a run for each row of
/// "WealthyCat". Only diamonds that he has bought count, each of them once, because saved ones would otherwise multiply
/// for ever. The server keeps "paid" {row: what came out} and "trust", how many diamonds he may still stake.
class MoneyCatActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"WEALTHYCAT"};
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  void syncDeleteData(const Value& deleted) override;
  /// The activity has a red point once in a run, while there is something left to play.
  bool hasRedPoint() const override { return !isFinished(); }
  bool isNewOnce() const override { return true; }
  bool isFinished() const override;

  struct Heap {
    std::string id;
    std::int64_t cost = 0;
    // The diamonds on which the cat sits on the screen; never less than what comes out.
    std::int64_t hoard = 0;
    // The least and the most that can come out.
    std::int64_t least = 0, most = 0;
    // The VIP level that opens the heap.
    int vipLevel = 0;
    // What came out; 0 until the player has staked this heap.
    std::int64_t got = 0;
    /// What comes out for a random number from 0 to 1.
    std::int64_t outcome(double random) const;
  };
  /// The smallest first, with what can come out at this player's VIP level.
  std::vector<Heap> getHeaps() const;
  std::int64_t getStakeable() const { return _stakeable; }

  /// Why the player can't stake a heap: he has done so already, his VIP level is too low, or he has bought too few
  /// diamonds.
  enum class Closed { No, Done, LowVipLevel, TooFewBought };
  Closed whyClosed(const Heap& heap) const;

 private:
  std::map<std::string, std::int64_t, std::less<>> _paid;
  std::int64_t _stakeable = 0;
};

struct WealthyCatRow {
  static const RowKind kTable;
  /// The multiples of the stake that can come out, by VIP level; both are {lowest, highest}.
  struct Band {
    std::vector<int> vipLevel;
    std::vector<double> range;
    FIELDS(vipLevel, range)
  };
  std::string id;
  std::int64_t costDiamond = 0, showDiamond = 0;
  int unlockVipLevel = 0;
  std::vector<Band> timesConfig;
  COLUMNS(id, costDiamond, showDiamond, unlockVipLevel, timesConfig)
};

}  // namespace qel
