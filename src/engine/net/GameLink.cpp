#include "engine/net/GameLink.h"

#include <algorithm>
#include <random>
#include <utility>

#include "common/Edition.h"
#include "common/Json.h"
#include "common/Log.h"
#include "protocol/Frame.h"
#include "protocol/ResultCode.h"

namespace qel {

namespace {

const Log kLog("net");

// Seconds that the server has to answer the client's greeting. Until the greeting is sent, the channel itself notices
// silence.
constexpr double kGreetingTimeout = 10;
// Seconds without the next answer after which its request is sent again. The time in which a long message arrives
// doesn't count, because over a slow line it takes minutes.
constexpr double kAnswerTimeout = 20;
// The most requests that are on their way at once. The server keeps its last 64 answers, in case the connection breaks.
constexpr std::size_t kMostOut = 32;
// After so many answers, or a push, the server is told what has arrived, but at most once in kConfirmPause seconds.
constexpr std::uint32_t kAnswersTogether = 8;
constexpr double kConfirmPause = 1;

double pauseBefore(int attempt) { return std::min(0.25 * (1 << std::min(attempt, 5)), 6.0); }

std::string makeSession() {
  std::random_device source;
  return std::to_string(source()) + "-" + std::to_string(source());
}

bool succeeded(std::string_view answer) { return parseJson(answer).value["resCode"].integer() == GS_SUCCESS; }

}  // namespace

GameLink::GameLink(Network& network, const Clock& clock) : _network(network), _clock(clock) {}
GameLink::~GameLink() = default;

void GameLink::open(Address address, std::function<void()> connected) {
  close();
  _address = std::move(address);
  _connected = std::move(connected);
  _session = makeSession();
  _lastId = 0;
  _lastPush = _confirmedPush = _confirmedAnswers = 0;
  _attempts = 0;
  _refusal = 0;
  _entered = false;
  changeState(State::Connecting);
  connect();
}

void GameLink::close() {
  _connections.clear();
  _channel.reset();
  _connected = nullptr;
  failPending(kLost);
  changeState(State::Closed);
}

void GameLink::changeState(State state) {
  if (_state == state) return;
  _state = state;
  _changed(state);
}

void GameLink::connect() {
  ++_attempts;
  _connections.clear();
  _channel = _network.connect(_address.host, _address.port);
  _connections.push_back(_channel->opened().connect([this] { greet(); }));
  _connections.push_back(_channel->received().connect([this](std::string_view message) { receive(message); }));
  _connections.push_back(_channel->lost().connect([this] { dropChannel(); }));
}

void GameLink::greet() {
  _greetedAt = _clock.seconds();
  const Value hello = Value::map({{"ticket", _address.ticket},
                                  {"role", _address.roleId},
                                  {"session", _session},
                                  {"entered", _entered},
                                  {"edition", kEdition}});
  _channel->send(encodeEnvelope({Envelope::kHello, 0, 0, writeJson(hello)}));
}

void GameLink::dropChannel() {
  _connections.clear();
  _channel.reset();
  if (_state == State::Connecting) return giveUp(kLost);
  _retryAt = _clock.seconds() + pauseBefore(_attempts);
  changeState(State::Repairing);
}

void GameLink::giveUp(Error error, int refusal) {
  _refusal = refusal;
  _connections.clear();
  _channel.reset();
  failPending(error);
  changeState(State::Lost);
}

void GameLink::failPending(Error error) {
  for (Pending& pending : std::exchange(_pending, {})) _failed.push_back({std::move(pending.answered), error});
}

void GameLink::request(int opcode, std::string payload, Answered answered) {
  if (_state == State::Closed || _state == State::Lost) {
    _failed.push_back({std::move(answered), kLost});
    return;
  }
  _pending.push_back({++_lastId, opcode, std::move(payload), std::move(answered), _clock.seconds()});
  if (_state == State::Open && _pending.size() <= kMostOut) send(_pending.back());
}

void GameLink::send(Pending& pending) {
  pending.sentAt = _clock.seconds();
  _channel->send(
      encodeEnvelope({Envelope::kRequest, pending.id, static_cast<std::uint32_t>(pending.opcode), pending.payload}));
}

void GameLink::receive(std::string_view message) {
  const auto envelope = decodeEnvelope(message);
  if (!envelope) return kLog.warn("The game server sent {} bytes that are no message of the game", message.size());

  if (envelope->kind == Envelope::kWelcome) {
    welcome(parseJson(envelope->content).value);
  } else if (envelope->kind == Envelope::kAnswer) {
    const auto found = std::ranges::find_if(_pending, [&](const Pending& p) { return p.id == envelope->number; });
    if (found == _pending.end()) return;
    _delay = _clock.seconds() - found->sentAt;
    if (found->opcode == kRequestPlayerInfo) _entered |= succeeded(envelope->content);
    // Answers come in the order of the questions.
    if (found == _pending.begin()) _heardAt = _clock.seconds();
    const Answered answered = std::move(found->answered);
    _pending.erase(found);
    // There is room for the next request that waits.
    if (_pending.size() >= kMostOut) send(_pending[kMostOut - 1]);
    if (answered) answered(kNoError, envelope->content);
  } else if (envelope->kind == Envelope::kPush && envelope->number > _lastPush) {
    _lastPush = envelope->number;
    _pushed(static_cast<int>(envelope->opcode), envelope->content);
  } else if (envelope->kind == Envelope::kTold) {
    _pushed(static_cast<int>(envelope->opcode), envelope->content);
  }
}

void GameLink::tell(int op, std::string_view content) {
  if (_state == State::Open)
    _channel->send(encodeEnvelope({Envelope::kTold, 0, static_cast<std::uint32_t>(op), content}));
}

/// Tells the server now and then which answers and pushes have arrived, so that it needn't keep them.
void GameLink::confirmReceipt() {
  const std::uint32_t answered = _pending.empty() ? _lastId + 1 : _pending.front().id;
  if (_lastPush == _confirmedPush && answered < _confirmedAnswers + kAnswersTogether) return;
  if (_clock.seconds() - _confirmedAt < kConfirmPause) return;
  _confirmedAt = _clock.seconds();
  _confirmedPush = _lastPush;
  _confirmedAnswers = answered;
  _channel->send(encodeEnvelope({Envelope::kSeen, _lastPush, answered, {}}));
}

/// Sends a request again when its answer doesn't come although the connection works. The client makes no new connection
/// for that, because a server that is merely busy would have to answer the greetings of all clients as well.
void GameLink::askAgain() {
  const double now = _clock.seconds();
  const std::size_t arrived = _channel->arriving();
  if (std::exchange(_arrived, arrived) != arrived) _heardAt = now;
  if (!_pending.empty() && now - std::max(_heardAt, _pending.front().sentAt) > kAnswerTimeout) send(_pending.front());
}

void GameLink::welcome(const Value& content) {
  if (content.has("resCode") || !content.has("millis")) {
    const int code = content["resCode"].asInt();
    kLog.warn("The game server refuses the connection with code {}", code);
    return giveUp(kRefused, code);
  }
  _serverOffset = content["millis"].integer() - _clock.wallMillis();
  _zone = content["zone"].text();
  _delay = _clock.seconds() - _greetedAt;
  _attempts = 0;
  // Waiting requests go first, so that a request made by a listener comes after them.
  for (std::size_t i = 0; i < std::min(_pending.size(), kMostOut); ++i) send(_pending[i]);
  changeState(State::Open);
  if (const auto connected = std::exchange(_connected, nullptr)) connected();
}

void GameLink::poll() {
  for (const Failed& failed : std::exchange(_failed, {}))
    if (failed.answered) failed.answered(failed.error, {});
  if (_state == State::Open) {
    confirmReceipt();
    askAgain();
  }
  const bool waiting = _state == State::Connecting || _state == State::Repairing;
  if (!waiting) return;
  if (!_channel && _clock.seconds() >= _retryAt)
    connect();
  else if (_channel && _channel->open() && _clock.seconds() - _greetedAt > kGreetingTimeout)
    dropChannel();
}

}  // namespace qel
