#include "server/core/GameServer.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "common/Json.h"
#include "common/Log.h"
#include "common/Tree.h"
#include "legs/TimeUtil.h"
#include "protocol/Frame.h"

namespace qel {

namespace {

const Log kLog("server");

constexpr std::int64_t kDayMillis = 24LL * 3600 * 1000;
constexpr std::int64_t kDayStartMillis = 5LL * 3600 * 1000;
constexpr std::int64_t kKeptAnswers = 64;  // a client has at most half as many requests out
constexpr std::int64_t kKeptPushes = 200;
constexpr std::int64_t kHelloMillis = 15'000;  // whoever says nothing must not keep a socket from others

/// "+08:00"
std::string zoneText(int minutes) {
  const auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
  return (minutes < 0 ? "-" : "+") + twoDigits(std::abs(minutes) / 60) + ":" + twoDigits(std::abs(minutes) % 60);
}

void addDiff(Value& to, const tree::Diff& diff) {
  if (!diff.changes.isNull()) to.set("d", diff.changes);
  if (!diff.deletions.isNull()) to.set("del", diff.deletions);
}

/// Stored text, with its diff as the player's data stands now.
std::string renewed(const std::string& stored, const PlayerRecord& player) {
  Value content = parseJson(stored).value;
  const tree::Diff diff = tree::Diff{content["d"], content["del"]}.renewed(player.tree());
  content.erase("d");
  content.erase("del");
  addDiff(content, diff);
  return writeJson(content);
}

Value restored(const std::string& content) {
  JsonResult read = parseJson(content);
  if (!read) throw std::runtime_error("Stored player data can't be read: " + read.error);
  return std::move(read.value);
}

}  // namespace

struct GameServer::Session {
  std::unique_ptr<Channel> channel;
  std::vector<Connection> connections;
  PlayerRecord* player = nullptr;  // once the hello was accepted
  std::string id;
  bool entered = false;  // has the player's whole data, so changes to it make sense
  bool closed = false;
  std::int64_t since = 0;
  std::int64_t lastPush = 0;

