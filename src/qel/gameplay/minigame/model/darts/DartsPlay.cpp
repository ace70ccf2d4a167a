/*
 * Runs a play of darts as a state machine that `tick` drives: banner, running, break, then the
 * next round, until a miss, the end of the time or the last round ends it. `throwDart` only starts
 * a flight; later ticks turn the wheel, move the dart and let it land. Score, count and won prizes
 * last through all rounds, while `beginLevel` resets the rest.
 */
#include "qel/gameplay/minigame/model/darts/DartsPlay.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {
namespace {

/// Degrees between two places on the wheel, the short way round.
double apart(double one, double other) { return std::abs(std::remainder(one - other, 360.0)); }

// Turns a share of a turn into degrees: 0.25 becomes 90, and a whole turn becomes 0 again.
double placeOf(double share) { return std::fmod(share * 360, 360.0); }

}  // namespace

DartsPlay::DartsPlay(DartsRules rules, int seed, Shape shape)
    : _rules(std::move(rules)), _shape(shape), _random(static_cast<std::uint64_t>(seed)) {
  beginLevel();
}

void DartsPlay::beginLevel() {
  const DartsStage& round = stage();
  _state = State::kBanner;
  _waits = kBannerTime;
  _timeLeft = round.gameDuration;
  _dartsLeft = round.dartNum;
  _cycle = _rotation = _turnsFor = 0;
  _flight = -1;

  const double low = round.speedShift.at(0), high = round.speedShift.at(1);
  // The shift is drawn in thousandths. The tiny subtraction keeps a difference that comes out a
  // hair above 200 from being rounded up to 201.
  _speed = round.moveSpeed + low + _random.random(0, static_cast<int>(std::ceil((high - low) * 1000 - 1e-6))) / 1000.0;

  _turnBackTimes.clear();
  _nextTurnBack = 0;
  const double from = round.revertPoint.at(0), to = round.revertPoint.at(1), number = round.revertPoint.at(2);
  // One slice more than there are moments, so the end of the cycle stays free. From 1 to 9 with 3
  // moments and a gap of 0.8, slices last 2 s, and the moments lie in 1-2.6, 3-4.6 and 5-6.6. They
  // are in ascending order, which `turn` relies on.
  const double slice = (to - from) / (number + 1);
  for (int i = 0; i < number; ++i) {
    const double begin = from + i * slice, end = from + (i + 1) * slice - _rules.revertGap / 2;
    _turnBackTimes.push_back(_random.random(static_cast<int>(begin * 1000), static_cast<int>(end * 1000)) / 1000.0);
  }

  _stuckDarts.clear();
  for (const double share : round.initialDart) _stuckDarts.push_back(placeOf(share));
  _prizes.clear();
  for (std::size_t i = 0; i < round.initialReward.size(); ++i)
    _prizes.push_back({placeOf(round.initialReward[i]), round.reward.at(i)});
  _moments.push_back({Moment::What::kRound});
}

double DartsPlay::flight() const { return std::clamp(_flight / kFlightTime, 0.0, 1.0); }

void DartsPlay::throwDart() {
  if (_state == State::kRunning && !isFlying() && !isOver()) _flight = 0;
}

void DartsPlay::tick() {
  if (_state == State::kBanner || _state == State::kBreaks) {
    _waits -= kTick;
    if (_waits > 0) return;
    if (_state == State::kBanner) {
      _state = State::kRunning;
    } else {
      ++_level;
      beginLevel();
    }
    return;
  }
  _timeLeft -= kTick;
  // Checked before the flight, so a dart still in the air when the time runs out doesn't count.
  if (_timeLeft < 0) return finish(State::kTimeOver);
  turn();
  if (!isFlying()) return;
  _flight += kTick;
  if (touchesStuckDart()) return finish(State::kMissed);
  if (_flight >= kFlightTime) land();
}

