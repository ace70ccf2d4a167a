#include "qel/gameplay/common/grid/GridActions.h"

#include <algorithm>
#include <utility>

#include "qel/base/GameServerAgent.h"
#include "qel/base/WaitingHandler.h"

namespace qel {

void GridActions::syncFloor(const Value& state) {
  getFloor().sync(state["cells"]);
  _number = state["number"].integer();
  _next = {};
  _busy = _lost = false;
}

void GridActions::add(std::string_view type, GridPos pos, Value params) {
  Value action = Value::map({{"type", type}, {"pos", pos.code()}});
  if (!params.empty()) action.set("params", std::move(params));
  // The server would refuse an action that it is getting already, and any other action on a cell that is being cleared.
  const auto holds = [&action](const Batch& batch) {
    const auto asked = batch.actions.items();
    return std::ranges::any_of(asked, [&action](const Value& one) {
      return one == action || (one["type"].view() == ActionType::kClearElmType && one["pos"] == action["pos"]);
    });
  };
  if (!holds(_next) && !(_busy && holds(_sent))) _next.actions.push(std::move(action));
}

void GridActions::syncActions(Done done, Service::Waiting waiting) {
  if (_next.actions.empty()) return;
  if (waiting == Service::Waiting::Shown) _next.waits = client().gameServer().getWaitingHandler().wait();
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
  // After a lost answer the old batch is sent again. If the next batch has just the same actions, it takes the old
  // one's place, because they must not happen twice.
  if (!std::exchange(_lost, false) || _next.actions == _sent.actions) _sent = std::exchange(_next, {});
  sendActions(Value::map({{"actions", _sent.actions}, {"number", _number + 1}}),
              bind([this](const Value& answer) { takeAnswer(answer); }), bind([this] {
                _busy = false;
                _sent.waits = {};
                // A caller who has passed `failed` handles the lost answer himself.
                _lost = _sent.failed.empty();
                for (const Service::Failed& failed : std::exchange(_sent.failed, {})) failed();
              }));
}

void GridActions::takeAnswer(const Value& answer) {
  _busy = false;
  Batch sent = std::exchange(_sent, {});
  sent.waits = {};
  const Value data = answer["data"];
  if (Service::succeeded(answer)) {
    ++_number;
    getFloor().sync(data["d"]["floor"]);
    getFloor().syncPart(data["d"]["cells"]);
    // Actions that wait are dropped: they would disturb a battle that begins, and mean something else on another floor.
    if (data["res"]["battle"].isMap() || data["d"].has("floor")) _next = {};
    floorChanged(data);
  }
  for (const Service::Answered& heard : sent.answered) heard(answer);
  if (!Service::succeeded(answer)) {
    // Actions that still wait were chosen on the same outdated floor.
    _next = {};
    return answer["resCode"].integer() == GS_KickOut ? offerUnfinishedFight() : enterAgain();
  }
  showEffects(data["display"]);
  if (!_busy && !_next.actions.empty()) send();
}

}  // namespace qel
