#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Clock.h"
#include "server/core/Database.h"
#include "server/core/PlayerRecord.h"

namespace qel {

/// All players of a server. What they own lies in the database; whoever is needed is in memory, too, and may have
/// changed there since the last commit, so the functions below look there first.
///
/// The server's own data is a record of the same kind whose role is "". GameServer keeps that one itself.
class Players {
 public:
  Players(Database& database, const Clock& clock, const PlayerRecord::Host& host);

  /// The player's record, which is loaded if it isn't in memory. Null for an unknown role, for one that has never
  /// logged in, and when some of its data can't be read.
  PlayerRecord* find(std::string_view roleId);
  /// Like find(), with an empty record for a new player. Null only when some of the player's data can't be read.
  PlayerRecord* findOrBegin(std::string_view roleId);
  /// Null when the player isn't in memory. Nothing is loaded for it.
  PlayerRecord* inMemory(std::string_view roleId) const;
  void eachInMemory(const std::function<void(PlayerRecord&)>& work) const;
  /// Drops from memory some of those who are away and were not needed for a while. False while there are more.
  bool forgetWhoLeft();

  // --- for lists and cards: see Server
  std::vector<std::string> roleIds() const;
  Value read(std::string_view roleId, std::string_view path) const;
  std::vector<std::pair<std::string, Value>> readAll(std::string_view path) const;
  Value readSecret(std::string_view roleId, std::string_view key) const;
  std::vector<std::pair<std::string, Value>> readAllSecrets(std::string_view key) const;

  // --- inside a transaction, or when the server begins
  void store(PlayerRecord& player);

  // --- the server's own data, when the server begins
  void restoreServerData(PlayerRecord& serverData);
  /// See Server::canBeginAnew(). Damaged values are put aside in the database.
  void canBeginAnew(const std::function<bool(std::string_view secret)>& which);
  /// Throws when a value can't be read that must not begin anew.
  void refuseDamagedServerData() const;

 private:
  /// Parses the content of a row. If that fails, the row stays as it is, for somebody who can mend it, and its owner
  /// can't play: half of the data would be stored as all of it. Everybody else can play.
  Value restored(std::string_view role, std::string_view place, const std::string& content) const;
  /// Runs a query for rows of one player. On a damaged page of the file it finds nothing, and the player can't play.
  std::vector<Database::Row> rowsOf(std::string_view role, const char* sql,
                                    std::initializer_list<Database::Argument> arguments) const;
  void markDamaged(std::string_view role, std::string_view reason) const;
  /// A row of a player who is not in memory; `top` is empty for a secret.
  Value readAway(std::string_view roleId, std::string_view top, std::string_view name) const;

  Database& _database;
  const Clock& _clock;
  const PlayerRecord::Host& _host;
  std::map<std::string, std::unique_ptr<PlayerRecord>, std::less<>> _records;
  // Rows of players who are not in memory, by role and row: lists ask for the same players again and again.
  mutable std::map<std::string, std::map<std::string, Value>, std::less<>> _away;
  // Bytes that were added to `_away` since it was last emptied, including those that were erased since.
  mutable std::size_t _awaySize = 0;
  // Roles whose stored data can't be read.
  mutable std::set<std::string, std::less<>> _damaged;
  // The server's own secrets that can't be read, each with its error.
  std::map<std::string, std::string> _damagedServerData;
};

}  // namespace qel
