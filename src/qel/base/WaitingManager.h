#pragma once

#include <functional>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

class WaitingHandler;

/// The smaller number wins when two connections make the player wait.
enum class WaitingHandlerPriority { kRTPVPServer = 100, kGameServer = 200 };

/// The waiting indicator: it holds touches back at once and shows itself when the wait gets long. Of all connections
/// only the first in order may show it; during a real-time battle that is the battle's own.
class WaitingManager : public Actor {
 public:
  using Actor::Actor;
  ~WaitingManager() override;

  /// Registering again changes the priority.
  void registerHandler(WaitingHandler& handler, WaitingHandlerPriority priority);
  void unregister(WaitingHandler& handler);
  bool isRegistered(const WaitingHandler& handler) const;
  bool isActive(const WaitingHandler& handler) const;
  bool showing() const { return _hide != nullptr; }

 private:
  friend class WaitingHandler;
  void update();

  struct Entry {
    WaitingHandler* handler;
    WaitingHandlerPriority priority;
  };
  std::vector<Entry> _entries;
  std::function<void()> _hide;  // while it shows
};

/// One connection's wish to make the player wait; it holds as long as anybody waits.
class WaitingHandler : public Owner {
 public:
  WaitingHandler() = default;
  ~WaitingHandler() override;
  /// The player waits for as long as the answer is kept, so no wait outlives whoever began it.
  [[nodiscard]] Connection wait();
  bool waiting() const { return _count > 0; }

 private:
  friend class WaitingManager;
  void change(int by);
  WaitingManager* _manager = nullptr;  // while it is registered
  int _count = 0;
};

}  // namespace qel
