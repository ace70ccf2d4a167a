#include "engine/net/SocketServer.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/http.hpp>

#include "common/Log.h"
#include "engine/net/SocketLine.h"

namespace qel {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;
using beast::error_code;

using Line = SocketLine<beast::tcp_stream>;

const Log kServerLog("net");

constexpr std::size_t kLargestBody = 64u << 10;
constexpr std::size_t kLargestRequest = 1u << 20;
constexpr auto kPatience = std::chrono::seconds(15);
constexpr auto kLongestPoll = std::chrono::milliseconds(20);

}  // namespace

struct SocketServer::Sockets {
  Sockets(NetworkPeer& peer, const std::string& address, int port)
      : peer(peer),
        acceptor(*context, tcp::endpoint(asio::ip::make_address(address), static_cast<std::uint16_t>(port))) {
    accept();
  }
  ~Sockets() {
    for (const auto& line : lines)
      if (const auto open = line.lock()) open->fail();
  }
  void accept();

  NetworkPeer& peer;
  std::shared_ptr<asio::io_context> context = std::make_shared<asio::io_context>();
  asio::executor_work_guard<asio::io_context::executor_type> waiting{context->get_executor()};
  tcp::acceptor acceptor;
  std::vector<std::weak_ptr<Line>> lines;
  bool waits = false;
};

/// One connection, until it has become a WebSocket or has no more to ask.
class SocketServer::Guest : public std::enable_shared_from_this<Guest> {
 public:
  Guest(Sockets& sockets, tcp::socket socket)
      : _sockets(sockets), _context(sockets.context), _stream(std::move(socket)) {}

  void read() {
    _parser.emplace();
    _parser->body_limit(kLargestBody);
    _stream.expires_after(kPatience);
    http::async_read(_stream, _buffer, *_parser, [self = shared_from_this()](error_code error, std::size_t) {
      if (error) return;  // gone, too slow, or nothing that we understand
      if (beast::websocket::is_upgrade(self->_parser->get()))
        self->upgrade();
      else
        self->answer();
    });
  }

 private:
  void upgrade() {
    _stream.expires_never();
    const auto line = std::make_shared<Line>(std::move(_stream));
    line->configure(beast::role_type::server, kLargestRequest);
    const auto request = std::make_shared<http::request<http::string_body>>(_parser->release());
    if (request->target() != kGamePath) return;
    line->socket.async_accept(*request, [&sockets = _sockets, line, request](error_code error) {
      if (error) return;
      std::erase_if(sockets.lines, [](const auto& old) { return old.expired(); });
      sockets.lines.push_back(line);
      // Whoever takes the channel listens at once, so nothing that arrives now is missed.
      sockets.peer.accept(std::make_unique<SocketChannel<beast::tcp_stream>>(sockets.context, line));
      line->begin();
    });
  }

  void answer() {
    HttpRequest request;
    request.url = std::string(_parser->get().target());
    request.method = std::string(_parser->get().method_string());
    request.body = _parser->get().body();
    try {
      _sockets.peer.answer(request, [self = shared_from_this()](const HttpAnswer& answer) { self->send(answer); });
    } catch (const std::exception& error) {
      kServerLog.error("An HTTP request failed: {}", error.what());
      send({.status = 500});
    }
  }

  void send(const HttpAnswer& answer) {
    const bool stays = _parser->get().keep_alive();
    _stream.expires_after(kPatience);
    _response = {};
    _response.result(static_cast<unsigned>(answer.status));
    _response.set(http::field::content_type, answer.contentType);
    _response.keep_alive(stays);
    _response.body() = answer.body;
    _response.prepare_payload();
    http::async_write(_stream, _response, [self = shared_from_this(), stays](error_code error, std::size_t) {
      if (!error && stays) self->read();
    });
  }

  Sockets& _sockets;
  std::shared_ptr<asio::io_context> _context;  // an answer may take longer than the server lives
  beast::tcp_stream _stream;
  beast::flat_buffer _buffer;
  std::optional<http::request_parser<http::string_body>> _parser;
  http::response<http::string_body> _response;
};

void SocketServer::Sockets::accept() {
  acceptor.async_accept([this](error_code error, tcp::socket socket) {
    if (error == asio::error::operation_aborted) return;
    if (error) {
      waits = true;  // out of sockets, most likely: trying on at once would never end
      return;
    }
    std::make_shared<Guest>(*this, std::move(socket))->read();
    accept();
  });
}

SocketServer::SocketServer(NetworkPeer& peer, const std::string& address, int port) try
    : _sockets(std::make_unique<Sockets>(peer, address, port)) {
} catch (const std::exception& error) {
  throw std::runtime_error("Can't listen on " + address + ":" + std::to_string(port) + ": " + error.what());
}
SocketServer::~SocketServer() = default;

int SocketServer::port() const { return _sockets->acceptor.local_endpoint().port(); }

void SocketServer::serve(std::chrono::milliseconds time) {
  if (std::exchange(_sockets->waits, false)) _sockets->accept();
  _sockets->context->restart();
  _sockets->context->run_for(time);
}

void SocketServer::poll() {
  if (std::exchange(_sockets->waits, false)) _sockets->accept();
  _sockets->context->restart();
  // One at a time, each in its turn: whoever sends without a pause must not keep the caller from its other work.
  const auto end = std::chrono::steady_clock::now() + kLongestPoll;
  while (std::chrono::steady_clock::now() < end && _sockets->context->poll_one() > 0) {
  }
}

}  // namespace qel
