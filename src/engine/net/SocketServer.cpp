#include "engine/net/SocketServer.h"

#include <sys/resource.h>
#include <sys/socket.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/http.hpp>
#include <cerrno>
#include <charconv>
#include <map>
#include <optional>

#include "common/Log.h"
#include "engine/net/SocketLine.h"

namespace qel {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;
using beast::error_code;

const Log kServerLog("net");

// In bytes. The server allows longer messages after the login.
constexpr std::size_t kLargestFromStrangers = 4u << 10;
// Descriptors that connections leave to the rest of the program.
constexpr rlim_t kOtherFiles = 64;
// How long a client may take to send a request, or to take the next piece of an answer.
constexpr auto kTimeout = std::chrono::seconds(15);
// The most time that one poll() takes.
constexpr auto kLongestPoll = std::chrono::milliseconds(20);

/// The address; an IPv4 address that is written as IPv6 becomes plain IPv4.
asio::ip::address unmapped(const asio::ip::address& address) {
  return address.is_v6() && address.to_v6().is_v4_mapped()
             ? asio::ip::make_address_v4(asio::ip::v4_mapped, address.to_v6())
             : address;
}

/// The address under which a connection is counted in the limits; "" when it has none. Of an IPv6 address only the
/// first half counts, because one household or host has all addresses that begin with it.
std::string countedAddress(const asio::ip::address& address, bool localToo) {
  if (address.is_loopback() && !localToo) return {};
  if (address.is_v4()) return address.to_string();
  auto bytes = address.to_v6().to_bytes();
  std::fill(bytes.begin() + bytes.size() / 2, bytes.end(), 0);
  return asio::ip::address_v6(bytes).to_string();
}

/// The address of the client for which a proxy speaks. The proxy appends it to whatever the client itself has written
/// into the header.
std::optional<asio::ip::address> clientOfProxy(const http::fields& header) {
  std::string_view last;
  const auto [first, end] = header.equal_range("X-Forwarded-For");
  for (auto field = first; field != end; ++field) last = {field->value().data(), field->value().size()};
  last = last.substr(last.find_last_of(", \t") + 1);
  error_code error;
  const auto address = asio::ip::make_address(std::string(last), error);
  return error ? std::nullopt : std::optional(unmapped(address));
}

/// A file of which only the part after the present position is sent.
struct RestOfFile : beast::file {
  std::uint64_t size(error_code& error) const { return beast::file::size(error) - beast::file::pos(error); }
  // Newer versions of Beast take the position off the size once more.
  std::uint64_t pos(error_code&) const { return 0; }
};

/// The byte from which a client wants a file. "bytes=700-" comes from a client whose connection broke there. For any
/// other range it is 0, because the whole file holds every part.
std::uint64_t startOf(std::string_view range) {
  constexpr std::string_view kBytes = "bytes=";
  std::uint64_t start = 0;
  if (!range.starts_with(kBytes)) return 0;
  const char* const end = range.data() + range.size();
  const auto [stop, error] = std::from_chars(range.data() + kBytes.size(), end, start);
  return error == std::errc() && std::string_view(stop, end) == "-" ? start : 0;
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
  std::vector<std::weak_ptr<SocketLine>> lines;
  // Accepting connections has failed, so the next poll() must begin anew.
  bool mustAccept = false;

  /// Counts the descriptors that connections and files have. It may outlive the server.
  struct Places : std::enable_shared_from_this<Places> {
    std::size_t taken = 0, most = mostConnections();
    std::map<std::string, int> byAddress;
    /// Takes a place until the result is let go; null when there is none left. With a `mostForOne` of 0 an address may
    /// have any number.
    std::shared_ptr<void> take(const std::string& from, int mostForOne);
  };
  std::shared_ptr<Places> places = std::make_shared<Places>();
};

std::shared_ptr<void> SocketServer::Sockets::Places::take(const std::string& from, int mostForOne) {
  if (taken >= most) return nullptr;
  if (!from.empty() && mostForOne > 0 && byAddress[from] >= mostForOne) return nullptr;
  ++taken;
  ++byAddress[from];
  return std::shared_ptr<void>(this, [places = shared_from_this(), from](void*) {
    --places->taken;
    if (--places->byAddress[from] == 0) places->byAddress.erase(from);
  });
}

/// One connection that speaks HTTP, until it becomes a WebSocket or ends.
class SocketServer::HttpConnection : public std::enable_shared_from_this<HttpConnection> {
 public:
  HttpConnection(Sockets& sockets, tcp::socket socket, asio::ip::address address)
      : _sockets(sockets),
        _context(sockets.context),
        _places(sockets.places),
        _wire(std::move(socket)),
        _address(std::move(address)) {}

