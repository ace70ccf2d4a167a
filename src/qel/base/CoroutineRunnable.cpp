/*
 * Runs a coroutine in slices on the caller's stack. run() creates main(), and proceed() resumes
 * whichever part _current names until one waits or main() is over. _value carries data both ways:
 * out of a wait to the caller, and from notify() back in.
 */
#include "qel/base/CoroutineRunnable.h"

#include <stdexcept>

#include "common/Log.h"

namespace qel {

CoroutineRunnable::Progress CoroutineRunnable::run() {
  if (isRunning()) return {};
  _aborted = false;
  _work = main();
  _current = _work._handle;
  _current.promise().current = &_current;
  return proceed();
}

CoroutineRunnable::Progress CoroutineRunnable::notify(Value value) {
  if (!isRunning() || _inWork) return {};
  _value = std::move(value);
  return proceed();
}

CoroutineRunnable::Progress CoroutineRunnable::abort(int exitCode) {
  if (!isRunning()) return {};
  if (!_inWork) return ended(exitCode);
  // The running coroutine can't be destroyed under its own feet, so proceed() ends it once control
  // is back there.
  _aborted = true;
  _abortCode = exitCode;
  return {true, exitCode};
}

CoroutineRunnable::Waiting CoroutineRunnable::wait(Value handed) {
  if (!_inWork) throw std::logic_error("CoroutineRunnable::wait: only the work itself can wait");
  _value = std::move(handed);
  return {*this};
}

void CoroutineRunnable::exit(int exitCode) {
  if (!_inWork) throw std::logic_error("CoroutineRunnable::exit: only the work itself can exit; others abort it");
  // Each awaiting part rethrows this until proceed() catches it. Handlers for std::exception don't
  // stop it on the way.
  throw Exit{exitCode};
}

CoroutineRunnable::Progress CoroutineRunnable::proceed() {
  _waits = false;
  _inWork = true;
  // A part that begins or ends only sets _current, so that a loop of many parts needs no deeper stack.
  while (_current && !_waits) _current.resume();
  _inWork = false;
  if (_aborted) return ended(_abortCode);
  if (_waits) return {true, std::exchange(_value, {})};
  try {
    return ended(_work.result());
  } catch (const Exit& exit) {
    return ended(exit.code);
  } catch (const std::exception& error) {
    Log("script").error("A script failed: {}", error.what());
    _work = {};
    return {false, error.what()};
  }
}

// Destroys the coroutine before onExit(), which therefore finds isRunning() false and may call
// run() again.
CoroutineRunnable::Progress CoroutineRunnable::ended(int exitCode) {
  _current = nullptr;
  { const Work over = std::move(_work); }
  onExit(exitCode);
  return {true, exitCode};
}

}  // namespace qel
