#pragma once

#include <string>
#include <vector>

#include "common/Random.h"
#include "qel/gameplay/minigame/model/MiniGamePlay.h"
#include "qel/gameplay/minigame/model/darts/DartsStage.h"

namespace qel {

/// Darts on a turning wheel. Each dart hits the same spot, so the wheel must not have brought another one there.
///
/// Places on the wheel are degrees, counted against the clock from the right while it is not turned; the spot where
/// darts arrive lies at the right, so a dart takes the place that the wheel's rotation names.
class DartsPlay : public MiniGamePlay {
 public:
  /// Lengths as the screen draws them: across the wheel, of a dart, and from the hub to the one that is ready.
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
    // The wheel of a finished round goes.
    kBreaks,
    kMissed,
    kTimeOver,
    kPassed
  };
  /// What the screen lets sound and fly, once.
  struct Moment {
    enum class What { kRound, kStuck, kPrize, kMiss, kRoundOver } what;
    std::string reward = {};
  };

  DartsPlay(DartsRules rules, int seed, Shape shape);
  DartsPlay(DartsRules rules, int seed) : DartsPlay(std::move(rules), seed, Shape()) {}

  /// Nothing while another dart flies, or between two rounds.
  void throwDart();
  bool isFlying() const { return _flight >= 0; }
  /// Of a dart in the air, from 0 to 1.
  double flight() const;

  int getScore() const override { return _score; }
  Value report() const override;

  State state() const { return _state; }
  /// From 1.
  int level() const { return _level; }
  double timeLeft() const { return _timeLeft; }
  /// Degrees, clockwise, from 0 up to a whole turn.
  double rotation() const { return _rotation; }
  double speed() const { return _speed; }
  int dartsLeft() const { return _dartsLeft; }
  int dartsTotal() const { return stage().dartNum; }
  const std::vector<double>& darts() const { return _darts; }
  const std::vector<Prize>& prizes() const { return _prizes; }
  /// All that was picked up, in order.
  const std::vector<std::string>& picked() const { return _picked; }
  std::vector<Moment> takeMoments() { return std::exchange(_moments, {}); }

  static constexpr double kBannerTime = 1, kBreakTime = 0.6, kFlightTime = 0.1;
  /// Degrees: closer to another dart is a miss, closer to a prize wins it.
  static constexpr double kDartsCollision = 17, kRewardCollision = 25;

 private:
  void tick() override;
  const DartsStage& stage() const { return _rules.stages[static_cast<std::size_t>(_level) - 1]; }
  void beginLevel();
  void turn();
  void turnBack();
  bool touchesOnItsWay() const;
  void land();
  void finish(State how);

  const DartsRules _rules;
  const Shape _shape;
  GeneralRandom _random;
  State _state = State::kBanner;
  std::vector<double> _darts;
  std::vector<Prize> _prizes;
  std::vector<std::string> _picked;
  std::vector<Moment> _moments;
  // To turn back, seconds within the cycle.
  std::vector<double> _chances;
  std::size_t _nextChance = 0;
  double _waits = 0, _timeLeft = 0, _cycle = 0;
  double _rotation = 0, _speed = 0;
  // While it turns back.
  double _topSpeed = 0, _change = 0, _turnsFor = 0;
  // Seconds in the air.
  double _flight = -1;
  int _level = 1, _dartsLeft = 0, _score = 0, _count = 0;
};

}  // namespace qel
