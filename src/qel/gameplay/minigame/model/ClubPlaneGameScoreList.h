#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace qel {

class World;

/// A step of the kite fight's weekly rewards: a sum of scores, and its reward.
struct ClubPlaneGameScore {
  // A row of "Reward"
  std::string rewardId;
  double amount = 0;
};

/// All steps of the kite fight's weekly rewards, the lowest first.
class ClubPlaneGameScoreList {
 public:
  explicit ClubPlaneGameScoreList(World& world);
  /// Counts from 1; null behind the last step.
  const ClubPlaneGameScore* getDataByIndex(std::size_t index) const;
  const ClubPlaneGameScore* getDataByScore(double score) const;
  std::size_t size() const { return _steps.size(); }

 private:
  std::vector<ClubPlaneGameScore> _steps;
};

}  // namespace qel
