#pragma once

#include <array>

#include "qel/gameplay/develop/model/team/Team.h"
#include "qel/gameplay/stage/model/BaseStagePoint.h"

namespace qel {

enum class kHardPointRewardStatus { kUnFinish = 0, kCanGet = 1, kAllGet = 2 };

/// A point of the hard campaign. Two teams fight there one after the other, the sun team and the moon team. Fields of
/// its row that differ by team are lists.
class HardStagePoint : public BaseStagePoint {
 public:
  struct TeamEntry {
    std::string id;
    int index;
    Team team;
  };

  HardStagePoint(World& world, std::string id, int index, const BaseStageMap& owner)
      : BaseStagePoint(world, "StageHardPoint", std::move(id), index, owner) {}
  std::string getPointDetailViewName() const override { return "HardPointDetailView"; }
  void sync(const Value& data) override;

  kHardPointRewardStatus getRewardStatus() const;
  kHardPointRewardStatus getFirstRewardStatus() const;
  kHardPointRewardStatus getStarRewardStatus() const;
  /// The team with this number, 1 or 2; null for other numbers.
  const TeamEntry* getTeamByIndex(int index) const;
  /// The number of the team with this id, 1 or 2; 0 for an unknown id.
  int getTeamIndexByTeamId(std::string_view teamId) const;
  std::string getTeamNameByIndex(int index) const;
  /// The combat value that the point asks of a team, 1 or 2. 0 stands for the team that fights first.
  double getRecommendCombat(int index = 0) const;
  /// The point's row for one team, 1 or 2. Fields that differ by team, such as the enemies, hold only its value.
  Value getSide(int index) const;
  /// The enemy armies of both teams.
  Value getStageArmy() const override;
  const Value& getFirstKillReward() const { return rewardContent(_config["FirstKillReward"].view()); }
  const Value& getAllStarReward() const { return rewardContent(_config["AllStarReward"].view()); }

  /// The team that fights first, 1 or 2; 0 until the player has chosen.
  int getStartBattleIndex() const { return _startBattleIndex; }
  void setStartBattleIndex(int index) { _startBattleIndex = index; }

 private:
  std::array<TeamEntry, 2> _teamList{{{"sunTeam", 1, {}}, {"moonTeam", 2, {}}}};
  int _startBattleIndex = 0;
  bool _firstRewarded = false;
  bool _allStarRewarded = false;
};

}  // namespace qel
