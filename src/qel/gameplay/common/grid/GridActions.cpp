#include "qel/gameplay/common/grid/GridActions.h"

#include <algorithm>
#include <utility>

#include "qel/gameplay/common/grid/EffectPlayback.h"

namespace qel {

GridActions::GridActions(Client& client, GridFloor& floor, EffectPlayback& effects, Mode mode)
    : Actor(client), _floor(floor), _effects(effects), _mode(std::move(mode)) {}

void GridActions::enter(const Value& state) {
  _floor.sync(state["cells"]);
  _number = state["number"].integer();
  _next = {};
  _busy = _lost = false;
}

void GridActions::add(std::string_view type, GridPos pos, Value params) {
  Value action = Value::map({{"type", type}, {"pos", pos.code()}});
  if (!params.empty()) action.set("params", std::move(params));
  // A second tap before the answer asks for nothing new, and would be refused.
  const auto holds = [&action](const Batch& batch) {
    const auto asked = batch.actions.items();
    return std::find(asked.begin(), asked.end(), action) != asked.end();
  };
  if (!holds(_next) && !(_busy && holds(_sent))) _next.actions.push(std::move(action));
}

void GridActions::syncActions(Done done) {
  if (_next.actions.empty()) return;
  if (done)
    _next.answered.push_back([done = std::move(done)](const Value& answer) {
      if (Service::succeeded(answer)) done(answer["data"]);
    });
  if (!_busy) send();
}

void GridActions::finishFight(const Value& report, Service::Answered answered, Service::Failed failed) {
  _next.actions.push(Value::map({{"type", ActionType::kFightFinishType}, {"params", report}}));
  _next.answered.push_back(std::move(answered));
  _next.failed.push_back(std::move(failed));
  if (!_busy) send();
}

void GridActions::send() {
  _busy = true;
  // Who touched the same again means the same: it must not happen twice.
  if (!std::exchange(_lost, false) || _next.actions == _sent.actions) _sent = std::exchange(_next, {});
  _mode.send(Value::map({{"actions", _sent.actions}, {"number", _number + 1}}),
             bind([this](const Value& answer) { take(answer); }), bind([this] {
               _busy = false;
               _lost = _sent.failed.empty();  // otherwise somebody else sees to it
               for (const Service::Failed& failed : std::exchange(_sent.failed, {})) failed();
             }));
}

void GridActions::take(const Value& answer) {
  _busy = false;
  const Batch sent = std::exchange(_sent, {});
  const Value data = answer["data"];
  if (Service::succeeded(answer)) {
    ++_number;
    _floor.sync(data["d"]["floor"]);
    _floor.syncPart(data["d"]["cells"]);
    // A battle begins: what was touched meanwhile would break into it.
    if (data["res"]["battle"].isMap()) _next = {};
    _mode.answered(data);
  }
  for (const Service::Answered& answered : sent.answered) answered(answer);
  if (!Service::succeeded(answer)) {
    _next = {};  // whatever was touched since stands on the same mistake
    return answer["resCode"].integer() == GS_KickOut ? _mode.brokenFight() : _mode.enterAgain();
  }
  _effects.add(data["display"]);
  if (!_busy && !_next.actions.empty()) send();
}

}  // namespace qel
