#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/base/Service.h"
#include "qel/gameplay/grid/model/GridFloor.h"

namespace qel {

/// Sends what the player does on a map of cells to the server. Actions go in batches, one at a time; what the player
/// does meanwhile waits for the next batch. Answers change the floor, and GridRun handles the rest of them.
///
///   actions.add(ActionType::kOpenType, pos);
///   actions.syncActions([this](const Value& data) { ... });
class GridActions : public Actor {
 public:
  using Done = std::function<void(const Value& data)>;
  using Actor::Actor;

  virtual GridFloor& getFloor() = 0;

  /// Adds an action to the next batch.
  void add(std::string_view type, GridPos pos, Value params = Value::map());
  /// Sends the next batch, now or when the last one is answered. `done` runs on success only. Usually the player can go
  /// on meanwhile; where he needs the answer first, pass Waiting::Shown.
  void syncActions(Done done = {}, Service::Waiting waiting = Service::Waiting::Hidden);
  bool busy() const { return _busy; }

 protected:
  /// Takes the floor from the answer to "enter", {cells, number}. Forgets all actions that were not sent or answered.
  void syncFloor(const Value& state);
  /// Sends the result of a battle, as ServerFight reports it. `answered` runs for refusals, too.
  void finishFight(const Value& report, Service::Answered answered, Service::Failed failed);

  virtual void sendActions(Value params, Service::Answered answered, Service::Failed failed) = 0;
  /// Called with every successful answer after the floor has changed. Screens redraw what the answer names.
  virtual void floorChanged(const Value& data) = 0;
  /// Shows the "display" of an answer.
  virtual void showEffects(const Value& display) = 0;
  /// Called when the server has refused a batch, because its floor may differ from the client's. The mode loads
  /// everything again.
  virtual void enterAgain() = 0;
  /// Called when the server refuses actions because a fight is not finished. The player chooses whether to go back to
  /// it or to let it be fought automatically.
  virtual void offerUnfinishedFight() = 0;

 private:
  void send();
  void takeAnswer(const Value& answer);

  struct Batch {
    Value actions = Value::list();
    std::vector<Service::Answered> answered;
    std::vector<Service::Failed> failed;
    // Shows that the player has to wait for the answer; empty when he can go on meanwhile.
    Connection waits;
  };
  // The batch that the player's actions go into, and the one that was sent last.
  Batch _next, _sent;
  // The number of the last batch that the server has answered.
  std::int64_t _number = 0;
  // Whether a batch waits for its answer.
  bool _busy = false;
  // Whether the answer to `_sent` was lost. The server may have handled the batch or not, so it is sent again before
  // any other.
  bool _lost = false;
};

}  // namespace qel
