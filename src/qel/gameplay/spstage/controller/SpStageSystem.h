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

/// The daily shows for the screens: the requests, and the fights from the curtain to their result.
class SpStageSystem : public Actor {
 public:
  explicit SpStageSystem(Client& client);

  const SpStages& shows() const { return _shows; }
  bool hasRedPoint() const;
  /// A show or a difficulty that has opened is news: at the entrance until the player has been among the shows, and at
  /// the show until he has been there.
  enum class News { AtEntrance, AtShow };
  bool isShowNewOpenPoint(News where, const std::string& stageId) const;
  void setNewOpenPointSeen(News where, const std::string& stageId);

  void requestEnterSpStage(const std::string& pointId);
  /// As good as the best fight there.
  void requestSweepSpStage(const std::string& pointId);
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
  /// One of the ways to have it without a fight.
  void finishAtOnce(const Ask<protocol::spstage::OneShow, protocol::spstage::ShowFinish>& ask,
                    const std::string& pointId);
  /// There is a try left; if not, says when the next ones come.
  bool hasTimes(const std::string& pointId);

  SpStages _shows;
  ServerFight _fight;
};

}  // namespace qel
