// What strangers send to a server's port, and what a strange server answers to a client.
#include <poll.h>

#include <cerrno>

#include "engine/net/SocketNetwork.h"
#include "engine/net/SocketServer.h"
#include "fuzz/guided/Guided.h"
#include "server/ListeningSocket.h"

namespace qel {
namespace {

/// Repeats what it hears.
struct Echo : NetworkPeer {
  // Answers before it returns, with the input's own address and body, so that what the server has
  // read also passes through its writing.
  void answer(const HttpRequest& request, std::function<void(const HttpAnswer&)> answered) override {
    answered({.status = 200, .body = request.url + request.body});
  }
  void accept(std::unique_ptr<Channel> channel) override {
    line = std::move(channel);
    // The handler uses whichever line is held at that moment, so askServer has to drop the
    // connection and the line together after each input.
    hears = line->received().connect([this](std::string_view message) { line->send(message); });
  }
  std::unique_ptr<Channel> line;
  Connection hears;
};

/// Sends the input, and says that nothing follows.
void say(int socket, std::string_view input) {
  // The other end may have closed already. Without MSG_NOSIGNAL, sending would then raise SIGPIPE
  // and end the program.
  send(socket, input.data(), input.size(), MSG_NOSIGNAL);
  // The receiver sees the end of the stream, so a message that is cut short doesn't leave it
  // waiting for the rest.
  shutdown(socket, SHUT_WR);
}

/// Whether the other end may still say something.
bool isThere(int socket) {
  char heard[4096];
  // Must not block: the server is polled by this same thread and could never answer in the
  // meantime.
  const auto size = recv(socket, heard, sizeof heard, MSG_DONTWAIT);
  // Zero means that the other end has closed, and EAGAIN that nothing has come yet. Other errors,
  // such as a reset, end the talk as well.
  return size > 0 || (size < 0 && errno == EAGAIN);
}

void askServer(std::string_view input) {
  static Echo peer;
  // Port 0 lets the system choose a free one, which server.port() then tells.
  static SocketServer server(peer, "127.0.0.1", 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<std::uint16_t>(server.port()));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
  const bool connected = connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
  // The fuzzer's clock interrupts.
  require(connected || errno == EINTR, "the server listens");
  if (connected) {
    say(socket, input);
    while (isThere(socket)) server.poll();
  }
  close(socket);
  // Clears the peer for the next input, the connection first and then the channel whose signal it
  // listens to.
  peer.hears = {};
  peer.line = nullptr;
}

void answerClient(std::string_view input) {
  static const ListeningSocket listening;
  static SocketNetwork network;
  // The callback writes to this by reference. The last loop doesn't end before it is set, so the
  // answer comes while the variable still exists.
  bool answered = false;
  // Not a GET: that one would follow the answer to any address.
  const Connection asking =
      network.request({.url = "http://127.0.0.1:" + std::to_string(listening.port), .method = "POST", .maxBytes = 1000},
                      [&](const HttpAnswer& answer) {
                        answered = true;
                        require(answer.body.size() <= 1000, "no answer is larger than allowed");
                      });
  // Client and listener share one thread, so this looks for a caller with a timeout of 0 and lets
  // the network work in between.
  pollfd caller{listening.socket, POLLIN, 0};
  while (poll(&caller, 1, 0) <= 0) network.poll();
  const int socket = accept(listening.socket, nullptr, nullptr);
  say(socket, input);
  while (!answered) network.poll();
  close(socket);
}

}  // namespace

std::vector<std::string> seeds() {
  // The first two are for askServer and the others for answerClient, though each input goes to
  // both. The first holds two requests on one connection: Content-Length 2 covers just the braces,
  // and GET begins right after them.
  return {"POST /login HTTP/1.1\r\nHost: x\r\nContent-Length: 2\r\n\r\n{}GET /a HTTP/1.1\r\nRange: bytes=7-\r\n\r\n",
          "GET /game HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: upgrade\r\nX-Forwarded-For: 10.0.0.1\r\n"
          "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nSec-WebSocket-Version: 13\r\n\r\n"
          "\x82\x83----abc\x88\x80----",
          "HTTP/1.1 200 OK\r\nContent-Length: 2\r\nContent-Type: text/plain\r\n\r\n{}",
          "HTTP/1.1 206 Partial Content\r\nTransfer-Encoding: chunked\r\n\r\n3\r\nabc\r\n0\r\n\r\n"};
}

void tryOut(std::string_view input) {
  askServer(input);
  answerClient(input);
}

}  // namespace qel
