#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/net/Network.h"
#include "server/core/Accounts.h"
#include "server/core/Archive.h"
#include "server/core/Outbox.h"
#include "server/core/Players.h"
#include "server/core/Server.h"
#include "server/core/ServerSettings.h"
#include "server/core/Sessions.h"

namespace qel {

/// Turns requests into answers, and keeps what they change.
///
/// A request, everything it changed and its answer are one transaction. Requests carry a number: one that has changed
/// something is answered the same way again without running anything, so a client may ask again after a loss.
class GameServer : public Server {
 public:
  using MakeWorld = std::function<std::unique_ptr<World>()>;

  GameServer(Database& database, Accounts& accounts, const Clock& clock, MakeWorld makeWorld,
             const ServerSettings& settings);
  ~GameServer() override;

  void handle(int opcode, std::function<Answer(Request)> handler,
              std::source_location owner = std::source_location::current()) override;
  void onRequest(std::function<int(PlayerData&, int)> check) override;
  void beforeRequest(int opcode, std::function<void(PlayerData&)> work) override;
  void onSync(std::function<void(PlayerData&, const Value&, const Value&)> callback) override;
  void onNewPlayer(std::function<void(PlayerData&)> callback) override;
  void onLogin(std::function<void(PlayerData&)> callback) override;
  void onLeaving(std::function<void(PlayerData&)> callback) override;
  void onNewDay(std::function<void(PlayerData&)> callback) override;
  void onDeed(std::function<void(PlayerData&, const Deed&)> callback) override;
  void hear(int op, std::function<void(PlayerData&, const Value&)> listener,
            std::source_location owner = std::source_location::current()) override;
  void tell(const std::vector<PlayerData*>& whom, int op, const Value& data) override;
  PlayerData* player(std::string_view roleId) override;
  std::vector<std::string> roleIds() const override { return _players.roleIds(); }
  void forEverybody(std::function<void(PlayerData&)> work) override;
  std::vector<PlayerData*> online() override { return _sessions.online(); }
  bool isHere(std::string_view roleId) const override;
  Value read(std::string_view roleId, std::string_view path) const override { return _players.read(roleId, path); }
  std::vector<std::pair<std::string, Value>> readAll(std::string_view path) const override {
    return _players.readAll(path);
  }
  Value readSecret(std::string_view roleId, std::string_view key) const override {
    return _players.readSecret(roleId, key);
  }
  std::vector<std::pair<std::string, Value>> readAllSecrets(std::string_view key) const override {
    return _players.readAllSecrets(key);
  }
  World& world() override { return *_world; }
  int id() const override { return _settings.id; }
  Value& secret(std::string_view key) override { return _serverData.secret(key); }
  const Value& secret(std::string_view key) const override { return _serverData.secret(key); }
  std::vector<std::string> secretKeys(std::string_view beginning) const override {
    return _serverData.secretKeys(beginning);
  }
  Archive& archive() override { return _archive; }
  void canBeginAnew(const std::function<bool(std::string_view)>& which) override { _players.canBeginAnew(which); }
  void onPoll(std::function<void()> callback) override;
  bool attempt(const std::function<void()>& work) override;

  /// Call it once all features are registered. Throws when data of the whole server can't be read.
  void refuseDamagedData() const { _players.refuseDamagedServerData(); }
  /// The time zone in which this world lives: "+08:00".
  std::string zone() const;
  /// All requests that have a handler.
  std::vector<int> opcodes() const;
  /// Fires for every request before it is handled, with its opcode and parameters.
  Signal<const PlayerData&, int, const Value&>& asked() { return _asked; }

  /// A client has connected.
  void accept(std::unique_ptr<Channel> channel) { _sessions.accept(std::move(channel)); }
  /// Call it once a frame. Begins a new day, stores and sends what was changed outside of requests, and removes closed
  /// connections.
  void poll();

  /// Runs a request as if the player's client had sent it, and returns the whole answer with resCode, data, d and del.
  /// An unknown `roleId` becomes a new player.
  Value request(std::string_view roleId, int opcode, const Value& params = Value::map());

 private:
  void arrived(Session& session);
  void received(Session& session, const Envelope& envelope);
  void answer(Session& session, const Envelope& envelope);
  Value perform(PlayerRecord& player, int opcode, const Value& params, const Session* session, std::uint32_t number);
  Answer run(PlayerRecord& player, int opcode, const Value& params);

  Answer logIn(PlayerRecord& player);
  Answer logInWithoutWhatFails(PlayerRecord& player);
  Answer wholeDataOf(PlayerRecord& player) const;
  bool noteToday(PlayerData& player) const;
  void turnDay(PlayerData& player);
  void attemptDay(PlayerData& player);
  void checkEdition();
  void loadZone();
  std::int64_t gameDay() const;
  std::int64_t millis() const;

  /// Stores all changes. `asking`, null outside of requests, gets its own with the answer; others get theirs as a push.
  void commit(const PlayerRecord* asking, const std::function<void()>& storeAnswer = {});
  void rollback();
  /// Stores changes that were made since the last request and belong to none.
  void storeOutsideRequests() {
    attempt([] {});
  }
  /// Notes who registers the opcode. Throws when somebody has done so already.
  void claimOpcode(int opcode, const std::source_location& owner);
  /// Does the work of forEverybody() for some more players.
  void continueRounds();

  Database& _database;
  Accounts& _accounts;
  const Clock& _clock;
  const ServerSettings _settings;
  int _zoneMinutes;
  // Milliseconds by which game time is ahead of the clock. Only a debug command changes it.
  std::int64_t _timeOffset = 0;
  PlayerRecord::Host _host;
  std::unique_ptr<World> _world;
  // What secret() returns: data of the whole server, which is stored like a player's.
  PlayerRecord _serverData{"", _host};

  Signal<const PlayerData&, int, const Value&> _asked;
  // The source file and line that registered an opcode.
  std::map<int, std::string> _owners;
  std::map<int, std::function<Answer(Request)>> _handlers;
  std::map<int, std::function<void(PlayerData&)>> _beforeRequest;
  std::vector<std::function<int(PlayerData&, int)>> _checks;
  std::vector<std::function<void(PlayerData&, const Value&, const Value&)>> _syncs;
  std::vector<std::function<void(PlayerData&)>> _newPlayer, _login, _leaving, _newDay;
  std::vector<std::function<void(PlayerData&, const Deed&)>> _deeds;
  std::vector<std::function<void()>> _polls;
  std::map<int, std::function<void(PlayerData&, const Value&)>> _listeners;

  Players _players;
  // Players with changes that are not stored yet.
  std::vector<PlayerRecord*> _touched;
  /// Work of forEverybody(), and the players who still wait for it.
  struct Round {
    std::function<void(PlayerData&)> work;
    std::vector<std::string> roles;
  };
  std::deque<Round> _rounds;
  Sessions _sessions;
  Outbox _outbox;
  Archive _archive;
  std::int64_t _lastDay = 0;
  // When poll() last finished tidying up, in milliseconds.
  std::int64_t _tidiedAt = 0;
};

}  // namespace qel
