#include "engine/net/SocketServer.h"

#include <sys/resource.h>
#include <sys/socket.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/http.hpp>
#include <cerrno>
#include <map>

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

// Whoever has logged in may say more.
constexpr std::size_t kLargestFromStrangers = 4u << 10;
// Descriptors that connections leave to the rest of the program.
constexpr rlim_t kOtherFiles = 64;
constexpr auto kPatience = std::chrono::seconds(15);
constexpr auto kLongestPoll = std::chrono::milliseconds(20);

/// Who shares the limits of a connection; "" for who has none. One household or one host has a whole net of the newer
/// addresses: the first half tells it from others.
std::string shareOf(asio::ip::address address, bool localToo) {
  if (address.is_v6() && address.to_v6().is_v4_mapped())
    address = asio::ip::make_address_v4(asio::ip::v4_mapped, address.to_v6());
  if (address.is_loopback() && !localToo) return {};
  if (address.is_v4()) return address.to_string();
  auto bytes = address.to_v6().to_bytes();
  std::fill(bytes.begin() + bytes.size() / 2, bytes.end(), 0);
  return asio::ip::address_v6(bytes).to_string();
}

std::size_t mostConnections() {
  rlimit files{};
  if (getrlimit(RLIMIT_NOFILE, &files) != 0 || files.rlim_cur == RLIM_INFINITY) return ~std::size_t{0};
  return files.rlim_cur > 2 * kOtherFiles ? files.rlim_cur - kOtherFiles : kOtherFiles;
}

}  // namespace

struct SocketServer::Sockets {
  Sockets(NetworkPeer& peer, const std::string& address, int port, Limits limits)
      : peer(peer),
        limits(limits),
        acceptor(*context, tcp::endpoint(asio::ip::make_address(address), static_cast<std::uint16_t>(port))) {
    accept();
  }
  ~Sockets() {
    for (const auto& line : lines)
      if (const auto open = line.lock()) open->fail();
  }
  void accept();
  void welcome(tcp::socket socket);

  NetworkPeer& peer;
  Limits limits;
  std::shared_ptr<asio::io_context> context = std::make_shared<asio::io_context>();
  asio::executor_work_guard<asio::io_context::executor_type> waiting{context->get_executor()};
  tcp::acceptor acceptor;
  std::vector<std::weak_ptr<Line>> lines;
  bool waits = false;

  /// How many connections there are. They may outlive the server.
  struct Places {
    std::size_t taken = 0, most = mostConnections();
    std::map<std::string, int> byAddress;
  };
  std::shared_ptr<Places> places = std::make_shared<Places>();
  /// Until it is let go; null when there is none left.
  std::shared_ptr<void> takePlace(const std::string& from);
};

std::shared_ptr<void> SocketServer::Sockets::takePlace(const std::string& from) {
  if (places->taken >= places->most) return nullptr;
  if (!from.empty() && limits.connections > 0 && places->byAddress[from] >= limits.connections) return nullptr;
  ++places->taken;
  ++places->byAddress[from];
  return std::shared_ptr<void>(places.get(), [places = places, from](void*) {
    --places->taken;
    if (--places->byAddress[from] == 0) places->byAddress.erase(from);
  });
}

/// One connection, until it has become a WebSocket or has no more to ask.
class SocketServer::Guest : public std::enable_shared_from_this<Guest> {
 public:
  Guest(Sockets& sockets, tcp::socket socket, std::string from, std::shared_ptr<void> place)
      : _sockets(sockets),
        _context(sockets.context),
        _stream(std::move(socket)),
        _from(std::move(from)),
        _place(std::move(place)) {}

  void read() {
    _parser.emplace();
    _parser->body_limit(kLargestFromStrangers);
    _stream.expires_after(kPatience);
    http::async_read(_stream, _buffer, *_parser, [self = shared_from_this()](error_code error, std::size_t) {
      // Gone, too slow, or nothing that we understand.
      if (error) return;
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
    line->configure(beast::role_type::server, kLargestFromStrangers);
    line->from = _from;
    line->place = std::move(_place);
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
    request.from = _from;
    request.waits = [waiting = weak_from_this()] {
      const auto self = waiting.lock();
      return self && self->isThere();
    };
    try {
      _sockets.peer.answer(request, [self = shared_from_this()](const HttpAnswer& answer) { self->send(answer); });
    } catch (const std::exception& error) {
      kServerLog.error("An HTTP request failed: {}", error.what());
      send({.status = 500});
    }
  }

  /// Whoever has hung up has nothing more to say, which can be seen without reading.
  bool isThere() {
    char next;
    const auto got = recv(_stream.socket().native_handle(), &next, 1, MSG_PEEK | MSG_DONTWAIT);
    return got > 0 || (got < 0 && (errno == EAGAIN || errno == EWOULDBLOCK));
  }

  void send(const HttpAnswer& answer) {
    _response = {};
    _response.result(static_cast<unsigned>(answer.status));
    _response.set(http::field::content_type, answer.contentType);
    _response.keep_alive(_parser->get().keep_alive());
    _response.body() = answer.body;
    _response.prepare_payload();
    _writer.emplace(_response);
    write();
  }

  /// Piece by piece: a long file may take its time as long as it goes on.
  void write() {
    _stream.expires_after(kPatience);
    http::async_write_some(_stream, *_writer, [self = shared_from_this()](error_code error, std::size_t) {
      if (error) return;
      if (!self->_writer->is_done()) return self->write();
      if (self->_response.keep_alive()) self->read();
    });
  }

  Sockets& _sockets;
  // An answer may take longer than the server lives.
  std::shared_ptr<asio::io_context> _context;
  beast::tcp_stream _stream;
  beast::flat_buffer _buffer;
  std::optional<http::request_parser<http::string_body>> _parser;
  http::response<http::string_body> _response;
  std::optional<http::response_serializer<http::string_body>> _writer;
  std::string _from;
  std::shared_ptr<void> _place;
};

void SocketServer::Sockets::accept() {
  acceptor.async_accept([this](error_code error, tcp::socket socket) {
    if (error == asio::error::operation_aborted) return;
    if (error) {
      // Out of sockets, most likely: trying on at once would never end.
      waits = true;
      return;
    }
    welcome(std::move(socket));
    accept();
  });
}

void SocketServer::Sockets::welcome(tcp::socket socket) {
  error_code gone;
  const auto address = socket.remote_endpoint(gone).address();
  if (gone) return;
  const std::string from = shareOf(address, limits.localToo);
  if (auto place = takePlace(from)) std::make_shared<Guest>(*this, std::move(socket), from, std::move(place))->read();
}

SocketServer::SocketServer(NetworkPeer& peer, const std::string& address, int port, Limits limits) try
    : _sockets(std::make_unique<Sockets>(peer, address, port, limits)) {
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
