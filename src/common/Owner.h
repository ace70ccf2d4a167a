#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

namespace qel {

/// Keeps one callback registered; dropping it ends the registration. Whoever registers keeps this.
class Connection {
 public:
  Connection() = default;
  explicit Connection(std::shared_ptr<void> held) : _held(std::move(held)) {}
  void disconnect() { _held.reset(); }
  explicit operator bool() const { return _held != nullptr; }

 private:
  std::shared_ptr<void> _held;
};

/// What every Signal keeps, whatever it tells. Who listens once is a listener until his connection goes, heard or not.
class Listeners {
 public:
  bool hasListeners() const;
  /// Ends the call that runs: whoever stands behind the listener that says so doesn't hear it.
  void swallow() { _swallowed = true; }

 protected:
  struct Slot {
    int priority;
    bool once;
    void* listener;
    std::weak_ptr<void> connected;
  };
  [[nodiscard]] Connection add(std::shared_ptr<void> listener, int priority, bool once);

  /// Each call can be swallowed by itself, also when another runs within it or an exception ends it.
  struct Call {
    explicit Call(bool& swallowed) : now(swallowed), before(std::exchange(swallowed, false)) {}
    ~Call() { now = before; }
    Call(const Call&) = delete;
    bool &now, before;
  };

  // In the order of calling. A call goes through them undisturbed: whoever comes meanwhile stands in a copy.
  std::shared_ptr<std::vector<Slot>> _slots;
  bool _swallowed = false;
};

/// Calls its listeners: smaller priorities first, equal ones in the order in which they came. Listeners may connect,
/// disconnect and fire it again meanwhile; one that comes during a call is not part of it.
template <class... Args>
class Signal : public Listeners {
 public:
  using Listener = std::function<void(Args...)>;

  [[nodiscard]] Connection connect(Listener listener, int priority = 0) {
    return add(std::make_shared<Held>(std::make_shared<Listener>(std::move(listener))), priority, false);
  }
  /// For the next call alone.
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
  // Alive for as long as it runs, also when it disconnects itself: what it fires then doesn't reach it again.
  using Held = std::shared_ptr<Listener>;
};

/// Base of whatever hands out callbacks: they end with it, or earlier, when it is silenced.
class Owner {
 public:
  Owner() = default;
  Owner(const Owner&) = delete;
  Owner& operator=(const Owner&) = delete;
  virtual ~Owner();

  void keep(Connection connection);

  /// The callback, made harmless for the time after this object.
  template <class F>
  auto bind(F callback) const {
    return [alive = std::weak_ptr<const int>(_alive), callback = std::move(callback)](
               auto&&... args) mutable -> std::enable_if_t<std::is_invocable_v<F&, decltype(args)...>> {
      if (!alive.expired()) callback(std::forward<decltype(args)>(args)...);
    };
  }

  /// From here on no kept or bound callback runs. A removed node or view is silent at once and freed later.
  void silence();
  bool silenced() const { return !_alive; }

 private:
  std::shared_ptr<const int> _alive = std::make_shared<const int>(0);
  std::vector<Connection> _connections;
};

}  // namespace qel
