#pragma once

#include <memory>

#include "engine/net/Network.h"

namespace qel {

/// HTTP, HTTPS and WebSocket over real sockets, all of it inside poll().
class SocketNetwork : public Network {
 public:
  SocketNetwork();
  ~SocketNetwork() override;

  /// A host written as "wss://host" is reached with TLS.
  std::unique_ptr<Channel> connect(std::string_view host, int port) override;
  Connection request(HttpRequest request, Answered answered) override;
  void poll() override;

 private:
  struct Sockets;
  std::unique_ptr<Sockets> _sockets;
};

}  // namespace qel
