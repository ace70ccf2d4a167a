#pragma once

#include <optional>
#include <string>
#include <vector>

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// A ranking for some days, with a reward for each score reached.
class RankActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"RANK"};
  RankActivity(World& world, std::string id);
  void synchronize(const Value& data) override;
  std::string getEntranceNormalImg() const override { return getActivityConfig()["normalIcon"].text(); }
  std::string getEntrancePressImg() const override { return getActivityConfig()["pressIcon"].text(); }
  std::string getSwitch() const override { return "closeActivityRank"; }
  /// The red point comes back each day, because the ranking changes.
  bool hasRedPoint() const override { return true; }

  struct Tier {
    // 1 when the player has reached the tier, else 0.
    int state = 0;
    double score = 0;
    std::string reward;
    // The place that the player needs besides the score; 0 for any.
    int rank = 0;
  };
  /// All tiers, the highest first.
  const std::vector<Tier>& getTaskRewardList() const { return _tiers; }
  /// The place in getTaskRewardList of the highest tier that is reached, from 1; 0 for none. The server mails the
  /// reward of that tier at the end.
  int getTaskDoneIndex() const;
  double getRankScore() const { return _rankScore; }
  std::int64_t getCloseTime() const { return _closeTime; }
  struct CloseTime {
    int month = 0, day = 0;
    std::string time;
  };
  CloseTime getShowCloseTime() const;
  /// The RankType of the ranking; nullopt for a type that the client doesn't know.
  std::optional<int> getNeedRankType() const override;

 private:
  std::vector<Tier> _tiers;
  double _rankScore = 0;
  std::int64_t _closeTime = 0;
};

}  // namespace qel
