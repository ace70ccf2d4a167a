#pragma once

#include <chrono>
#include <memory>
#include <string>

#include "engine/net/Network.h"

namespace qel {

/// Brings HTTP requests and WebSocket connections from one port to a peer, all of it inside poll().
class SocketServer {
 public:
  struct Limits {
    // The most connections that one address may have at a time; 0 for any number
    int connections = 64;
    // Also limits this machine itself. Clients of a proxy on this machine are always limited, by the address in
    // X-Forwarded-For.
    bool localToo = false;
  };

  /// Port 0 takes a free one. Throws when the port can't be had.
  SocketServer(NetworkPeer& peer, const std::string& address, int port) : SocketServer(peer, address, port, Limits()) {}
  SocketServer(NetworkPeer& peer, const std::string& address, int port, Limits limits);
  ~SocketServer();

  int port() const;
  /// Handles what has arrived.
  void poll();
  /// Handles what arrives within this time, each message as soon as it is there, and then what still waits, as poll()
  /// does. So the caller's other work comes after all answers.
  void serve(std::chrono::milliseconds time);

 private:
  struct Sockets;
  class HttpConnection;
  std::unique_ptr<Sockets> _sockets;
};

}  // namespace qel
