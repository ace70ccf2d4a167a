#include "engine/net/SocketNetwork.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/http.hpp>
#include <deque>
#include <optional>

#include "engine/net/SocketLine.h"
#include "engine/net/Url.h"

namespace qel {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using beast::error_code;

constexpr int kMostRedirects = 4;
constexpr std::size_t kLargestMessage = 16u << 20;
// How long one address of a host is tried alone before the next one is tried as well
constexpr auto kHeadStart = std::chrono::milliseconds(300);

/// Called with what went wrong, or with "" when the connection stands.
using Dialled = std::function<void(const std::string& fault)>;

/// Connects to a host: looks up the name, connects and makes the handshake. Each of these has the whole timeout,
/// because a slow line needs it for every one. `done` has to keep the dialler until it is called.
class Dialler {
 public:
  Dialler(const std::shared_ptr<asio::io_context>& context, Wire& wire)
      : _context(context), _resolver(*context), _timer(*context), _wire(wire) {}

  void dial(std::string_view host, int port, double timeout, Dialled done) {
    // An IPv6 address has brackets in a URL, but not for the resolver.
    if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
    _host = host;
    _limit = std::chrono::milliseconds(static_cast<std::int64_t>(timeout * 1000));
    // Nothing can stop a look-up that has begun, and without name servers it takes a minute.
    _timer.expires_after(_limit);
    _timer.async_wait([this, done](error_code stopped) {
      if (stopped) return;
      _resolver.cancel();
      done("no address for " + _host + " in time");
    });
    // The io_context can't end before the look-up does. So the look-up keeps the context, if need be until the process
    // ends, and closing the game isn't held up.
    const auto found = [this, done = std::move(done), kept = _context.lock()](error_code error, Addresses addresses) {
      if (_timer.cancel() == 0) return;
      if (error) return done("no address for " + _host);
      _addresses.assign(addresses.begin(), addresses.end());
      tryNext(done);
    };
    _resolver.async_resolve(_host, std::to_string(port), found);
  }

  /// Stops everything that is on its way, without a callback.
  void stop() {
    _timer.cancel();
    _addresses.clear();
    for (const auto& line : std::exchange(_tries, {})) line->close();
  }

 private:
  using Addresses = asio::ip::tcp::resolver::results_type;

  /// Tries the next address. Some addresses lead nowhere and never say so. So another one is tried before this one has
  /// had all its time, and the first that answers is taken.
  void tryNext(const Dialled& done) {
    if (_addresses.empty()) return;
    const auto line = _tries.emplace_back(std::make_shared<beast::tcp_stream>(_wire.get_executor()));
    line->expires_after(_limit);
    line->async_connect(_addresses.front(), [this, line, done](error_code error) {
      // Another address was faster, or nobody waits any more.
      if (std::erase(_tries, line) == 0) return;
      if (!error) return connected(*line, done);
      if (!_addresses.empty()) return tryNext(done);
      if (_tries.empty()) done(_host + " can't be reached: " + error.message());
    });
    _addresses.pop_front();
    _timer.expires_after(kHeadStart);
    _timer.async_wait([this, done](error_code stopped) {
      if (!stopped) tryNext(done);
    });
  }

  /// Goes on with the connected socket. With TLS, `done` hears of success only when the host has proved its name.
  void connected(beast::tcp_stream& line, const Dialled& done) {
    stop();
    _wire.next_layer().socket() = line.release_socket();
    _wire.next_layer().expires_after(_limit);
    const auto secure = _wire.secure();
    if (!secure) return done("");
    if (!SSL_set_tlsext_host_name(secure->native_handle(), _host.c_str())) return done("no TLS");
    secure->set_verify_callback(asio::ssl::host_name_verification(_host));
    secure->async_handshake(asio::ssl::stream_base::client, [this, done](error_code error) {
      done(error ? "no safe connection to " + _host + ": " + error.message() : "");
    });
  }

