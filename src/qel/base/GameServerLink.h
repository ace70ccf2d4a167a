#pragma once

#include <functional>
#include <string>

namespace qel {

/// Carries frames to one game server and back: in memory to the embedded server, or over a WebSocket.
///
/// It decides nothing. What a request means, how long to wait, when to connect again and what the player is told is
/// GameServerAgent's to say. Nothing is delivered inside open() or send(): all of it comes in poll(), once a frame.
class GameServerLink {
 public:
  struct Events {
    std::function<void()> opened;
    /// The body that answers send(id, ...).
    std::function<void(int id, const std::string& body)> answered;
    std::function<void(int op, const std::string& body)> pushed;
    /// Could not be opened, or broke. Not called after close().
    std::function<void(const std::string& reason)> lost;
  };

  virtual ~GameServerLink() = default;
  void listen(Events events) { _events = std::move(events); }

  /// `address` as the login gave it ("ws://host:port", "memory:"), `token` what the login proves the player with.
  virtual void open(const std::string& address, const std::string& token) = 0;
  virtual void close() = 0;
  /// `payload` is the request frame: version 1, role id, game version, parameters as JSON. The opcode and the id, which
  /// comes back with the answer, travel beside it.
  virtual void send(int id, int opcode, const std::string& payload) = 0;
  virtual void poll() = 0;

 protected:
  Events _events;
};

}  // namespace qel
