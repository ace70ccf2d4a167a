#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include "common/Owner.h"
#include "common/Value.h"
#include "engine/net/GameLink.h"

namespace qel {

class Client;
class QelPopupViewMediator;
class WaitingHandler;

/// Thrown for a message of the server that makes no sense: see Client::recover.
struct UnfitMessage : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// The client's side of the game server: it puts role and version on every request, shows that the player has to wait,
/// and says when the connection breaks and when it is back. Until then requests wait, and everything that needs no
/// server goes on. A player who waits for an answer too long is offered the way back to the login screen. Features talk
/// to the server through their Service.
class GameServerAgent : public Owner {
 public:
  explicit GameServerAgent(Client& client);
  ~GameServerAgent() override;

  /// `connected` runs once, when the server has accepted the ticket. A failure shows in the state of link().
  void connect(const std::string& host, int port, const std::string& ticket, std::function<void()> connected);
  void closeConnect();
  /// For a server whose messages make no sense: closes the connection, tells the player, and leads to the login.
  void giveUp();
  GameLink& link() { return _link; }

  struct Request {
    int opcode = 0;
    Value params = Value::map();
    /// Shows the waiting indicator and holds touches back while the request is out.
    bool blockUI = false;
    /// Like blockUI, but only once the answer is overdue.
    bool blockLate = false;
    /// Runs once, in a later frame.
    GameLink::Answered done;
  };
  void doRequest(Request request);
  /// Sends a message that is useless a moment later, so it gets no answer and isn't repeated when it is lost.
  void tell(int op, const Value& said);
  /// What a push changes in the player's data is in place before its listeners run, and also when there are none.
  [[nodiscard]] Connection onPush(int op, std::function<void(const Value& push)> listener);
  WaitingHandler& getWaitingHandler() { return *_waiting; }

  /// Server time; before the login it is the device's.
  std::int64_t remoteTimestamp() const { return remoteTimeMillis() / 1000; }
  std::int64_t remoteTimeMillis() const;
  /// Like "+08:00"; empty before the first connection.
  const std::string& getZoneId() const { return _link.zone(); }
  int getNetDelay() const { return static_cast<int>(_link.delay() * 1000); }

  void poll();

 private:
  void takeServerTime(std::int64_t offset);
  void watchClock();
  void stateChanged(GameLink::State state);
  void checkWait();
  void showNotice(std::string_view reason);
  void endNotice();
  void takePush(int op, std::string_view body);

  Client& _client;
  GameLink _link;
  std::unique_ptr<WaitingHandler> _waiting;
  std::map<int, Signal<const Value&>> _pushes;
  // Milliseconds from the device's steady clock to its calendar clock, measured when server time was last set.
  std::int64_t _clocksApart = 0;
  // The connection was open once, so this class tells the player when it is lost. Before that, the login screen does.
  bool _entered = false;
  // Seconds that the player has been waiting for one answer.
  int _waitedSeconds = 0;
  // Calls checkWait() once a second, while there is a connection.
  Connection _waitTimer;
  // The popup that says why there is no answer and offers the way to the login screen; null while there is none.
  QelPopupViewMediator* _notice = nullptr;
};

}  // namespace qel
