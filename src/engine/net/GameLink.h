#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Clock.h"
#include "common/Value.h"
#include "engine/net/Network.h"

namespace qel {

/// The client's connection to the game server: requests with their answers, and pushes.
///
/// A lost connection is restored by itself, however long that takes, and requests without an answer are sent again. The
/// server knows a request by its number and never carries it out twice, so nothing is bought twice and nothing is
/// forgotten. close() ends the waiting.
class GameLink {
 public:
  struct Address {
    std::string host;
    int port = 0;
    std::string roleId;
    // The ticket comes from the login service. It opens the roles of its account and no others.
    std::string ticket;
  };
  enum class State {
    Closed,
    Connecting,
    Open,
    // The connection was lost, and the client tries again.
    Repairing,
    // Lost for good: the server was never reached, or has refused the client.
    Lost
  };
  enum Error { kNoError = 0, kLost = 1, kRefused = 2 };
  /// `body` is the answer's JSON, or empty after an error.
  using Answered = std::function<void(Error error, std::string_view body)>;

  GameLink(Network& network, const Clock& clock);
  ~GameLink();

  /// Closes the connection that was open before. `connected` runs once, when the server has taken the ticket.
  void open(Address address, std::function<void()> connected = {});
  /// Requests that are still out end with kLost, in the next poll().
  void close();

  State state() const { return _state; }
  /// The code with which the server has refused the client; 0 when it hasn't.
  int refusal() const { return _refusal; }
  /// Signals every change of the state, so that a waiting indicator or an alert can follow it.
  Signal<State>& changed() { return _changed; }

  /// `payload` is made by encodeRequest() of protocol/Frame.h. The request waits for a connection; when there won't be
  /// one, it ends with kLost.
  void request(int opcode, std::string payload, Answered answered);
  /// Sends a message without an answer, now or never: for things that are worth nothing when they come late.
  void tell(int op, std::string_view content);
  /// Signals everything that the server sends without being asked.
  Signal<int, std::string_view>& pushed() { return _pushed; }

  /// Called once a frame, after Network::poll().
  void poll();

  /// How far the server's clock is ahead of this device's, in milliseconds. Kept after a loss.
  std::int64_t serverOffset() const { return _serverOffset; }
  /// The server's time zone, like "+08:00"; empty before the first connection.
  const std::string& zone() const { return _zone; }
  /// Seconds from the last answered request to its answer.
  double delay() const { return _delay; }
  /// True when an answer, or a part of a long one, has come within the last second.
  bool hasJustHeard() const { return _clock.seconds() - _heardAt <= 1; }

 private:
  struct Pending {
    std::uint32_t id;
    int opcode;
    std::string payload;
    Answered answered;
    double sentAt;
  };
  struct Failed {
    Answered answered;
    Error error;
  };
  void connect();
  void greet();
  void receive(std::string_view message);
  /// Handles the server's answer to the greeting: the client is connected, or refused.
  void welcome(const Value& content);
  void send(Pending& pending);
  void confirmReceipt();
  /// Sends the oldest request again when its answer is overdue.
  void askAgain();
  /// Gives up the present channel. A client that was connected before tries again after a pause.
  void dropChannel();
  /// Ends the connection for good, and all requests with this error.
  void giveUp(Error error, int refusal = 0);
  /// Lets all open requests end with this error in the next poll().
  void failPending(Error error);
  void changeState(State state);

  Network& _network;
  const Clock& _clock;
  Address _address;
  std::function<void()> _connected;
  State _state = State::Closed;
  int _refusal = 0;
  Signal<State> _changed;
  Signal<int, std::string_view> _pushed;

  std::unique_ptr<Channel> _channel;
  std::vector<Connection> _connections;
  // Names the session to the server, which keeps the request numbers of different sessions apart.
  std::string _session;
  // The client has got the player's data, so the server may only continue this session.
  bool _entered = false;
  std::uint32_t _lastId = 0;
  std::vector<Pending> _pending;
  std::uint32_t _lastPush = 0;
  std::uint32_t _confirmedPush = 0, _confirmedAnswers = 0;
  double _confirmedAt = 0;
  // When the answer that was due, or a part of a long message, last arrived
  double _heardAt = 0;
  // How many bytes of an incomplete message have arrived
  std::size_t _arrived = 0;
  // Requests whose callbacks get an error in the next poll().
  std::vector<Failed> _failed;
  // Attempts to connect since the last success
  int _attempts = 0;
  double _retryAt = 0;
  double _greetedAt = 0;
  std::int64_t _serverOffset = 0;
  std::string _zone;
  double _delay = 0;
};

}  // namespace qel
