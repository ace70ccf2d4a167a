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

/// One client's line.
struct Session {
  std::unique_ptr<Channel> channel;
  std::vector<Connection> connections;
  // Once the hello was accepted.
  PlayerRecord* player = nullptr;
  // The client's own, which it keeps when its line breaks.
  std::string id;
  // Has the player's whole data, so changes to it make sense.
  bool entered = false;
  bool closed = false;
  // Messages of whoever has kept the server too busy, and how long they are together.
  std::deque<std::string> waiting;
  std::size_t waitingBytes = 0;
  double since = 0;
  std::int64_t lastPush = 0;
  // The highest number of a request of this client so far; 0 until it is known.
  std::int64_t lastRequest = 0;
  // Answers that the client may not have seen yet, by their requests. Whoever asks again since the server was slow
  // reads them meanwhile: what was refused must not be done after all, nor anything twice.
  std::map<std::uint32_t, std::string> answers;

  void send(Envelope::Kind kind, std::string_view content, std::uint32_t number = 0, std::uint32_t opcode = 0) {
    channel->send(encodeEnvelope({kind, number, opcode, content}));
  }
  /// Nothing more will come.
  void refuse(int code);
};

/// The lines of all clients: lets in whom a ticket opens the door for, and knows who is here. A player has one client;
/// whoever comes with another one takes the place of the first.
class Sessions {
 public:
  struct Host {
    /// Null when what somebody owns can't be read.
    std::function<PlayerRecord*(std::string_view roleId)> player;
    /// What a client reads first: {millis, zone}.
    std::function<Value()> welcome;
    /// It has said who it is. One that has `entered` goes on where it was.
    std::function<void(Session&)> arrived;
    std::function<void(Session&, const Envelope&)> received;
    /// The player's client has gone.
    std::function<void(PlayerRecord&)> left;
  };

  Sessions(Database& database, Accounts& accounts, const Clock& clock, const ServerSettings& settings, Host host)
      : _database(database), _accounts(accounts), _clock(clock), _settings(settings), _host(std::move(host)) {}

  void accept(std::unique_ptr<Channel> channel);
  /// Deals with what had to wait, and lets go of closed lines.
  void poll();

  /// Null for who is away, or has not got the own data yet.
  Session* of(const PlayerData& player) const;
  std::vector<PlayerData*> online() const;

 private:
  void attempt(Session& session, const std::function<void()>& work);
  void receive(Session& session, std::string_view message);
  void greet(Session& session, const Value& hello);
  void dealWith(Session& session, const Envelope& envelope);
  void dealWithWaiting();
  void dealWithWaiting(Session& session);
  bool mayGoOn(const Session& session) const;
  /// Milliseconds of the server's time that a role, or an address, has taken beyond its share.
  double debt(const std::string& whom) const;

  Database& _database;
  Accounts& _accounts;
  const Clock& _clock;
  const ServerSettings& _settings;
  Host _host;
  std::vector<std::unique_ptr<Session>> _all;
  std::unordered_map<const PlayerData*, Session*> _byPlayer;
  struct Debt {
    double millis = 0;
    // Seconds
    double at = 0;
  };
  // By role and by address, so that nobody gets rid of them by coming anew.
  std::unordered_map<std::string, Debt> _debts;
};

}  // namespace qel
