#pragma once

// Heavy: only the .cpp files of SocketNetwork and SocketServer include this.
#include <algorithm>
#include <array>
#include <boost/asio/buffer.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <chrono>
#include <deque>
#include <memory>
#include <string>
#include <utility>

#include "engine/net/Network.h"
#include "engine/net/Wire.h"

namespace qel {

/// The path of the game server's WebSocket, beside the HTTP routes of the same port.
inline constexpr const char* kGamePath = "/game";

/// A WebSocket connection. Its running operations keep it alive, also after its channel has gone.
class SocketLine : public std::enable_shared_from_this<SocketLine> {
 public:
  explicit SocketLine(Wire wire) : socket(std::move(wire)), _closeTimer(socket.get_executor()) {}

  // `false` leaves out compression, which no message uses, so that this builds faster.
  boost::beast::websocket::stream<Wire, false> socket;
  std::string from;
  // The connection's place in the server's limits, taken as long as the connection exists
  std::shared_ptr<void> place;
  Signal<> opened, lost;
  Signal<std::string_view> received;

  void configure(boost::beast::role_type role, std::size_t largestMessage) {
    auto timeout = boost::beast::websocket::stream_base::timeout::suggested(role);
    timeout.handshake_timeout = std::chrono::seconds(10);
    // Seconds without any data after which the connection is lost. The client has fewer, because a player waits for
    // it. A ping goes out after half of them, and its answer can take six seconds on any line.
    timeout.idle_timeout = std::chrono::seconds(role == boost::beast::role_type::client ? 14 : 20);
    // Pings show that a connection is dead even when nobody sends.
    timeout.keep_alive_pings = true;
    socket.set_option(timeout);
    socket.read_message_max(largestMessage);
    socket.binary(true);
    // In pieces a long message would have to wait for its turn with each of them.
    socket.auto_fragment(false);
  }

  /// Gives a slow connection a longer idle timeout. A ping goes out after half of it, so the answer needs room in the
  /// other half.
  void allowFor(std::chrono::steady_clock::duration roundTrip) {
    boost::beast::websocket::stream_base::timeout timeout;
    socket.get_option(timeout);
    timeout.idle_timeout = std::max(timeout.idle_timeout, 4 * roundTrip);
    socket.set_option(timeout);
  }

  /// Called when the handshake is done.
  void begin() {
    if (!_held) return fail();
    _open = true;
    // Messages go out at once and don't wait until there is more to send.
    boost::beast::error_code ignored;
    boost::beast::get_lowest_layer(socket).socket().set_option(boost::asio::ip::tcp::no_delay(true), ignored);
    read();
    opened();
  }

  bool open() const { return _open; }
  std::size_t arriving() const { return _inbox.size(); }

  void send(std::string_view message) {
    if (!_open || !_held) return;
    _waiting += message.size();
    // The other end keeps asking but never reads the answers.
    if (_waiting > kMostWaiting) {
      boost::beast::error_code ignored;
      boost::beast::get_lowest_layer(socket).socket().close(ignored);
      return;
    }
    _outbox.emplace_back(message);
    if (_outbox.size() == 1) write();
  }

  /// Called when the channel has gone. What was sent before still goes out.
  void release() {
    _held = false;
    if (_open && _outbox.empty()) close();
  }

  /// Ends the connection at once. The channel, if there still is one, signals the loss.
  void fail() {
    _closeTimer.cancel();
    boost::beast::error_code ignored;
    boost::beast::get_lowest_layer(socket).socket().close(ignored);
    _open = false;
    if (std::exchange(_held, false)) lost();
  }

 private:
  /// Reads in pieces, because Beast ends the program when a connection is closed while it puts together a message that
  /// comes in parts.
  void read() {
    socket.async_read_some(boost::asio::buffer(_piece),
                           [self = shared_from_this()](boost::beast::error_code error, std::size_t size) {
                             if (error) return self->fail();
                             self->_inbox.append(self->_piece.data(), size);
                             if (self->socket.is_message_done()) {
                               const std::string message = std::exchange(self->_inbox, {});
                               if (self->_held) self->received(message);
                             } else {
                               self->sendPong();
                             }
                             self->read();
                           });
  }

  /// Sends a pong while a long message arrives, because the sender would hear nothing for minutes over a slow line.
  void sendPong() {
    const auto now = std::chrono::steady_clock::now();
    if (now < _nextPong) return;
    // No other pong goes out before this one has.
    _nextPong = std::chrono::steady_clock::time_point::max();
    socket.async_pong({}, [self = shared_from_this(), now](boost::beast::error_code) {
      self->_nextPong = now + std::chrono::seconds(3);
    });
  }

  void write() {
    socket.async_write(boost::asio::buffer(_outbox.front()),
                       [self = shared_from_this()](boost::beast::error_code error, std::size_t) {
                         if (error) return self->fail();
                         self->_waiting -= self->_outbox.front().size();
                         self->_outbox.pop_front();
                         if (!self->_outbox.empty())
                           self->write();
                         else if (!self->_held)
                           self->close();
                       });
  }

  /// Closes this direction, and gives the other end a moment to read the last messages and do the same. The goodbye of
  /// WebSockets isn't used, because Beast ends the program when the answer to it is late.
  void close() {
    boost::beast::error_code ignored;
    boost::beast::get_lowest_layer(socket).socket().shutdown(boost::asio::ip::tcp::socket::shutdown_send, ignored);
    _closeTimer.expires_after(std::chrono::seconds(10));
    _closeTimer.async_wait([self = shared_from_this()](boost::beast::error_code stopped) {
      if (!stopped) self->fail();
    });
  }

  // The most bytes that may wait to be sent.
  static constexpr std::size_t kMostWaiting = 4u << 20;
  std::array<char, 4096> _piece;
  std::string _inbox;
  std::chrono::steady_clock::time_point _nextPong;
  // Runs out when the other end doesn't hang up after close().
  boost::asio::steady_timer _closeTimer;
  std::deque<std::string> _outbox;
  // Bytes in _outbox
  std::size_t _waiting = 0;
  bool _open = false;
  // A channel still belongs to the connection.
  bool _held = true;
};

/// The channel of a SocketLine. It keeps the io_context alive, because it may outlive the network or server.
class SocketChannel : public Channel {
 public:
  SocketChannel(std::shared_ptr<boost::asio::io_context> context, std::shared_ptr<SocketLine> line)
      : _context(std::move(context)), _line(std::move(line)) {}
  ~SocketChannel() override { _line->release(); }

  bool open() const override { return _line->open(); }
  std::size_t arriving() const override { return _line->arriving(); }
  void send(std::string_view message) override { _line->send(message); }
  Signal<>& opened() override { return _line->opened; }
  Signal<std::string_view>& received() override { return _line->received; }
  Signal<>& lost() override { return _line->lost; }
  std::string from() const override { return _line->from; }
  void setLargestMessage(std::size_t bytes) override { _line->socket.read_message_max(bytes); }

 private:
  std::shared_ptr<boost::asio::io_context> _context;
  std::shared_ptr<SocketLine> _line;
};

}  // namespace qel
