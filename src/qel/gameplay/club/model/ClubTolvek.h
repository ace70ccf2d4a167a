#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

class World;

/// The qualities of beads, as rows of "Item" have them.
enum class GemQuality { green = 2, blue = 3, purple = 4, orange = 5 };

/// A pack from Tolvek's Trunk: five beads, and what they are worth together.
struct TolvekPack {
  std::vector<int> gemsQualityList;
  std::string rewardId;
  // That the club adds.
  int ribbons = 0;
  template <class F>
  void fields(F& f) {
    f("gems", gemsQualityList), f("rewardId", rewardId), f("ribbons", ribbons);
  }
};

/// The player's packs of today. A view of his data, {packs, free, paid, manualFinish, bigPrize}: `free` and `paid` tell
/// how often packs may still be opened again. Goods are paid once the day is finished, so no pack pays twice.
class ClubTolvek {
 public:
  explicit ClubTolvek(World& world) : _world(world) {}

  std::vector<TolvekPack> getRecordList() const;
  int getPackNumber() const;
  int getLeaveOpenCount() const;
  bool isTodayNotPlayed() const { return getRecordList().empty() && !getManualFinish(); }
  bool getManualFinish() const;
  /// Of the latest pack, from 1; 0 for none.
  int getCurOpenPackIndex() const { return static_cast<int>(getRecordList().size()); }
  int getFreeReopenCount() const;
  /// Free and paid.
  int getLeaveDiamondReopenCount() const;
  std::int64_t getDiamondReopenCost() const;
  int getGemsNumByQuality(GemQuality quality) const;
  /// All that today's packs hold.
  Rewards getAllRewards() const;
  /// Of it six kinds of things, for a small place.
  Rewards getTotalRewards() const;
  Rewards getRewards(const TolvekPack& pack) const;

  // --- how beads count
  /// The item of a bead: "IM_Bead_5".
  std::string getGemItem(int quality) const;
  /// Of all beads, for the ranking of the day.
  std::int64_t getScore(const std::vector<TolvekPack>& packs) const;
  /// The beads behind such a score, the rarest first.
  struct Gems {
    int gemsNum = 0, quality = 0;
  };
  std::vector<Gems> getRankGemsInfo(std::int64_t score) const;
  /// Draws five beads; `luck` is the chance of each to be one quality better.
  std::vector<int> drawGems(double luck) const;
  /// The row of "Reward" for these beads, and for what the club adds to their worth.
  std::string rewardFor(const std::vector<int>& gems, double better) const;
  /// No beads would make it worth more.
  bool isBest(const TolvekPack& pack) const;

 private:
  const Value& data() const;
  const Value& gem(int quality) const;
  World& _world;
};

}  // namespace qel
