#pragma once

#include <map>

#include "qel/battle/view/BattleMainMediator.h"
#include "qel/gameplay/ladder/controller/RTPVPController.h"

namespace qel {

/// The screen of a live fight. A tap that would work now is shown at once, and counts for the moment that the player
/// saw: the combo's bar runs ahead by the delay of the connection.
class RTPVPBattleMediator : public BattleMainMediator {
 public:
  using BattleMainMediator::BattleMainMediator;

  /// Asks the player whether he gives up, because a live fight can't be paused.
  void onBack() override;
  void pause(const Node* /*asked*/) override {}
  void resume() override {}
  void leave() override { _controller.leave(); }

 protected:
  Outcome send(BattleInput input) override;
  double ahead() const override;
  /// Runs each frame: catches up with the server's battle, and watches taps and connections.
  void afterEachFrame() override;
  void prelude(std::function<void()> begin) override;

 private:
  struct Tap {
    BattleInput input;
    // The model's time until which the server may refuse the tap.
    double until;
  };
  bool live() const { return play().director != nullptr; }
  BattleSimulator& battle() const { return play().session->simulator(); }
  Outcome whyNot(const BattleInput& input) const;
  bool isOnItsWay(const BattleInput& input) const;
  void takeRefusals();
  void watchConnections();

  RTPVPController& _controller = get<RTPVPController>();
  const std::shared_ptr<LiveFeed> _feed = _controller.getFeed();
  // Taps that were sent and may still be refused, by their id.
  std::map<int, Tap> _taps;
  int _lastTap = 0;
  // The last frame that had come at the last check.
  int _lastFrame = 0;
  // When watchConnections() ran last, in seconds of the client's clock.
  double _lastWatch = 0;
  // Milliseconds since the last message to the server, and since the last one from it.
  double _sinceSent = 0, _sinceHeard = 0;
  // Whether the player's connection is broken, whether the rival's is, and whether the server was asked if the fight
  // still exists.
  bool _isBroken = false, _isRivalDisconnected = false, _asked = false;
  // Shows that the player has to wait for the connection.
  Connection _waiting;
};

}  // namespace qel