  std::weak_ptr<asio::io_context> _context;
  asio::ip::tcp::resolver _resolver;
  asio::steady_timer _timer;
  Wire& _wire;
  std::string _host;
  std::chrono::milliseconds _limit{};
  // Addresses that have not been tried yet
  std::deque<asio::ip::tcp::endpoint> _addresses;
  std::vector<std::shared_ptr<beast::tcp_stream>> _tries;
};

/// `movedTo` is the address that a redirection names.
using Exchanged = std::function<void(HttpAnswer answer, std::string movedTo)>;

/// One HTTP exchange. It ends early when nobody holds its connection any more.
class Exchange : public std::enable_shared_from_this<Exchange> {
 public:
  Exchange(const std::shared_ptr<asio::io_context>& context, Wire wire, HttpRequest request, Exchanged done)
      : _wire(std::move(wire)), _dialler(context, _wire), _request(std::move(request)), _done(std::move(done)) {}

  void start(const Url& url) {
    _message.method_string(_request.method);
    _message.target(url.target);
    _message.set(http::field::host, url.host);
    _message.set(http::field::user_agent, "qel");
    _message.keep_alive(false);
    if (!_request.part.empty()) _message.set(http::field::range, "bytes=" + std::to_string(_request.part.size()) + "-");
    if (!_request.body.empty()) {
      _message.set(http::field::content_type, _request.contentType);
      _message.body() = _request.body;
    }
    _message.prepare_payload();
    _parser.body_limit(_request.maxBytes);
    _dialler.dial(url.host, url.port, _request.timeout, [self = shared_from_this()](const std::string& fault) {
      fault.empty() ? self->ask() : self->failed(fault);
    });
  }

  void cancel() {
    _done = nullptr;
    _dialler.stop();
    error_code ignored;
    _wire.next_layer().socket().close(ignored);
  }

 private:
  void ask() {
    // Nobody waits any more. The request must not go out then, because it may change something on the server.
    if (!_done) return;
    restartTimeout();
    http::async_write(_wire, _message, [self = shared_from_this()](error_code error, std::size_t) {
      if (error) return self->failed("the request was not taken: " + error.message());
      self->read();
    });
  }

  void failed(std::string error, std::string body = {}) {
    HttpAnswer answer;
    answer.error = std::move(error);
    answer.body = std::move(body);
    const auto secure = _wire.secure();
    answer.hasInvalidCertificate = secure && SSL_get_verify_result(secure->native_handle()) != X509_V_OK;
    finish(std::move(answer));
  }

  /// Gives the next step of the exchange the whole timeout.
  void restartTimeout() {
    _wire.next_layer().expires_after(std::chrono::milliseconds(static_cast<std::int64_t>(_request.timeout * 1000)));
  }

  /// The part of the answer that an earlier try has brought, when only the rest arrives now.
  std::string_view before() const {
    const bool isRest = _parser.is_header_done() && _parser.get().result() == http::status::partial_content;
    return isRest ? std::string_view(_request.part) : std::string_view();
  }
  std::string whole() const { return std::string(before()) + _parser.get().body(); }

  void read() {
    if (!_done) return;
    restartTimeout();
    http::async_read_some(_wire, _buffer, _parser, [self = shared_from_this()](error_code error, std::size_t) {
      if (error == http::error::end_of_stream && self->_parser.is_done()) error = {};
      const auto& message = self->_parser.get();
      const std::size_t before = self->before().size(), received = before + message.body().size();
      if (error == http::error::body_limit || received > self->_request.maxBytes)
        return self->failed("the answer is too large");
      if (error) {
        // The text of an error page is no part of the file that was asked for.
        const bool isWanted = http::to_status_class(message.result()) == http::status_class::successful;
        return self->failed("the answer broke off: " + error.message(), isWanted ? self->whole() : "");
      }
      if (self->_done && self->_request.progress && self->_parser.is_header_done()) {
        const auto length = self->_parser.content_length();
        self->_request.progress(received, length ? before + *length : 0);
      }
      if (!self->_parser.is_done()) return self->read();
      HttpAnswer answer;
      answer.status = self->before().empty() ? static_cast<int>(message.result_int()) : 200;
      answer.contentType = std::string(message[http::field::content_type]);
      answer.body = self->whole();
      const bool moved = answer.status / 100 == 3;
      self->finish(std::move(answer), moved ? std::string(message[http::field::location]) : std::string());
    });
  }

  void finish(HttpAnswer answer, std::string movedTo = {}) {
    error_code ignored;
    _wire.next_layer().socket().close(ignored);
    if (const auto done = std::exchange(_done, nullptr)) done(std::move(answer), std::move(movedTo));
  }

