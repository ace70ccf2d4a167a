#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "protocol/rank.h"
#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/rank/model/BaseRankRecord.h"

namespace qel {

/// The ranking by combat power, with a reward for each tier reached.
class BattleValueActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"BATTLEVALUE"};
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  std::optional<int> getNeedRankType() const override { return protocol::rank::kCombat; }

  const std::map<int, BaseRankRecord>& getRankList() const { return _rankList; }
  double getCurCombat() const { return _curCombat; }
  int getCurRank() const { return _curRank; }
  std::int64_t getCloseTime() const { return _closeTime; }
  /// The player's place by combat, which some tiers ask for; nullopt until the server has told it.
  std::optional<int> getCombatRank() const { return _combatRank; }

  // A goal with its reward: the combat to reach, and in some tiers also the place that the player needs.
  struct Tier {
    double target = 0;
    std::optional<int> rank;
    std::string reward;
  };
  /// All tiers, the highest first.
  std::vector<Tier> getTaskList() const;
  /// The place in getTaskList of the highest tier that is reached, from 1; 0 for none.
  int getTaskDoneIndex() const;
  /// An entry of `bottomLine` in the activity's settings. `index` counts from 1; past the end the last entry is
  /// returned.
  Value getCombatLineByIndex(std::size_t index) const;
  const Value& getRankReward() const { return getActivityConfig()["rank"]; }
  const Value& getShowTop() const { return getActivityConfig()["showTop"]; }
  const Value& getWords() const { return getActivityConfig()["words"]; }
  const Value& getShowStar() const { return getActivityConfig()["showStar"]; }
  /// The text key of a random saying; "" when there are none.
  std::string getBubbleText() const;

 private:
  std::map<int, BaseRankRecord> _rankList;
  double _curCombat = 0;
  int _curRank = -1;
  std::int64_t _closeTime = 0;
  std::optional<int> _combatRank;
};

}  // namespace qel
