#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

namespace qel {

/// Seconds that tests wait for something that comes over sockets. It usually takes milliseconds, but a busy machine may
/// need most of this time.
inline constexpr double kMostWaitSeconds = 120;

/// Listens on a free port of this machine.
struct ListeningSocket {
  ListeningSocket() {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(socket, reinterpret_cast<sockaddr*>(&address), size);
    listen(socket, 8);
    getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
  }
  ~ListeningSocket() { close(socket); }
  ListeningSocket(const ListeningSocket&) = delete;
  ListeningSocket& operator=(const ListeningSocket&) = delete;

  const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
  int port = 0;
};

}  // namespace qel
