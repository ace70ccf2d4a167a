/*
 * Runs the requests of clients and sees to it that memory, database and what clients are told
 * change together. A request passes through received(), answer(), perform() and run(), which calls
 * the feature's handler. Players changed on the way gather in _touched, and commit() or rollback()
 * settles all of them at once. Work outside requests goes through attempt(), which ends in one of
 * the same two ways. poll() drives what nobody asks for: the turn of the day, rounds over the
 * players online, waiting messages and tidying.
 */
#include "server/core/GameServer.h"

#include <stdexcept>
#include <utility>

#include "common/Edition.h"
#include "common/Json.h"
#include "common/Log.h"
#include "legs/TimeUtil.h"
#include "protocol/Frame.h"
#include "protocol/ServerTime.h"
#include "server/core/DebugClock.h"
#include "server/core/Lived.h"

namespace qel {

namespace {

const Log kLog("server");

// Bytes of a message for hear(). Longer ones are ignored.
constexpr std::size_t kLongestTold = 4096;
// The pause before poll() again drops players from memory and deletes messages that clients have.
constexpr std::int64_t kTidyMillis = 1000;
// A secret: milliseconds that the game runs ahead of the real clock.
constexpr const char* kTimeOffset = "core.timeOffset";
// A secret: minutes east of UTC.
constexpr const char* kZone = "core.zone";
// A secret: the edition of the newest program that has written here.
constexpr const char* kWrittenBy = "core.edition";
// Seconds that the work of forEverybody() may take in each poll. It is always done for kLeastPlayersAtOnce players.
constexpr double kRoundSeconds = 0.001;
constexpr int kLeastPlayersAtOnce = 5;

}  // namespace

GameServer::GameServer(Database& database, Accounts& accounts, const Clock& clock, MakeWorld makeWorld,
                       const ServerSettings& settings)
    : _database(database),
      _accounts(accounts),
      _clock(clock),
      _settings(settings),
      _zoneMinutes(settings.zoneMinutes),
      _players(database, clock, _host),
      _sessions(database, accounts, clock, _settings,
                {.player = [this](std::string_view role) { return _players.findOrBegin(role); },
                 .welcome =
                     [this] {
                       return Value::map({{"millis", millis()}, {"zone", zone()}});
                     },
                 .arrived = [this](Session& session) { arrived(session); },
                 .received = [this](Session& session, const Envelope& envelope) { received(session, envelope); },
                 .left =
                     [this](PlayerRecord& player) {
                       for (const auto& callback : _leaving) attempt([&] { callback(player); });
                     }}),
      _outbox(database, _sessions),
      _archive(database) {
  _host.makeWorld = [this, makeWorld = std::move(makeWorld)] {
    auto world = makeWorld();
    world->setServerOffset(_timeOffset);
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

  // The login has no handler: run() answers it.
  claimOpcode(kRequestPlayerInfo, std::source_location::current());
  // The order counts: the next steps read secrets of the server data, makeWorld() needs the zone
  // and the offset, and gameDay() needs _world. checkEdition() comes before loadZone(), which may
  // write.
  _players.restoreServerData(_serverData);
  checkEdition();
  loadZone();
  _timeOffset = std::as_const(_serverData).secret(kTimeOffset).integer();
  _world = _host.makeWorld();
  _lastDay = gameDay();
  // The secret carries the offset over to the next start. Worlds in memory are changed one by one,
  // and later ones get it from makeWorld().
  get<DebugClock>().setOffset = [this](std::int64_t offset) {
    _serverData.secret(kTimeOffset) = _timeOffset = offset;
    _world->setServerOffset(offset);
    _players.eachInMemory([offset](PlayerRecord& player) { player.world().setServerOffset(offset); });
    tell(online(), kServerTime, Value::map({{"millis", millis()}}));
  };
  // Leaves yesterday as the only lived day, so that noteToday() takes today as new: on day 100 the
  // list becomes {99}.
  get<DebugClock>().beginDay = [this](PlayerData& player) {
    player.secret(kLivedDays) = Value::list({gameDay() - 1});
    turnDay(player);
  };
  hear(kServerTime, [this](PlayerData& player, const Value&) {
    tell({&player}, kServerTime, Value::map({{"millis", millis()}}));
  });
}

GameServer::~GameServer() { endServices(); }

// --- what features bring

void GameServer::claimOpcode(int opcode, const std::source_location& owner) {
  const std::string place = std::string(owner.file_name()) + ":" + std::to_string(owner.line());
  // emplace() keeps the first owner, so the error can name both places. Requests and the messages
  // of hear() share this map: a number used by one can't be used by the other.
  const auto [first, isNew] = _owners.emplace(opcode, place);
  if (!isNew) throw std::logic_error(std::to_string(opcode) + " belongs to " + first->second + " and to " + place);
}
void GameServer::handle(int opcode, std::function<Answer(Request)> handler, std::source_location owner) {
  claimOpcode(opcode, owner);
  _handlers.emplace(opcode, std::move(handler));
}
std::vector<int> GameServer::opcodes() const {
  std::vector<int> all;
  for (const auto& [opcode, handler] : _handlers) all.push_back(opcode);
  return all;
}
// A check returns 0 to let the request pass, or the code to refuse it with. The first code other
// than 0 decides, and later checks don't run.
void GameServer::onRequest(std::function<int(PlayerData&, int)> check) { _checks.push_back(std::move(check)); }
void GameServer::beforeRequest(int opcode, std::function<void(PlayerData&)> work) {
  _beforeRequest.emplace(opcode, std::move(work));
}
void GameServer::onSync(std::function<void(PlayerData&, const Value&, const Value&)> callback) {
  _syncs.push_back(std::move(callback));
}
void GameServer::onDeed(std::function<void(PlayerData&, const Deed&)> callback) {
  _deeds.push_back(std::move(callback));
}
void GameServer::onNewPlayer(std::function<void(PlayerData&)> callback) { _newPlayer.push_back(std::move(callback)); }
void GameServer::onLogin(std::function<void(PlayerData&)> callback) { _login.push_back(std::move(callback)); }
void GameServer::onLeaving(std::function<void(PlayerData&)> callback) { _leaving.push_back(std::move(callback)); }
void GameServer::onNewDay(std::function<void(PlayerData&)> callback) { _newDay.push_back(std::move(callback)); }
void GameServer::onPoll(std::function<void()> callback) { _polls.push_back(std::move(callback)); }
void GameServer::hear(int op, std::function<void(PlayerData&, const Value&)> listener, std::source_location owner) {
  claimOpcode(op, owner);
  _listeners.emplace(op, std::move(listener));
}
void GameServer::tell(const std::vector<PlayerData*>& whom, int op, const Value& data) { _outbox.tell(whom, op, data); }

// --- players

PlayerData* GameServer::player(std::string_view roleId) { return _players.find(roleId); }

bool GameServer::isHere(std::string_view roleId) const {
  const PlayerRecord* known = _players.inMemory(roleId);
  return known && known->online();
}

std::int64_t GameServer::millis() const { return _clock.wallMillis() + _timeOffset; }

// The sign is written apart from the digits, because the remainder of a negative number is
// negative. 330 gives "+05:30"; -90 becomes 90 and gives "-01:30".
std::string GameServer::zone() const {
  const auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
  const int minutes = std::abs(_zoneMinutes);
  return (_zoneMinutes < 0 ? "-" : "+") + twoDigits(minutes / 60) + ":" + twoDigits(minutes % 60);
}

/// Refuses data that a newer program has written, because it may mean something else to this one.
void GameServer::checkEdition() {
  const std::int64_t edition = std::as_const(_serverData).secret(kWrittenBy).integer();
  if (edition > kEdition)
    throw DatabaseError(DatabaseError::kNewer, "Server data " + _settings.dataFile +
                                                   ": a newer program has played on with them, so start that one (its "
                                                   "edition is " +
                                                   std::to_string(edition) + ", this one's " +
                                                   std::to_string(kEdition) + ")");
  // Raises the mark to this program's edition and never lowers it: a higher one has thrown above.
  // Equal editions write nothing.
  if (edition < kEdition) _serverData.secret(kWrittenBy) = kEdition;
}

/// A world keeps its first time zone, also on another machine, because days, meals and prizes depend on it.
void GameServer::loadZone() {
  const Value& kept = std::as_const(_serverData).secret(kZone);
  if (kept.isNull())
    _serverData.secret(kZone) = _zoneMinutes;
  else
    _zoneMinutes = kept.asInt();
}

std::int64_t GameServer::gameDay() const { return _world->get<TimeUtil>().today(); }

/// Marks today as begun for the player. True when it brings what a new day brings, which is once for each day.
bool GameServer::noteToday(PlayerData& player) const {
  const Value& lived = std::as_const(player).secret(kLivedDays);
  const std::int64_t today = gameDay();
  const auto& time = _world->get<TimeUtil>();
  // The clock may have been set back a little, across the start of a day. If day 101 is the last
  // lived and now + kClockCorrection falls into it, day 100 isn't begun.
  if (lastLived(lived) == time.dayNumber(time.now() + kClockCorrection)) return false;
  // The latest lived day that isn't after today, or 0. On day 100, lived days 98 and 99 give 99,
  // and the day begins. Day 105 alone gives 0: today is marked but brings nothing. A player
  // without a list gets the day.
  const std::int64_t before = livedUpTo(lived, today, 0);
  if (before >= today) return false;
  // When today lies before all days that the player has lived, the clock is wrong, and the day brings nothing.
  const bool begins = before > 0 || lived.isNull();
  markLived(player.secret(kLivedDays), today);
  return begins;
}

// The day is marked before the callbacks run. When one of them throws, the caller's rollback()
// takes the mark back too, so the day can still be brought.
void GameServer::turnDay(PlayerData& player) {
  if (!noteToday(player)) return;
  for (const auto& callback : _newDay) callback(player);
}

/// turnDay() outside of requests. Where one feature fails, the others still get their day.
void GameServer::attemptDay(PlayerData& player) {
  // The first try is all or nothing. If the second of three callbacks throws, everything is
  // undone; then the day is marked alone, and each callback runs and is settled by itself. The
  // first and third keep their changes, and the second isn't tried again that day.
  if (attempt([&] { turnDay(player); })) return;
  bool begins = false;
  attempt([&] { begins = noteToday(player); });
  for (std::size_t i = 0; begins && i < _newDay.size(); ++i) attempt([&] { _newDay[i](player); });
}

Answer GameServer::logIn(PlayerRecord& player) {
  const bool isNew = player.tree().empty();
  if (isNew) {
    // On the player's own device the account's name becomes the player's.
    const std::string name = _settings.onDevice ? _accounts.name(std::atoll(player.roleId().c_str())) : "";
    if (!name.empty()) player.set("player.nickname", name);
    for (const auto& callback : _newPlayer) callback(player);
  }
  player.set("player.isNew", isNew);
  turnDay(player);
  for (const auto& callback : _login) callback(player);
  return wholeDataOf(player);
}

/// Logs in after logIn() has failed, without the callbacks that fail: one feature must keep nobody out.
Answer GameServer::logInWithoutWhatFails(PlayerRecord& player) {
  attemptDay(player);
  for (const auto& callback : _login) attempt([&] { callback(player); });
  // Only players who had data before come here: when a first login fails, rollback() leaves the
  // tree empty, and perform() lets the refusal stand.
  player.set("player.isNew", false);
  return wholeDataOf(player);
}

Answer GameServer::wholeDataOf(PlayerRecord& player) const {
  Value data = player.tree();
  data.set("extra", Value::map({{"timeOffset", _timeOffset}}));
  // The answer has the whole tree, so perform() needn't add the same changes as a diff.
  player.forgetDiff();
  return data;
}

// --- requests

Value GameServer::request(std::string_view roleId, int opcode, const Value& params) {
  PlayerRecord* player = _players.findOrBegin(roleId);
  if (!player) return Value::map({{"resCode", GS_DAMAGED}});
  // A caller without a session needs no login of its own: this one is done first and its answer
  // dropped. If it fails, the tree stays empty, and run() refuses the request.
  if (player->tree().empty() && opcode != kRequestPlayerInfo) perform(*player, kRequestPlayerInfo, {}, nullptr, 0);
  return perform(*player, opcode, params, nullptr, 0);
}

Answer GameServer::run(PlayerRecord& player, int opcode, const Value& params) {
  try {
    if (opcode == kRequestPlayerInfo) return logIn(player);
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
  // Earlier changes are stored first, so that they stay if this request is undone.
  storeOutsideRequests();
  // Settled by itself before the request runs, so a refusal doesn't undo it.
  if (const auto work = _beforeRequest.find(opcode); work != _beforeRequest.end() && !player.tree().empty())
    attempt([&] { work->second(player); });
  _asked(player, opcode, params);
  player.forgetReason();
  Answer answer = run(player, opcode, params);
  // Any refusal undoes the handler's changes, so a handler may change first and check afterwards,
  // as the one for saving custom data does. afterRefusal runs after that, and what it changes
  // stays.
  if (answer.resCode != GS_SUCCESS) {
    rollback();
    if (answer.afterRefusal) attempt([&] { answer.afterRefusal(player); });
  }
  if (opcode == kRequestPlayerInfo && answer.resCode != GS_SUCCESS && !player.tree().empty())
    answer = logInWithoutWhatFails(player);

  Value body = Value::map({{"resCode", answer.resCode}, {"data", answer.data}});
  if (!answer.desc.empty()) body.set("desc", answer.desc);
  if (const std::string reason = player.reason(answer.resCode); !reason.empty()) body.set("reason", reason);
  player.diff().addTo(body);
  std::function<void()> storeAnswer;
  // What storeAnswer writes goes into the transaction of the changes, so a kept answer and its
  // changes are stored or lost together. When a request has touched nobody, there are no changes
  // to guard, and its answer isn't stored.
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
    // Comes before the loop, so players whom this changes are stored too.
    beforeStoring()();
    Database::Transaction transaction(_database);
    for (PlayerRecord* player : _touched) {
      _players.store(*player);
      // The asking player finds the changes in the answer. Others get them as a push, and so does
      // everybody when attempt() commits, because it passes no asking player.
      if (player != asking && !player->diff().empty()) {
        Value content = Value::map();
        player->diff().addTo(content);
        _outbox.push(*player, kPushPlayerData, std::move(content));
      }
      for (const auto& push : player->pushes()) _outbox.push(*player, push.op, push.data);
    }
    _archive.store();
    if (storeAnswer) storeAnswer();
    transaction.commit();
    // Memory is settled only after the database. If anything above throws, _touched is still full,
    // and rollback() can undo all of it.
    for (PlayerRecord* player : _touched) player->commit();
    _touched.clear();
    settled()(true);
    _archive.forgetChanges();
  }
  // Comes after the transaction, so that clients don't hear of something that is undone.
  _outbox.sendOrDrop(true);
}

void GameServer::rollback() {
  // Comes before the test of _touched, because messages and archive contents can exist without a
  // changed player.
  _outbox.sendOrDrop(false);
  _archive.forgetChanges();
  if (_touched.empty()) return;
  for (PlayerRecord* player : _touched) player->rollback();
  _touched.clear();
  settled()(false);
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
    _outbox.noteSeen(session, envelope);
  } else if (envelope.kind == Envelope::kTold && session.entered && envelope.content.size() <= kLongestTold) {
    const auto listener = _listeners.find(static_cast<int>(envelope.opcode));
    const Value said = parseJson(envelope.content, kMessageLimits).value;
    if (listener != _listeners.end()) attempt([&] { listener->second(*session.player, said); });
  }
}

void GameServer::answer(Session& session, const Envelope& envelope) {
  // A client may repeat a request whose answer it missed. It gets the answer again, and the
  // request doesn't run, so nothing is paid or won twice.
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
    // Applies to the login too. An assetVersion of 0 turns the test off, and "dev" passes it; with
    // 12 on the server, a client that says "11" is refused.
    body = Value::map({{"resCode", GS_VERSION_NOMATCH}});
  } else {
    // A new day reaches players one after another. One who asks for something gets it before the request runs.
    if (session.entered) attemptDay(*session.player);
    body = perform(*session.player, opcode, frame->params, &session, envelope.number);
    // perform() has committed by now: had storing failed, the code would be GS_SERVER_ERROR, and
    // the session would not count as entered.
    if (opcode == kRequestPlayerInfo && body["resCode"].integer() == GS_SUCCESS) session.entered = true;
  }
  std::string content = writeJson(body);
  session.send(Envelope::kAnswer, content, envelope.number);
  _outbox.remember(session, envelope.number, std::move(content));
  if (opcode == kRequestPlayerInfo && session.entered) _outbox.sendAll(session);
}