  Wire _wire;
  Dialler _dialler;
  HttpRequest _request;
  Exchanged _done;
  http::request<http::string_body> _message;
  http::response_parser<http::string_body> _parser;
  beast::flat_buffer _buffer;
};

/// A WebSocket on its way to be opened.
class Opening : public std::enable_shared_from_this<Opening> {
 public:
  Opening(const std::shared_ptr<asio::io_context>& context, std::shared_ptr<SocketLine> line, std::string host)
      : _line(std::move(line)), _dialler(context, _line->socket.next_layer()), _host(std::move(host)) {}

  void start(int port) {
    _dialler.dial(_host, port, 10, [self = shared_from_this()](const std::string& fault) {
      fault.empty() ? self->ask() : self->_line->fail();
    });
  }

 private:
  void ask() {
    // The WebSocket has its own timeouts.
    beast::get_lowest_layer(_line->socket).expires_never();
    _line->configure(beast::role_type::client, kLargestMessage);
    const auto asked = std::chrono::steady_clock::now();
    _line->socket.async_handshake(_host, kGamePath, [self = shared_from_this(), asked](error_code error) {
      if (error) return self->_line->fail();
      self->_line->allowFor(std::chrono::steady_clock::now() - asked);
      self->_line->begin();
    });
  }

  std::shared_ptr<SocketLine> _line;
  Dialler _dialler;
  std::string _host;
};

}  // namespace

struct SocketNetwork::Sockets {
  struct Call {
    HttpRequest request;
    Answered answered;
    int redirects = 0;
    std::function<void()> cancel;
    ~Call() {
      if (cancel) cancel();
    }
  };

  Sockets() {
    tls.set_default_verify_paths();
    tls.set_verify_mode(asio::ssl::verify_peer);
  }

  void start(const std::shared_ptr<Call>& call);
  Wire wire(bool secure) { return secure ? Wire(context, tls) : Wire(context); }

  asio::ssl::context tls{asio::ssl::context::tls_client};
  std::shared_ptr<asio::io_context> shared = std::make_shared<asio::io_context>();
  asio::io_context& context = *shared;
};

void SocketNetwork::Sockets::start(const std::shared_ptr<Call>& call) {
  const auto url = parseUrl(call->request.url);
  if (!url) {
    asio::post(context, [waiting = std::weak_ptr(call)] {
      HttpAnswer answer;
      answer.error = "this is no address of the web";
      if (const auto call = waiting.lock()) call->answered(answer);
    });
    return;
  }
  const auto done = [this, waiting = std::weak_ptr(call), secure = url->secure](const HttpAnswer& answer,
                                                                                std::string movedTo) {
    const auto call = waiting.lock();
    if (!call) return;
    call->cancel = nullptr;
    const auto next = parseUrl(movedTo);
    const bool follow = next && call->request.method == "GET" && (next->secure || !secure);
    if (!follow || ++call->redirects > kMostRedirects) return call->answered(answer);
    call->request.url = std::move(movedTo);
    start(call);
  };
  const auto exchange = std::make_shared<Exchange>(shared, wire(url->secure), call->request, done);
  call->cancel = [running = std::weak_ptr(exchange)] {
    if (const auto exchange = running.lock()) exchange->cancel();
  };
  exchange->start(*url);
}

SocketNetwork::SocketNetwork() : _sockets(std::make_unique<Sockets>()) {}
SocketNetwork::~SocketNetwork() = default;

std::unique_ptr<Channel> SocketNetwork::connect(std::string_view host, int port) {
  constexpr std::string_view kSecure = "wss://";
  const bool secure = host.starts_with(kSecure);
  if (secure) host.remove_prefix(kSecure.size());
  auto line = std::make_shared<SocketLine>(_sockets->wire(secure));
  std::make_shared<Opening>(_sockets->shared, line, std::string(host))->start(port);
  return std::make_unique<SocketChannel>(_sockets->shared, std::move(line));
}

Connection SocketNetwork::request(HttpRequest request, Answered answered) {
  auto call = std::make_shared<Sockets::Call>();
  call->request = std::move(request);
  call->answered = std::move(answered);
  _sockets->start(call);
  return Connection(std::move(call));
}

void SocketNetwork::poll() {
  // A server that sends without end must not keep the game from its next frame.
  const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(20);
  _sockets->context.restart();
  while (_sockets->context.poll_one() > 0 && std::chrono::steady_clock::now() < end) continue;
}

}  // namespace qel
