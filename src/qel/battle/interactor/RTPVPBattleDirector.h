#pragma once

#include <memory>

#include "qel/battle/interactor/BattleDirector.h"
#include "qel/battle/interactor/LiveFeed.h"

namespace qel {

/// Plays a fight that the server leads: as far as it has said, and never further. It keeps a frame in store, so that an
/// uneven line does not show; whoever has fallen behind plays faster until he is back.
class RTPVPBattleDirector : public BattleDirector {
 public:
  RTPVPBattleDirector(BattleSimulator& simulator, std::shared_ptr<const LiveFeed> feed)
      : BattleDirector(simulator), _simulator(simulator), _feed(std::move(feed)) {}

  void update(double seconds) override;
  /// Up to where the server stands, at once.
  void displayToTheEnd();
  void skip() override { displayToTheEnd(); }

  /// So many frames behind that nobody wants to see them all: somebody calls displayToTheEnd().
  static constexpr int kFarBehind = 60;

 private:
  void playNext();
  void endBattle();

  BattleSimulator& _simulator;
  const std::shared_ptr<const LiveFeed> _feed;
  // Input
  std::size_t _nextInput = 0;
  // Frames to wait for after the line has run dry.
  int _framesToWaitFor = 1;
  bool _isWaiting = true;
  int _lastWait = 0;
};

}  // namespace qel
