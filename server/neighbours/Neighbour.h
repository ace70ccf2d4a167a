#pragma once

#include <cstdint>
#include <string_view>

namespace qel {

/// One of the town's computer players: character and growth. All of it follows from the town's seed, so nothing is
/// stored. Neighbours knows their names, heroes and rivals.
class Neighbour {
 public:
  /// `number` counts from 1.
  Neighbour(std::uint64_t seed, int number);

  int number() const { return _number; }
  /// A number in [0, 1) that looks random, but is always the same for the same purpose and time.
  double randomFor(std::string_view purpose, std::int64_t time = 0) const;

  /// Half hours of play a day, 0.3 to 2.2.
  double pace() const { return _pace; }
  bool rich() const { return _pace > 1.5; }
  /// Days until the zeal of the first day is mostly gone.
  double daysOfZeal() const { return _daysOfZeal; }
  /// How ready the neighbour is to take risks, and how much he writes in the chat. Both go from 0 to 1.
  double brave() const { return _brave; }
  double chatty() const { return _chatty; }

  /// What is left of the first day's zeal, from 1 down to 0. `age` counts days since the town's first one.
  double zeal(double age) const;
  /// The neighbour's level, with the way to the next one as a fraction.
  double level(double age) const;

 private:
  std::uint64_t _seed;
  int _number;
  double _pace, _daysOfZeal, _brave, _chatty;
};

}  // namespace qel
