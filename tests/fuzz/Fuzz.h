#pragma once

#include <chrono>
#include <optional>
#include <random>
#include <string>

#include "common/Value.h"

namespace qel {

/// Puts values at the edge of every type where nobody expects them. It is for programs with sanitizers: what is
/// undefined stays silent in all others.
///
///   Fuzz fuzz;
///   while (fuzz.goesOn()) ask(kSell, fuzz.damaged(honest));
///
/// Each part takes some seconds of every run. QEL_FUZZ=600 gives it as many as one likes, QEL_SEED=7 tries other
/// things. A report of a sanitizer ends with what was tried last.
class Fuzz {
 public:
  Fuzz();
  /// Whoever has tried nothing has proven nothing.
  ~Fuzz();

  /// Until the time of this part is over, which begins with the first question.
  bool goesOn();

  std::size_t below(std::size_t most) { return _lot() % most; }
  template <class List>
  auto& of(List& list) {
    return list[below(std::size(list))];
  }

  /// What no rule counts on: the largest number, no number, the name of something else.
  Value edge();
  /// The same but for one or two places, however deep.
  Value damaged(Value whole);

  /// Says what is tried now.
  static void tries(std::string what);

 private:
  Value* somewhere(Value& whole);

  std::mt19937 _lot;
  std::optional<std::chrono::steady_clock::time_point> _ends;
};

}  // namespace qel
