#pragma once

#include <string>
#include <vector>

#include "common/Random.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"
#include "qel/gameplay/minigame/model/darts/DartsStage.h"

namespace qel {

/// The rules of darts: the player throws at a turning wheel. All darts arrive at the same spot, so a dart misses when
/// another one already sticks there.
///
/// Places on the wheel are degrees, counted anticlockwise from the right of the wheel before it turns. Darts arrive at
/// the right, so a dart sticks at the place that is equal to the wheel's rotation.
class DartsPlay : public MiniGamePlay {
 public:
  /// Pixels on the screen: the diameter of the wheel, length and height of a dart, and the way from the wheel's middle
  /// to the dart that waits to be thrown.
  struct Shape {
    double wheel = 344, length = 96, height = 29, ready = 386;
  };
  struct Prize {
    double place = 0;
    std::string reward;
  };
  enum class State {
    // The round is announced, and the wheel stands still.
    kBanner,
    // Darts may be thrown.
    kRunning,
    // The round is finished, and its wheel breaks.
    kBreaks,
    kMissed,
    kTimeOver,
    kPassed
  };
  /// Something that the screen shows once, with a sound.
  struct Moment {
    enum class What { kRound, kStuck, kPrize, kMiss, kRoundOver } what;
    // A row of "Reward", for kPrize only.
    std::string reward = {};
  };

  DartsPlay(DartsRules rules, int seed, Shape shape);
  DartsPlay(DartsRules rules, int seed) : DartsPlay(std::move(rules), seed, Shape()) {}

  /// Does nothing while another dart flies, or between two rounds.
  void throwDart();
  bool isFlying() const { return _flight >= 0; }
  /// How much of its way the flying dart has covered, from 0 to 1.
  double flight() const;

  int getScore() const override { return _score; }
  Value report() const override;

  State state() const { return _state; }
  /// The current round, from 1.
  int level() const { return _level; }
  double timeLeft() const { return _timeLeft; }
  /// Degrees, clockwise, from 0 up to a whole turn.
  double rotation() const { return _rotation; }
  /// Turns a second; less than 0 when the wheel turns the other way.
  double speed() const { return _speed; }
  int dartsLeft() const { return _dartsLeft; }
  int dartsTotal() const { return stage().dartNum; }
  const std::vector<double>& darts() const { return _stuckDarts; }
  const std::vector<Prize>& prizes() const { return _prizes; }
  /// The prizes won so far, as rows of "Reward".
  const std::vector<std::string>& picked() const { return _wonRewards; }
  std::vector<Moment> takeMoments() { return std::exchange(_moments, {}); }

  /// Seconds.
  static constexpr double kBannerTime = 1, kBreakTime = 0.6, kFlightTime = 0.1;
  /// Degrees: closer to another dart is a miss, closer to a prize wins it.
  static constexpr double kDartsCollision = 17, kRewardCollision = 25;

 private:
  void tick() override;
  const DartsStage& stage() const { return _rules.stages[static_cast<std::size_t>(_level) - 1]; }
  void beginLevel();
  void turn();
  void turnBack();
  bool touchesStuckDart() const;
  void land();
  void finish(State how);

  const DartsRules _rules;
  const Shape _shape;
  GeneralRandom _random;
  State _state = State::kBanner;
  // The places of the darts on the wheel, in degrees.
  std::vector<double> _stuckDarts;
  std::vector<Prize> _prizes;
  std::vector<std::string> _wonRewards;
  std::vector<Moment> _moments;
  // When the wheel may turn back, in seconds since its cycle began.
  std::vector<double> _turnBackTimes;
  std::size_t _nextTurnBack = 0;
  // Seconds until the round begins or the next one follows, seconds left of the round, and seconds since the wheel's
  // cycle began.
  double _waits = 0, _timeLeft = 0, _cycle = 0;
  // The wheel's rotation in degrees, and its speed in turns a second.
  double _rotation = 0, _speed = 0;
  // While the wheel turns back: its speed before that, the change of speed a tick, and the seconds left.
  double _topSpeed = 0, _change = 0, _turnsFor = 0;
  // Seconds since a dart was thrown; -1 while none flies.
  double _flight = -1;
  // `_count` is how many thrown darts have stuck in this play.
  int _level = 1, _dartsLeft = 0, _score = 0, _count = 0;
};

}  // namespace qel
