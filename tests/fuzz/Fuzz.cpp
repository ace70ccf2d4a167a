/*
 * Picks random places in JSON-like values and puts edge values or real table ids there, for as
 * long as the time budget lasts. Callers loop on `hasTime`, damage a value, and note it with
 * `noteTried` before they use it. The note is shared by the process, so that the sanitizer hooks
 * at the end can print it when a report comes. `emptyDataFolder` separately builds a linked copy
 * of the data with one folder left empty.
 */
#include "fuzz/Fuzz.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>
#include <utility>
#include <vector>

#include "common/File.h"
#include "common/Json.h"
#include "support/Setting.h"
#include "support/Tables.h"

namespace qel {
namespace {

// Global, because the sanitizer hooks get no `Fuzz` object. The constructor clears it and the
// destructor checks that something was noted.
std::string tried;

void tellWhatWasTried() {
  std::fprintf(stderr, "Tried last: %s\n", tried.c_str());
  // Flushed at once, because a sanitizer may end the process right after its report.
  std::fflush(stderr);
}

/// A path that leads deeper than stored data may be nested.
std::string deepPath() {
  std::string path;
  for (int i = 0; i < 100; ++i) path += "x.";
  return path + "x";
}

const std::vector<Value>& edges() {
  // The numbers lie at or just past the limits of 32-bit integers, at the limit of exact integers
  // in a double, just inside the 64-bit limits, and at the extremes of double itself. The strings
  // repeat some of them for code that parses text.
  static const std::vector<Value> all = {-2147483648.0,
                                         2147483647.0,
                                         2147483648.0,
                                         4294967295.0,
                                         -9007199254740992.0,
                                         9.2e18,
                                         -9.2e18,
                                         1.8e19,
                                         1e308,
                                         -1e308,
                                         5e-324,
                                         0,
                                         -1,
                                         1,
                                         2,
                                         40,
                                         1'000'000,
                                         0.5,
                                         -0.5,
                                         "-2147483648",
                                         "9007199254740992",
                                         "-1",
                                         "1e308",
                                         "nan",
                                         "",
                                         "x",
                                         nullptr,
                                         true,
                                         false,
                                         Value::list(),
                                         Value::map(),
                                         parseJson(std::string(60, '[') + std::string(60, ']')).value,
                                         std::string(4096, 'x'),
                                         "player.bag.IR_Gold",
                                         deepPath(),
                                         "\xEF\xBF\xBD\xCC\x81"};
  return all;
}

/// The ids of some rows of every table.
const std::vector<std::string>& someIds() {
  static const std::vector<std::string> all = [] {
    constexpr std::size_t kOfEach = 4;
    std::vector<std::string> ids;
    for (const std::string& table : testConfig().tables()) {
      const std::vector<std::string> keys = testConfig().getKeysOfTable(table);
      // The step spreads at most four picks over the table. With 10 keys it is 10 / 4 + 1 = 3 and
      // takes rows 0, 3, 6 and 9; with 3 keys it is 1 and takes all of them. An empty table adds
      // nothing.
      for (std::size_t i = 0; i < keys.size(); i += keys.size() / kOfEach + 1) ids.push_back(keys[i]);
    }
    return ids;
  }();
  return all;
}

}  // namespace

Fuzz::Fuzz() : _random(static_cast<unsigned>(setting("QEL_SEED", 1))) { tried.clear(); }

Fuzz::~Fuzz() { EXPECT_FALSE(tried.empty()) << "nothing was tried"; }

bool Fuzz::hasTime() {
  const auto now = std::chrono::steady_clock::now();
  // Set by the first call, so preparations before the loop don't use up the time.
  if (!_ends) _ends = now + std::chrono::seconds(setting("QEL_FUZZ", 4));
  return now < *_ends;
}

// Five times in six a fixed edge value, otherwise the id of a row.
Value Fuzz::edgeValue() { return randomBelow(6) ? pick(edges()) : Value(pick(someIds())); }

Value Fuzz::damaged(Value whole) {
  // The second place is sought in the already changed value, so it may overwrite the first.
  for (std::size_t places = 1 + randomBelow(2); places > 0; --places) *somewhere(whole) = edgeValue();
  return whole;
}

/// A random place in the value. Rarely a whole branch, because the server refuses that at once.
Value* Fuzz::somewhere(Value& whole) {
  constexpr std::size_t kDeeper = 12;
  Value* place = &whole;
  // The first step down is unconditional, so the root itself is returned only if it has no
  // members. After that the walk stops early once in twelve: in {"a": {"b": 1}} it mostly reaches
  // b and rarely replaces all of a.
  while (place->size() > 0 && (place == &whole || randomBelow(kDeeper))) {
    const std::size_t number = randomBelow(place->size());
    if (place->isList()) {
      place = &place->editAt(number);
      continue;
    }
    auto member = std::as_const(*place).members().begin();
    for (std::size_t i = 0; i < number; ++i) ++member;
    const std::string name((*member).first);
    place = &place->edit(name);
  }
  return place;
}

void Fuzz::noteTried(std::string what) { tried = what.substr(0, 2000); }

std::string emptyDataFolder(std::string_view empty, const std::string& copy) {
  namespace fs = std::filesystem;
  // Absolute, because the target of a relative link would be looked up from the folder that holds
  // the link.
  fs::path from = fs::absolute(dataPath("")), to = copy;
  // Removes links left by an earlier run without following them, so the real data stays.
  fs::remove_all(to);
  // For "asset/clips" the first round links everything except asset, and the second makes a real
  // asset folder and links everything in it except clips. The last folder is then created empty
  // after the loop.
  for (const fs::path& step : fs::path(empty)) {
    fs::create_directories(to);
    for (const fs::directory_entry& entry : fs::directory_iterator(from))
      if (const fs::path name = entry.path().filename(); name != step) fs::create_symlink(entry.path(), to / name);
    from /= step, to /= step;
  }
  fs::create_directories(to);
  setDataFolder(copy);
  return to;
}

}  // namespace qel

// The sanitizer runtimes call these two hooks by name, hence the C linkage outside the namespace.
extern "C" void __asan_on_error() { qel::tellWhatWasTried(); }
extern "C" void __ubsan_on_report() { qel::tellWhatWasTried(); }
