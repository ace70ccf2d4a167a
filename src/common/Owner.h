#pragma once

#include <cstddef>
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

/// What every Signal keeps, whatever it tells.
class Listeners {
 public:
  bool hasListeners() const;

 protected:
  [[nodiscard]] Connection add(std::shared_ptr<void> listener);
  void forgetGone();

  /// A call of the signal, which may end by an exception.
  struct Running {
    explicit Running(int& calls) : count(++calls) {}
    ~Running() { --count; }
    Running(const Running&) = delete;
    int& count;
  };

  std::vector<std::weak_ptr<void>> _slots;
  int _running = 0;
};

/// Calls its listeners in the order in which they came. Listeners may connect, disconnect and fire it again meanwhile;
/// one that comes during a call is not part of it.
template <class... Args>
class Signal : public Listeners {
 public:
  using Listener = std::function<void(Args...)>;

  [[nodiscard]] Connection connect(Listener listener) {
    return add(std::make_shared<Held>(std::make_shared<Listener>(std::move(listener))));
  }
  /// For the next call alone.
  [[nodiscard]] Connection connectOnce(Listener listener) {
    const auto slot = std::make_shared<Held>();
    *slot = std::make_shared<Listener>([&held = *slot, listener = std::move(listener)](Args... args) {
      held.reset();
      listener(args...);
    });
    return add(slot);
  }

  void operator()(Args... args) {
    {
      const Running running(_running);
      const std::size_t count = _slots.size();
      for (std::size_t i = 0; i < count; ++i)
        if (const Held listener = at(i)) (*listener)(args...);
    }
    if (_running == 0) forgetGone();
  }

 private:
  // Alive for as long as it runs, also when it disconnects itself: what it fires then doesn't reach it again.
  using Held = std::shared_ptr<Listener>;
  Held at(std::size_t i) const {
    const auto slot = _slots[i].lock();
    return slot ? *static_cast<Held*>(slot.get()) : nullptr;
  }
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
