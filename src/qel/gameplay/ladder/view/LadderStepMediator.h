#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ladder/controller/LadderController.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"

namespace qel {

/// What all steps between rival and fight share: the clock, the two names, and that the match may end at any moment.
class LadderStepMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  /// Out of a match one only gets by giving it up.
  void onBack() override;

 protected:
  void begin();
  /// Counts down once a second; `tick` gets what is left, also beyond 0.
  void countDown(int seconds, std::function<void(int left)> tick);
  void setLeft(int seconds) { _left = seconds; }
  /// Its result is on the way, or there.
  bool isOver() const { return _over; }
  const LadderRival& rival() const { return _system.getLadderSeason().rival; }
  std::vector<std::string> ownPicks() const { return _controller.getPickHeroes(client().roleId()); }
  std::vector<std::string> rivalPicks() const { return _controller.getPickHeroes(rival().rid); }
  /// The head of a lent hero, in place of whoever was there.
  void showHead(Node& place, const std::string& hero) const;

  LadderMatchSystem& _system = get<LadderMatchSystem>();
  LadderController& _controller = get<LadderController>();

 private:
  /// Its result says how.
  void end();

  const std::string _ticket = _system.getLadderSeason().ticket;
  int _left = 0;
  bool _over = false;
};

}  // namespace qel
