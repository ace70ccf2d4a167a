#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/Value.h"
#include "protocol/spstage.h"
#include "qel/base/Actor.h"
#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/spstage/model/SpStages.h"

namespace qel {

/// The special stages as screens need them: the requests, the fights and their results.
class SpStageSystem : public Actor {
 public:
  explicit SpStageSystem(Client& client);

  const SpStages& spStages() const { return _spStages; }
  bool hasRedPoint() const;
  /// Where a newly unlocked stage or point is marked as new: at the entrance on the home screen until the player has
  /// seen the list of stages, and in that list until the player has opened the stage.
  enum class News { AtEntrance, AtStage };
  bool isShowNewOpenPoint(News where, const std::string& stageId) const;
  void setNewOpenPointSeen(News where, const std::string& stageId);

  void requestEnterSpStage(const std::string& pointId);
  /// Gives the rewards of the player's best fight at this point again, without a fight.
  void requestSweepSpStage(const std::string& pointId);
  /// Wins a point without a fight, if the player's team is far stronger than needed.
  void requestQuickChallenge(const std::string& pointId);
  void requestOpenSpProgressReward(const std::string& boxId);
  void requestGetBestReports(const std::string& pointId,
                             std::function<void(std::vector<protocol::spstage::BestReport>)> done);
  void requestWatchSpReport(const std::string& pointId, const std::string& rid);

 private:
  std::string seenKey(News where, const std::string& stageId) const;
  BattlePlay screenOf(const std::string& pointId) const;
  void begin(const std::string& pointId, const Value& battle);
  void noteFought();
  /// Sends a request that gives the rewards of a fight without fighting it.
  void finishWithoutFight(const Ask<protocol::spstage::OneSpPoint, protocol::spstage::SpFightResult>& ask,
                          const std::string& pointId);
  /// Whether the player can fight once more today. If not, a tip says when there are new tries.
  bool hasTimes(const std::string& pointId);

  SpStages _spStages;
  ServerFight _fight;
};

}  // namespace qel
