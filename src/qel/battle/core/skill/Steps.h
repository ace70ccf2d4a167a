#pragma once

#include <coroutine>
#include <utility>

namespace qel {

/// What a skill does, from beginning to end: a coroutine that waits with `co_await cast.at(milliseconds)`. When the
/// skill is stopped, the coroutine is destroyed with its local variables, and its further steps never happen.
class [[nodiscard]] Steps {
 public:
  struct promise_type {
    Steps get_return_object() { return Steps(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    // An exception goes on to the caller of resume().
    void unhandled_exception() { throw; }
  };

  /// No steps at all: done() is true from the beginning.
  Steps() = default;
  Steps(Steps&& other) noexcept : _coroutine(std::exchange(other._coroutine, nullptr)) {}
  Steps& operator=(Steps&& other) noexcept {
    std::swap(_coroutine, other._coroutine);
    return *this;
  }
  ~Steps() {
    if (_coroutine) _coroutine.destroy();
  }

  bool done() const { return !_coroutine || _coroutine.done(); }
  void resume() { _coroutine.resume(); }

 private:
  explicit Steps(std::coroutine_handle<promise_type> coroutine) : _coroutine(coroutine) {}

  std::coroutine_handle<promise_type> _coroutine;
};

}  // namespace qel
