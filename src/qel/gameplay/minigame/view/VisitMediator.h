#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/minigame/api.h"

namespace qel {

class MiniGameActivity;
struct ActivityEvent;

/// The start view of a game that is there for some days, as an activity: how long it stays, plays left, rules, ranking
/// and goals. Sarvik's Run and Pipes have one, and the view's name tells which game it is.
class VisitMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMiniGame& data);
  std::string getMusicId() const override;

 private:
  bool isSarvik() const;
  /// Null when the visit is over.
  const MiniGameActivity* activity() const;
  void refreshActiveTime();
  void refreshTimesView();
  void tryBeginGame();
  void onClickBuyPlay();
  void activityClose(const ActivityEvent& event);
  void onClickRule();
  void onClickReward();

  std::string _activityId;
};

}  // namespace qel
