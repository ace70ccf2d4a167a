#include "qel/gameplay/ladder/view/RTPVPBattleMediator.h"

#include <algorithm>

#include "qel/base/AlertView.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/WaitingHandler.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/interactor/RTPVPBattleDirector.h"
#include "qel/battle/view/BattleControls.h"
#include "qel/gameplay/ladder/view/LiveEmojiWidget.h"

namespace qel {

namespace {

// Milliseconds between two messages that tell the server that this client is still there.
constexpr double kSignOfLifeEvery = 1000;
// Milliseconds without a message from the server until the player reads that the connection is broken, and until he has
// to wait for it, which also lets go a card that he is dragging.
constexpr double kBroken = 500, kMustWait = 1000;
// Milliseconds without a message from the server until it is asked whether the fight still exists.
constexpr double kAskServer = 8000;
// Milliseconds after which a tap without an answer no longer counts as sent.
constexpr double kUnanswered = 1000;

}  // namespace

void RTPVPBattleMediator::onBack() {
  popup(kAlertView, {.title = text("Tower_Text48"), .content = text("RTPK_UI_60"), .sureBtn = true, .cancelBtn = true},
        [this](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) leave();
        });
}

void RTPVPBattleMediator::prelude(std::function<void()> begin) {
  if (live()) addWidget<LiveEmojiWidget>(view());
  _lastWatch = client().clock().seconds();
  begin();
}

double RTPVPBattleMediator::ahead() const { return live() ? _feed->lead() * rules::kFrame : 0; }

bool RTPVPBattleMediator::isOnItsWay(const BattleInput& input) const {
  return std::ranges::any_of(_taps, [&](const auto& tap) {
    const BattleInput& other = tap.second.input;
    return input.op == other.op && input.actor == other.actor && input.id == other.id && input.cell == other.cell;
  });
}

/// What the battle would answer to the input now, as far as this client knows.
Outcome RTPVPBattleMediator::whyNot(const BattleInput& input) const {
  const BattlePlayerModel& own = *model().player(play().player);
  WhyNot why = model().phase == BattleModel::Phase::Fighting ? WhyNot::Nothing : WhyNot::NotYet;
  if (!input.actor.empty()) why = whyNotPlay(model(), own, input);
  if (input.op == BattleOp::kSpawnUnit) why = whyNotHero(model(), own);
  if (why == WhyNot::Nothing) return kDone;
  return isPlayable(why) ? refused("TooEarly") : refused("OpDisabled");
}

Outcome RTPVPBattleMediator::send(BattleInput input) {
  if (!live()) return BattleMainMediator::send(std::move(input));
  if (input.op != BattleOp::kAuto) {
    if (const Outcome possible = whyNot(input); !possible) return possible;
    if (isOnItsWay(input)) return refused("CardNotAvailable");
  }
  if (_isBroken) return refused("NotStarted");
  _controller.sendTap(battle().frame() + _feed->lead(), ++_lastTap, input);
  _taps[_lastTap] = {std::move(input), model().time + kUnanswered};
  return kDone;
}

void RTPVPBattleMediator::afterEachFrame() {
  if (!live()) return;
  if (_feed->lastKnownFrame() - battle().frame() > RTPVPBattleDirector::kFarBehind) catchUp();
  takeRefusals();
  watchConnections();
}

void RTPVPBattleMediator::takeRefusals() {
  for (const LiveFrames::Refusal& refusal : _feed->takeRefusals()) {
    const auto tap = refusal.rid == play().player ? _taps.find(refusal.id) : _taps.end();
    if (tap == _taps.end()) continue;
    answered(tap->second.input, refused("TooLate"));
    _taps.erase(tap);
  }
  std::erase_if(_taps, [this](const auto& tap) { return tap.second.until < model().time; });
}

/// Checks the connections of both players. While the player's own one is broken, his screen stands still, but the fight
/// goes on.
void RTPVPBattleMediator::watchConnections() {
  // Frames don't measure the time, because a slow computer draws fewer of them.
  const double now = client().clock().seconds(), passed = 1000 * (now - std::exchange(_lastWatch, now));
  if ((_sinceSent += passed) >= kSignOfLifeEvery) {
    _sinceSent = 0;
    _controller.sendSignOfLife(battle().frame(), checksumOf(battle()));
  }
  const bool still = _feed->lastKnownFrame() == _lastFrame && !_feed->isOver();
  _lastFrame = _feed->lastKnownFrame();
  _sinceHeard = still ? _sinceHeard + passed : 0;
  if (client().gameServer().link().state() != GameLink::State::Open) _sinceHeard = std::min(_sinceHeard, kMustWait);
  if ((_sinceHeard > kBroken && _lastFrame > 0) != _isBroken) {
    _isBroken = !_isBroken;
    showTip(text(_isBroken ? "Live_Loose" : "Live_Back"));
  }
  // After comeBack() was called, that request itself shows the player that he has to wait.
  if (!_isBroken || _sinceHeard < kMustWait || _asked)
    _waiting.disconnect();
  else if (!_waiting)
    _waiting = client().gameServer().getWaitingHandler().wait();
  if (_sinceHeard > kAskServer && !std::exchange(_asked, true))
    // The fight is over, and its mode asks how it has ended.
    _controller.comeBack(bind([this] { play().seen({}); }));
  for (const BattlePlayerModel& player : model().players) {
    if (player.id == play().player || _feed->isDisconnected(player.id) == _isRivalDisconnected) continue;
    _isRivalDisconnected = !_isRivalDisconnected;
    showTip(
        text(_isRivalDisconnected ? "Live_RivalLoose" : "Live_RivalBack", Value::map({{"name", player.prof["name"]}})));
  }
}

}  // namespace qel
