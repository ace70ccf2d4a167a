#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ladder/controller/LadderController.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"

namespace qel {

/// The base of all screens between finding a rival and the fight: the countdown, the heroes of both, and the end of the
/// match, which may come at any moment.
class LadderStepMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  /// Asks the player whether he gives up, because nothing else leads out of a match.
  void onBack() override;

 protected:
  void begin();
  /// Counts down once a second. `tick` gets the seconds that are left, which go on below 0.
  void countDown(int seconds, std::function<void(int left)> tick);
  void setSecondsLeft(int seconds) { _secondsLeft = seconds; }
  /// The match is over, and its result was asked for or will be soon.
  bool isOver() const { return _over; }
  const LadderRival& rival() const { return _system.getLadderSeason().rival; }
  std::vector<std::string> ownPicks() const { return _controller.getPickHeroes(client().roleId()); }
  std::vector<std::string> rivalPicks() const { return _controller.getPickHeroes(rival().rid); }
  /// Puts the portrait of a lent hero on a place, instead of the one that was there.
  void showHead(Node& place, const std::string& hero) const;

  LadderMatchSystem& _system = get<LadderMatchSystem>();
  LadderController& _controller = get<LadderController>();

 private:
  /// Asks for the result of the match.
  void end();

  const std::string _ticket = _system.getLadderSeason().ticket;
  int _secondsLeft = 0;
  bool _over = false;
};

}  // namespace qel
