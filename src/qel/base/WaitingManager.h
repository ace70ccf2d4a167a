#pragma once

#include <vector>

#include "qel/base/Actor.h"

namespace qel {

class Node;
class WaitingHandler;

/// The smaller number wins when two connections make the player wait.
enum class WaitingHandlerPriority { kRTPVPServer = 100, kGameServer = 200 };

/// The waiting indicator: it holds touches back at once and shows itself when the wait gets long. Of all connections
/// only the first in order may show it; during a real-time battle that is the battle's own.
class WaitingManager : public Actor {
 public:
  explicit WaitingManager(Client& client) : Actor(client) {}

  /// Registering again changes the priority.
  void registerHandler(WaitingHandler& handler, WaitingHandlerPriority priority);
  void unregister(WaitingHandler& handler);
  bool isRegistered(const WaitingHandler& handler) const;
  bool isActive(const WaitingHandler& handler) const;
  bool showing() const { return _node != nullptr; }

 private:
  friend class WaitingHandler;
  void update();

  struct Entry {
    WaitingHandler* handler;
    WaitingHandlerPriority priority;
  };
  std::vector<Entry> _entries;
  Node* _node = nullptr;
};

/// One connection's wish to make the player wait. Wishes are counted.
class WaitingHandler : public Owner {
 public:
  explicit WaitingHandler(Client& client) : _client(client) {}
  ~WaitingHandler() override;
  void begin();
  void end();
  bool waiting() const { return _count > 0; }

 private:
  Client& _client;
  int _count = 0;
};

}  // namespace qel
