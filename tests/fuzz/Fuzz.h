#pragma once

#include <chrono>
#include <optional>
#include <random>
#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

/// Damages data with values at the edge of every type. Use it in programs with sanitizers, because others don't notice
/// undefined behaviour.
///
///   Fuzz fuzz;
///   while (fuzz.hasTime()) ask(kSell, fuzz.damaged(honest));
///
/// Each part of a fuzz test takes some seconds. The environment variable QEL_FUZZ=600 sets another number of seconds,
/// and QEL_SEED=7 tries other values. A sanitizer's report ends with what was tried last.
class Fuzz {
 public:
  Fuzz();
  /// Fails the test when it has tried nothing.
  ~Fuzz();

  /// True until the time of this part is over. The time begins with the first call.
  bool hasTime();

  std::size_t randomBelow(std::size_t most) { return _random() % most; }
  template <class List>
  auto& pick(List& list) {
    return list[randomBelow(std::size(list))];
  }

  /// A random value that rules may not expect, such as the largest number, a value of another type, or the id of some
  /// row.
  Value edgeValue();
  /// A copy of `whole` with one or two places replaced by such values, however deep they are nested.
  Value damaged(Value whole);

  /// Notes what is tried now, for the report of a sanitizer.
  static void noteTried(std::string what);

 private:
  Value* somewhere(Value& whole);

  std::mt19937 _random;
  std::optional<std::chrono::steady_clock::time_point> _ends;
};

/// Makes a copy of the game's data in which the folder `empty` has no files, and lets the game read that copy from now
/// on. The copy consists of links. Returns the path of the empty folder.
std::string emptyDataFolder(std::string_view empty, const std::string& copy);

}  // namespace qel
