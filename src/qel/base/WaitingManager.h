#pragma once

#include <functional>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

class WaitingHandler;

/// The smaller number wins when two connections make the player wait.
enum class WaitingHandlerPriority { kRTPVPServer = 100, kGameServer = 200 };

/// The waiting indicator: it holds touches back at once and shows itself when the wait gets long. Of all connections
/// only the one with the smallest priority may show it; during a real-time battle that is the battle's own.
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
  // Hides the indicator; empty while it is hidden.
  std::function<void()> _hide;
};

}  // namespace qel
