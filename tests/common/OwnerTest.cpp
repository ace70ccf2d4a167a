/*
 * Covers how callbacks are connected, ordered and ended, and how objects are made on demand. Most
 * tests call a Signal from inside its own listeners, because there the list of listeners changes
 * while a call is still running through it. The others end callbacks through an Owner, send one
 * event name with two types of data, and let two constructors ask for each other.
 */
#include <gtest/gtest.h>

#include "common/Event.h"
#include "common/OneOfEach.h"

namespace qel {
namespace {

TEST(Signal, ListenersCanConnectAndDisconnectDuringACall) {
  Signal<int> signal;
  std::vector<std::string> calls;
  // The first listener captures both by reference, so they have to exist before it does. They are
  // filled later: second before the first call, late during it.
  Connection late, second;
  const Connection first = signal.connect([&](int n) {
    calls.push_back("first " + std::to_string(n));
    second.disconnect();
    if (n == 1) signal(2);
    if (!late) late = signal.connect([&](int) { calls.push_back("late"); });
  });
  second = signal.connect([&](int) { calls.push_back("second"); });
  signal(1);
  // The inner call with 2 connects late while both calls are running, and neither of them reaches
  // it. The second listener was disconnected before its turn, so it is never heard.
  EXPECT_EQ(calls, (std::vector<std::string>{"first 1", "first 2"}));
  signal(3);
  EXPECT_EQ(calls.back(), "late");
}

TEST(Signal, ACallInsideACallSkipsDisconnectedListeners) {
  Signal<> signal;
  int calls = 0;
  const auto call = [&] {
    // A listener that wrongly stayed connected would call itself without end. Each fifth call
    // doesn't signal again and so ends such a descent.
    if (++calls % 5) signal();
  };
  Connection first = signal.connect([&] {
    first.disconnect();
    call();
  });
  const Connection second = signal.connectOnce(call);
  // The first listener disconnects itself and signals again, which runs the once-only listener
  // (calls is 2). Its own signal finds nobody, and the outer call must then skip it, as it has
  // been used up.
  signal();
  signal();
  EXPECT_EQ(calls, 2);
}

TEST(Signal, CallsTheSmallestPriorityFirstUntilAListenerSwallowsTheCall) {
  Signal<int> signal;
  std::string calls;
  const auto say = [&calls](const char* who) {
    return [&calls, who](int n) { calls += who + std::to_string(n) + ' '; };
  };
  const Connection last = signal.connect(say("last"), 5), a = signal.connect(say("a")), b = signal.connect(say("b"));
  signal(1);
  EXPECT_EQ(calls, "a1 b1 last1 ");

  const Connection picky = signal.connect(
      [&](int n) {
        if (n == 2) signal.swallow();
      },
      1);
  const Connection echo = signal.connect(
      [&](int n) {
        if (n == 3) signal(2);
      },
      2);
  calls.clear();
  signal(3);
  // The call with 3 runs a and b, then echo starts the call with 2. There picky swallows after a2
  // and b2, so last2 is missing, but the outer call goes on to last3.
  EXPECT_EQ(calls, "a3 b3 a2 b2 last3 ") << "only the inner call was swallowed";

  Connection late;
  const Connection guard = signal.connectOnce(
      [&](int) {
        late = signal.connect(say("late"), -1);
        signal.swallow();
        // The guard is already disconnected here, so the inner call doesn't come back to it. The
        // late listener takes part, since it was connected before this call began.
        signal(4);
      },
      -1);
  calls.clear();
  signal(1);
  EXPECT_EQ(calls, "late4 a4 b4 last4 ") << "only the outer call was swallowed";
  calls.clear();
  signal(1);
  EXPECT_EQ(calls, "late1 a1 b1 last1 ");
}

TEST(Signal, SurvivesAListenerThatThrows) {
  Signal<bool> signal;
  int calls = 0;
  const Connection thrower = signal.connect([&](bool throws) {
    if (!throws) return;
    // The call is swallowed and then torn off by the exception. Neither may leave a trace in the
    // signal, or the next call would not reach the other listener.
    signal.swallow();
    throw std::runtime_error("torn");
  });
  const Connection other = signal.connect([&](bool) { ++calls; });
  EXPECT_THROW(signal(true), std::runtime_error);
  signal(false);
  EXPECT_EQ(calls, 1);
}

TEST(Owner, EndsItsCallbacksWhenSilenced) {
  Signal<> signal;
  int calls = 0;
  Owner owner;
  owner.keep(signal.connect([&] { ++calls; }));
  auto bound = owner.bind([&] { ++calls; });
  signal();
  bound();
  // Up to here the signal and the bound function have counted one each. Afterwards both must stay
  // quiet, and so must a connection that is handed over later.
  owner.silence();
  // An object that has silenced itself may still be in the middle of a function that connects more callbacks.
  owner.keep(signal.connect([&] { ++calls; }));
  signal();
  bound();
  EXPECT_EQ(calls, 2);
}

TEST(EventDispatcher, RefusesOneNameWithTwoKindsOfData) {
  EventDispatcher events;
  constexpr Event<int> number{"EVT_X"};
  constexpr Event<std::string> text{"EVT_X"};
  int heard = 0;
  const Connection kept = events.on<int>(number, [&](int n) { heard = n; });
  events.dispatch(number, 5);
  EXPECT_EQ(heard, 5);
  // The name is already tied to int by the listener. Handing a text to that listener would misread
  // the data, so the dispatcher throws.
  EXPECT_THROW(events.dispatch(text, "no"), std::logic_error);
}

struct Cat;
struct Dog {
  explicit Dog(OneOfEach& all);
};
struct Cat {
  explicit Cat(OneOfEach& all) { all.get<Dog>(all); }
};
// Defined after Cat, so that Cat is a complete type where it is made.
Dog::Dog(OneOfEach& all) { all.get<Cat>(all); }

TEST(OneOfEach, NamesThoseWhoseConstructorsNeedEachOther) {
  OneOfEach all;
  // The second round shows that a failed attempt leaves nothing behind that would change the next
  // one.
  for (int again = 0; again < 2; ++again) {
    try {
      all.get<Cat>(all);
      ADD_FAILURE() << "Cat and Dog need each other, so neither can be made";
    } catch (const std::logic_error& error) {
      const std::string message = error.what();
      EXPECT_NE(message.find("Cat needs "), std::string::npos) << message;
      EXPECT_NE(message.find("Dog needs "), std::string::npos) << message;
    }
  }
}

}  // namespace
}  // namespace qel
