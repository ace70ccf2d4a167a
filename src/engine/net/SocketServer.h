#pragma once

#include <memory>
#include <string>

#include "engine/net/Network.h"

namespace qel {

/// Brings HTTP requests and WebSocket connections from one port to a peer, all of it inside poll().
class SocketServer {
 public:
  /// Port 0 takes a free one. Throws when the port can't be had.
  SocketServer(NetworkPeer& peer, const std::string& address, int port);
  ~SocketServer();

  int port() const;
  void poll();

 private:
  struct Sockets;
  class Guest;
  std::unique_ptr<Sockets> _sockets;
};

}  // namespace qel
