/*
 * Runs small coroutine scripts and checks how they pause, continue and end. A script gives a value
 * out through wait() and sleeps until notify() brings a value in, also from within a nested
 * coroutine. Script records the exit codes and Guard counts the living coroutines, so each test
 * can see how a script ended and that nothing of it remained.
 */
#include "qel/base/CoroutineRunnable.h"

#include <gtest/gtest.h>

#include <functional>

#include "common/Log.h"

namespace qel {
namespace {

struct Script : CoroutineRunnable {
  std::function<Work(Script&)> work;
  std::vector<int> exits;
  int alive = 0;

  explicit Script(std::function<Work(Script&)> work) : work(std::move(work)) {}
  Work main() override { return work(*this); }
  void onExit(int code) override { exits.push_back(code); }
  using CoroutineRunnable::exit;
  using CoroutineRunnable::wait;
};

// Lives inside a coroutine and is destroyed with it, even if that coroutine is asleep at a wait. A
// count of zero therefore means that all of them were cleaned up.
struct Guard {
  int& alive;
  explicit Guard(int& count) : alive(++count) {}
  ~Guard() { --alive; }
};

/// Asks until the answer is "yes". Returns how often it has asked.
CoroutineRunnable::Work ask(Script& script) {
  const Guard guard(script.alive);
  // Starts at 1 because the loop asks before it counts. "no" and then "yes" give 2.
  int times = 1;
  while ((co_await script.wait("sure?")).view() != "yes") ++times;
  co_return times;
}

CoroutineRunnable::Work conversation(Script& script) {
  const Guard guard(script.alive);
  const int first = co_await ask(script);
  const Value how = co_await script.wait(first);
  if (how.view() == "leave") script.exit(7);
  if (how.view() == "break") throw std::runtime_error("lost the thread");
  // These coroutines end without waiting. If each left something on the stack, so many in a row
  // would overflow it.
  for (int i = 0; i < 50'000; ++i) co_await [](Script&) -> CoroutineRunnable::Work { co_return 0; }(script);
  co_return first * 10;
}

TEST(CoroutineRunnable, WaitsBetweenItsStepsAndEndsWithACode) {
  Script script(conversation);
  EXPECT_FALSE(script.notify("yes"));
  // The same script runs again.
  for (const int code : {20, 7}) {
    EXPECT_EQ(script.run().value, Value("sure?"));
    // Starting a script that is already running fails and leaves its pending question in place.
    EXPECT_FALSE(script.run());
    EXPECT_EQ(script.notify("no").value, Value("sure?"));
    EXPECT_EQ(script.notify("yes").value, Value(2));
    const auto end = script.notify(code == 7 ? "leave" : "");
    EXPECT_TRUE(end);
    EXPECT_EQ(end.value, Value(code));
    EXPECT_FALSE(script.isRunning());
    EXPECT_EQ(script.alive, 0);
  }
  EXPECT_EQ(script.exits, (std::vector{20, 7}));
}

TEST(CoroutineRunnable, CanBeAbortedFromOutsideAndFromWithin) {
  Script script(conversation);
  script.run();
  // Two are alive: conversation() and the ask() it waits for. Aborting must destroy both.
  EXPECT_EQ(script.alive, 2);
  EXPECT_EQ(script.abort().value, Value(-1));
  EXPECT_EQ(script.alive, 0);
  EXPECT_FALSE(script.abort());

  // A step may end its own script, for example by closing the screen that runs it.
  script.work = [](Script& self) -> CoroutineRunnable::Work {
    EXPECT_TRUE(self.isInWork());
    // Aborting from within lets the current step go on to its next wait, which never returns.
    self.abort(4);
    co_await self.wait();
    ADD_FAILURE() << "went on";
    co_return 0;
  };
  EXPECT_EQ(script.run().value, Value(4));
  EXPECT_EQ(script.exits, (std::vector{-1, 4}));
}

TEST(CoroutineRunnable, AnErrorEndsItWithoutCallingOnExit) {
  // The error is expected, so its log output is silenced until the script has ended.
  Log::setSink([](LogLevel, std::string_view, std::string_view) {});
  Script script(conversation);
  script.run();
  script.notify("yes");
  const auto end = script.notify("break");
  Log::setSink({});
  EXPECT_FALSE(end);
  EXPECT_EQ(end.value, Value("lost the thread"));
  EXPECT_FALSE(script.isRunning());
  EXPECT_EQ(script.alive, 0);
  EXPECT_TRUE(script.exits.empty());
  EXPECT_THROW(script.wait(), std::logic_error);
}

}  // namespace
}  // namespace qel
