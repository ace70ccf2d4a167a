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

/// The client's line to the game server: requests with their answers, pushes, and a connection that heals.
///
/// A lost connection is made again by itself, however long that takes, and what had no answer yet is sent again. The
/// server knows a request by its number and never carries it out twice, so nothing is bought twice and nothing is
/// forgotten. Whoever does not want to wait any longer closes it.
class GameLink {
 public:
  struct Address {
    std::string host;
    int port = 0;
    std::string roleId;
    // From the login service: it opens the roles of its account and no others.
    std::string ticket;
  };
  enum class State {
    Closed,
    Connecting,
    Open,
    // Lost, and trying again.
    Repairing,
    // For good: the server was never reached, or does not want us.
    Lost
  };
  enum Error { kNoError = 0, kLost = 1, kRefused = 2 };
  /// `body` is the answer's JSON, or empty after an error.
  using Answered = std::function<void(Error error, std::string_view body)>;

  GameLink(Network& network, const Clock& clock);
  ~GameLink();

  /// Closes what was open before. `connected` runs once, when the server has taken the ticket.
  void open(Address address, std::function<void()> connected = {});
  /// Requests that are still out end with kLost, in the next poll().
  void close();

  State state() const { return _state; }
  /// The code with which the server sent us away; 0 when it did not.
  int refusal() const { return _refusal; }
  /// Tells of every change, so that a waiting indicator or an alert can follow it.
  Signal<State>& changed() { return _changed; }

  /// `payload` is what encodeRequest() of protocol/Frame.h made. Kept until there is a connection; without one in sight
  /// it ends with kLost.
  void request(int opcode, std::string payload, Answered answered);
  /// Once, now or never: for what is worth nothing when it comes late.
  void tell(int op, std::string_view content);
  /// All that the server says without being asked.
  Signal<int, std::string_view>& pushed() { return _pushed; }

  /// Once a frame, after Network::poll().
  void poll();

  /// What the server's clock is ahead of this device's, in milliseconds. Kept after a loss.
  std::int64_t serverOffset() const { return _serverOffset; }
  /// The server's time zone, like "+08:00"; empty before the first connection.
  const std::string& zone() const { return _zone; }
  /// Seconds from the last question to its answer.
  double delay() const { return _delay; }
  /// An answer, or a part of a long one, has come within the last second.
  bool hears() const { return _clock.seconds() - _heardAt <= 1; }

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
  void welcome(const Value& content);
  void send(Pending& pending);
  void confirm();
  void askAgain();
  void lose();
  void giveUp(Error error, int refusal = 0);
  void fail(Error error);
  void enter(State state);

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
  // Tells the server which numbers belong together.
  std::string _session;
  // Has the player's data, so it can only go on where it was.
  bool _entered = false;
  std::uint32_t _lastId = 0;
  std::vector<Pending> _pending;
  std::uint32_t _lastPush = 0;
  std::uint32_t _confirmedPush = 0, _confirmedAnswers = 0;
  double _confirmedAt = 0;
  // When the last answer in its turn, or a part of a long message, was there.
  double _heardAt = 0;
  // Bytes of that message.
  std::size_t _arrived = 0;
  // Told with the next poll.
  std::vector<Failed> _failed;
  // In a row
  int _attempts = 0;
  double _retryAt = 0;
  double _greetedAt = 0;
  std::int64_t _serverOffset = 0;
  std::string _zone;
  double _delay = 0;
};

}  // namespace qel
