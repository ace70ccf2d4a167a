#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"

namespace qel {

/// Carries whole messages both ways, in order. Destroying a channel closes it.
class Channel {
 public:
  virtual ~Channel() = default;

  virtual bool open() const = 0;
  /// How many bytes of an incomplete message have arrived.
  virtual std::size_t arriving() const { return 0; }
  /// Without an open channel the message is dropped silently. Code that needs an answer learns of the loss by lost().
  virtual void send(std::string_view message) = 0;

  virtual Signal<>& opened() = 0;
  virtual Signal<std::string_view>& received() = 0;
  /// Signals once that the other end has gone, can't be reached, or no longer answers. Never when this end has closed
  /// the channel.
  virtual Signal<>& lost() = 0;

  /// The address under which a server counts this connection in its limits; "" when it counts under none.
  virtual std::string from() const { return {}; }
  /// Sets how long a received message may be. A longer one ends the connection.
  virtual void setLargestMessage(std::size_t) {}
};

struct HttpRequest {
  std::string url;
  std::string method = "GET";
  std::string body;
  std::string contentType = "application/json";
  // Seconds without any data after which the request fails
  double timeout = 15;
  std::size_t maxBytes = 16u << 20;
  // The beginning of the answer, from a try that broke off. A server that can do so sends only the rest.
  std::string part;
  // `total` is 0 while it is unknown.
  std::function<void(std::size_t received, std::size_t total)> progress;

  // --- for the server that answers
  // See Channel::from
  std::string from;
  // True while somebody is still there to hear the answer.
  std::function<bool()> waits = [] { return true; };
};

struct HttpAnswer {
  // 0: there was no answer, and `error` says why.
  int status = 0;
  // The answer from its beginning, even when only its rest was sent. With a status of 0 it is the part that had come
  // when the connection broke.
  std::string body;
  std::string error;
  // There was no answer because the other end couldn't prove its name.
  bool hasInvalidCertificate = false;
  std::string contentType = "application/json";
  // For a server that answers: the path of a file, which goes out in place of the body, piece by piece.
  std::string file;
  bool ok() const { return status == 200; }
};

/// All that the client reaches outside itself. Callbacks come out of poll(), which runs once a frame, and never out of
/// the call that started them.
class Network {
 public:
  using Answered = std::function<void(const HttpAnswer&)>;

  virtual ~Network() = default;
  virtual std::unique_ptr<Channel> connect(std::string_view host, int port) = 0;
  /// Dropping the connection cancels the request.
  [[nodiscard]] virtual Connection request(HttpRequest request, Answered answered) = 0;
  virtual void poll() = 0;
};

/// The other end: what a server offers, whether it is reached through sockets or in the same process.
class NetworkPeer {
 public:
  virtual ~NetworkPeer() = default;
  /// `answered` runs once, at once or in a later poll of the server.
  virtual void answer(const HttpRequest& request, std::function<void(const HttpAnswer&)> answered) = 0;
  virtual void accept(std::unique_ptr<Channel> channel) = 0;
};

}  // namespace qel
