#pragma once

#include <cstddef>
#include <cstdint>
#include <random>
#include <vector>

namespace qel {

/// Seeded random numbers, for battles and minigames: the same sequence on every device. Each draw changes all that
/// follow, even if its result is not used.
class Random {
 public:
  explicit Random(std::int64_t seed = 0) : _state(seed) {}
  void randomseed(std::int64_t seed) { _state = seed; }
  /// Seeding another generator with this continues the sequence.
  std::int64_t getRandomseed() const { return _state; }

  /// In [0, 1), a multiple of 1/65536.
  double rand() {
    const std::int64_t state = ((_state % 65536) + 65536) % 65536;
    _state = (32157 * state + 227) % 65536;
    return static_cast<double>(_state) / 65536;
  }
  /// A whole number from 1 to `high`, or from `low` to `high`.
  int random(int high) { return random(1, high); }
  int random(int low, int high) { return static_cast<int>(rand() * (high + 1 - low)) + low; }
  /// The first place, from 1, whose value in `bounds` is not below the drawn number; bounds.size() + 1 without any.
  int discreteRandom(const std::vector<double>& bounds) {
    const double draw = rand();
    std::size_t place = 0;
    while (place < bounds.size() && bounds[place] < draw) ++place;
    return static_cast<int>(place) + 1;
  }

 private:
  std::int64_t _state;
};

/// Chance for everything that is no battle: greetings, drops, names. Never used by battle code.
class GeneralRandom {
 public:
  explicit GeneralRandom(std::uint64_t seed) : _engine(seed) {}
  double rand() { return static_cast<double>(_engine() >> 11) * 0x1.0p-53; }
  int random(int high) { return random(1, high); }
  int random(int low, int high) { return static_cast<int>(rand() * (high + 1 - low)) + low; }
  std::uint64_t bits() { return _engine(); }

 private:
  std::mt19937_64 _engine;
};

}  // namespace qel
