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

/// A pack from Tolvek's Trunk: the qualities of its five gems, and the reward for all of them together.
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

/// The packs from Tolvek's Trunk that the player has opened today. They are read from his data {packs, free, paid,
/// manualFinish, bigPrize}, in which `free` and `paid` tell how often packs can still be opened again. The player gets
/// the rewards of all packs at once when he finishes the day.
class ClubTolvek {
 public:
  explicit ClubTolvek(World& world) : _world(world) {}

  std::vector<TolvekPack> getRecordList() const;
  /// How many packs a player can open each day.
  int getPackNumber() const;
  /// How many packs the player can still open today.
  int getLeaveOpenCount() const;
  bool isTodayNotPlayed() const { return getRecordList().empty() && !getManualFinish(); }
  /// The player has finished the day and taken its rewards.
  bool getManualFinish() const;
  /// The place of the latest pack, from 1; 0 before the first one is opened.
  int getCurOpenPackIndex() const { return static_cast<int>(getRecordList().size()); }
  /// How often packs can still be opened again for free.
  int getFreeReopenCount() const;
  /// How often packs can still be opened again, for free or for diamonds.
  int getLeaveDiamondReopenCount() const;
  std::int64_t getDiamondReopenCost() const;
  int getGemsNumByQuality(GemQuality quality) const;
  /// The rewards of all of today's packs together.
  Rewards getAllRewards() const;
  /// The first six kinds of getAllRewards, for a small panel.
  Rewards getTotalRewards() const;
  /// The reward of a pack, with the club currency that the club adds.
  Rewards getRewards(const TolvekPack& pack) const;

  // --- what gems are worth
  /// The item that stands for gems of a quality, such as "IM_Bead_5".
  std::string getGemItem(int quality) const;
  /// The score of all gems in the packs, for the daily ranking.
  std::int64_t getScore(const std::vector<TolvekPack>& packs) const;
  struct Gems {
    int gemsNum = 0, quality = 0;
  };
  /// Turns a score back into gems, with as many of the rarest ones as possible, which come first.
  std::vector<Gems> getRankGemsInfo(std::int64_t score) const;
  /// Draws the qualities of five gems. `luck` is the chance, from 0 to 1, that a gem is one quality better than drawn.
  std::vector<int> drawGems(double luck) const;
  /// The row of "Reward" for these gems. It grows with their value, to which the club adds `better`.
  std::string rewardFor(const std::vector<int>& gems, double better) const;
  /// The pack has the highest reward, so opening it again can't improve it.
  bool isBest(const TolvekPack& pack) const;

 private:
  const Value& data() const;
  const Value& gem(int quality) const;
  World& _world;
};

}  // namespace qel
