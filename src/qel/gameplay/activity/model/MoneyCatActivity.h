#pragma once

#include <map>
#include <string>
#include <vector>

#include "config/Rows.h"
#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// A game in which the player stakes diamonds and gets back more than he has staked, once in a run for each row of
/// "WealthyCat". He can stake no more diamonds than he has bought, each of them once; otherwise saved diamonds would
/// multiply for ever. The server keeps "paid" {row: what the player got back} and "trust", how many diamonds he may
/// still stake.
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

  // A heap of diamonds that the player can stake: a row of "WealthyCat".
  struct Heap {
    std::string id;
    // The stake, in diamonds.
    std::int64_t cost = 0;
    // How many diamonds the screen shows below the cat; never less than what the player can get back.
    std::int64_t hoard = 0;
    // The least and the most that the player can get back.
    std::int64_t least = 0, most = 0;
    // The VIP level that the player needs for this heap.
    int vipLevel = 0;
    // What the player has got back; 0 until he has staked this heap.
    std::int64_t got = 0;
    /// What the player gets back, for a random number from 0 to 1.
    std::int64_t outcome(double random) const;
  };
  /// All heaps, the smallest first, with what players of this VIP level can get back.
  std::vector<Heap> getHeaps() const;
  /// How many diamonds the player may still stake.
  std::int64_t getStakeable() const { return _stakeable; }

  /// Why the player can't stake a heap: he has staked it already, his VIP level is too low, or he has bought too few
  /// diamonds. `No` means that he can.
  enum class Closed { No, Done, LowVipLevel, TooFewBought };
  Closed whyClosed(const Heap& heap) const;

 private:
  std::map<std::string, std::int64_t, std::less<>> _paid;
  std::int64_t _stakeable = 0;
};

struct WealthyCatRow {
  static const RowKind kTable;
  /// How many times the stake players of some VIP levels can get back. Both lists are {lowest, highest}.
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