  void send(Envelope::Kind kind, std::string_view content, std::uint32_t number = 0, std::uint32_t opcode = 0) {
    channel->send(encodeEnvelope({kind, number, opcode, content}));
  }
  void refuse(int code) {
    send(Envelope::kWelcome, writeJson(Value::map({{"resCode", code}})));
    closed = true;
  }
};

GameServer::GameServer(Database& database, Accounts& accounts, const Clock& clock, MakeWorld makeWorld,
                       Settings settings)
    : _database(database), _accounts(accounts), _clock(clock), _settings(settings) {
  _host.makeWorld = [this, makeWorld = std::move(makeWorld)] {
    auto world = makeWorld();
    world->setServerOffset(_settings.timeOffset);
    world->get<TimeUtil>().setZone(zoneText(_settings.zoneMinutes));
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
  _database.run(
      "CREATE TABLE IF NOT EXISTS answer (role TEXT, session TEXT, number INTEGER, content TEXT, "
      "PRIMARY KEY (role, session, number))");
  _database.run(
      "CREATE TABLE IF NOT EXISTS push (id INTEGER PRIMARY KEY AUTOINCREMENT, role TEXT, op INTEGER, content TEXT)");
  _database.run("CREATE INDEX IF NOT EXISTS push_role ON push (role)");
  _lastDay = gameDay();
  _world = _host.makeWorld();
  restoreSecrets(_house);
}

GameServer::~GameServer() { endServices(); }

// --- what features bring

void GameServer::handle(int opcode, std::function<Answer(Request)> handler) {
  if (opcode == kRequestPlayerInfo || !_handlers.emplace(opcode, std::move(handler)).second)
    throw std::logic_error("Two handlers for opcode " + std::to_string(opcode));
}
std::vector<int> GameServer::opcodes() const {
  std::vector<int> all;
  for (const auto& [opcode, handler] : _handlers) all.push_back(opcode);
  return all;
}
void GameServer::onRequest(std::function<int(PlayerData&, int)> check) { _checks.push_back(std::move(check)); }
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

// --- players

PlayerData* GameServer::player(std::string_view roleId) { return find(roleId); }

std::vector<std::string> GameServer::roleIds() const {
  std::vector<std::string> ids;
  for (auto& row : _database.query("SELECT role FROM player ORDER BY rowid")) ids.push_back(std::move(row[0]));
  return ids;
}

std::vector<PlayerData*> GameServer::online() {
  std::vector<PlayerData*> there;
  for (const auto& session : _sessions)
    if (session->entered && !session->closed) there.push_back(session->player);
  return there;
}

Value GameServer::read(std::string_view roleId, std::string_view path) const {
  // Whoever is in memory may have changed since the last commit.
  const auto known = _players.find(roleId);
  if (known != _players.end()) return known->second->at(path);
  std::string_view rest = path;
  const std::string_view top = tree::takeStep(rest), name = tree::takeStep(rest);
  const auto rows =
      _database.query("SELECT content FROM branch WHERE role = ? AND top = ? AND name = ?", {roleId, top, name});
  return rows.empty() ? Value() : tree::at(restored(rows[0][0]), rest);
}

std::vector<std::pair<std::string, Value>> GameServer::readAll(std::string_view path) const {
  std::vector<std::pair<std::string, Value>> all;
  std::string_view rest = path;
  const std::string_view top = tree::takeStep(rest), name = tree::takeStep(rest);
  for (auto& row : _database.query("SELECT player.role, content FROM player LEFT JOIN branch ON branch.role = "
                                   "player.role AND top = ? AND name = ? ORDER BY player.rowid",
                                   {top, name})) {
    const auto known = _players.find(row[0]);
    Value value = known != _players.end() ? known->second->at(path)
                  : row[1].empty()        ? Value()
                                          : tree::at(restored(row[1]), rest);
    all.emplace_back(std::move(row[0]), std::move(value));
  }
  return all;
}

void GameServer::restoreSecrets(PlayerRecord& record) {
  for (const auto& row : _database.query("SELECT name, content FROM secret WHERE role = ?", {record.roleId()}))
    record.restoreSecret(row[0], restored(row[1]));
}

PlayerRecord* GameServer::find(std::string_view roleId) {
  const auto known = _players.find(roleId);
  if (known != _players.end()) return known->second->tree().empty() ? nullptr : known->second.get();
  if (_database.query("SELECT 1 FROM player WHERE role = ?", {roleId}).empty()) return nullptr;

  auto record = std::make_unique<PlayerRecord>(std::string(roleId), _host);
  for (const auto& row :
       _database.query("SELECT top, name, content FROM branch WHERE role = ? ORDER BY rowid", {roleId}))
    record->restore(row[1].empty() ? row[0] : row[0] + "." + row[1], restored(row[2]));
  restoreSecrets(*record);
  return _players.emplace(roleId, std::move(record)).first->second.get();
}

PlayerRecord& GameServer::findOrBegin(std::string_view roleId) {
  if (PlayerRecord* known = find(roleId)) return *known;
  auto& record = _players[std::string(roleId)];
  if (!record) record = std::make_unique<PlayerRecord>(std::string(roleId), _host);
  return *record;
}

std::int64_t GameServer::millis() const { return _clock.wallMillis() + _settings.timeOffset; }

std::int64_t GameServer::gameDay() const {
  return (millis() + _settings.zoneMinutes * 60'000LL - kDayStartMillis) / kDayMillis;
}

void GameServer::turnDay(PlayerRecord& player) {
  Value& day = player.secret("core.day");
  const std::int64_t before = day.integer(), today = gameDay();
  if (day == Value(today)) return;
  day = today;
  if (today < before) return;  // a clock was turned back: what was given for today is not given again
  for (const auto& callback : _newDay) callback(player);
}

Answer GameServer::enter(PlayerRecord& player) {
  const bool isNew = player.tree().empty();
  if (isNew) {
    // People know themselves by the name they came in with.
    const std::string name = _accounts.name(std::atoll(player.roleId().c_str()));
    if (!name.empty()) player.set("player.nickname", name);
    for (const auto& callback : _newPlayer) callback(player);
  }
  player.set("player.isNew", isNew);
  turnDay(player);
  for (const auto& callback : _login) callback(player);
  Value data = player.tree();
  data.set("extra", Value::map({{"timeOffset", _settings.timeOffset}}));
  player.forgetDiff();
  return data;
}

// --- requests

Value GameServer::request(std::string_view roleId, int opcode, const Value& params) {
  PlayerRecord& player = findOrBegin(roleId);
  if (player.tree().empty() && opcode != kRequestPlayerInfo) perform(player, kRequestPlayerInfo, {}, nullptr, 0);
  return perform(player, opcode, params, nullptr, 0);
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
  attempt([] {});  // what was changed outside of requests is not this one's to undo
  _asked(player, opcode, params);
  const Answer answer = run(player, opcode, params);
  if (answer.resCode != GS_SUCCESS) rollback();

  Value body = Value::map({{"resCode", answer.resCode}, {"data", answer.data}});
  if (!answer.desc.empty()) body.set("desc", answer.desc);
  addDiff(body, player.diff());
  try {
    commit(&player, [&] {
      if (!session) return;
      if (opcode == kRequestPlayerInfo) {
        // The whole data makes older answers and changes pointless.
        _database.run("UPDATE player SET session = ? WHERE role = ?", {session->id, player.roleId()});
        _database.run("DELETE FROM answer WHERE role = ?", {player.roleId()});
        _database.run("DELETE FROM push WHERE role = ? AND op = ?", {player.roleId(), std::int64_t{kPushPlayerData}});
      } else {
        _database.run("DELETE FROM answer WHERE role = ? AND number < ?", {player.roleId(), number - kKeptAnswers});
        _database.run("INSERT OR REPLACE INTO answer VALUES (?, ?, ?, ?)",
                      {player.roleId(), session->id, std::int64_t{number}, writeJson(body)});
      }
    });
  } catch (const std::exception& error) {
    kLog.error("{}", error.what());
    rollback();
    return Value::map({{"resCode", GS_SERVER_ERROR}});
  }
  return body;
}

// --- storage

void GameServer::commit(const PlayerRecord* asking, const std::function<void()>& storeAnswer) {
  if (_touched.empty()) return;
  Database::Transaction transaction(_database);
  for (PlayerRecord* player : _touched) {
    store(*player);
    if (player != asking && !player->diff().empty()) {
      Value content = Value::map();
      addDiff(content, player->diff());
      storePush(*player, kPushPlayerData, content);
    }
    for (const auto& push : player->pushes()) storePush(*player, push.op, push.data);
  }
  if (storeAnswer) storeAnswer();
  transaction.commit();
  for (PlayerRecord* player : _touched) player->commit();
  _touched.clear();
}

void GameServer::rollback() {
  for (PlayerRecord* player : _touched) player->rollback();
  _touched.clear();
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
    const bool whole = std::find(names.begin(), names.end(), "") != names.end();
    if (whole || branch.empty()) {
      _database.run("DELETE FROM branch WHERE role = ? AND top = ?", {role, top});
      names.clear();
      for (const auto& [name, content] : branch.members()) names.push_back(name);
      if (names.empty() && player.tree().contains(top)) names.push_back("");
    } else {
      _database.run("DELETE FROM branch WHERE role = ? AND top = ? AND name = ''", {role, top});
    }
    std::sort(names.begin(), names.end());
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
    _database.run("INSERT OR REPLACE INTO secret VALUES (?, ?, ?)", {role, key, writeJson(secret)});
}

void GameServer::storePush(const PlayerRecord& player, int op, const Value& content) {
  _database.run("INSERT INTO push (role, op, content) VALUES (?, ?, ?)",
                {player.roleId(), std::int64_t{op}, writeJson(content)});
  _database.run("DELETE FROM push WHERE role = ? AND id <= ?", {player.roleId(), _database.lastId() - kKeptPushes});
  _pushesWait = true;
}

// --- connections

void GameServer::accept(std::unique_ptr<Channel> channel) {
  Session& session = *_sessions.emplace_back(std::make_unique<Session>());
  session.channel = std::move(channel);
  session.since = _clock.wallMillis();
  session.connections.push_back(session.channel->received().connect([this, &session](std::string_view message) {
    if (session.closed) return;
    try {
      receive(session, message);
    } catch (const std::exception& error) {  // one player's broken data is no reason to stop for all
      kLog.error("{}", error.what());
      session.refuse(GS_SERVER_ERROR);
    }
  }));
  session.connections.push_back(session.channel->lost().connect([&session] { session.closed = true; }));
}

void GameServer::receive(Session& session, std::string_view message) {
  const auto envelope = decodeEnvelope(message);
  if (!envelope) {
    kLog.warn("A client sent {} bytes that are no message of the game", message.size());
    return session.refuse(GS_BAD_REQUEST);
  }
  if (envelope->kind == Envelope::kHello) return greet(session, parseJson(envelope->content).value);
  if (!session.player) return session.refuse(GS_NOT_LOGGED_IN);
  if (envelope->kind == Envelope::kRequest) return answer(session, *envelope);
  if (envelope->kind == Envelope::kSeen)
    _database.run("DELETE FROM push WHERE role = ? AND id <= ?",
                  {session.player->roleId(), std::int64_t{envelope->number}});
}

void GameServer::greet(Session& session, const Value& hello) {
  const std::string role = hello["role"].text();
  const std::string ticket = hello["ticket"].text();
  session.id = hello["session"].text();
  if (session.id.size() > 64) return session.refuse(GS_BAD_REQUEST);
  const auto account = _accounts.owner(ticket);
  const bool allowed = account ? role == std::to_string(*account) + "_" + std::to_string(_settings.id)
                               : ticket.empty() && _settings.openRoles && !role.empty() && role.size() <= 64;
  if (!allowed) return session.refuse(GS_NOT_LOGGED_IN);

  const auto stored = _database.query("SELECT session FROM player WHERE role = ?", {role});
  session.entered = !session.id.empty() && !stored.empty() && stored[0][0] == session.id;
  // Somebody else has played on since this client lost its line: what it shows is not true any more.
  if (hello["entered"].present() && !session.entered) return session.refuse(GS_KickOut);

  session.player = &findOrBegin(role);
  for (const auto& other : _sessions) {
    if (other.get() == &session || other->closed || other->player != session.player) continue;
    if (other->id == session.id)
      other->closed = true;  // the same client on a new connection
    else
      other->refuse(GS_KickOut);
  }
  session.player->setOnline(true);
  if (session.entered) attempt([&] { turnDay(*session.player); });  // it comes back without a login, perhaps tomorrow

  session.send(Envelope::kWelcome,
               writeJson(Value::map({{"millis", _clock.wallMillis()}, {"zone", zoneText(_settings.zoneMinutes)}})));
  sendPushes(session);
}

void GameServer::answer(Session& session, const Envelope& envelope) {
  if (answerAgain(session, envelope.number)) return;
  const int opcode = static_cast<int>(envelope.opcode);
  const auto frame = decodeRequest(envelope.content);
  Value body;
  if (!frame) {
    kLog.warn("{} sent a request {} that can't be read", session.player->roleId(), opcode);
    body = Value::map({{"resCode", GS_BAD_REQUEST}});
  } else if (frame->roleId != session.player->roleId()) {
    body = Value::map({{"resCode", GS_NOT_LOGGED_IN}});
  } else if (_settings.assetVersion && frame->version != "dev" &&
             frame->version != std::to_string(_settings.assetVersion)) {
    body = Value::map({{"resCode", GS_VERSION_NOMATCH}});
  } else {
    if (session.entered && _lastDay != gameDay()) attempt([&] { turnDay(*session.player); });
    body = perform(*session.player, opcode, frame->params, &session, envelope.number);
    if (opcode == kRequestPlayerInfo && body["resCode"].integer() == GS_SUCCESS) session.entered = _pushesWait = true;
  }
  session.send(Envelope::kAnswer, writeJson(body), envelope.number);
}

bool GameServer::answerAgain(Session& session, std::uint32_t number) {
  const auto stored = _database.query("SELECT content FROM answer WHERE role = ? AND session = ? AND number = ?",
                                      {session.player->roleId(), session.id, std::int64_t{number}});
  if (!stored.empty()) {
    session.send(Envelope::kAnswer, renewed(stored[0][0], *session.player), number);
    return true;
  }
  // Its answer is no longer kept, so nobody knows whether it ran; it must not run twice.
  const auto newest = _database.query("SELECT coalesce(max(number), 0) FROM answer WHERE role = ? AND session = ?",
                                      {session.player->roleId(), session.id});
  if (std::stoll(newest[0][0]) - kKeptAnswers <= std::int64_t{number}) return false;
  session.send(Envelope::kAnswer, writeJson(Value::map({{"resCode", GS_BAD_REQUEST}})), number);
  return true;
}

void GameServer::sendPushes(Session& session) {
  if (!session.entered) return;
  for (const auto& row : _database.query("SELECT id, op, content FROM push WHERE role = ? AND id > ? ORDER BY id",
                                         {session.player->roleId(), session.lastPush})) {
    session.lastPush = std::stoll(row[0]);
    session.send(Envelope::kPush, renewed(row[2], *session.player), static_cast<std::uint32_t>(session.lastPush),
                 static_cast<std::uint32_t>(std::stoul(row[1])));
  }
}

void GameServer::poll() {
  const auto today = gameDay();
  const bool dayTurned = std::exchange(_lastDay, today) != today;
  attempt([] {});
  if (dayTurned)
    for (const auto& session : _sessions)
      if (session->entered && !session->closed) attempt([&] { turnDay(*session->player); });
  for (const auto& work : _polls) attempt(work);

  if (std::exchange(_pushesWait, false))
    for (const auto& session : _sessions)
      if (!session->closed) sendPushes(*session);

  for (const auto& session : _sessions) {
    if (!session->player && _clock.wallMillis() - session->since > kHelloMillis) session->closed = true;
    if (session->closed && session->player) session->player->setOnline(false);
  }
  std::erase_if(_sessions, [](const auto& session) { return session->closed; });
  for (const auto& session : _sessions)
    if (session->player) session->player->setOnline(true);
}

/// Changes outside of any request: nobody waits for an error, so it goes into the log.
void GameServer::attempt(const std::function<void()>& change) {
  try {
    change();
    commit(nullptr);
  } catch (const std::exception& error) {
    kLog.error("{}", error.what());
    rollback();
  }
}

}  // namespace qel
