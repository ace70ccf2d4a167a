#include "engine/net/SocketNetwork.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <charconv>
#include <optional>

#include "engine/net/SocketLine.h"

namespace qel {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using beast::error_code;
using Plain = beast::tcp_stream;
using Secure = beast::ssl_stream<beast::tcp_stream>;

constexpr int kMostRedirects = 4;
constexpr std::size_t kLargestMessage = 16u << 20;

struct Url {
  bool secure = false;
  std::string host;
  std::string port;
  std::string target;
};

/// Nothing for what is no address of the web. Blanks and control characters would change the request around them.
std::optional<Url> parseUrl(std::string_view text) {
  for (const char c : text)
    if (static_cast<unsigned char>(c) <= ' ' || c == 127) return {};
  Url url;
  if (text.starts_with("https://"))
    url.secure = true;
  else if (!text.starts_with("http://"))
    return {};
  text.remove_prefix(url.secure ? 8 : 7);
  const std::size_t slash = std::min(text.find_first_of("/?#"), text.size());
  url.target = text.substr(slash, text.find('#') - slash);
  if (!url.target.starts_with('/')) url.target.insert(0, "/");
  const std::string_view place = text.substr(0, slash);
  const std::size_t colon = place.rfind(':');
  url.host = place.substr(0, colon);
  url.port = colon == std::string_view::npos ? (url.secure ? "443" : "80") : std::string(place.substr(colon + 1));
  if (url.host.empty() || url.host.find('@') != std::string::npos) return {};
  return url;
}

/// Goes through name, connection and handshake, then calls `ready`; `failed` gets the step at which it ended.
template <class Stream>
class Dialler {
 public:
  Dialler(asio::io_context& context, Stream& stream) : _resolver(context), _stream(stream) {}

  template <class Self>
  void dial(const std::shared_ptr<Self>& self, const std::string& host, const std::string& port, double timeout) {
    const auto limit = std::chrono::milliseconds(static_cast<std::int64_t>(timeout * 1000));
    _resolver.async_resolve(host, port, [this, self, host, limit](error_code error, auto results) {
      if (error) return self->failed("no address for " + host);
      beast::get_lowest_layer(_stream).expires_after(limit);
      beast::get_lowest_layer(_stream).async_connect(results, [this, self, host](error_code error, auto) {
        if (error) return self->failed(host + " can't be reached: " + error.message());
        connected(self, host);
      });
    });
  }

 private:
  /// Over a safe line only once the host has proved its name.
  template <class Self>
  void connected(const std::shared_ptr<Self>& self, const std::string& host) {
    if constexpr (std::is_same_v<Stream, Secure>) {
      if (!SSL_set_tlsext_host_name(_stream.native_handle(), host.c_str())) return self->failed("no TLS");
      _stream.set_verify_callback(asio::ssl::host_name_verification(host));
      _stream.async_handshake(asio::ssl::stream_base::client, [self, host](error_code error) {
        if (error) return self->failed("no safe connection to " + host + ": " + error.message());
        self->ready();
      });
    } else {
      self->ready();
    }
  }

  asio::ip::tcp::resolver _resolver;
  Stream& _stream;
};

/// `movedTo` is the address that a redirection names.
using Exchanged = std::function<void(HttpAnswer answer, std::string movedTo)>;

/// One HTTP exchange. It ends early when nobody holds its connection any more.
template <class Stream>
class Exchange : public std::enable_shared_from_this<Exchange<Stream>> {
 public:
  template <class... Args>
  Exchange(asio::io_context& context, HttpRequest request, Exchanged done, Args&&... args)
      : _stream(std::forward<Args>(args)...),
        _dialler(context, _stream),
        _request(std::move(request)),
        _done(std::move(done)) {}

  void start(const Url& url) {
    _message.method_string(_request.method);
    _message.target(url.target);
    _message.set(http::field::host, url.host);
    _message.set(http::field::user_agent, "qel");
    _message.keep_alive(false);
    if (!_request.body.empty()) {
      _message.set(http::field::content_type, _request.contentType);
      _message.body() = _request.body;
    }
    _message.prepare_payload();
    _parser.body_limit(_request.maxBytes);
    _dialler.dial(this->shared_from_this(), url.host, url.port, _request.timeout);
  }

  void cancel() {
    _done = nullptr;
    error_code ignored;
    beast::get_lowest_layer(_stream).socket().close(ignored);
  }

  void ready() {
    await();
    http::async_write(_stream, _message, [self = this->shared_from_this()](error_code error, std::size_t) {
      if (error) return self->failed("the request was not taken: " + error.message());
      self->read();
    });
  }

  void failed(std::string error) {
    HttpAnswer answer;
    answer.error = std::move(error);
    finish(std::move(answer));
  }

 private:
  void await() {
    beast::get_lowest_layer(_stream).expires_after(
        std::chrono::milliseconds(static_cast<std::int64_t>(_request.timeout * 1000)));
  }

