#pragma once

// Heavy: only SocketLine.h and the .cpp files of SocketNetwork and SocketServer include this.
#include <boost/asio/ssl/context.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/ssl/ssl_stream.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <boost/container/static_vector.hpp>
#include <functional>
#include <memory>
#include <utility>
#include <variant>

namespace qel {

/// A connection, plain or with TLS. HTTP and WebSockets are compiled for this one stream, and the streams below it for
/// one kind of buffers and handlers. As templates of each other they took a minute and a half to compile.
class Wire {
 public:
  using Plain = boost::beast::tcp_stream;
  using Secure = boost::beast::ssl_stream<Plain>;
  using executor_type = Plain::executor_type;
  using Error = boost::beast::error_code;

  explicit Wire(boost::asio::ip::tcp::socket socket) : _stream(std::in_place_type<Plain>, std::move(socket)) {}
  explicit Wire(boost::asio::io_context& context) : _stream(std::in_place_type<Plain>, context) {}
  Wire(boost::asio::io_context& context, boost::asio::ssl::context& tls)
      : _stream(std::in_place_type<Secure>, context, tls) {}

  /// The TLS stream; null for a plain connection.
  Secure* secure() { return std::get_if<Secure>(&_stream); }
  Plain& next_layer() { return secure() ? secure()->next_layer() : std::get<Plain>(_stream); }
  executor_type get_executor() { return next_layer().get_executor(); }

  template <class Buffers, class Handler>
  void async_read_some(const Buffers& buffers, Handler&& handler) {
    read(some<boost::asio::mutable_buffer>(buffers), kept<std::size_t>(std::forward<Handler>(handler)));
  }
  template <class Buffers, class Handler>
  void async_write_some(const Buffers& buffers, Handler&& handler) {
    write(some<boost::asio::const_buffer>(buffers), kept<std::size_t>(std::forward<Handler>(handler)));
  }
  /// Called by Beast when a WebSocket ends.
  template <class Handler>
  friend void async_teardown(boost::beast::role_type role, Wire& wire, Handler&& handler) {
    wire.end(role, kept<>(std::forward<Handler>(handler)));
  }

 private:
  template <class Buffer>
  using Buffers = boost::container::static_vector<Buffer, 16>;
  template <class... Result>
  using Handler = std::function<void(Error, Result...)>;

  /// The first buffers of a sequence. That is enough, because a read or write may always handle only a part.
  template <class Buffer, class From>
  static Buffers<Buffer> some(const From& from) {
    Buffers<Buffer> buffers;
    const auto end = boost::asio::buffer_sequence_end(from);
    for (auto next = boost::asio::buffer_sequence_begin(from); next != end && buffers.size() < buffers.capacity();
         ++next)
      if (const Buffer buffer = *next; buffer.size() > 0) buffers.push_back(buffer);
    return buffers;
  }
  /// Makes a handler of the library, which can only be moved, fit into a std::function.
  template <class... Result, class From>
  static Handler<Result...> kept(From&& handler) {
    return [handler = std::make_shared<std::decay_t<From>>(std::forward<From>(handler))](
               Error error, Result... result) { (*handler)(error, result...); };
  }

  void read(const Buffers<boost::asio::mutable_buffer>& buffers, Handler<std::size_t> handler) {
    std::visit([&](auto& stream) { stream.async_read_some(buffers, std::move(handler)); }, _stream);
  }
  void write(const Buffers<boost::asio::const_buffer>& buffers, Handler<std::size_t> handler) {
    std::visit([&](auto& stream) { stream.async_write_some(buffers, std::move(handler)); }, _stream);
  }
  void end(boost::beast::role_type role, Handler<> handler) {
    using boost::beast::websocket::async_teardown;
    std::visit([&](auto& stream) { async_teardown(role, stream, std::move(handler)); }, _stream);
  }

  std::variant<Plain, Secure> _stream;
};

}  // namespace qel
