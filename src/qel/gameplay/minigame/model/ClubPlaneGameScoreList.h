#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace qel {

class World;

/// A sum of a week's scores that brings something.
struct ClubPlaneGameScore {
  // A row of "Reward"
  std::string rewardId;
  double amount = 0;
};

/// All of them, step by step.
class ClubPlaneGameScoreList {
 public:
  explicit ClubPlaneGameScoreList(World& world);
  /// From 1, the least first; null behind the last.
  const ClubPlaneGameScore* getDataByIndex(std::size_t index) const;
  const ClubPlaneGameScore* getDataByScore(double score) const;
  std::size_t size() const { return _steps.size(); }

 private:
  std::vector<ClubPlaneGameScore> _steps;
};

}  // namespace qel
