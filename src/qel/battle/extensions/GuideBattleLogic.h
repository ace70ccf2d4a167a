#pragma once

#include <array>
#include <coroutine>
#include <functional>
#include <map>
#include <set>
#include <vector>

#include "common/Owner.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/battle/core/EventCenter.h"

namespace qel {

class GuideThread;

/// What a guide does in a battle, written from top to bottom as a coroutine. While it waits with co_await, the battle
/// goes on.
///
///   GuideScript teach(GuideThread& guide, BattleContext& battle) {
///     co_await guide.waitBattleEvent(battle.events.goFighting);
///     battle.recorder.record(kBRGuideLine, record::StartGuide{...});
///     co_await guide.sleepForTime(1770);
///   }
class GuideScript {
 public:
  struct promise_type {
    GuideScript get_return_object() { return GuideScript(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();
  };
  GuideScript(GuideScript&& other) noexcept : _handle(std::exchange(other._handle, {})) {}
  ~GuideScript() {
    if (_handle) _handle.destroy();
  }

 private:
  friend class GuideThread;
  explicit GuideScript(std::coroutine_handle<promise_type> handle) : _handle(handle) {}
  std::coroutine_handle<promise_type> _handle;
};

using GuideProc = std::function<GuideScript(GuideThread&, BattleContext&)>;

/// Runs a guide beside a battle. The guide can wait for a time, for players' inputs, and for events of the battle. Its
/// time goes on while it stops the battle. After an event the guide acts at once, within the same frame.
class GuideThread {
 public:
  /// A wake-up that was asked for; 0 is none.
  using WakeUp = int;
  using InputFilter = std::function<bool(const BattleInput&)>;
  using InputHandler = std::function<Outcome(const BattleInput&)>;

  /// Stops the battle until activateBattle(). After a minute the battle goes on in any case.
  void inactivateBattle() { _holds = true; }
  void activateBattle() { _holds = false; }
  bool isBattleActive() const { return !_holds; }

  // --- wake-ups. suspend() waits for one or several of them.
  WakeUp wakeupLaterInTime(double milliseconds) { return addTimer(_times, _time + milliseconds); }
  /// A part of a frame counts as a whole one.
  WakeUp wakeupLaterInFrames(double frames) { return addTimer(_frameTimers, _frames + frames); }
  WakeUp wakeupAtEndOfFrame();
  WakeUp wakeupOnInput(InputFilter wanted = {});
  /// Wakes the guide at the next `repeats` events for which `counts` returns true, or at all of them when `repeats` is
  /// 0. The battle's own listeners have priority 0: with a smaller number the guide acts before them. Replaces an
  /// earlier wake-up at the same signal.
  template <class... Args>
  WakeUp wakeupOnBattleEvent(Signal<Args...>& event, std::type_identity_t<std::function<bool(Args...)>> counts = {},
                             int repeats = 1, int priority = 0) {
    const WakeUp id = ++_last;
    const auto wake = [this, id, &event, counts, left = repeats](Args... args) mutable {
      if (counts && !counts(args...)) return;
      // The connection has to last until the guide has acted.
      decltype(_events)::node_type last;
      if (--left == 0) last = _events.extract(&event);
      resume({id});
    };
    _events[&event] = event.connect(wake, priority);
    return id;
  }

  /// What co_await takes: waits for one of up to three wake-ups, and gives the first that came. A wake-up that comes
  /// while the guide doesn't wait for it is lost.
  struct Wait {
    GuideThread& guide;
    std::array<WakeUp, 3> ids;
    bool await_ready() const noexcept { return ids[0] == 0; }
    void await_suspend(std::coroutine_handle<>) noexcept { guide._awaited = ids; }
    WakeUp await_resume() const noexcept { return ids[0] ? guide._woken : 0; }
  };
  Wait suspend(WakeUp first, WakeUp second = 0, WakeUp third = 0) { return {*this, {first, second, third}}; }
  Wait sleepForTime(double milliseconds) { return suspend(milliseconds > 0 ? wakeupLaterInTime(milliseconds) : 0); }
  Wait sleepForFrames(double frames) { return suspend(frames > 0 ? wakeupLaterInFrames(frames) : 0); }
  Wait sleepUntilEndOfFrame() { return suspend(wakeupAtEndOfFrame()); }
  template <class... Args>
  Wait waitBattleEvent(Signal<Args...>& event, std::type_identity_t<std::function<bool(Args...)>> counts = {},
                       int priority = 0) {
    return suspend(wakeupOnBattleEvent(event, std::move(counts), 1, priority));
  }
  Wait waitPlayerInput(InputFilter wanted = {}) { return suspend(wakeupOnInput(std::move(wanted))); }
  /// Waits for the next input that has a handler. The handler takes the input in place of the battle. `cases` has
  /// handlers by operation, `otherwise` is for all other operations. Without any handler the guide doesn't wait.
  Wait processPlayerInput(std::map<std::string, InputHandler> cases, InputHandler otherwise = {});

 private:
  friend class GuideBattleLogic;
  struct Timer {
    double at;
    WakeUp id;
  };
  struct ExpectedInput {
    WakeUp id;
    InputFilter wanted;
    // Takes the input in place of the battle; empty when the battle takes it.
    InputHandler handler;
  };

  void start(GuideScript script);
  void advance(double milliseconds);
  void endFrame();
  /// Lets the guide take an input. Returns its answer, or no value when the battle has to take the input.
  std::optional<Outcome> offer(const BattleInput& input);
  void resume(const std::set<WakeUp>& sources);
  WakeUp addTimer(std::vector<Timer>& timers, double at);

  std::optional<GuideScript> _script;
  bool _running = false, _holds = false;
  std::array<WakeUp, 3> _awaited{};
  WakeUp _woken = 0, _last = 0;
  double _time = 0, _frames = 0;
  // Sorted by their time.
  std::vector<Timer> _times, _frameTimers;
  std::set<WakeUp> _endOfFrame;
  std::vector<ExpectedInput> _inputs;
  // By the address of their signal.
  std::map<const void*, Connection> _events;
};

/// A battle with a guide beside it. The same guide must be there when the server fights the battle again.
class GuideBattleLogic : public BattleLogic {
 public:
  GuideBattleLogic(std::unique_ptr<BattleLogic> battle, GuideProc proc)
      : _battleLogic(std::move(battle)), _proc(std::move(proc)) {}

  void start() override;
  void step() override;
  Outcome input(const BattleInput& input) override;
  Outcome isOperationEnabled(std::string_view player, std::string_view op) const override;
  bool finish(BattleResult result) override { return _battleLogic->finish(std::move(result)); }
  const std::optional<BattleResult>& result() const override { return _battleLogic->result(); }
  DualPlayerLogic& core() override { return _battleLogic->core(); }

 private:
  std::unique_ptr<BattleLogic> _battleLogic;
  GuideProc _proc;
  GuideThread _guide;
  // Milliseconds since the guide has stopped the battle.
  double _held = 0;
};

/// What BattleSimulator takes to run this guide beside its battle. Empty for an empty `proc`.
BattleSimulator::Wrap guidedBy(GuideProc proc);

}  // namespace qel
