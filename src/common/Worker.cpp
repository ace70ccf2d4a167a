/*
 * Runs jobs one after another on a single thread, which the first job starts. add() puts a job
 * into one of two queues, and work() empties _first before it takes from _jobs. One mutex guards
 * the queues and flags; one condition variable tells the thread of new jobs and finish() of
 * completed ones.
 */
#include "common/Worker.h"

#include <condition_variable>
#include <deque>
#include <exception>
#include <mutex>
#include <thread>

#include "common/Log.h"

namespace qel::Worker {

namespace {

class Queue {
 public:
  ~Queue() {
    {
      const std::lock_guard lock(_mutex);
      _ends = true;
    }
    _changed.notify_all();
    if (_thread.joinable()) _thread.join();
  }

  void add(std::function<void()> job, bool first) {
    const std::lock_guard lock(_mutex);
    if (!_thread.joinable()) _thread = std::thread([this] { work(); });
    (first ? _first : _jobs).push_back(std::move(job));
    _changed.notify_all();
  }

  void finish() {
    // A job must not call this: _busy stays true until the job returns, so the wait would never
    // end.
    std::unique_lock lock(_mutex);
    _changed.wait(lock, [this] { return _first.empty() && _jobs.empty() && !_busy; });
  }

 private:
  void work() {
    std::unique_lock lock(_mutex);
    while (true) {
      _changed.wait(lock, [this] { return _ends || !_first.empty() || !_jobs.empty(); });
      // Jobs still waiting are dropped here; only a finish() beforehand sees them through.
      if (_ends) return;
      auto& next = _first.empty() ? _jobs : _first;
      auto job = std::move(next.front());
      next.pop_front();
      _busy = true;
      lock.unlock();
      try {
        job();
      } catch (const std::exception& error) {
        Log("worker").error("A job of the worker failed: {}", error.what());
      }
      // Destroys what the job captured without holding the lock, and before finish() can return.
      job = nullptr;
      lock.lock();
      _busy = false;
      _changed.notify_all();
    }
  }

  std::mutex _mutex;
  std::condition_variable _changed;
  std::deque<std::function<void()>> _first, _jobs;
  bool _busy = false;
  bool _ends = false;
  std::thread _thread;
};

Queue& queue() {
  static Queue one;
  return one;
}

}  // namespace

void run(std::function<void()> job) { queue().add(std::move(job), false); }
void runFirst(std::function<void()> job) { queue().add(std::move(job), true); }
void finish() { queue().finish(); }

}  // namespace qel::Worker