void GameServer::forEverybody(std::function<void(PlayerData&)> work) {
  // Keeps role ids instead of pointers, because players may leave memory before their turn.
  // Whoever comes online later isn't in the round.
  Round& round = _rounds.emplace_back(std::move(work));
  for (const PlayerData* player : online()) round.roles.push_back(player->roleId());
}

void GameServer::continueRounds() {
  const double end = _clock.seconds() + kRoundSeconds;
  // Makes at least 5 visits, then more until the millisecond is over. With 0.4 ms each it ends
  // after 5 visits, or 2 ms; with 0.05 ms each, after about 20.
  for (int visits = 0; !_rounds.empty() && (visits < kLeastPlayersAtOnce || _clock.seconds() < end);) {
    Round& round = _rounds.front();
    if (round.roles.empty()) {
      _rounds.pop_front();
      continue;
    }
    PlayerRecord* player = _players.inMemory(round.roles.back());
    round.roles.pop_back();
    if (!player || !player->online()) continue;
    attempt([&] { round.work(*player); });
    ++visits;
  }
}

void GameServer::poll() {
  const auto today = gameDay();
  const bool dayTurned = std::exchange(_lastDay, today) != today;
  storeOutsideRequests();
  if (dayTurned) {
    forEverybody([this](PlayerData& player) { attemptDay(player); });
    continueRounds();
  }
  for (const auto& work : _polls) attempt(work);
  continueRounds();

  _outbox.send();
  _sessions.poll();
  // abs() covers a clock that was set back: from 10000 to 4000 the distance is 6000, so tidying
  // doesn't wait until 11000 comes round again.
  if (const std::int64_t now = _clock.wallMillis(); std::abs(now - _tidiedAt) >= kTidyMillis) {
    // Tidies up a little at a time, and goes on at the next poll, without the pause, until nothing is left.
    bool isTidy = _players.forgetWhoLeft();
    // deleteSeen() stands first so that it runs even when there are still players to drop.
    attempt([&] { isTidy = _outbox.deleteSeen() && isTidy; });
    if (isTidy) _tidiedAt = now;
  }
}

/// Changes outside of any request: nobody waits for an error, so it goes into the log.
bool GameServer::attempt(const std::function<void()>& work) {
  try {
    work();
    // Settles everything in _touched, not only what `work` has changed, so it mustn't run in the
    // middle of a handler: that would store half a request. A failing commit counts as failing
    // work.
    commit(nullptr);
    return true;
  } catch (const std::exception& error) {
    kLog.error("{}", error.what());
    rollback();
    return false;
  }
}

}  // namespace qel
