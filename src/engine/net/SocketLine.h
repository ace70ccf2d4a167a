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

/// Where clients find the game server beside the HTTP routes of the same port.
inline constexpr const char* kGamePath = "/game";

/// A WebSocket while it has anything to do: operations keep it, also after its channel has gone.
class SocketLine : public std::enable_shared_from_this<SocketLine> {
 public:
  explicit SocketLine(Wire wire) : socket(std::move(wire)), _patience(socket.get_executor()) {}

  // Messages are never packed; leaving that out builds faster.
  boost::beast::websocket::stream<Wire, false> socket;
  std::string from;
  // Taken up as long as the line is there.
  std::shared_ptr<void> place;
  Signal<> opened, lost;
  Signal<std::string_view> received;

  void configure(boost::beast::role_type role, std::size_t largestMessage) {
    auto timeout = boost::beast::websocket::stream_base::timeout::suggested(role);
    timeout.handshake_timeout = std::chrono::seconds(10);
    // Whoever plays waits for it. Half of it has to do for an answer, and any line may come to need six seconds.
    timeout.idle_timeout = std::chrono::seconds(role == boost::beast::role_type::client ? 14 : 20);
    // A dead connection shows without anyone sending.
    timeout.keep_alive_pings = true;
    socket.set_option(timeout);
    socket.read_message_max(largestMessage);
    socket.binary(true);
    // In pieces a long message would wait for its turn again and again.
    socket.auto_fragment(false);
  }

  /// A ping goes out after half of this silence, so its answer needs room in the other half.
  void allowFor(std::chrono::steady_clock::duration roundTrip) {
    boost::beast::websocket::stream_base::timeout timeout;
    socket.get_option(timeout);
    timeout.idle_timeout = std::max(timeout.idle_timeout, 4 * roundTrip);
    socket.set_option(timeout);
  }

  /// The handshake is done.
  void begin() {
    if (!_held) return fail();
    _open = true;
    // What is said is meant for now, not for when there is more to say.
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
    // The other end asks and asks but never reads.
    if (_waiting > kMostWaiting) {
      boost::beast::error_code ignored;
      boost::beast::get_lowest_layer(socket).socket().close(ignored);
      return;
    }
    _outbox.emplace_back(message);
    if (_outbox.size() == 1) write();
  }

  /// Nobody listens any more; what was sent still goes out.
  void release() {
    _held = false;
    if (_open && _outbox.empty()) close();
  }

  void fail() {
    _patience.cancel();
    boost::beast::error_code ignored;
    boost::beast::get_lowest_layer(socket).socket().close(ignored);
    _open = false;
    if (std::exchange(_held, false)) lost();
  }

 private:
  /// In pieces: Beast ends the program when a line is closed while it puts together a message that comes in parts.
  void read() {
    socket.async_read_some(boost::asio::buffer(_piece),
                           [self = shared_from_this()](boost::beast::error_code error, std::size_t size) {
                             if (error) return self->fail();
                             self->_inbox.append(self->_piece.data(), size);
                             if (self->socket.is_message_done()) {
                               const std::string message = std::exchange(self->_inbox, {});
                               if (self->_held) self->received(message);
                             } else {
                               self->nod();
                             }
                             self->read();
                           });
  }

  /// A long message may take minutes over a thin line, and whoever sends it would hear nothing all that time.
  void nod() {
    const auto now = std::chrono::steady_clock::now();
    if (now < _nodsNext) return;
    // One at a time.
    _nodsNext = std::chrono::steady_clock::time_point::max();
    socket.async_pong({}, [self = shared_from_this(), now](boost::beast::error_code) {
      self->_nodsNext = now + std::chrono::seconds(3);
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

  /// Hangs up, and gives the other end a moment to read the last words and do the same. WebSockets have a goodbye for
  /// that, but when its answer is late Beast ends the program.
  void close() {
    boost::beast::error_code ignored;
    boost::beast::get_lowest_layer(socket).socket().shutdown(boost::asio::ip::tcp::socket::shutdown_send, ignored);
    _patience.expires_after(std::chrono::seconds(10));
    _patience.async_wait([self = shared_from_this()](boost::beast::error_code stopped) {
      if (!stopped) self->fail();
    });
  }

  static constexpr std::size_t kMostWaiting = 4u << 20;
  std::array<char, 4096> _piece;
  std::string _inbox;
  std::chrono::steady_clock::time_point _nodsNext;
  // With whoever has to hang up.
  boost::asio::steady_timer _patience;
  std::deque<std::string> _outbox;
  // Bytes in it
  std::size_t _waiting = 0;
  bool _open = false;
  bool _held = true;
};

/// The holder's end. It keeps what the sockets run in, for it may outlive the network or the server it comes from.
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
