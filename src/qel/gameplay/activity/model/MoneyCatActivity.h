#pragma once

#include <map>
#include <string>
#include <vector>

#include "config/Rows.h"
#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// Once a week Blot lays his paw on diamonds, and more lie under it afterwards: each row of "WealthyCat" once a visit.
/// He plays with diamonds from the Till alone, and with each of them once; else whoever saves would live on him. The
/// server keeps "paid" {row: what came out} and "trust", how many he still takes.
class MoneyCatActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"WEALTHYCAT"};
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  void syncDeleteData(const Value& deleted) override;
  /// He is here, which is new once in a visit.
  bool hasRedPoint() const override { return !isFinished(); }
  bool isNewOnce() const override { return true; }
  bool isFinished() const override;

  struct Heap {
    std::string id;
    std::int64_t cost = 0;
    // That he sits on meanwhile; never less than what comes out.
    std::int64_t hoard = 0;
    // Of what comes out.
    std::int64_t least = 0, most = 0;
    // The level that opens it.
    int patron = 0;
    // 0 until it was played.
    std::int64_t got = 0;
    /// What comes out, by a lot from 0 to 1.
    std::int64_t outcome(double lot) const;
  };
  /// The smallest first, with the chances of this player's patron level.
  std::vector<Heap> getHeaps() const;
  std::int64_t getTrust() const { return _trust; }

  enum class Closed { No, Done, Patron, Trust };
  Closed whyClosed(const Heap& heap) const;

 private:
  std::map<std::string, std::int64_t, std::less<>> _paid;
  std::int64_t _trust = 0;
};

struct WealthyCatRow {
  static const RowKind kTable;
  /// The multiples of the price that come out, by patron level; both are {lowest, highest}.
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
