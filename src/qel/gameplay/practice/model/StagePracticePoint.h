#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "qel/gameplay/practice/model/StagePracticePlayerInfo.h"

namespace qel {

enum class StagePracticeLockState { kLock, kUnLock };
/// The state of a reward, with the server's numbers.
enum class SPracticeRewardState { kNotCanGet = 0, kCanGet = 1, kHasGet = 2, kNotHasReward = 3 };
/// When a lesson begins with its explanations: never, each time until it is passed, or only the first time.
enum class StagePracticeGuidanceState { kNotShow = 0, kEveryPop = 1, kOnlyPopOnce = 2 };

/// The kinds of points: challenges can be lost and give stars, lessons teach something step by step.
struct SPracticePointType {
  static constexpr std::string_view kCHALLENGE = "CHALLENGE";
  static constexpr std::string_view kTEACH = "TEACH";
};

/// One lesson or challenge of the practice: its row, its heroes, and the player's progress.
class StagePracticePoint {
 public:
  StagePracticePoint(World& world, std::string id, std::string mapId);
  void sync(const Value& data);
  /// Makes the lesson locked and not passed, as for a new player.
  void forget();

  const std::string& getId() const { return _id; }
  const std::string& getMapId() const { return _mapId; }
  RowOf<"StagePracticePoint"> getConfig() const { return _config; }
  const Team& getTeam() const { return _team; }
  int getStar() const { return _star; }
  int getStarCount() const { return _starCount; }
  const std::set<int>& getStarIds() const { return _starIds; }
  bool getPassed() const { return _passed; }
  bool getHasPlay() const { return _hasPlay; }
  bool isLock() const { return _lockState == StagePracticeLockState::kLock; }
  SPracticeRewardState getFirstPassState() const { return _firstPassState; }
  SPracticeRewardState getFullStarReward() const { return _fullStarReward; }
  StagePracticePlayerInfo& getPlayerInfo() { return _playerInfo; }
  bool hasRedPoint() const { return _firstPassState == SPracticeRewardState::kCanGet; }
  /// Whether screens show a reward in this state as claimed.
  static bool showHasGetRewardState(SPracticeRewardState state) {
    return state == SPracticeRewardState::kNotHasReward || state == SPracticeRewardState::kHasGet;
  }

  // --- what the lesson's row says
  std::string getName() const;
  /// The lesson's description; "" when the row has none.
  std::string getStageDesc() const;
  bool isTeach() const { return _config["Type"].view() == SPracticePointType::kTEACH; }
  bool hasGuidance() const { return _config["Guidance"].size() > 0; }
  StagePracticeGuidanceState getPopGuidanceState() const {
    return static_cast<StagePracticeGuidanceState>(_config["PopGuidance"].integer());
  }
  bool needPopGuidance() const { return getPopGuidanceState() == StagePracticeGuidanceState::kEveryPop && _star < 1; }
  /// The text of a star's condition, and whether the player has ever met it.
  struct StarCond {
    std::string desc;
    bool pass = false;
  };
  std::vector<StarCond> getStarCondDescs() const;
  /// The numbers of the star conditions, from 1, that a fight has met. `fallen` counts the player's defeated heroes.
  std::set<int> starsOf(bool won, int fallen) const;
  const std::vector<int>& getHeroNumber() const { return matrix().martrix; }
  int getSubstitute() const { return matrix().substitution; }
  int getBattleField() const { return matrix().battleField; }
  double getPlayerEnergy() const;
  int getEnemyWaveCount() const { return static_cast<int>(_config["StageArmy"].size()); }

 private:
  const BattleMatrixRow& matrix() const;

  World& _world;
  std::string _id, _mapId;
  RowOf<"StagePracticePoint"> _config;
  Team _team;
  int _star = 0, _starCount = 0;
  std::set<int> _starIds;
  bool _passed = false, _hasPlay = false;
  StagePracticeLockState _lockState = StagePracticeLockState::kLock;
  SPracticeRewardState _firstPassState = SPracticeRewardState::kNotCanGet;
  SPracticeRewardState _fullStarReward = SPracticeRewardState::kNotCanGet;
  StagePracticePlayerInfo _playerInfo;
};

}  // namespace qel
