#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/base/Service.h"
#include "qel/gameplay/grid/model/GridFloor.h"

namespace qel {

class EffectPlayback;

/// What a player does on a map of patches, on its way to the server: one batch at a time, while touches wait for the
/// next. The floor takes what has changed, and the playback what the answer wants to show.
///
///   _actions.add(ActionType::kOpenType, pos);
///   _actions.syncActions([this](const Value& data) { ... });
class GridActions : public Actor {
 public:
  struct Mode {
    std::function<void(Value params, Service::Answered answered, Service::Failed failed)> send;
    /// Every answer, once the floor has taken it: screens redraw what it names.
    std::function<void(const Value& data)> answered;
    /// Client and server see different floors: the mode asks for everything again.
    std::function<void()> enterAgain;
    /// A battle was begun and never ended: go back to it, or let it end without the player.
    std::function<void()> brokenFight;
  };
  using Done = std::function<void(const Value& data)>;
  GridActions(Client& client, GridFloor& floor, EffectPlayback& effects, Mode mode);

  /// Takes what "enter" answers of the floor: {cells, number}.
  void enter(const Value& state);
  /// Goes with the next batch.
  void add(std::string_view type, GridPos pos, Value params = Value::map());
  /// Sends what there is, now or as soon as the last answer is here. `done` runs on success only.
  void syncActions(Done done = {});
  /// The result of a battle, in a batch of its own: what ServerFight hands in. `answered` runs for refusals, too.
  void finishFight(const Value& report, Service::Answered answered, Service::Failed failed);
  bool busy() const { return _busy; }

 private:
  void send();
  void take(const Value& answer);

  GridFloor& _floor;
  EffectPlayback& _effects;
  const Mode _mode;
  struct Batch {
    Value actions = Value::list();
    std::vector<Service::Answered> answered;
    std::vector<Service::Failed> failed;
  };
  Batch _next, _sent;
  std::int64_t _number = 0;
  bool _busy = false;
  bool _lost = false;  // no answer came to what was sent: the server may know it or not, so it goes first again
};

}  // namespace qel