void DartsPlay::turn() {
  _cycle += kTick;
  if (const double length = stage().revertPoint.at(1); _cycle > length) {
    _cycle -= length;
    _nextTurnBack = 0;
  }
  if (_nextTurnBack < _turnBackTimes.size() && _turnBackTimes[_nextTurnBack] < _cycle) {
    // The moment is used up even if chance decides against turning back.
    ++_nextTurnBack;
    if (_random.random(0, 100) < stage().direction * 100) turnBack();
  }
  if (_turnsFor > 0) {
    _turnsFor -= kTick;
    _speed += _change;
    const bool done = _turnsFor <= 0 || std::abs(_speed) > std::abs(_topSpeed);
    if (done) {
      // Sets the exact speed in the new direction, whatever rounding the steps have left.
      _speed = std::copysign(_topSpeed, _speed);
      _turnsFor = 0;
    }
  }
  // Adding a whole turn keeps the result from going below 0 when the wheel turns the other way: 2
  // - 5 becomes 357.
  _rotation = std::fmod(_rotation + _speed * 360 * kTick + 360, 360.0);
}

/// Makes the wheel slow down, stop, and turn as fast the other way.
void DartsPlay::turnBack() {
  _topSpeed = _speed;
  _turnsFor = _rules.accelerateTime;
  // The speed reaches 0 at half the time and its opposite at the end: 0.5 turns a second with 0.4
  // s passes 0 after 0.2 s and ends at -0.5.
  _change = -_speed / (_rules.accelerateTime / 2 / kTick);
}

/// Whether the tip of the flying dart touches the tail of one that sticks in the wheel, as the screen draws them.
bool DartsPlay::touchesStuckDart() const {
  const double rim = _shape.wheel / 2, end = rim + _shape.length / 4;
  // With the default shape the tip travels from 386 to 172 + 24 = 196 pixels from the wheel's
  // middle.
  const double x = end + (_shape.ready - end) * (1 - flight());
  const auto touches = [&](double place, double y) {
    // Turns the tip into the stuck dart's own direction, so that `along` counts from the rim
    // outwards and `across` sideways from its axis.
    const double angle = (place - _rotation) * std::numbers::pi / 180;
    const double along = x * std::cos(angle) + y * std::sin(angle) - rim;
    const double across = y * std::cos(angle) - x * std::sin(angle);
    return along > 0 && along < _shape.length / 2 && std::abs(across) < _shape.height / 2;
  };
  return std::ranges::any_of(_stuckDarts, [&](double place) {
    return touches(place, _shape.height / 4) || touches(place, -_shape.height / 4);
  });
}

void DartsPlay::land() {
  const double place = _rotation;
  _flight = -1;
  // This comes before the prizes, so a dart that misses wins nothing. Places 355 and 8 are 13
  // degrees apart across 0, which is a miss.
  if (std::ranges::any_of(_stuckDarts, [&](double dart) { return apart(dart, place) < kDartsCollision; }))
    return finish(State::kMissed);
  const auto prize =
      std::ranges::find_if(_prizes, [&](const Prize& one) { return apart(one.place, place) < kRewardCollision; });
  if (prize != _prizes.end()) {
    _wonRewards.push_back(prize->reward);
    _moments.push_back({Moment::What::kPrize, prize->reward});
    _prizes.erase(prize);
  }
  _stuckDarts.push_back(place);
  _moments.push_back({Moment::What::kStuck});
  _score += _rules.perScore;
  ++_count;
  const double faster = stage().accelerate;
  _speed += _speed > 0 ? faster : -faster;
  // `turn` takes the final speed from `_topSpeed`, so without this the gain would be lost when the
  // wheel has turned back. The two speeds may differ in sign, so each grows by its own.
  if (_turnsFor > 0) _topSpeed += _topSpeed > 0 ? faster : -faster;
  if (--_dartsLeft > 0) return;
  _moments.push_back({Moment::What::kRoundOver});
  if (_level >= static_cast<int>(_rules.stages.size())) return finish(State::kPassed);
  _state = State::kBreaks;
  _waits = kBreakTime;
}

// Every ending passes through here, so that `end` is called with the final state already set.
void DartsPlay::finish(State how) {
  _state = how;
  if (how == State::kMissed) _moments.push_back({Moment::What::kMiss});
  end();
}

// Prizes won before a miss or the end of the time are still reported, with equal ones added up.
Value DartsPlay::report() const {
  Value rewards = Value::list();
  for (const Amount& one : sumOf(_rules, _wonRewards))
    rewards.push(Value::map({{"type", static_cast<int>(RewardType::kItem)}, {"code", one.id}, {"amount", one.amount}}));
  return Value::map({{"count", _count}, {"rewards", rewards}});
}

}  // namespace qel
