/*
 * Turns the rows of three tables, player, branch and secret, into records in memory and writes
 * their changes back. Loading goes row by row through rowsOf() and restored(); both report damage
 * to _damaged instead of throwing, so whoever loads a record has to look there afterwards. Reads
 * for lists use the record if there is one and otherwise single rows, which stay in _away until
 * store() drops them for that role. The server's own secrets lie under the role "" and take a
 * separate path at the start: restoreServerData(), then canBeginAnew(), then
 * refuseDamagedServerData().
 */
#include "server/core/Players.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "common/Json.h"
#include "common/Log.h"
#include "common/Tree.h"

namespace qel {

namespace {

// Players stay in memory for this long after they were last needed. Up to kPlayersInMemory players always stay.
constexpr std::int64_t kMemoryMillis = 60'000;
// Compared with all records, those of online players included.
constexpr std::size_t kPlayersInMemory = 100;
// Players dropped from memory at a time. Each takes a third of a millisecond.
constexpr int kDroppedAtOnce = 3;
// Bytes that may be remembered of players who are not in memory.
constexpr std::size_t kMostAway = 16u << 20;
// Damaged rows are put aside under this role, which no player has.
constexpr const char* kAside = "aside";

}  // namespace

Players::Players(Database& database, const Clock& clock, const PlayerRecord::Host& host)
    : _database(database), _clock(clock), _host(host) {
  // The default matters because store() inserts nothing but the role. Sessions takes an empty
  // session for a player who has to log in.
  _database.run("CREATE TABLE IF NOT EXISTS player (role TEXT PRIMARY KEY, session TEXT DEFAULT '')");
  _database.run(
      "CREATE TABLE IF NOT EXISTS branch (role TEXT, top TEXT, name TEXT, content TEXT, PRIMARY KEY (role, top, "
      "name))");
  _database.run("CREATE TABLE IF NOT EXISTS secret (role TEXT, name TEXT, content TEXT, PRIMARY KEY (role, name))");
}

// --- in memory

PlayerRecord* Players::find(std::string_view roleId) {
  // A record with an empty tree was begun by findOrBegin() and has got no data yet. It counts as
  // unknown here.
  if (const auto known = _records.find(roleId); known != _records.end()) {
    known->second->neededAt = _clock.wallMillis();
    return known->second->tree().empty() ? nullptr : known->second.get();
  }
  if (_damaged.contains(roleId) || rowsOf(roleId, "SELECT 1 FROM player WHERE role = ?", {roleId}).empty())
    return nullptr;

  auto record = std::make_unique<PlayerRecord>(std::string(roleId), _host);
  for (const auto& row :
       rowsOf(roleId, "SELECT top, name, content FROM branch WHERE role = ? ORDER BY rowid", {roleId})) {
    // A row without a name holds the value of its top as a whole: ("player", "level") becomes
    // "player.level", but ("player", "") becomes "player".
    const std::string path = row[1].empty() ? row[0] : row[0] + "." + row[1];
    record->restore(path, restored(roleId, path, row[2]));
  }
  for (const auto& row : rowsOf(roleId, "SELECT name, content FROM secret WHERE role = ?", {roleId}))
    record->restoreSecret(row[0], restored(roleId, row[0], row[1]));
  // Rows that can't be parsed don't stop the loops above, so this is checked after the last one.
  // The half-filled record is thrown away and never reaches _records, from where it could be
  // stored.
  if (_damaged.contains(roleId)) return nullptr;
  record->neededAt = _clock.wallMillis();
  return _records.emplace(roleId, std::move(record)).first->second.get();
}

PlayerRecord* Players::findOrBegin(std::string_view roleId) {
  if (PlayerRecord* known = find(roleId)) return known;
  if (_damaged.contains(roleId)) return nullptr;
  // find() also gives null for a record that is still empty. That one is taken again rather than
  // replaced, so pointers to it stay valid.
  auto& record = _records[std::string(roleId)];
  if (!record) record = std::make_unique<PlayerRecord>(std::string(roleId), _host);
  return record.get();
}

// Unlike find(), this leaves neededAt alone, so asking doesn't keep a player in memory, and it
// also returns a record that is still empty.
PlayerRecord* Players::inMemory(std::string_view roleId) const {
  const auto known = _records.find(roleId);
  return known == _records.end() ? nullptr : known->second.get();
}

// `work` must not drop the record it is given, because the loop still stands on it.
void Players::eachInMemory(const std::function<void(PlayerRecord&)>& work) const {
  for (const auto& [role, record] : _records) work(*record);
}

// With 105 records, 10 of them not needed, the first call drops three and returns false on meeting
// a fourth, and so does the second. The third finds 99 records and returns true at once. Dropping
// destroys the record, so a pointer from find() must not be kept for a player who may be away.
bool Players::forgetWhoLeft() {
  if (_records.size() <= kPlayersInMemory) return true;
  const std::int64_t now = _clock.wallMillis();
  int forgotten = 0;
  for (auto one = _records.begin(); one != _records.end();) {
    const PlayerRecord& player = *one->second;
    // The distance counts in both directions. If the wall clock is set back by an hour, players
    // don't stay for an hour longer.
    const bool isNeeded = player.online() || std::abs(now - player.neededAt) <= kMemoryMillis;
    if (!isNeeded && ++forgotten > kDroppedAtOnce) return false;
    one = isNeeded ? std::next(one) : _records.erase(one);
  }
  return true;
}

// --- single values

std::vector<std::string> Players::roleIds() const {
  std::vector<std::string> ids;
  for (auto& row : _database.query("SELECT role FROM player ORDER BY rowid")) ids.push_back(std::move(row[0]));
  return ids;
}

// "player.develop.heroes.H002.level" is split into the top "player", the name "develop" and the
// rest "heroes.H002.level", which is looked up within the content of that one row. With a single
// step the name would be empty, and only a top stored without members would be found.
Value Players::read(std::string_view roleId, std::string_view path) const {
  // Whoever is in memory may have changed since the last commit.
  const auto known = _records.find(roleId);
  if (known != _records.end()) return known->second->at(path);
  std::string_view rest = path;
  const std::string_view top = tree::takeStep(rest), name = tree::takeStep(rest);
  return tree::at(readAway(roleId, top, name), rest);
}

Value Players::readAway(std::string_view roleId, std::string_view top, std::string_view name) const {
  // Bytes that a row takes beside its texts. Missing rows count, too, because clients may ask for any number of them.
  constexpr std::size_t kRow = 200;
  // A secret has an empty top, so its place begins with a dot, as in ".seed", and can't be
  // mistaken for a branch such as "player.seed".
  const std::string place = std::string(top) + "." + std::string(name);
  if (const auto known = _away.find(roleId); known != _away.end())
    if (const auto row = known->second.find(place); row != known->second.end()) return row->second;

  const auto rows =
      top.empty()
          ? rowsOf(roleId, "SELECT content FROM secret WHERE role = ? AND name = ?", {roleId, name})
          : rowsOf(roleId, "SELECT content FROM branch WHERE role = ? AND top = ? AND name = ?", {roleId, top, name});
  // A missing row is remembered as null, so asking again needs no query. For the role "1001_1" and
  // the place "player.level" it counts 200 + 6 + 12 + 4 = 222 bytes.
  const std::string content = rows.empty() ? "null" : rows[0][0];
  // Checked before the new row is added, so the total may exceed the limit by one row until the
  // next miss empties everything.
  if (_awaySize > kMostAway) _away.clear(), _awaySize = 0;
  _awaySize += kRow + roleId.size() + place.size() + content.size();
  return _away[std::string(roleId)][place] = restored(roleId, top.empty() ? name : place, content);
}

std::vector<std::pair<std::string, Value>> Players::readAll(std::string_view path) const {
  std::vector<std::pair<std::string, Value>> all;
  std::string_view rest = path;
  const std::string_view top = tree::takeStep(rest), name = tree::takeStep(rest);
  std::vector<Database::Row> rows;
  try {
    // The left join keeps players who have no such row. Their content comes back empty, which no
    // JSON text is, and so it means null below.
    rows = _database.query(
        "SELECT player.role, content FROM player LEFT JOIN branch ON branch.role = player.role AND top = ? "
        "AND name = ? ORDER BY player.rowid",
        {top, name});
  } catch (const DatabaseError& error) {
    if (error.reason != DatabaseError::kDamaged) throw;
    // One damaged page fails the query for all. Asked one by one, only the players on that page are missing.
    for (std::string& role : roleIds()) {
      Value value = read(role, path);
      all.emplace_back(std::move(role), std::move(value));
    }
    return all;
  }
  for (Database::Row& row : rows) {
    const auto known = _records.find(row[0]);
    Value value = known != _records.end() ? known->second->at(path)
                  : row[1].empty()        ? Value()
                                          : tree::at(restored(row[0], path, row[1]), rest);
    all.emplace_back(std::move(row[0]), std::move(value));
  }
  return all;
}

Value Players::readSecret(std::string_view roleId, std::string_view key) const {
  const auto known = _records.find(roleId);
  // The const overload is chosen on purpose: the other one is for changing a secret, and reading
  // must not cause anything to be stored.
  if (known != _records.end()) return std::as_const(*known->second).secret(key);
  return readAway(roleId, "", key);
}

std::vector<std::pair<std::string, Value>> Players::readAllSecrets(std::string_view key) const {
  std::vector<std::pair<std::string, Value>> all;
  const auto add = [&](const std::string& role, Value value) {
    if (!value.isNull()) all.emplace_back(role, std::move(value));
  };
  // Records come first, in the order of their roles, then everybody else. The rows below skip
  // whoever is in memory, who would otherwise appear twice, perhaps with an older value.
  for (const auto& [role, record] : _records) add(role, std::as_const(*record).secret(key));
  std::vector<Database::Row> rows;
  try {
    // "CROSS" makes SQLite search player by player, because a search by the secret's name alone reads the whole file.
    rows = _database.query(
        "SELECT player.role, content FROM player CROSS JOIN secret ON secret.role = player.role AND name = ?", {key});
  } catch (const DatabaseError& error) {
    // After this detour `rows` is still empty, so the last loop adds nobody a second time.
    if (error.reason != DatabaseError::kDamaged) throw;
    for (const std::string& role : roleIds())
      if (!_records.contains(role)) add(role, readSecret(role, key));
  }
  for (const Database::Row& row : rows)
    if (!_records.contains(row[0])) add(row[0], restored(row[0], key, row[1]));
  return all;
}

// --- rows

Value Players::restored(std::string_view role, std::string_view place, const std::string& content) const {
  JsonResult read = parseJson(content);
  if (!read) markDamaged(role, std::string(place) + ", " + read.error);
  return std::move(read.value);
}

std::vector<Database::Row> Players::rowsOf(std::string_view role, const char* sql,
                                           std::initializer_list<Database::Argument> arguments) const {
  try {
    return _database.query(sql, arguments);
  } catch (const DatabaseError& error) {
    // Only damage is turned into an empty result; other errors reach the caller. Empty alone
    // doesn't tell damage from missing rows, which is why find() and findOrBegin() also ask
    // _damaged.
    if (error.reason != DatabaseError::kDamaged) throw;
    markDamaged(role, error.what());
    return {};
  }
}

void Players::markDamaged(std::string_view role, std::string_view reason) const {
  // Logs once for each role. Nothing takes a role out again, so a player whose damage was noticed
  // by a list can't be loaded later either, as long as this object lives.
  if (_damaged.emplace(role).second) Log("server").error("What {} owns can't be read: {}", role, reason);
}

// --- the server's own data

void Players::restoreServerData(PlayerRecord& serverData) {
  for (const auto& row : _database.query("SELECT name, content FROM secret WHERE role = ''")) {
    JsonResult read = parseJson(row[1]);
    if (!read) _damagedServerData[row[0]] = read.error;
    serverData.restoreSecret(row[0], std::move(read.value));
  }
}

void Players::canBeginAnew(const std::function<bool(std::string_view secret)>& which) {
  std::erase_if(_damagedServerData, [&](const auto& damaged) {
    const auto& [name, error] = damaged;
    if (!which(name)) return false;
    Log("server").error("{} can't be read and begins anew: {}", name, error);
    // The row leaves the role "", so the next start doesn't meet it again. OR REPLACE is needed
    // because a value of the same name may have been put aside before; the newer one takes its
    // place.
    _database.run("UPDATE OR REPLACE secret SET role = ? WHERE role = '' AND name = ?", {kAside, name});
    return true;
  });
}

void Players::refuseDamagedServerData() const {
  if (_damagedServerData.empty()) return;
  const auto& [name, error] = *_damagedServerData.begin();
  throw DatabaseError(DatabaseError::kDamaged, "What belongs to the whole world can't be read: " + name + ", " + error);
}

void Players::store(PlayerRecord& player) {
  const std::string& role = player.roleId();
  // Remembered rows would be out of date once the player is dropped from memory and read() turns
  // to _away again.
  _away.erase(role);
  // An existing row is left as it is, with its session and its rowid, by which roleIds() sorts.
  // The server's own data gets no row, or it would be listed as a player.
  if (!role.empty()) _database.run("INSERT OR IGNORE INTO player (role) VALUES (?)", {role});

  // Rows hold what stands two steps below the root: small enough to write often, large enough to be few.
  std::map<std::string_view, std::vector<std::string_view>> branches;
  for (std::string_view path : player.changedPaths()) {
    const std::string_view top = tree::takeStep(path);
    branches[top].push_back(tree::takeStep(path));
  }
  for (auto& [top, names] : branches) {
    const Value& branch = player.tree()[top];
    const bool whole = std::ranges::find(names, "") != names.end();
    // If the top itself was set or removed, its changed path has no second step and any of its
    // rows may be outdated, so all are deleted and the present members written anew.
    if (whole || branch.empty()) {
      _database.run("DELETE FROM branch WHERE role = ? AND top = ?", {role, top});
      names.clear();
      for (const auto& [name, content] : branch.members()) names.push_back(name);
      // A top that exists but has no members gets one row with an empty name. Without it, the top
      // would be gone after the next load.
      if (names.empty() && player.tree().contains(top)) names.push_back("");
    } else {
      // The branch has members now, so a row from the time when it had none must not be restored
      // beside them.
      _database.run("DELETE FROM branch WHERE role = ? AND top = ? AND name = ''", {role, top});
    }
    // Changes to "player.bag.1" and "player.bag.2" both name "bag", which is written once.
    // unique() only finds equal neighbours, hence the sorting.
    std::ranges::sort(names);
    names.erase(std::unique(names.begin(), names.end()), names.end());
    for (const std::string_view name : names) {
      const Value* content = name.empty() ? &branch : branch.find(name);
      // The upsert keeps the rowid of an existing row, and with it the order in which find()
      // restores the branches. A name that is no longer in the branch was removed, so its row
      // goes, too.
      if (content)
        _database.run(
            "INSERT INTO branch VALUES (?, ?, ?, ?) ON CONFLICT (role, top, name) DO UPDATE SET content = "
            "excluded.content",
            {role, top, name, writeJson(*content)});
      else
        _database.run("DELETE FROM branch WHERE role = ? AND top = ? AND name = ?", {role, top, name});
    }
  }
  // A null secret needs no row, since readAway() answers null for a missing one.
  for (const auto& [key, secret] : player.changedSecrets())
    if (secret.isNull())
      _database.run("DELETE FROM secret WHERE role = ? AND name = ?", {role, key});
    else
      _database.run(
          "INSERT INTO secret VALUES (?, ?, ?) ON CONFLICT (role, name) DO UPDATE SET content = excluded.content",
          {role, key, writeJson(secret)});
}

}  // namespace qel
