#include "qel/gameplay/minigame/model/hop/Hop.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace qel {
namespace {

// Pixels that a jump can cover at most.
constexpr double kLongestJump = 600;
// Seconds until the frog sits on its roof again after a fall.
constexpr double kFallTime = 1.2;
// Seconds that a roof takes to sway there and back.
constexpr double kRoofSwing = 2.4;
// Share of the roofs that sway.
constexpr double kSwayingShare = 0.35;
// Pixels that a roof may be drawn higher or lower.
constexpr double kMostRise = 30;
// How many roofs ahead of the frog exist already.
constexpr int kRoofsAhead = 3;
// How many roofs the cat is behind the frog after a fall, at least.
constexpr double kCatDistanceAfterFall = 2;

}  // namespace

Hop::Hop(MiniJumpPoint settings, int seed)
    : _settings(std::move(settings)),
      _random(static_cast<std::uint64_t>(seed)),
      _catDistance(_settings.catLead),
      _lives(_settings.lives) {
  _roofs.push_back({.width = _settings.bands.front().width.back()});
  addRoofs();
}

void Hop::addRoofs() {
  while (static_cast<int>(_roofs.size()) <= std::min(_floor + kRoofsAhead, _settings.lastFloor)) addRoof();
}

void Hop::addRoof() {
  const auto next = static_cast<int>(_roofs.size());
  const MiniJumpPoint::Band& band = _settings.band(next);
  const auto between = [this](double least, double most) { return least + (most - least) * _random.rand(); };
  Roof roof;
  roof.x = _roofs.back().x + between(band.gap.front(), band.gap.back());
  roof.width = between(band.width.front(), band.width.back());
  roof.rise = between(-kMostRise, kMostRise);
  roof.phase = between(0, 2 * std::numbers::pi);
  if (_random.rand() < kSwayingShare) roof.sway = band.sway;
  _roofs.push_back(roof);
}

double Hop::roofX(int roof) const {
  const Roof& one = _roofs[static_cast<std::size_t>(roof)];
  return one.x + one.sway * std::sin(_time * 2 * std::numbers::pi / kRoofSwing + one.phase);
}

double Hop::progress() const {
  switch (_frog) {
    case Frog::kFlies:
      return std::min(_motionTime / _settings.flight, 1.0);
    case Frog::kFalls:
    case Frog::kFlees:
      return std::min(_motionTime / kFallTime, 1.0);
    default:
      return 0;
  }
}

void Hop::press() {
  _held = true;
  if (_frog != Frog::kSits || isOver()) return;
  _frog = Frog::kPressed;
  _reach = 0;
}

void Hop::letGo() {
  _held = false;
  if (_frog != Frog::kPressed) return;
  _from = x();
  _frog = Frog::kFlies;
  _motionTime = 0;
}

void Hop::cancelPress() {
  _held = false;
  if (_frog == Frog::kPressed) _frog = Frog::kSits;
}

void Hop::tick() {
  _time += kTick;
  const MiniJumpPoint::Band& band = _settings.band(_floor + 1);
  if (_frog == Frog::kPressed) _reach = std::min(_reach + band.speed * kTick, kLongestJump);
  if (_frog == Frog::kFalls || _frog == Frog::kFlees) {
    _motionTime += kTick;
    if (_motionTime >= kFallTime) endFall();
    return;
  }
  _catDistance = std::max(_catDistance - kTick / band.cat, 0.0);
  // In the air the cat can't catch the frog.
  if (_frog == Frog::kFlies) {
    _motionTime += kTick;
    if (_motionTime >= _settings.flight) land();
    return;
  }
  if (_catDistance <= 0) fall(Frog::kFlees);
}

void Hop::land() {
  const double at = _from + _reach;
  const double beside = at - roofX(_floor + 1);
  const double back = at - roofX(_floor);
  if (std::abs(beside) <= _roofs[static_cast<std::size_t>(_floor + 1)].width / 2 + _settings.edge)
    return reachRoof(beside);
  if (std::abs(back) > _roofs[static_cast<std::size_t>(_floor)].width / 2 + _settings.edge) return fall(Frog::kFalls);
  // A short jump that ends on the frog's own roof does no harm.
  sitOnRoof(back);
}

void Hop::sitOnRoof(double beside) {
  _offset = beside;
  _frog = Frog::kSits;
  if (_held) press();
}

void Hop::reachRoof(double beside) {
  ++_floor;
  sitOnRoof(beside);
  _catDistance = std::min<double>(_catDistance + 1, _settings.catLead);
  _score += _settings.floorScore;
  if (std::abs(beside) <= _settings.middle) {
    _roofs[static_cast<std::size_t>(_floor)].lit = true;
    _score += _settings.middleScore * std::min(++_lampsInARow, _settings.middleMost);
  } else {
    _lampsInARow = 0;
  }
  addRoofs();
  if (!isWin()) return;
  _score += _settings.lifeScore * _lives;
  end();
}

void Hop::fall(Frog how) {
  _from = x();
  _frog = how;
  _motionTime = 0;
  _lampsInARow = 0;
  --_lives;
}

void Hop::endFall() {
  if (_lives <= 0) return end();
  sitOnRoof(0);
  _catDistance = std::max(_catDistance, kCatDistanceAfterFall);
}

Value Hop::report() const { return Value::map({{"score", _score}, {"isWin", isWin()}, {"floor", _floor}}); }

}  // namespace qel
