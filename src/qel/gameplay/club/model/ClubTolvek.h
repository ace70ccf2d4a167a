#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

class World;

/// The qualities of gems, as rows of "Item" have them.
enum class GemQuality { green = 2, blue = 3, purple = 4, orange = 5 };

/// A pack from Tolvek's Trunk: five gems, and the reward for all of them together.
struct TolvekPack {
  std::vector<int> gemsQualityList;
  std::string rewardId;
  // Club currency that the club adds to the reward.
  int ribbons = 0;
  template <class F>
  void fields(F& f) {
    f("gems", gemsQualityList), f("rewardId", rewardId), f("ribbons", ribbons);
  }
};

/// The player's packs of today, read from his data {packs, free, paid, manualFinish, bigPrize}: `free` and `paid` tell
/// how often packs may still be opened again. Rewards are paid once the day is finished, so no pack pays twice.
class ClubTolvek {
 public:
  explicit ClubTolvek(World& world) : _world(world) {}

  std::vector<TolvekPack> getRecordList() const;
  int getPackNumber() const;
  int getLeaveOpenCount() const;
  bool isTodayNotPlayed() const { return getRecordList().empty() && !getManualFinish(); }
  bool getManualFinish() const;
  /// The index of the latest pack, from 1; 0 when none is open.
  int getCurOpenPackIndex() const { return static_cast<int>(getRecordList().size()); }
  int getFreeReopenCount() const;
  /// How often packs may still be opened again, free and paid together.
  int getLeaveDiamondReopenCount() const;
  std::int64_t getDiamondReopenCost() const;
  int getGemsNumByQuality(GemQuality quality) const;
  /// All that today's packs hold.
  Rewards getAllRewards() const;
  /// The first six kinds of getAllRewards, for a small panel.
  Rewards getTotalRewards() const;
  Rewards getRewards(const TolvekPack& pack) const;

  // --- what gems are worth
  /// The item of a gem: "IM_Bead_5".
  std::string getGemItem(int quality) const;
  /// The score of all gems in the packs, for the ranking of the day.
  std::int64_t getScore(const std::vector<TolvekPack>& packs) const;
  /// The gems that make up a score, the rarest first.
  struct Gems {
    int gemsNum = 0, quality = 0;
  };
  std::vector<Gems> getRankGemsInfo(std::int64_t score) const;
  /// Draws five gems; `luck` is the chance of each to be one quality better.
  std::vector<int> drawGems(double luck) const;
  /// The row of "Reward" for these gems. `better` is the value that the club adds to theirs.
  std::string rewardFor(const std::vector<int>& gems, double better) const;
  /// The pack has the highest reward, so opening it again can't improve it.
  bool isBest(const TolvekPack& pack) const;

 private:
  const Value& data() const;
  const Value& gem(int quality) const;
  World& _world;
};

}  // namespace qel
