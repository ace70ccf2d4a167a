#include "server/core/Outbox.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "common/Json.h"
#include "protocol/ResultCode.h"
#include "server/core/Sessions.h"

namespace qel {
namespace {

// Answers kept for a client, which has at most half as many unanswered requests.
constexpr std::int64_t kKeptAnswers = 64;
// Changes of data that wait for one player, and as many other pushes.
constexpr std::int64_t kKeptPushes = 200;
// A message of tell() to more than kCrowd players goes out over several polls, to at least kToldAtOnce players at each,
// so that answers don't wait for it. All get theirs within kPollsForACrowd polls, or soon after.
constexpr std::size_t kCrowd = 100, kToldAtOnce = 20, kPollsForACrowd = 200;
// Players whose confirmed messages are deleted at a time.
constexpr std::size_t kForgottenAtOnce = 20;

/// The message with the player's present data in place of the data that it was written with.
Value renewed(Value content, const PlayerData& player) {
  if (!content.contains("d") && !content.contains("del")) return content;
  const tree::Diff diff = tree::Diff{content["d"], content["del"]}.renewed(player.tree());
  content.erase("d");
  content.erase("del");
  diff.addTo(content);
  return content;
}

}  // namespace

Outbox::Outbox(Database& database, Sessions& sessions) : _database(database), _sessions(sessions) {
  _database.run(
      "CREATE TABLE IF NOT EXISTS answer (role TEXT, session TEXT, number INTEGER, content TEXT, "
      "PRIMARY KEY (role, session, number))");
  _database.run(
      "CREATE TABLE IF NOT EXISTS push (id INTEGER PRIMARY KEY AUTOINCREMENT, role TEXT, op INTEGER, content TEXT)");
  _database.run("CREATE INDEX IF NOT EXISTS push_role ON push (role)");
}

// --- what is stored

void Outbox::keepAnswer(const Session& session, std::uint32_t number, const Value& body) {
  const std::string& role = session.player->roleId();
  _database.run("DELETE FROM answer WHERE role = ? AND number < ?", {role, number - kKeptAnswers});
  _database.run("INSERT OR REPLACE INTO answer VALUES (?, ?, ?, ?)",
                {role, session.id, std::int64_t{number}, writeJson(body)});
}

void Outbox::remember(Session& session, std::uint32_t number, std::string answer) {
  // Long answers are lists. Their requests only read and may run twice, so these answers aren't kept.
  constexpr std::size_t kLong = 4096;
  if (answer.size() > kLong) return;
  session.answers.insert_or_assign(number, std::move(answer));
  if (session.answers.size() > kKeptAnswers) session.answers.erase(session.answers.begin());
}

void Outbox::push(PlayerRecord& player, int op, Value content) {
  const std::string& role = player.roleId();
  _database.run("INSERT INTO push (role, op, content) VALUES (?, ?, ?)", {role, std::int64_t{op}, writeJson(content)});
  const std::int64_t id = _database.lastId();
  // Changes of data are counted apart from all other pushes, because these must not push out a change.
  const bool isChange = op == kPushPlayerData;
  const auto dropped = _database.query(
      "DELETE FROM push WHERE role = ?1 AND (op = ?2) = ?3 AND id <= (SELECT id FROM push WHERE role = ?1 AND (op = "
      "?2) = ?3 ORDER BY id DESC LIMIT 1 OFFSET ?4) RETURNING id",
      {role, std::int64_t{kPushPlayerData}, std::int64_t{isChange}, kKeptPushes});
  // A client that misses a change has to log in again, which sends the whole data.
  if (isChange && !dropped.empty()) _database.run("UPDATE player SET session = '' WHERE role = ?", {role});
  _written.push_back({{&player}, id, op, std::move(content)});
}

void Outbox::forget(const PlayerRecord& player) {
  _database.run("DELETE FROM answer WHERE role = ?", {player.roleId()});
  _database.run("DELETE FROM push WHERE role = ? AND op = ?", {player.roleId(), std::int64_t{kPushPlayerData}});
}

void Outbox::tell(std::vector<PlayerData*> whom, int op, const Value& content) {
  _written.push_back({std::move(whom), 0, op, content});
}

void Outbox::sendOrDrop(bool stored) {
  if (stored) std::move(_written.begin(), _written.end(), std::back_inserter(_due));
  _written.clear();
}

// --- what goes out

void Outbox::send() {
  for (const PendingMessage& message : std::exchange(_due, {})) {
    std::vector<PlayerData*> whom = message.whom;
    std::erase_if(whom, [this](const PlayerData* player) { return !_sessions.of(*player); });
    if (whom.empty()) continue;
    if (message.id) {
      send(*_sessions.of(*whom.front()), message.id, message.op, message.content);
      continue;
    }
    Broadcast broadcast{
        std::move(whom), message.op,
        encodeEnvelope({Envelope::kTold, 0, static_cast<std::uint32_t>(message.op), writeJson(message.content)})};
    // Many players may not have got the last broadcast of this kind yet. Then this one waits behind it.
    const auto isSameKind = [&](const Broadcast& other) { return other.op == broadcast.op; };
    if (broadcast.whom.size() <= kCrowd && std::ranges::none_of(_broadcasts, isSameKind))
      sendToSome(broadcast, kCrowd);
    else
      _broadcasts.push_back(std::move(broadcast));
  }
  if (_broadcasts.empty()) return;
  std::size_t waiting = 0;
  for (const Broadcast& broadcast : _broadcasts) waiting += broadcast.whom.size();
  std::size_t most = std::max(kToldAtOnce, waiting / kPollsForACrowd);
  while (most > 0 && !_broadcasts.empty()) {
    most -= sendToSome(_broadcasts.front(), most);
    if (_broadcasts.front().whom.empty()) _broadcasts.pop_front();
  }
}

std::size_t Outbox::sendToSome(Broadcast& broadcast, std::size_t most) {
  const std::size_t some = std::min(most, broadcast.whom.size());
  for (std::size_t i = 0; i < some; ++i) {
    if (Session* session = _sessions.of(*broadcast.whom.back())) session->channel->send(broadcast.frame);
    broadcast.whom.pop_back();
  }
  return some;
}

void Outbox::send(Session& session, std::int64_t id, int op, const Value& content) {
  if (id <= session.lastPush) return;
  session.lastPush = id;
  session.send(Envelope::kPush, writeJson(renewed(content, *session.player)), static_cast<std::uint32_t>(id),
               static_cast<std::uint32_t>(op));
}

void Outbox::sendAll(Session& session) {
  // What an earlier client of the player has confirmed needn't go out again.
  if (const auto seen = _seen.find(session.player->roleId()); seen != _seen.end()) deleteSeen(seen);
  for (const auto& row : _database.query("SELECT id, op, content FROM push WHERE role = ? AND id > ? ORDER BY id",
                                         {session.player->roleId(), session.lastPush}))
    send(session, std::stoll(row[0]), std::stoi(row[1]), parseJson(row[2]).value);
}

bool Outbox::answerAgain(Session& session, std::uint32_t number) {
  const std::string& role = session.player->roleId();
  const auto lastStored = [&] {
    const char* sql = "SELECT coalesce(max(number), 0) FROM answer WHERE role = ? AND session = ?";
    return std::stoll(_database.query(sql, {role, session.id})[0][0]);
  };
  // Numbers rise, so nearly always this is a new request, and nothing has to be looked up.
  if (session.lastRequest == 0) session.lastRequest = lastStored();
  if (number > session.lastRequest) {
    session.lastRequest = number;
    return false;
  }
  const auto stored = _database.query("SELECT content FROM answer WHERE role = ? AND session = ? AND number = ?",
                                      {role, session.id, std::int64_t{number}});
  if (!stored.empty()) {
    session.send(Envelope::kAnswer, writeJson(renewed(parseJson(stored[0][0]).value, *session.player)), number);
    return true;
  }
  if (const auto answer = session.answers.find(number); answer != session.answers.end()) {
    session.send(Envelope::kAnswer, answer->second, number);
    return true;
  }
  // If this request had changed something lately, its answer would still be kept, so it may run. Of an older request
  // nobody knows whether it ran, and it must not run twice.
  if (lastStored() - kKeptAnswers <= std::int64_t{number}) return false;
  session.send(Envelope::kAnswer, writeJson(Value::map({{"resCode", GS_BAD_REQUEST}})), number);
  return true;
}

void Outbox::noteSeen(Session& session, const Envelope& envelope) {
  session.answers.erase(session.answers.begin(), session.answers.lower_bound(envelope.opcode));
  _seen[session.player->roleId()] = {session.id, envelope.number, envelope.opcode};
}

bool Outbox::deleteSeen() {
  if (_seen.empty()) return true;
  Database::Transaction transaction(_database);
  auto one = _seen.begin();
  for (std::size_t most = kForgottenAtOnce; most > 0 && one != _seen.end(); --most) one = deleteSeen(one);
  transaction.commit();
  return _seen.empty();
}

Outbox::AllSeen::iterator Outbox::deleteSeen(AllSeen::iterator one) {
  const auto& [role, seen] = *one;
  _database.run("DELETE FROM push WHERE role = ? AND id <= ?", {role, seen.push});
  _database.run("DELETE FROM answer WHERE role = ? AND session = ? AND number < ?", {role, seen.session, seen.answer});
  return _seen.erase(one);
}

}  // namespace qel
