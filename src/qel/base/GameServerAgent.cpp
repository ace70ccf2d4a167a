#include "qel/base/GameServerAgent.h"

#include "common/Json.h"
#include "common/Log.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/Frame.h"
#include "protocol/ResultCode.h"
#include "protocol/ServerTime.h"
#include "qel/base/AlertView.h"
#include "qel/base/Client.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/ToastManager.h"
#include "qel/base/WaitingHandler.h"
#include "qel/base/WaitingManager.h"

namespace qel {

namespace {
// Seconds that a player waits for an answer before the way to the login screen is offered.
constexpr int kLongWait = 8;
// Seconds after which an answer is overdue.
constexpr float kOverdue = 2;
// Milliseconds. When the device's clock jumps by more, the server is asked for the time.
constexpr std::int64_t kClockStep = 1000;

std::string_view whyRefused(int code) {
  switch (code) {
    case GS_KickOut:
      return "Net_KickedOut_Desc";
    case GS_CLOSED:
      return "Net_Closed_Desc";
    case GS_VERSION_NOMATCH:
      return "Net_Renewed_Desc";
    default:
      return "Net_Refused_Desc";
  }
}

std::int64_t clocksApart(const Clock& clock) {
  return clock.wallMillis() - static_cast<std::int64_t>(clock.seconds() * 1000);
}
/// Handles a message of the server, and names it in any exception: see UnfitMessage.
template <class Handler>
void handleMessage(std::string_view message, int opcode, const Handler& handle) {
  try {
    handle();
  } catch (const std::exception& error) {
    throw UnfitMessage(std::string(message) + " " + std::to_string(opcode) + " makes no sense: " + error.what());
  }
}
}  // namespace

GameServerAgent::GameServerAgent(Client& client)
    : _client(client), _link(client.network(), client.clock()), _waiting(std::make_unique<WaitingHandler>()) {
  keep(_link.changed().connect([this](GameLink::State state) { stateChanged(state); }));
  keep(_link.pushed().connect([this](int op, std::string_view body) { takePush(op, body); }));
  keep(onPush(kServerTime,
              [this](const Value& push) { takeServerTime(push["millis"].integer() - _client.clock().wallMillis()); }));
}

GameServerAgent::~GameServerAgent() = default;

void GameServerAgent::connect(const std::string& host, int port, const std::string& ticket,
                              std::function<void()> connected) {
  _client.get<WaitingManager>().registerHandler(*_waiting, WaitingHandlerPriority::kGameServer);
  _waitedSeconds = 0;
  _waitTimer = _client.stage().scheduler().every(1, [this](float) { checkWait(); });
  _link.open({host, port, _client.roleId(), ticket}, [this, connected = std::move(connected)] {
    takeServerTime(_link.serverOffset());
    if (connected) connected();
  });
}

void GameServerAgent::closeConnect() {
  _entered = false;
  _waitTimer.disconnect();
  endNotice();
  _link.close();
}

void GameServerAgent::giveUp() {
  closeConnect();
  showNotice("Net_Unfit_Desc");
}

void GameServerAgent::doRequest(Request request) {
  const int version = _client.assetVersion();
  RequestFrame frame{_client.roleId(), version == 0 ? "dev" : std::to_string(version), std::move(request.params)};
  const auto waits = std::make_shared<Connection>(request.blockUI ? _waiting->wait() : Connection());
  if (request.blockLate)
    *waits = _client.stage().scheduler().after(kOverdue, [this, late = std::weak_ptr(waits)] {
      if (const auto waits = late.lock()) *waits = _waiting->wait();
    });
  auto done = [this, waits, opcode = request.opcode, done = std::move(request.done)](GameLink::Error error,
                                                                                     std::string_view body) {
    if (*waits) _waitedSeconds = 0;
    waits->disconnect();
    if (done) handleMessage("The answer to", opcode, [&] { done(error, body); });
  };
  _link.request(request.opcode, encodeRequest(frame), bind(std::move(done)));
}

void GameServerAgent::tell(int op, const Value& said) { _link.tell(op, writeJson(said)); }

Connection GameServerAgent::onPush(int op, std::function<void(const Value& push)> listener) {
  return _pushes[op].connect(std::move(listener));
}

void GameServerAgent::takePush(int op, std::string_view body) {
  const JsonResult push = parseJson(body);
  if (!push || !push.value.isMap()) return Log("net").error("Push {} can't be read: {}", op, push.error);
  handleMessage("Push", op, [&] {
    _client.synchronize(push.value);
    _pushes[op](push.value);
  });
}

std::int64_t GameServerAgent::remoteTimeMillis() const { return _client.world().serverMillis(); }

void GameServerAgent::takeServerTime(std::int64_t offset) {
  _client.world().setServerOffset(offset);
  _client.world().get<TimeUtil>().setZone(_link.zone());
  _clocksApart = clocksApart(_client.clock());
}

void GameServerAgent::poll() {
  _link.poll();
  watchClock();
}

/// Notices when the device's calendar clock has jumped, because it was put right or because the device has slept. Only
/// the server knows which of them; until it has answered, server time goes on as before.
void GameServerAgent::watchClock() {
  const std::int64_t moved = clocksApart(_client.clock()) - _clocksApart;
  if (_link.state() != GameLink::State::Open || std::abs(moved) < kClockStep) return;
  takeServerTime(_client.world().serverMillis() - moved - _client.clock().wallMillis());
  tell(kServerTime, Value::map());
}

void GameServerAgent::stateChanged(GameLink::State state) {
  ToastManager& toasts = _client.get<ToastManager>();
  switch (state) {
    case GameLink::State::Repairing:
      toasts.showTip(toasts.text("Net_Repairing"));
      break;
    case GameLink::State::Open:
      takeServerTime(_link.serverOffset());
      if (!std::exchange(_entered, true)) break;
      endNotice();
      toasts.showTip(toasts.text("Net_Back"));
      _client.world().dispatch(EVT_RECONNECTION_SUCC);
      break;
    case GameLink::State::Lost:
      _waitTimer.disconnect();
      if (_entered) showNotice(whyRefused(_link.refusal()));
      break;
    default:
      break;
  }
}

/// Counts once a second how long the player has waited for an answer, and offers the way to the login screen, whether
/// the connection is broken or just brings nothing. While an answer arrives slowly, the player has to wait.
void GameServerAgent::checkWait() {
  _waitedSeconds = _waiting->waiting() && !_link.hasJustHeard() ? _waitedSeconds + 1 : 0;
  if (_waitedSeconds == 0) return endNotice();
  if (_waitedSeconds % kLongWait == 0 && !_notice) showNotice("Net_Lost_Desc");
}

void GameServerAgent::endNotice() {
  if (QelPopupViewMediator* notice = std::exchange(_notice, nullptr)) notice->close();
}

void GameServerAgent::showNotice(std::string_view reason) {
  endNotice();
  const Strings& texts = _client.world().strings();
  const Alert alert{.title = texts.get("Net_Lost_Title"),
                    .content = texts.get(reason),
                    .okText = texts.get("Net_ToTheEntrance"),
                    .sureBtn = true,
                    .notMaskClose = true};
  const auto closed = [this](const Payload& answer) {
    // This class has closed the notice, since the connection is back.
    if (!std::exchange(_notice, nullptr)) return;
    // Closing the notice without OK means to go on waiting, unless there is nothing to wait for.
    if (!_waitTimer || answer.as<AlertAnswer>().response == AlertResponse::kOK) _client.reboot();
  };
  _notice = &_client.alerts().addPopupView(Route::to(kAlertView, alert), closed, {.overAll = true});
}

}  // namespace qel