  void read() {
    if (!_done) return;
    await();
    http::async_read_some(_stream, _buffer, _parser, [self = this->shared_from_this()](error_code error, std::size_t) {
      if (error == http::error::end_of_stream && self->_parser.is_done()) error = {};
      if (error == http::error::body_limit) return self->failed("the answer is too large");
      if (error) return self->failed("the answer broke off: " + error.message());
      const auto& message = self->_parser.get();
      if (self->_done && self->_request.progress && self->_parser.is_header_done())
        self->_request.progress(message.body().size(), self->_parser.content_length().value_or(0));
      if (!self->_parser.is_done()) return self->read();
      HttpAnswer answer;
      answer.status = static_cast<int>(message.result_int());
      answer.contentType = std::string(message[http::field::content_type]);
      answer.body = message.body();
      const bool moved = answer.status / 100 == 3;
      self->finish(std::move(answer), moved ? std::string(message[http::field::location]) : std::string());
    });
  }

  void finish(HttpAnswer answer, std::string movedTo = {}) {
    error_code ignored;
    beast::get_lowest_layer(_stream).socket().close(ignored);
    if (const auto done = std::exchange(_done, nullptr)) done(std::move(answer), std::move(movedTo));
  }

  Stream _stream;
  Dialler<Stream> _dialler;
  HttpRequest _request;
  Exchanged _done;
  http::request<http::string_body> _message;
  http::response_parser<http::string_body> _parser;
  beast::flat_buffer _buffer;
};

/// A WebSocket on its way to be opened.
template <class Stream>
class Opening : public std::enable_shared_from_this<Opening<Stream>> {
 public:
  Opening(asio::io_context& context, std::shared_ptr<SocketLine<Stream>> line, std::string host)
      : _line(std::move(line)), _dialler(context, _line->socket.next_layer()), _host(std::move(host)) {}

  void start(const std::string& port) { _dialler.dial(this->shared_from_this(), _host, port, 10); }
  void ready() {
    // The WebSocket has its own timeouts.
    beast::get_lowest_layer(_line->socket).expires_never();
    _line->configure(beast::role_type::client, kLargestMessage);
    _line->socket.async_handshake(_host, kGamePath, [self = this->shared_from_this()](error_code error) {
      if (error) return self->_line->fail();
      self->_line->begin();
    });
  }
  void failed(const std::string&) { _line->fail(); }

 private:
  std::shared_ptr<SocketLine<Stream>> _line;
  Dialler<Stream> _dialler;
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
  template <class Stream, class... Args>
  void exchange(const std::shared_ptr<Call>& call, const Url& url, Args&&... args);
  template <class Stream, class... Args>
  std::unique_ptr<Channel> open(const std::string& host, int port, Args&&... args);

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
  } else if (url->secure) {
    exchange<Secure>(call, *url, context, tls);
  } else {
    exchange<Plain>(call, *url, context);
  }
}

template <class Stream, class... Args>
void SocketNetwork::Sockets::exchange(const std::shared_ptr<Call>& call, const Url& url, Args&&... args) {
  const auto done = [this, waiting = std::weak_ptr(call), secure = url.secure](const HttpAnswer& answer,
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
  const auto exchange = std::make_shared<Exchange<Stream>>(context, call->request, done, std::forward<Args>(args)...);
  call->cancel = [running = std::weak_ptr(exchange)] {
    if (const auto exchange = running.lock()) exchange->cancel();
  };
  exchange->start(url);
}

template <class Stream, class... Args>
std::unique_ptr<Channel> SocketNetwork::Sockets::open(const std::string& host, int port, Args&&... args) {
  auto line = std::make_shared<SocketLine<Stream>>(std::forward<Args>(args)...);
  std::make_shared<Opening<Stream>>(context, line, host)->start(std::to_string(port));
  return std::make_unique<SocketChannel<Stream>>(shared, std::move(line));
}

SocketNetwork::SocketNetwork() : _sockets(std::make_unique<Sockets>()) {}
SocketNetwork::~SocketNetwork() = default;

std::unique_ptr<Channel> SocketNetwork::connect(std::string_view host, int port) {
  constexpr std::string_view kSecure = "wss://";
  if (host.starts_with(kSecure))
    return _sockets->open<Secure>(std::string(host.substr(kSecure.size())), port, _sockets->context, _sockets->tls);
  return _sockets->open<Plain>(std::string(host), port, _sockets->context);
}

Connection SocketNetwork::request(HttpRequest request, Answered answered) {
  auto call = std::make_shared<Sockets::Call>();
  call->request = std::move(request);
  call->answered = std::move(answered);
  _sockets->start(call);
  return Connection(std::move(call));
}

void SocketNetwork::poll() {
  _sockets->context.restart();
  _sockets->context.poll();
}

}  // namespace qel