  /// Counts the connection under this address from now on. False when the address may have no more.
  bool countUnder(const asio::ip::address& address) {
    std::string from = countedAddress(address, _sockets.limits.localToo);
    if (_place && from == _from) return true;
    _from = std::move(from);
    _place = _places->take(_from, _sockets.limits.connections);
    if (!_place) kServerLog.warn("No more connections for {}", _from.empty() ? "this machine" : _from);
    return _place != nullptr;
  }

  void read() {
    _parser.emplace();
    _parser->body_limit(kLargestFromStrangers);
    _wire.next_layer().expires_after(kTimeout);
    http::async_read(_wire, _buffer, *_parser, [self = shared_from_this()](error_code error, std::size_t) {
      // The other end is gone, too slow, or sends no HTTP.
      if (error) return;
      // Only a proxy on this machine may name another address. All others could name any address they like.
      if (self->_address.is_loopback() &&
          !self->countUnder(clientOfProxy(self->_parser->get()).value_or(self->_address)))
        return;
      if (beast::websocket::is_upgrade(self->_parser->get()))
        self->upgrade();
      else
        self->answer();
    });
  }

 private:
  void upgrade() {
    _wire.next_layer().expires_never();
    const auto line = std::make_shared<SocketLine>(std::move(_wire));
    line->configure(beast::role_type::server, kLargestFromStrangers);
    line->from = _from;
    line->place = std::move(_place);
    const auto request = std::make_shared<http::request<http::string_body>>(_parser->release());
    if (request->target() != kGamePath) return;
    line->socket.async_accept(*request, [&sockets = _sockets, line, request](error_code error) {
      if (error) return;
      std::erase_if(sockets.lines, [](const auto& old) { return old.expired(); });
      sockets.lines.push_back(line);
      // The server listens to the channel at once, so nothing that arrives now is missed.
      sockets.peer.accept(std::make_unique<SocketChannel>(sockets.context, line));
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

  /// False when the other end has hung up, which can be seen without reading.
  bool isThere() {
    char next;
    const auto got = recv(_wire.next_layer().socket().native_handle(), &next, 1, MSG_PEEK | MSG_DONTWAIT);
    return got > 0 || (got < 0 && (errno == EAGAIN || errno == EWOULDBLOCK));
  }

  /// An answer that is written piece by piece.
  template <class Body>
  struct OutgoingAnswer {
    http::response<Body> response;
    // Made last, because the serializer looks at the body when it is made.
    std::optional<http::response_serializer<Body>> writer;
    // The place of the open file among the descriptors
    std::shared_ptr<void> place;
  };

  void send(const HttpAnswer& answer) {
    if (answer.file.empty()) {
      const auto outgoing = std::make_shared<OutgoingAnswer<http::string_body>>();
      outgoing->response.body() = answer.body;
      return send(answer, outgoing);
    }
    const auto outgoing = std::make_shared<OutgoingAnswer<http::basic_file_body<RestOfFile>>>();
    outgoing->place = _places->take("", 0);
    error_code error;
    RestOfFile file;
    if (outgoing->place) file.open(answer.file.c_str(), beast::file_mode::scan, error);
    if (!outgoing->place || error) return send({.status = 503});
    const auto range = _parser->get()[http::field::range];
    const std::uint64_t size = file.size(error), start = startOf({range.data(), range.size()});
    const bool isPart = start > 0 && start < size;
    if (isPart) {
      file.seek(start, error);
      outgoing->response.set(http::field::content_range, "bytes " + std::to_string(start) + "-" +
                                                             std::to_string(size - 1) + "/" + std::to_string(size));
    }
    outgoing->response.body().reset(std::move(file), error);
    if (error) return send({.status = 503});
    HttpAnswer head = answer;
    if (isPart) head.status = 206;
    send(head, outgoing);
  }
  template <class Body>
  void send(const HttpAnswer& answer, const std::shared_ptr<OutgoingAnswer<Body>>& outgoing) {
    outgoing->response.result(static_cast<unsigned>(answer.status));
    outgoing->response.set(http::field::content_type, answer.contentType);
    outgoing->response.keep_alive(_parser->get().keep_alive());
    outgoing->response.prepare_payload();
    outgoing->writer.emplace(outgoing->response);
    write(outgoing);
  }

  /// Writes an answer piece by piece, so that a long file is never in memory as a whole and may take its time.
  template <class Body>
  void write(const std::shared_ptr<OutgoingAnswer<Body>>& outgoing) {
    _wire.next_layer().expires_after(kTimeout);
    http::async_write_some(_wire, *outgoing->writer,
                           [self = shared_from_this(), outgoing](error_code error, std::size_t) {
                             if (error) return;
                             if (!outgoing->writer->is_done()) return self->write(outgoing);
                             if (outgoing->response.keep_alive()) self->read();
                           });
  }

  Sockets& _sockets;
  // An answer may take longer than the server lives.
  std::shared_ptr<asio::io_context> _context;
  std::shared_ptr<Sockets::Places> _places;
  Wire _wire;
  beast::flat_buffer _buffer;
  std::optional<http::request_parser<http::string_body>> _parser;
  // The address of the other end itself, be it a proxy
  const asio::ip::address _address;
  std::string _from;
  std::shared_ptr<void> _place;
};

void SocketServer::Sockets::accept() {
  acceptor.async_accept([this](error_code error, tcp::socket socket) {
    if (error == asio::error::operation_aborted) return;
    if (error) {
      // Most likely there are no sockets left. The next poll tries again, because trying on at once would never end.
      mustAccept = true;
      return;
    }
    welcome(std::move(socket));
    accept();
  });
}

void SocketServer::Sockets::welcome(tcp::socket socket) {
  error_code gone;
  const auto address = unmapped(socket.remote_endpoint(gone).address());
  if (gone) return;
  const auto connection = std::make_shared<HttpConnection>(*this, std::move(socket), address);
  if (connection->countUnder(address)) connection->read();
}

SocketServer::SocketServer(NetworkPeer& peer, const std::string& address, int port, Limits limits) try
    : _sockets(std::make_unique<Sockets>(peer, address, port, limits)) {
} catch (const std::exception& error) {
  throw std::runtime_error("Can't listen on " + address + ":" + std::to_string(port) + ": " + error.what());
}
SocketServer::~SocketServer() = default;

int SocketServer::port() const { return _sockets->acceptor.local_endpoint().port(); }

void SocketServer::serve(std::chrono::milliseconds time) {
  if (std::exchange(_sockets->mustAccept, false)) _sockets->accept();
  _sockets->context->restart();
  _sockets->context->run_for(time);
  poll();
}

void SocketServer::poll() {
  if (std::exchange(_sockets->mustAccept, false)) _sockets->accept();
  _sockets->context->restart();
  // One event at a time, up to kLongestPoll, so that a client that sends without a pause can't hold up the caller.
  const auto end = std::chrono::steady_clock::now() + kLongestPoll;
  while (std::chrono::steady_clock::now() < end && _sockets->context->poll_one() > 0) {
  }
}

}  // namespace qel
