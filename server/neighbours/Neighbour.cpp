#include "server/neighbours/Neighbour.h"

#include <algorithm>
#include <cmath>

namespace qel {
namespace {

// Days that neighbours have played before the town's first one, so that not all are beginners then.
constexpr double kHeadStart = 3;

/// Spreads every bit of the number over all of it.
std::uint64_t mixed(std::uint64_t number) {
  number = (number ^ (number >> 30)) * 0xBF58476D1CE4E5B9;
  number = (number ^ (number >> 27)) * 0x94D049BB133111EB;
  return number ^ (number >> 31);
}

}  // namespace

Neighbour::Neighbour(std::uint64_t seed, int number) : _seed(seed), _number(number) {
  _pace = 0.3 * std::pow(7.33, randomFor("pace"));
  // A neighbour plays for half a day to four years, every second neighbour for less than two months.
  _daysOfZeal = 0.4 * std::pow(3750, std::pow(randomFor("stay"), 0.75));
  _brave = randomFor("brave");
  _chatty = randomFor("chatty");
}

double Neighbour::randomFor(std::string_view purpose, std::int64_t time) const {
  std::uint64_t hash = mixed(_seed + 0x9E3779B97F4A7C15 * static_cast<std::uint64_t>(_number));
  for (const char letter : purpose) hash = (hash ^ static_cast<unsigned char>(letter)) * 0x100000001B3;
  hash = mixed(hash + 0x9E3779B97F4A7C15 * static_cast<std::uint64_t>(time));
  return static_cast<double>(hash >> 11) * 0x1.0p-53;
}

double Neighbour::zeal(double age) const { return std::exp(-(age + kHeadStart) / _daysOfZeal); }

double Neighbour::level(double age) const {
  const double played = _pace * _daysOfZeal * (1 - zeal(age));
  return std::clamp(std::min(10 * std::pow(played, 0.58), 14 * std::pow(played, 0.3)), 1.0, 100.0);
}

}  // namespace qel
