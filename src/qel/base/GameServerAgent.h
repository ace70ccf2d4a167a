#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "common/Owner.h"
#include "common/Value.h"
#include "qel/base/GameServerLink.h"

namespace qel {

class Client;

/// How a request ended. Only a delivered answer has a body.
enum class NetError { None = 0, NotConnected = 1, Lost = 2, TimedOut = 3 };

struct GameServerRequest {
  int opcode = 0;
  std::string payload;
  /// Shows the waiting indicator and holds touches back while the request is out.
  bool blockUI = false;
  std::function<void(NetError error, const std::string& body)> done;
};

/// The one connection to the game server: matches answers to requests, ends those that wait too long, connects again
/// when the link breaks, and knows the server's time. Features talk to it through their Service.
class GameServerAgent : public Owner {
 public:
  enum class State { Closed, Connecting, Connected, Reconnecting, GivenUp };

  GameServerAgent(Client& client, std::unique_ptr<GameServerLink> link);
  ~GameServerAgent() override;

  /// `connected` runs once, with false when the server can't be reached.
  void connect(const std::string& address, const std::string& token, std::function<void(bool)> connected);
  void closeConnect();
  State state() const { return _state; }

  /// `done` runs exactly once, in a later frame, unless the connection is closed by us first.
  void doRequest(GameServerRequest request);
  /// One handler for each op; a second one replaces the first.
  void addPushHandler(int op, std::function<void(int op, const std::string& body)> handler);

  /// The server's zone as "+08:00"; empty before the login told it.
  const std::string& getZoneId() const { return _zoneId; }
  void setZoneId(std::string zone) { _zoneId = std::move(zone); }
  void setTimeOffset(std::int64_t millis);
  std::int64_t remoteTimestamp() const { return remoteTimeMillis() / 1000; }
  std::int64_t remoteTimeMillis() const;
  /// Milliseconds from the last request to its answer.
  int getNetDelay() const { return _netDelay; }

  void update(float seconds);

 private:
  struct Pending {
    GameServerRequest request;
    double sentAt = 0;
  };
  void lost(const std::string& reason);
  void answered(int id, const std::string& body);
  void failAll(NetError error);
  void showWaiting();

  Client& _client;
  std::unique_ptr<GameServerLink> _link;
  State _state = State::Closed;
  std::string _address, _token, _zoneId;
  std::function<void(bool)> _connected;
  std::map<int, Pending> _pending;
  std::map<int, std::function<void(int, const std::string&)>> _pushHandlers;
  int _lastId = 0;
  int _netDelay = 0;
  int _tries = 0;
  double _nextTry = 0;
};

}  // namespace qel
