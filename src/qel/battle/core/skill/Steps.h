#pragma once

#include <coroutine>
#include <utility>

namespace qel {

/// What a skill does, told from beginning to end: a coroutine that waits for its moments with
/// `co_await cast.at(milliseconds)`. Its local variables live as long as the skill runs; when the run is stopped they
/// go and the rest never happens.
class [[nodiscard]] Steps {
 public:
  struct promise_type {
    Steps get_return_object() { return Steps(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    // Goes on to the caller of resume().
    void unhandled_exception() { throw; }
  };

  /// Steps that are done from the beginning.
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
