#include "server/core/GameServer.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <utility>

#include "common/Json.h"
#include "common/Log.h"
#include "common/Tree.h"
#include "legs/TimeUtil.h"
#include "protocol/Frame.h"
#include "protocol/ServerTime.h"
#include "server/core/Lived.h"
#include "server/core/MakersClock.h"

namespace qel {

namespace {

const Log kLog("server");

constexpr std::int64_t kDayMillis = 24LL * 3600 * 1000;
constexpr std::int64_t kDayStartMillis = 5LL * 3600 * 1000;
constexpr std::size_t kLongestTold = 4096;
constexpr std::int64_t kTidyMillis = 1000;
// So long players stay in memory after somebody last needed them; the first hundred always do.
constexpr std::int64_t kMemoryMillis = 60'000;
constexpr std::size_t kPlayersInMemory = 100;
// Milliseconds, once a maker has moved the clock.
constexpr const char* kTimeOffset = "core.timeOffset";
// Minutes east of UTC.
constexpr const char* kZone = "core.zone";
// Worlds that were made before zones were stored.
constexpr int kFirstZone = 8 * 60;
// forEverybody() may take so much of each poll, but always gets so many visits.
constexpr std::chrono::milliseconds kVisitTime{5};
constexpr int kVisits = 20;
// The role of rows that were put aside: nobody's.
constexpr const char* kAside = "aside";

/// Of the world's own secrets: small talk, famous fights and an evening's guesses. Nobody misses them for long.
bool canBeginAnew(std::string_view secret) {
  const bool isRoom = secret.starts_with("chat.") && secret.size() > 5 && secret[5] >= '0' && secret[5] <= '9';
  return isRoom || secret.ends_with(".great") || secret.starts_with("battleguess.");
}

}  // namespace

GameServer::GameServer(Database& database, Accounts& accounts, const Clock& clock, MakeWorld makeWorld,
                       Settings settings)
    : _database(database),
      _accounts(accounts),
      _clock(clock),
      _settings(settings),
      _sessions(database, accounts, clock, {settings.id, settings.openRoles, settings.share, settings.closed},
                {.player = [this](std::string_view role) { return findOrBegin(role); },
                 .welcome =
                     [this] {
                       return Value::map({{"millis", millis()}, {"zone", zone()}});
                     },
                 .arrived = [this](Session& session) { arrived(session); },
                 .received = [this](Session& session, const Envelope& envelope) { received(session, envelope); }}),
      _outbox(database, _sessions),
      _shelf(database) {
  _host.makeWorld = [this, makeWorld = std::move(makeWorld)] {
    auto world = makeWorld();
    world->setServerOffset(_settings.timeOffset);
    world->get<TimeUtil>().setZone(zone());
    return world;
  };
  _host.sync = [this](PlayerData& player, const Value& changes, const Value& deletions) {
    for (const auto& sync : _syncs) sync(player, changes, deletions);
  };
  _host.did = [this](PlayerData& player, const Deed& deed) {
    for (const auto& callback : _deeds) callback(player, deed);
  };
  _host.touched = [this](PlayerRecord& player) { _touched.push_back(&player); };

  _database.run("CREATE TABLE IF NOT EXISTS player (role TEXT PRIMARY KEY, session TEXT DEFAULT '')");
  _database.run(
      "CREATE TABLE IF NOT EXISTS branch (role TEXT, top TEXT, name TEXT, content TEXT, PRIMARY KEY (role, top, "
      "name))");
  _database.run("CREATE TABLE IF NOT EXISTS secret (role TEXT, name TEXT, content TEXT, PRIMARY KEY (role, name))");
  // Answered by the core itself.
  own(kRequestPlayerInfo, std::source_location::current());
  restoreSecrets(_house);
  keepZone();
  _settings.timeOffset = std::as_const(_house).secret(kTimeOffset).integer(_settings.timeOffset);
  _lastDay = gameDay();
  _world = _host.makeWorld();
  get<MakersClock>().setOffset = [this](std::int64_t offset) {
    _house.secret(kTimeOffset) = _settings.timeOffset = offset;
    _world->setServerOffset(offset);
    for (const auto& [role, record] : _players) record->world().setServerOffset(offset);
    tell(online(), kServerTime, Value::map({{"millis", millis()}}));
  };
  get<MakersClock>().beginDay = [this](PlayerData& player) {
    player.secret(kLivedDays) = gameDay() - 1;
    turnDay(player);
  };
  hear(kServerTime, [this](PlayerData& player, const Value&) {
    tell({&player}, kServerTime, Value::map({{"millis", millis()}}));
  });
}

GameServer::~GameServer() { endServices(); }

// --- what features bring

void GameServer::own(int opcode, const std::source_location& owner) {
  const std::string place = std::string(owner.file_name()) + ":" + std::to_string(owner.line());
  const auto [first, isNew] = _owners.emplace(opcode, place);
  if (!isNew) throw std::logic_error(std::to_string(opcode) + " belongs to " + first->second + " and to " + place);
}
void GameServer::handle(int opcode, std::function<Answer(Request)> handler, std::source_location owner) {
  own(opcode, owner);
  _handlers.emplace(opcode, std::move(handler));
}
std::vector<int> GameServer::opcodes() const {
  std::vector<int> all;
  for (const auto& [opcode, handler] : _handlers) all.push_back(opcode);
  return all;
}
void GameServer::onRequest(std::function<int(PlayerData&, int)> check) { _checks.push_back(std::move(check)); }
void GameServer::beforehand(int opcode, std::function<void(PlayerData&)> work) {
  _beforehand.emplace(opcode, std::move(work));
}
void GameServer::onSync(std::function<void(PlayerData&, const Value&, const Value&)> callback) {
  _syncs.push_back(std::move(callback));
}
void GameServer::onDeed(std::function<void(PlayerData&, const Deed&)> callback) {
  _deeds.push_back(std::move(callback));
}
void GameServer::onNewPlayer(std::function<void(PlayerData&)> callback) { _newPlayer.push_back(std::move(callback)); }
void GameServer::onLogin(std::function<void(PlayerData&)> callback) { _login.push_back(std::move(callback)); }
void GameServer::onNewDay(std::function<void(PlayerData&)> callback) { _newDay.push_back(std::move(callback)); }
void GameServer::onPoll(std::function<void()> callback) { _polls.push_back(std::move(callback)); }
void GameServer::hear(int op, std::function<void(PlayerData&, const Value&)> listener, std::source_location owner) {
  own(op, owner);
  _heard.emplace(op, std::move(listener));
}
void GameServer::tell(const std::vector<PlayerData*>& whom, int op, const Value& data) { _outbox.tell(whom, op, data); }

// --- players

PlayerData* GameServer::player(std::string_view roleId) { return find(roleId); }

bool GameServer::isHere(std::string_view roleId) const {
  const auto known = _players.find(roleId);
  return known != _players.end() && known->second->online();
}

std::vector<std::string> GameServer::roleIds() const {
  std::vector<std::string> ids;
  for (auto& row : _database.query("SELECT role FROM player ORDER BY rowid")) ids.push_back(std::move(row[0]));
  return ids;
}

Value GameServer::read(std::string_view roleId, std::string_view path) const {
  // Whoever is in memory may have changed since the last commit.
  const auto known = _players.find(roleId);
  if (known != _players.end()) return known->second->at(path);
  std::string_view rest = path;
  const std::string_view top = tree::takeStep(rest), name = tree::takeStep(rest);
  const auto rows =
      rowsOf(roleId, "SELECT content FROM branch WHERE role = ? AND top = ? AND name = ?", {roleId, top, name});
  return rows.empty() ? Value() : tree::at(restored(roleId, path, rows[0][0]), rest);
}

std::vector<std::pair<std::string, Value>> GameServer::readAll(std::string_view path) const {
  std::vector<std::pair<std::string, Value>> all;
  std::string_view rest = path;
  const std::string_view top = tree::takeStep(rest), name = tree::takeStep(rest);
  std::vector<Database::Row> rows;
  try {
    rows = _database.query(
        "SELECT player.role, content FROM player LEFT JOIN branch ON branch.role = player.role AND top = ? AND name = "
        "? "
        "ORDER BY player.rowid",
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
    const auto known = _players.find(row[0]);
    Value value = known != _players.end() ? known->second->at(path)
                  : row[1].empty()        ? Value()
                                          : tree::at(restored(row[0], path, row[1]), rest);
    all.emplace_back(std::move(row[0]), std::move(value));
  }
  return all;
}

Value GameServer::readSecret(std::string_view roleId, std::string_view key) const {
  const auto known = _players.find(roleId);
  if (known != _players.end()) return std::as_const(*known->second).secret(key);
  const auto rows = rowsOf(roleId, "SELECT content FROM secret WHERE role = ? AND name = ?", {roleId, key});
  return rows.empty() ? Value() : restored(roleId, key, rows[0][0]);
}

std::vector<std::pair<std::string, Value>> GameServer::readAllSecrets(std::string_view key) const {
  std::vector<std::pair<std::string, Value>> all;
  std::vector<Database::Row> rows;
  try {
    rows = _database.query("SELECT role, content FROM secret WHERE name = ? AND role != ''", {key});
  } catch (const DatabaseError& error) {
    if (error.reason != DatabaseError::kDamaged) throw;
    for (std::string& role : roleIds())
      if (Value value = readSecret(role, key); !value.isNull()) all.emplace_back(std::move(role), std::move(value));
    return all;
  }
  for (Database::Row& row : rows) {
    const auto known = _players.find(row[0]);
    Value value = known != _players.end() ? std::as_const(*known->second).secret(key) : restored(row[0], key, row[1]);
    all.emplace_back(std::move(row[0]), std::move(value));
  }
  return all;
}

/// A row that can't be read stays as it is, for somebody who can mend it. Its owner can't play meanwhile, for half of
/// what he owns would be stored as all of it; everybody else does. Without its own data no world begins, but for what
/// can begin anew.
Value GameServer::restored(std::string_view role, std::string_view place, const std::string& content) const {
  JsonResult read = parseJson(content);
  if (!read && role.empty() && canBeginAnew(place)) {
    kLog.error("{} can't be read and begins anew: {}", place, read.error);
    _database.run("UPDATE OR REPLACE secret SET role = ? WHERE role = '' AND name = ?", {kAside, place});
  } else if (!read) {
    markDamaged(role, std::string(place) + ", " + read.error);
  }
  return std::move(read.value);
}

/// The same for a damaged page of the file, which holds some rows.
std::vector<Database::Row> GameServer::rowsOf(std::string_view role, const char* sql,
                                              std::initializer_list<Database::Argument> arguments) const {
  try {
    return _database.query(sql, arguments);
  } catch (const DatabaseError& error) {
    if (error.reason != DatabaseError::kDamaged) throw;
    markDamaged(role, error.what());
    return {};
  }
}

void GameServer::markDamaged(std::string_view role, std::string_view reason) const {
  if (role.empty())
    throw DatabaseError(DatabaseError::kDamaged,
                        "What belongs to the whole world can't be read: " + std::string(reason));
  if (_damaged.emplace(role).second) kLog.error("What {} owns can't be read: {}", role, reason);
}

void GameServer::restoreSecrets(PlayerRecord& record) {
  for (const auto& row : rowsOf(record.roleId(), "SELECT name, content FROM secret WHERE role = ?", {record.roleId()}))
    record.restoreSecret(row[0], restored(record.roleId(), row[0], row[1]));
}

PlayerRecord* GameServer::find(std::string_view roleId) {
  if (const auto known = _players.find(roleId); known != _players.end()) {
    known->second->neededAt = _clock.wallMillis();
    return known->second->tree().empty() ? nullptr : known->second.get();
  }
  if (_damaged.contains(roleId) || rowsOf(roleId, "SELECT 1 FROM player WHERE role = ?", {roleId}).empty())
    return nullptr;

  auto record = std::make_unique<PlayerRecord>(std::string(roleId), _host);
  for (const auto& row :
       rowsOf(roleId, "SELECT top, name, content FROM branch WHERE role = ? ORDER BY rowid", {roleId})) {
    const std::string path = row[1].empty() ? row[0] : row[0] + "." + row[1];
    record->restore(path, restored(roleId, path, row[2]));
  }
  restoreSecrets(*record);
  if (_damaged.contains(roleId)) return nullptr;
  record->neededAt = _clock.wallMillis();
  return _players.emplace(roleId, std::move(record)).first->second.get();
}

/// Drops from memory who is away and was not needed for a while.
void GameServer::forgetWhoLeft() {
  if (_players.size() <= kPlayersInMemory) return;
  const std::int64_t now = _clock.wallMillis();
  std::erase_if(_players, [now](const auto& entry) {
    const PlayerRecord& player = *entry.second;
    return !player.online() && std::abs(now - player.neededAt) > kMemoryMillis;
  });
}

PlayerRecord* GameServer::findOrBegin(std::string_view roleId) {
  if (PlayerRecord* known = find(roleId)) return known;
  if (_damaged.contains(roleId)) return nullptr;
  auto& record = _players[std::string(roleId)];
  if (!record) record = std::make_unique<PlayerRecord>(std::string(roleId), _host);
  return record.get();
}

std::int64_t GameServer::millis() const { return _clock.wallMillis() + _settings.timeOffset; }

std::string GameServer::zone() const {
  const auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
  const int minutes = std::abs(_settings.zoneMinutes);
  return (_settings.zoneMinutes < 0 ? "-" : "+") + twoDigits(minutes / 60) + ":" + twoDigits(minutes % 60);
}

/// Days, meals and prizes hang on it, so a world never moves to another one, wherever its file or its player goes.
void GameServer::keepZone() {
  const Value kept = std::as_const(_house).secret(kZone);
  const bool isNew = _house.secretKeys("").empty() && roleIds().empty();
  if (!isNew) _settings.zoneMinutes = kept.asInt(kFirstZone);
  if (kept.isNull()) _house.secret(kZone) = _settings.zoneMinutes;
}

std::int64_t GameServer::gameDay() const {
  return (millis() + _settings.zoneMinutes * 60'000LL - kDayStartMillis) / kDayMillis;
}

/// From now on today counts as begun for the player. True when that is new and brings something: once for each day.
bool GameServer::noteToday(PlayerData& player) const {
  const Value& lived = std::as_const(player).secret(kLivedDays);
  const std::int64_t today = gameDay();
  // A clock that is put right by some minutes around five o'clock begins no day either.
  const std::int64_t before = livedUpTo(lived, today, 1);
  if (before >= today) return false;
  // Days were lived, and today lies before them all: the clock is wrong, and brings nothing.
  const bool begins = before > 0 || lived.isNull();
  markLived(player.secret(kLivedDays), today);
  return begins;
}

void GameServer::turnDay(PlayerData& player) {
  if (!noteToday(player)) return;
  for (const auto& callback : _newDay) callback(player);
}

/// Outside of requests. Where one feature fails, the others still get their day.
void GameServer::attemptDay(PlayerData& player) {
  if (attempt([&] { turnDay(player); })) return;
  bool begins = false;
  attempt([&] { begins = noteToday(player); });
  for (std::size_t i = 0; begins && i < _newDay.size(); ++i) attempt([&] { _newDay[i](player); });
}

Answer GameServer::enter(PlayerRecord& player) {
  const bool isNew = player.tree().empty();
  if (isNew) {
    // On the player's own device the account is called as the player wants to be.
    const std::string name = _settings.onDevice ? _accounts.name(std::atoll(player.roleId().c_str())) : "";
    if (!name.empty()) player.set("player.nickname", name);
    for (const auto& callback : _newPlayer) callback(player);
  }
  player.set("player.isNew", isNew);
  turnDay(player);
  for (const auto& callback : _login) callback(player);
  return wholeDataOf(player);
}

/// One feature that fails must keep nobody out.
Answer GameServer::enterWithoutWhatFails(PlayerRecord& player) {
  attemptDay(player);
  for (const auto& callback : _login) attempt([&] { callback(player); });
  player.set("player.isNew", false);
  return wholeDataOf(player);
}

Answer GameServer::wholeDataOf(PlayerRecord& player) const {
  Value data = player.tree();
  data.set("extra", Value::map({{"timeOffset", _settings.timeOffset}}));
  player.forgetDiff();
  return data;
}

// --- requests

Value GameServer::request(std::string_view roleId, int opcode, const Value& params) {
  PlayerRecord* player = findOrBegin(roleId);
  if (!player) return Value::map({{"resCode", GS_DAMAGED}});
  if (player->tree().empty() && opcode != kRequestPlayerInfo) perform(*player, kRequestPlayerInfo, {}, nullptr, 0);
  return perform(*player, opcode, params, nullptr, 0);
}

Answer GameServer::run(PlayerRecord& player, int opcode, const Value& params) {
  try {
    if (opcode == kRequestPlayerInfo) return enter(player);
    if (player.tree().empty()) return Answer::refuse(GS_NOT_LOGGED_IN);
    const auto handler = _handlers.find(opcode);
    if (handler == _handlers.end()) {
      kLog.warn("No handler for opcode {}", opcode);
      return Answer::refuse(GS_UNKNOWN_OPCODE);
    }
    for (const auto& check : _checks)
      if (const int code = check(player, opcode)) return Answer::refuse(code);
    return handler->second({player, params});
  } catch (const std::exception& error) {
    kLog.error("Opcode {} failed for {}: {}", opcode, player.roleId(), error.what());
    return Answer::refuse(GS_SERVER_ERROR);
  }
}

Value GameServer::perform(PlayerRecord& player, int opcode, const Value& params, const Session* session,
                          std::uint32_t number) {
  // Stores what was changed before, outside of any request: if this one is undone, that stays.
  attempt([] {});
  if (const auto work = _beforehand.find(opcode); work != _beforehand.end() && !player.tree().empty())
    attempt([&] { work->second(player); });
  _asked(player, opcode, params);
  player.forgetReason();
  Answer answer = run(player, opcode, params);
  if (answer.resCode != GS_SUCCESS) {
    rollback();
    if (answer.afterRefusal) attempt([&] { answer.afterRefusal(player); });
  }
  if (opcode == kRequestPlayerInfo && answer.resCode != GS_SUCCESS && !player.tree().empty())
    answer = enterWithoutWhatFails(player);

  Value body = Value::map({{"resCode", answer.resCode}, {"data", answer.data}});
  if (!answer.desc.empty()) body.set("desc", answer.desc);
  if (const std::string reason = player.reason(answer.resCode); !reason.empty()) body.set("reason", reason);
  player.diff().addTo(body);
  std::function<void()> storeAnswer;
  if (session && opcode == kRequestPlayerInfo && answer.resCode == GS_SUCCESS)
    storeAnswer = [&] {
      _database.run("UPDATE player SET session = ? WHERE role = ?", {session->id, player.roleId()});
      _outbox.forget(player);
    };
  else if (session && !_touched.empty())
    storeAnswer = [&] { _outbox.keepAnswer(*session, number, body); };
  try {
    commit(&player, storeAnswer);
  } catch (const std::exception& error) {
    kLog.error("{}", error.what());
    rollback();
    return Value::map({{"resCode", GS_SERVER_ERROR}});
  }
  return body;
}

// --- storage

void GameServer::commit(const PlayerRecord* asking, const std::function<void()>& storeAnswer) {
  if (!_touched.empty() || storeAnswer) {
    storing()();
    Database::Transaction transaction(_database);
    for (PlayerRecord* player : _touched) {
      store(*player);
      if (player != asking && !player->diff().empty()) {
        Value content = Value::map();
        player->diff().addTo(content);
        _outbox.push(*player, kPushPlayerData, std::move(content));
      }
      for (const auto& push : player->pushes()) _outbox.push(*player, push.op, push.data);
    }
    _shelf.store();
    if (storeAnswer) storeAnswer();
    transaction.commit();
    for (PlayerRecord* player : _touched) player->commit();
    _touched.clear();
    settled()(true);
    _shelf.forgetChanges();
  }
  _outbox.sendOrDrop(true);
}

void GameServer::rollback() {
  _outbox.sendOrDrop(false);
  _shelf.forgetChanges();
  if (_touched.empty()) return;
  for (PlayerRecord* player : _touched) player->rollback();
  _touched.clear();
  settled()(false);
}

void GameServer::store(PlayerRecord& player) {
  const std::string& role = player.roleId();
  if (&player != &_house) _database.run("INSERT OR IGNORE INTO player (role) VALUES (?)", {role});

  // Rows hold what stands two steps below the root: small enough to write often, large enough to be few.
  std::map<std::string_view, std::vector<std::string_view>> branches;
  for (std::string_view path : player.changedPaths()) {
    const std::string_view top = tree::takeStep(path);
    branches[top].push_back(tree::takeStep(path));
  }
  for (auto& [top, names] : branches) {
    const Value& branch = player.tree()[top];
    const bool whole = std::ranges::find(names, "") != names.end();
    if (whole || branch.empty()) {
      _database.run("DELETE FROM branch WHERE role = ? AND top = ?", {role, top});
      names.clear();
      for (const auto& [name, content] : branch.members()) names.push_back(name);
      if (names.empty() && player.tree().contains(top)) names.push_back("");
    } else {
      _database.run("DELETE FROM branch WHERE role = ? AND top = ? AND name = ''", {role, top});
    }
    std::ranges::sort(names);
    names.erase(std::unique(names.begin(), names.end()), names.end());
    for (const std::string_view name : names) {
      const Value* content = name.empty() ? &branch : branch.find(name);
      if (content)
        _database.run(
            "INSERT INTO branch VALUES (?, ?, ?, ?) ON CONFLICT (role, top, name) DO UPDATE SET content = "
            "excluded.content",
            {role, top, name, writeJson(*content)});
      else
        _database.run("DELETE FROM branch WHERE role = ? AND top = ? AND name = ?", {role, top, name});
    }
  }
  for (const auto& [key, secret] : player.changedSecrets())
    if (secret.isNull())
      _database.run("DELETE FROM secret WHERE role = ? AND name = ?", {role, key});
    else
      _database.run("INSERT OR REPLACE INTO secret VALUES (?, ?, ?)", {role, key, writeJson(secret)});
}

// --- clients

void GameServer::arrived(Session& session) {
  if (!session.entered) return;
  // A client that comes back sends no login, and it may come back on another day.
  attemptDay(*session.player);
  _outbox.sendAll(session);
}

void GameServer::received(Session& session, const Envelope& envelope) {
  if (envelope.kind == Envelope::kRequest) {
    answer(session, envelope);
  } else if (envelope.kind == Envelope::kSeen) {
    _outbox.seen(session, envelope);
  } else if (envelope.kind == Envelope::kTold && session.entered && envelope.content.size() <= kLongestTold) {
    const auto listener = _heard.find(static_cast<int>(envelope.opcode));
    const Value said = parseJson(envelope.content, kMessageLimits).value;
    if (listener != _heard.end()) attempt([&] { listener->second(*session.player, said); });
  }
}

void GameServer::answer(Session& session, const Envelope& envelope) {
  if (_outbox.answerAgain(session, envelope.number)) return;
  const int opcode = static_cast<int>(envelope.opcode);
  const auto frame = decodeRequest(envelope.content);
  Value body;
  if (!frame) {
    kLog.warn("{} sent a request {} that can't be read", session.player->roleId(), opcode);
    body = Value::map({{"resCode", GS_BAD_REQUEST}});
  } else if (frame->roleId != session.player->roleId() || (!session.entered && opcode != kRequestPlayerInfo)) {
    body = Value::map({{"resCode", GS_NOT_LOGGED_IN}});
  } else if (_settings.assetVersion && frame->version != "dev" &&
             frame->version != std::to_string(_settings.assetVersion)) {
    body = Value::map({{"resCode", GS_VERSION_NOMATCH}});
  } else {
    // A new day reaches everybody one after another. Whoever asks for something gets it before.
    if (session.entered) attemptDay(*session.player);
    body = perform(*session.player, opcode, frame->params, &session, envelope.number);
    if (opcode == kRequestPlayerInfo && body["resCode"].integer() == GS_SUCCESS) session.entered = true;
  }
  session.send(Envelope::kAnswer, writeJson(body), envelope.number);
  if (opcode == kRequestPlayerInfo && session.entered) _outbox.sendAll(session);
}

void GameServer::forEverybody(std::function<void(PlayerData&)> work) {
  Round& round = _rounds.emplace_back(std::move(work));
  for (const PlayerData* player : online()) round.roles.push_back(player->roleId());
}

void GameServer::visitSome() {
  const auto end = std::chrono::steady_clock::now() + kVisitTime;
  for (int visits = 0; !_rounds.empty() && (visits < kVisits || std::chrono::steady_clock::now() < end);) {
    Round& round = _rounds.front();
    if (round.roles.empty()) {
      _rounds.pop_front();
      continue;
    }
    const auto player = _players.find(round.roles.back());
    round.roles.pop_back();
    if (player == _players.end() || !player->second->online()) continue;
    attempt([&] { round.work(*player->second); });
    ++visits;
  }
}

void GameServer::poll() {
  const auto today = gameDay();
  const bool dayTurned = std::exchange(_lastDay, today) != today;
  attempt([] {});
  if (dayTurned) {
    forEverybody([this](PlayerData& player) { attemptDay(player); });
    visitSome();
  }
  for (const auto& work : _polls) attempt(work);
  visitSome();

  _outbox.send();
  _sessions.poll();
  if (const std::int64_t now = _clock.wallMillis(); std::abs(now - _tidiedAt) >= kTidyMillis) {
    _tidiedAt = now;
    attempt([this] { _outbox.forgetSeen(); });
    forgetWhoLeft();
  }
}

/// Changes outside of any request: nobody waits for an error, so it goes into the log.
bool GameServer::attempt(const std::function<void()>& work) {
  try {
    work();
    commit(nullptr);
    return true;
  } catch (const std::exception& error) {
    kLog.error("{}", error.what());
    rollback();
    return false;
  }
}

}  // namespace qel
