#pragma once

#include <map>

#include "qel/battle/view/BattleMainMediator.h"
#include "qel/gameplay/ladder/controller/RTPVPController.h"

namespace qel {

/// The stage of a live fight. A tap is shown at once when it would work now, and counts where the player saw it: the
/// combo's bar runs ahead by as much as the line needs.
class RTPVPBattleMediator : public BattleMainMediator {
 public:
  using BattleMainMediator::BattleMainMediator;

  /// Nobody can hold the rival up: only giving up leads out.
  void onBack() override;
  void pause(const Node* /*asked*/) override {}
  void resume() override {}
  void leave() override { _controller.leave(); }

 protected:
  Outcome send(BattleInput input) override;
  double ahead() const override;
  void advanceOwn(double milliseconds) override;
  void prelude(std::function<void()> begin) override;

 private:
  struct Tap {
    BattleInput input;
    // Model time
    double until;
  };
  bool live() const { return play().director != nullptr; }
  BattleSimulator& battle() const { return play().session->simulator(); }
  Outcome whyNot(const BattleInput& input) const;
  bool isOnItsWay(const BattleInput& input) const;
  void takeRefusals();
  void watchLines();

  RTPVPController& _controller = get<RTPVPController>();
  const std::shared_ptr<LiveFeed> _feed = _controller.getFeed();
  // On their way
  std::map<int, Tap> _taps;
  int _lastTap = 0;
  int _known = 0;
  // Clock seconds of the last look.
  double _watched = 0;
  // Milliseconds since the last sign of life, from here and from there.
  double _said = 0, _silent = 0;
  bool _loose = false, _rivalLoose = false, _asked = false;
  // While nothing comes over the line.
  Connection _waiting;
};

}  // namespace qel
