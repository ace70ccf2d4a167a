/*
 * Runs a guide coroutine beside a battle and decides in each step whether the battle moves on.
 * GuideThread hands out wake-up ids from one counter, and resume() continues the coroutine when an
 * id that it awaits comes due. A step first advances the guide's clocks, then steps the battle
 * unless the guide holds it, then serves the end-of-frame wake-ups. Players' inputs go through
 * offer() before the battle sees them.
 */
#include "qel/battle/extensions/GuideBattleLogic.h"

#include <algorithm>
#include <exception>

#include "common/Log.h"
#include "qel/battle/controller/DualPlayerLogic.h"

namespace qel {

namespace {

// The longest time in milliseconds for which a guide can stop the battle, so that every battle ends.
constexpr double kLongestHold = 60000;

}  // namespace

/// A guide that fails ends, and the battle goes on without it.
void GuideScript::promise_type::unhandled_exception() {
  try {
    throw;
  } catch (const std::exception& error) {
    Log("battle").error("A guide has failed: {}", error.what());
  }
}

// --- the guide

GuideThread::WakeUp GuideThread::addTimer(std::vector<Timer>& timers, double at) {
  // upper_bound puts a timer behind those with the same moment, so equal ones keep the order in
  // which they were asked for.
  const auto later = std::upper_bound(timers.begin(), timers.end(), at,
                                      [](double moment, const Timer& timer) { return moment < timer.at; });
  timers.insert(later, {at, ++_last});
  return _last;
}

GuideThread::WakeUp GuideThread::wakeupAtEndOfFrame() {
  _endOfFrame.insert(++_last);
  return _last;
}

GuideThread::WakeUp GuideThread::wakeupOnInput(InputFilter wanted) {
  _inputs.push_back({++_last, std::move(wanted), {}});
  return _last;
}

GuideThread::Wait GuideThread::processPlayerInput(std::map<std::string, InputHandler> cases, InputHandler otherwise) {
  if (cases.empty() && !otherwise) return suspend(0);
  const auto handler = [cases = std::move(cases), otherwise](const BattleInput& input) {
    const auto found = cases.find(input.op);
    return found == cases.end() ? otherwise : found->second;
  };
  // An operation without a handler gives a null function, so the filter rejects it, the wait stays
  // in place and the battle may take the input.
  _inputs.push_back({++_last, [handler](const BattleInput& input) { return handler(input) != nullptr; },
                     [handler](const BattleInput& input) { return handler(input)(input); }});
  return suspend(_last);
}

void GuideThread::start(GuideScript script) {
  _script.emplace(std::move(script));
  _running = true;
  _script->_handle.resume();
  _running = false;
}

void GuideThread::resume(const std::set<WakeUp>& sources) {
  // An event that the guide itself causes leads back here while the coroutine is still running,
  // and a running coroutine must not be resumed.
  if (_running || !_script || _script->_handle.done()) return;
  const auto woken = std::ranges::find_if(_awaited, [&](WakeUp id) { return sources.contains(id); });
  if (woken == _awaited.end()) return;
  _woken = *woken;
  // Cleared before the coroutine runs, because its next co_await writes new ids here.
  _awaited = {};
  _running = true;
  _script->_handle.resume();
  _running = false;
}

void GuideThread::advance(double milliseconds) {
  _time += milliseconds;
  ++_frames;
  std::set<WakeUp> due;
  const auto take = [&due](std::vector<Timer>& timers, double now) {
    // Tolerance for the rounding errors of added frame times.
    constexpr double kRounding = 1e-6;
    while (!timers.empty() && timers.front().at <= now + kRounding) {
      due.insert(timers.front().id);
      timers.erase(timers.begin());
    }
  };
  take(_times, _time);
  take(_frameTimers, _frames);
  if (!due.empty()) resume(due);
}

// The set is emptied before the guide resumes, so a wake-up that it asks for meanwhile is served
// by the next round of the loop.
void GuideThread::endFrame() {
  while (!_endOfFrame.empty()) resume(std::exchange(_endOfFrame, {}));
}

std::optional<Outcome> GuideThread::offer(const BattleInput& input) {
  std::set<WakeUp> accepted;
  std::optional<Outcome> answer;
  std::erase_if(_inputs, [&](const ExpectedInput& expected) {
    if (expected.wanted && !expected.wanted(input)) return false;
    if (expected.handler && !answer) answer = expected.handler(input);
    accepted.insert(expected.id);
    return true;
  });
  // Only after erase_if has finished, because the resumed guide may add to _inputs.
  if (!accepted.empty()) resume(accepted);
  return answer;
}

// --- the battle

void GuideBattleLogic::start() {
  _battleLogic->start();
  if (!result()) _guide.start(_proc(_guide, core().battle()));
}

void GuideBattleLogic::step() {
  _guide.advance(rules::kFrame);
  // A held step returns before endFrame(), so end-of-frame wake-ups stay pending. Once _held
  // reaches 60000 the battle steps again although the guide still holds it.
  if (_guide.isBattleActive())
    _held = 0;
  else if ((_held += rules::kFrame) < kLongestHold)
    return;
  _battleLogic->step();
  _guide.endFrame();
}

Outcome GuideBattleLogic::input(const BattleInput& input) {
  if (const auto answer = _guide.offer(input)) return *answer;
  return _guide.isBattleActive() || input.op == BattleOp::kLeave ? _battleLogic->input(input) : refused("GuideHolds");
}

Outcome GuideBattleLogic::isOperationEnabled(std::string_view player, std::string_view op) const {
  return _guide.isBattleActive() ? _battleLogic->isOperationEnabled(player, op) : refused("GuideHolds");
}

BattleSimulator::Wrap guidedBy(GuideProc proc) {
  if (!proc) return {};
  return [proc](std::unique_ptr<BattleLogic> battle) {
    return std::make_unique<GuideBattleLogic>(std::move(battle), proc);
  };
}

}  // namespace qel
