#pragma once

#include <memory>

#include "qel/battle/interactor/BattleDirector.h"
#include "qel/battle/interactor/LiveFeed.h"

namespace qel {

/// Plays a live fight, never further than the server's latest message reaches. It stays a frame or two behind, so that
/// an uneven connection doesn't show, and plays at double speed when it has fallen further behind.
class RTPVPBattleDirector : public BattleDirector {
 public:
  RTPVPBattleDirector(BattleSimulator& simulator, std::shared_ptr<const LiveFeed> feed)
      : BattleDirector(simulator), _simulator(simulator), _feed(std::move(feed)) {}

  void update(double seconds) override;
  /// Plays all frames that the server has sent so far, at once.
  void displayToTheEnd();
  void skip() override { displayToTheEnd(); }

  /// When the client is more frames behind than this, update() plays nothing: the caller has to use displayToTheEnd().
  static constexpr int kFarBehind = 60;

 private:
  void playNext();
  void endBattle();

  BattleSimulator& _simulator;
  const std::shared_ptr<const LiveFeed> _feed;
  // Index of the next input in the feed.
  std::size_t _nextInput = 0;
  // How many frames have to be there before the fight goes on after a wait.
  int _framesToWaitFor = 1;
  // All frames that have come were played, and the next message is late.
  bool _isWaiting = true;
  // The frame at which the latest wait began.
  int _lastWait = 0;
};

}  // namespace qel
