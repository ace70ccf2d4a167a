#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/net/Network.h"
#include "protocol/Frame.h"
#include "server/core/Accounts.h"
#include "server/core/Database.h"
#include "server/core/PlayerRecord.h"
#include "server/core/ServerSettings.h"

namespace qel {

/// A client's connection.
struct Session {
  std::unique_ptr<Channel> channel;
  std::vector<Connection> connections;
  // Null until the client's hello was accepted.
  PlayerRecord* player = nullptr;
  // Chosen by the client, which keeps it when its connection breaks.
  std::string id;
  // The client has the player's whole data, so it can be told of changes.
  bool entered = false;
  bool closed = false;
  // Messages that have to wait because the player has kept the server too busy, and their bytes.
  std::deque<std::string> waiting;
  std::size_t waitingBytes = 0;
  // When the client connected, in seconds.
  double since = 0;
  // The id of the last push that was sent.
  std::int64_t lastPush = 0;
  // The highest number of a request of this client so far; 0 until it is known.
  std::int64_t lastRequest = 0;
  // Answers that the client may not have seen yet, by request number. If the client asks again because the server was
  // slow, it gets the same answer: a refused request must not be done after all, and none may be done twice.
  std::map<std::uint32_t, std::string> answers;

  void send(Envelope::Kind kind, std::string_view content, std::uint32_t number = 0, std::uint32_t opcode = 0) {
    channel->send(encodeEnvelope({kind, number, opcode, content}));
  }
  /// Tells the client why, and closes the connection.
  void refuse(int code);
};

/// The connections of all clients. Lets in clients whose ticket is valid, and knows who is online. A player has one
/// client: a second one takes the place of the first.
class Sessions {
 public:
  struct Host {
    /// Null when the player's data can't be read.
    std::function<PlayerRecord*(std::string_view roleId)> player;
    /// What a client reads first: {millis, zone}.
    std::function<Value()> welcome;
    /// The client's hello was accepted. A session that has `entered` goes on without a login.
    std::function<void(Session&)> arrived;
    std::function<void(Session&, const Envelope&)> received;
    /// The player's client has gone.
    std::function<void(PlayerRecord&)> left;
  };

  Sessions(Database& database, Accounts& accounts, const Clock& clock, const ServerSettings& settings, Host host)
      : _database(database), _accounts(accounts), _clock(clock), _settings(settings), _host(std::move(host)) {}

  void accept(std::unique_ptr<Channel> channel);
  /// Deals with messages that had to wait, and removes closed connections.
  void poll();

  /// The player's session; null for a player who is away or has not logged in yet.
  Session* of(const PlayerData& player) const;
  std::vector<PlayerData*> online() const;

 private:
  void attempt(Session& session, const std::function<void()>& work);
  void receive(Session& session, std::string_view message);
  void handleHello(Session& session, const Value& hello);
  void handleMessage(Session& session, const Envelope& envelope);
  void handleWaiting();
  void handleWaiting(Session& session);
  bool hasTimeLeft(const Session& session) const;
  /// Milliseconds of the server's time that a role, or an address, has taken beyond its share.
  double debt(const std::string& whom) const;

  Database& _database;
  Accounts& _accounts;
  const Clock& _clock;
  const ServerSettings& _settings;
  Host _host;
  std::vector<std::unique_ptr<Session>> _all;
  std::unordered_map<const PlayerData*, Session*> _byPlayer;
  /// How much of the server's time somebody has used beyond his share.
  struct Debt {
    double millis = 0;
    // When `millis` was worked out, in seconds.
    double at = 0;
  };
  // The debts of each role and of each address, so that nobody gets rid of them by connecting again.
  std::unordered_map<std::string, Debt> _debts;
};

}  // namespace qel
