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
    // That one address may have at a time; 0 for any number.
    int connections = 64;
    // Else this machine itself has no limits. For whom a proxy on it speaks, X-Forwarded-For says, and those have
    // theirs.
    bool localToo = false;
  };

  /// Port 0 takes a free one. Throws when the port can't be had.
  SocketServer(NetworkPeer& peer, const std::string& address, int port) : SocketServer(peer, address, port, Limits()) {}
  SocketServer(NetworkPeer& peer, const std::string& address, int port, Limits limits);
  ~SocketServer();

  int port() const;
  /// What has arrived.
  void poll();
  /// What arrives within this time, each as soon as it is there; then what still waits, as poll() does: the caller's
  /// other work comes behind all answers.
  void serve(std::chrono::milliseconds time);

 private:
  struct Sockets;
  class Guest;
  std::unique_ptr<Sockets> _sockets;
};

}  // namespace qel
