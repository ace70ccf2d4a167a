#pragma once

#include <coroutine>
#include <exception>
#include <string>
#include <utility>

#include "common/Owner.h"
#include "common/Value.h"

namespace qel {

/// A piece of work told from beginning to end that waits between its steps, for a tap or the end of an animation,
/// without a callback inside a callback:
///
///   Work main() override {
///     _button.show();
///     const Value answer = co_await wait();      // until somebody calls notify(...)
///     if (answer.text() == "skip") exit(kSkipped);
///     co_await farewell();                       // another Work, which may wait, too
///     co_return 0;
///   }
///
/// It runs on the main thread, only while run() or notify() is being called.
class CoroutineRunnable : public Owner {
 public:
  /// The coroutine itself. Its number is the exit code of main(), or what `co_await` gives for a part.
  class [[nodiscard]] Work {
   public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Work() = default;
    Work(Work&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    Work& operator=(Work&& other) noexcept {
      std::swap(_handle, other._handle);
      return *this;
    }
    ~Work() {
      if (_handle) _handle.destroy();
    }

    bool await_ready() const { return false; }
    void await_suspend(Handle whole) const;
    int await_resume() const { return result(); }

   private:
    friend class CoroutineRunnable;
    explicit Work(Handle handle) : _handle(handle) {}
    int result() const;
    Handle _handle;
  };

  /// The result of run(), notify() and abort(). `value` is what the work has handed to its wait(), its exit code when
  /// it has ended, or the message of an error. `good` is false after an error, and for a call at the wrong time.
  struct Progress {
    bool good = false;
    Value value;
    explicit operator bool() const { return good; }
  };

  /// Starts the work. The result is not good when the work runs already.
  Progress run();
  /// Continues the work, whose wait() returns the value. The result is not good when the work doesn't wait.
  Progress notify(Value value = {});
  /// Ends the work where it waits, and destroys its local variables. Called from inside the work, this ends it at its
  /// next wait.
  Progress abort(int exitCode = -1);

  bool isRunning() const { return _work._handle != nullptr; }
  /// True when the caller of this function was itself called by the work.
  bool isInWork() const { return _inWork; }

 protected:
  struct Waiting {
    CoroutineRunnable& runnable;
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<>) const { runnable._waits = true; }
    Value await_resume() const { return std::exchange(runnable._value, {}); }
  };

  virtual Work main() = 0;
  /// The work has come to its end, by itself or through exit or abort, but not through an error. It may run again.
  virtual void onExit(int /*exitCode*/) {}

  /// Pauses main() or one of its parts until notify(). `handed` is what run() or notify() returns meanwhile.
  Waiting wait(Value handed = {});
  [[noreturn]] void exit(int exitCode);

 private:
  struct Exit {
    int code;
  };
  Progress proceed();
  Progress ended(int exitCode);

  Work _work;
  // The innermost part, which goes on next.
  Work::Handle _current;
  // What notify() hands to the work, or the work to the caller of run() or notify().
  Value _value;
  bool _waits = false;
  bool _inWork = false;
  bool _aborted = false;
  int _abortCode = 0;
};

struct CoroutineRunnable::Work::promise_type {
  Handle* current = nullptr;
  // The coroutine that awaits this part.
  Handle whole;
  int result = 0;
  std::exception_ptr error;

  struct Return {
    bool await_ready() const noexcept { return false; }
    void await_suspend(Handle part) const noexcept { *part.promise().current = part.promise().whole; }
    void await_resume() const noexcept {}
  };
  Work get_return_object() { return Work(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  Return final_suspend() noexcept { return {}; }
  void return_value(int value) { result = value; }
  void unhandled_exception() { error = std::current_exception(); }
};

inline void CoroutineRunnable::Work::await_suspend(Handle whole) const {
  promise_type& part = _handle.promise();
  part.whole = whole;
  part.current = whole.promise().current;
  *part.current = _handle;
}

inline int CoroutineRunnable::Work::result() const {
  if (_handle.promise().error) std::rethrow_exception(_handle.promise().error);
  return _handle.promise().result;
}

}  // namespace qel
