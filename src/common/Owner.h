#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

namespace qel {

/// Keeps a callback registered. Destroying the Connection ends that, so whoever registers a callback has to keep it.
class Connection {
 public:
  Connection() = default;
  explicit Connection(std::shared_ptr<void> held) : _held(std::move(held)) {}
  void disconnect() { _held.reset(); }
  explicit operator bool() const { return _held != nullptr; }

 private:
  std::shared_ptr<void> _held;
};

/// The part of Signal that does not depend on its arguments.
class Listeners {
 public:
  /// Also true for a listener of connectOnce() that has had its call, until its Connection ends.
  bool hasListeners() const;
  /// Called by a listener: the listeners after it don't get the current call.
  void swallow() { _swallowed = true; }

 protected:
  struct Slot {
    int priority;
    bool once;
    void* listener;
    std::weak_ptr<void> connected;
  };
  [[nodiscard]] Connection add(std::shared_ptr<void> listener, int priority, bool once);

  /// Remembers whether this call was swallowed, also when a listener fires the same signal again or throws.
  struct Call {
    explicit Call(bool& swallowed) : flag(swallowed), before(std::exchange(swallowed, false)) {}
    ~Call() { flag = before; }
    Call(const Call&) = delete;
    bool &flag, before;
  };

  // In the order of calling. While a call runs, new listeners are added to a copy, so the call is not disturbed.
  std::shared_ptr<std::vector<Slot>> _slots;
  bool _swallowed = false;
};

/// Calls its listeners: those with the smallest priority first, and those with the same priority in the order in which
/// they were connected. During a call, listeners may connect others, disconnect, or fire the signal again. A listener
/// that was connected during a call only gets later ones.
template <class... Args>
class Signal : public Listeners {
 public:
  using Listener = std::function<void(Args...)>;

  [[nodiscard]] Connection connect(Listener listener, int priority = 0) {
    return add(std::make_shared<Held>(std::make_shared<Listener>(std::move(listener))), priority, false);
  }
  /// The listener gets only the next call.
  [[nodiscard]] Connection connectOnce(Listener listener, int priority = 0) {
    return add(std::make_shared<Held>(std::make_shared<Listener>(std::move(listener))), priority, true);
  }

  void operator()(Args... args) {
    const auto slots = _slots;
    if (!slots) return;
    const Call call(_swallowed);
    for (const Slot& slot : *slots) {
      if (slot.connected.expired()) continue;
      Held& held = *static_cast<Held*>(slot.listener);
      if (const Held listener = slot.once ? std::move(held) : held) (*listener)(args...);
      if (_swallowed) break;
    }
  }

 private:
  // The second shared_ptr keeps a listener alive while it runs, even if it disconnects itself.
  using Held = std::shared_ptr<Listener>;
};

/// Base class for objects that hand out callbacks. The callbacks stop working when the object is destroyed or silenced.
class Owner {
 public:
  Owner() = default;
  Owner(const Owner&) = delete;
  Owner& operator=(const Owner&) = delete;
  virtual ~Owner();

  /// Keeps a connection until this object is destroyed or silenced.
  void keep(Connection connection);

  /// Wraps a callback so that it does nothing after this object is gone.
  template <class F>
  auto bind(F callback) const {
    return [alive = std::weak_ptr<const int>(_alive), callback = std::move(callback)](
               auto&&... args) mutable -> std::enable_if_t<std::is_invocable_v<F&, decltype(args)...>> {
      if (!alive.expired()) callback(std::forward<decltype(args)>(args)...);
    };
  }

  /// A connection for somebody else to keep. When it ends, `ended` is called, unless this object is gone.
  template <class F>
  [[nodiscard]] Connection makeConnection(F ended) {
    return Connection(std::shared_ptr<void>(this, [ended = bind(std::move(ended))](void*) mutable { ended(); }));
  }

  /// Ends all kept connections and bound callbacks. Removed nodes and views are silenced at once and freed later.
  void silence();
  bool silenced() const { return !_alive; }

 private:
  std::shared_ptr<const int> _alive = std::make_shared<const int>(0);
  std::vector<Connection> _connections;
};

}  // namespace qel
