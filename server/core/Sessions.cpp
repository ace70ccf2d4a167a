#include "server/core/Sessions.h"

#include <algorithm>

#include "common/Edition.h"
#include "common/Json.h"
#include "common/Log.h"
#include "protocol/ResultCode.h"

namespace qel {
namespace {

const Log kSessionLog("server");

// Seconds in which a new connection has to say hello. A silent one must not keep a socket from others.
constexpr double kHelloSeconds = 15;
// In each second an account may keep the server busy for ServerSettings::share milliseconds. It may use up the shares
// of this many seconds at once; a busy evening never comes near that.
constexpr int kShares = 40;
// All accounts of one address together have this many shares a second, and may use up those of kSecondsOfAnAddress
// seconds at once. A class at school plays with a fraction of one share.
constexpr int kSharesOfAnAddress = 4, kSecondsOfAnAddress = 4;
// Messages that can wait for one client, which has at most 32 unanswered requests.
constexpr std::size_t kMostWaiting = 100;
constexpr std::size_t kLargestMessage = 1u << 20;

}  // namespace

void Session::refuse(int code) {
  send(Envelope::kWelcome, writeJson(Value::map({{"resCode", code}})));
  closed = true;
}

void Sessions::accept(std::unique_ptr<Channel> channel) {
  Session& session = *_all.emplace_back(std::make_unique<Session>());
  session.channel = std::move(channel);
  session.since = _clock.seconds();
  session.connections.push_back(session.channel->received().connect([this, &session](std::string_view message) {
    if (!session.closed) attempt(session, [&] { receive(session, message); });
  }));
  session.connections.push_back(session.channel->lost().connect([&session] { session.closed = true; }));
}

/// Runs work of one session. If it throws, only this session ends.
void Sessions::attempt(Session& session, const std::function<void()>& work) {
  try {
    work();
  } catch (const std::exception& error) {
    kSessionLog.error("{}", error.what());
    const auto* ofData = dynamic_cast<const DatabaseError*>(&error);
    session.refuse(ofData && ofData->reason == DatabaseError::kDamaged ? GS_DAMAGED : GS_SERVER_ERROR);
  }
}

void Sessions::receive(Session& session, std::string_view message) {
  const auto envelope = decodeEnvelope(message);
  if (!envelope) return session.refuse(GS_BAD_REQUEST);
  if (envelope->kind == Envelope::kHello)
    return handleHello(session, parseJson(envelope->content, kMessageLimits).value);
  if (!session.player) return session.refuse(GS_NOT_LOGGED_IN);
  if (session.waiting.empty() && hasTimeLeft(session)) return handleMessage(session, *envelope);
  session.waitingBytes += message.size();
  if (session.waiting.size() >= kMostWaiting || session.waitingBytes > kLargestMessage) {
    kSessionLog.warn("{} asks without a pause and was sent away", session.player->roleId());
    return session.refuse(GS_BAD_REQUEST);
  }
  session.waiting.emplace_back(message);
}

/// Handles messages that have to wait. The client that was served last comes last, because accounts of one address
/// share its time, and a greedy one would leave nothing for the others.
void Sessions::handleWaiting() {
  std::vector<Session*> waiting;
  for (const auto& session : _all)
    if (!session->waiting.empty()) waiting.push_back(session.get());
  std::ranges::stable_sort(waiting, {}, [this](const Session* session) {
    const auto debt = _debts.find(session->player->roleId());
    return debt == _debts.end() ? 0.0 : debt->second.at;
  });
  for (Session* session : waiting) attempt(*session, [&] { handleWaiting(*session); });
}

void Sessions::handleWaiting(Session& session) {
  while (!session.waiting.empty() && !session.closed && hasTimeLeft(session)) {
    const std::string message = std::move(session.waiting.front());
    session.waiting.pop_front();
    session.waitingBytes -= message.size();
    handleMessage(session, *decodeEnvelope(message));
  }
}

void Sessions::handleMessage(Session& session, const Envelope& envelope) {
  const double before = _clock.workedMillis();
  _host.received(session, envelope);
  if (_settings.share == 0) return;
  const double worked = _clock.workedMillis() - before;
  const auto charge = [this](const std::string& whom, double millis) {
    _debts[whom] = {debt(whom) + millis, _clock.seconds()};
  };
  charge(session.player->roleId(), worked);
  if (const std::string from = session.channel->from(); !from.empty()) charge(from, worked / kSharesOfAnAddress);
}

bool Sessions::hasTimeLeft(const Session& session) const {
  return _settings.share == 0 || (debt(session.player->roleId()) < kShares * _settings.share &&
                                  debt(session.channel->from()) < kSecondsOfAnAddress * _settings.share);
}

double Sessions::debt(const std::string& whom) const {
  const auto found = _debts.find(whom);
  if (found == _debts.end()) return 0;
  return std::max(0.0, found->second.millis - (_clock.seconds() - found->second.at) * _settings.share);
}

void Sessions::handleHello(Session& session, const Value& hello) {
  const std::string role = hello["role"].text();
  const std::string ticket = hello["ticket"].text();
  session.id = hello["session"].text();
  if (session.player || session.id.size() > 64) return session.refuse(GS_BAD_REQUEST);
  if (!_settings.closed.empty()) return session.refuse(GS_CLOSED);
  // Fights would end otherwise on a client of another edition. One that was open while the server was renewed comes
  // here without having asked for the version.
  if (hello["edition"].integer() != kEdition) return session.refuse(GS_VERSION_NOMATCH);
  const auto account = _accounts.owner(ticket);
  const bool allowed = account ? role == std::to_string(*account) + "_" + std::to_string(_settings.id)
                               : ticket.empty() && _settings.openRoles && !role.empty() && role.size() <= 64;
  if (!allowed) return session.refuse(GS_NOT_LOGGED_IN);

  const auto stored = _database.query("SELECT session FROM player WHERE role = ?", {role});
  session.entered = !session.id.empty() && !stored.empty() && stored[0][0] == session.id;
  // The client is past its login, but what it shows isn't true any more: another client has played on since it lost its
  // connection, or more has changed than is kept for it.
  if (hello["entered"].present() && !session.entered)
    return session.refuse(stored.empty() || stored[0][0].empty() ? GS_NOT_LOGGED_IN : GS_KickOut);

  session.player = _host.player(role);
  if (!session.player) return session.refuse(GS_DAMAGED);
  Session*& place = _byPlayer[session.player];
  // This is the same client on a new connection.
  if (place && place->id == session.id) place->closed = true;
  if (place && !place->closed) place->refuse(GS_KickOut);
  place = &session;
  session.player->setOnline(true);
  session.channel->setLargestMessage(kLargestMessage);
  session.send(Envelope::kWelcome, writeJson(_host.welcome()));
  _host.arrived(session);
}

void Sessions::poll() {
  const std::int64_t now = _clock.wallMillis();
  bool anyClosed = false;
  handleWaiting();
  for (const auto& session : _all) {
    if (!session->player && _clock.seconds() - session->since > kHelloSeconds) session->closed = true;
    anyClosed |= session->closed;
  }
  if (_debts.size() > 2 * _all.size() + 100)
    std::erase_if(_debts, [this](const auto& entry) { return debt(entry.first) == 0; });
  if (!anyClosed) return;
  std::vector<PlayerRecord*> left;
  std::erase_if(_all, [&](const auto& session) {
    if (!session->closed) return false;
    if (const auto place = _byPlayer.find(session->player);
        place != _byPlayer.end() && place->second == session.get()) {
      session->player->setOnline(false);
      // Keeps the player in memory for a while, because a client that has lost its connection is soon back.
      session->player->neededAt = now;
      _byPlayer.erase(place);
      if (session->entered) left.push_back(session->player);
    }
    return true;
  });
  for (PlayerRecord* player : left) _host.left(*player);
}

Session* Sessions::of(const PlayerData& player) const {
  const auto found = _byPlayer.find(&player);
  return found != _byPlayer.end() && found->second->entered && !found->second->closed ? found->second : nullptr;
}

std::vector<PlayerData*> Sessions::online() const {
  std::vector<PlayerData*> there;
  for (const auto& session : _all)
    if (session->entered && !session->closed) there.push_back(session->player);
  return there;
}

}  // namespace qel
