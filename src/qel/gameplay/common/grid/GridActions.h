#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/base/Service.h"
#include "qel/gameplay/grid/model/GridFloor.h"

namespace qel {

/// What a player does on a map of patches, on its way to the server: one batch at a time, while touches wait for the
/// next. The floor takes what has changed; a mode's GridRun sees to the rest.
///
///   actions.add(ActionType::kOpenType, pos);
///   actions.syncActions([this](const Value& data) { ... });
class GridActions : public Actor {
 public:
  using Done = std::function<void(const Value& data)>;
  using Actor::Actor;

  virtual GridFloor& getFloor() = 0;

  /// Goes with the next batch.
  void add(std::string_view type, GridPos pos, Value params = Value::map());
  /// Sends what there is, now or as soon as the last answer is here. `done` runs on success only. Touches follow each
  /// other, and nobody waits for their answers; where the player can't go on without one, `waiting` says so.
  void syncActions(Done done = {}, Service::Waiting waiting = Service::Waiting::Hidden);
  bool busy() const { return _busy; }

 protected:
  /// Takes what "enter" answers of the floor: {cells, number}.
  void goOnFrom(const Value& state);
  /// The result of a battle, in a batch of its own: what ServerFight hands in. `answered` runs for refusals, too.
  void finishFight(const Value& report, Service::Answered answered, Service::Failed failed);

  virtual void sendActions(Value params, Service::Answered answered, Service::Failed failed) = 0;
  /// Every answer, once the floor has taken it: screens redraw what it names.
  virtual void answered(const Value& data) = 0;
  /// What the server wants to be seen.
  virtual void show(const Value& display) = 0;
  /// Client and server see different floors: the mode asks for everything again.
  virtual void enterAgain() = 0;
  /// A battle was begun and never ended: the player goes back to it, or lets it end alone.
  virtual void offerBrokenFight() = 0;

 private:
  void send();
  void hear(const Value& answer);

  struct Batch {
    Value actions = Value::list();
    std::vector<Service::Answered> answered;
    std::vector<Service::Failed> failed;
    // While the player does.
    Connection waits;
  };
  Batch _next, _sent;
  std::int64_t _number = 0;
  bool _busy = false;
  // No answer came to what was sent: the server may know it or not, so it goes first again.
  bool _lost = false;
};

}  // namespace qel
