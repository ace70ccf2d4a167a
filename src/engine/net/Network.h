#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"

namespace qel {

/// Carries whole messages both ways, in order. It lives as long as its holder wants it: destroying it closes it.
class Channel {
 public:
  virtual ~Channel() = default;

  virtual bool open() const = 0;
  /// So many bytes of a message are here, and the rest is on its way.
  virtual std::size_t arriving() const { return 0; }
  /// Dropped silently when the channel is not open: whoever needs an answer learns of the loss by lost().
  virtual void send(std::string_view message) = 0;

  virtual Signal<>& opened() = 0;
  virtual Signal<std::string_view>& received() = 0;
  /// Once, when the other end went away, could not be reached at all, or lets nothing be heard. Never for a close of
  /// our own.
  virtual Signal<>& lost() = 0;

  /// Whom the other end shares a server's limits with: its address, or "" for who has none.
  virtual std::string from() const { return {}; }
  /// A longer message ends the line.
  virtual void setLargestMessage(std::size_t) {}
};

struct HttpRequest {
  std::string url;
  std::string method = "GET";
  std::string body;
  std::string contentType = "application/json";
  // Seconds without anything arriving.
  double timeout = 15;
  std::size_t maxBytes = 16u << 20;
  // How the answer begins, from a try that broke off. A server that can do so sends only the rest.
  std::string part;
  // total is 0 while nobody knows it.
  std::function<void(std::size_t received, std::size_t total)> progress;

  // For the server that answers.
  // See Channel::from
  std::string from;
  // Somebody is still there to hear the answer.
  std::function<bool()> waits = [] { return true; };
};

struct HttpAnswer {
  // 0: there was no answer, and `error` says why.
  int status = 0;
  // Always from its beginning. Without a status it is what had come when the line broke.
  std::string body;
  std::string error;
  // That was because the other end has no valid certificate.
  bool isUnproven = false;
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
