#pragma once

#include <functional>
#include <string>

#include "config/RowOf.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/grid/GridRun.h"
#include "qel/gameplay/tower/model/InfiniteTower.h"

namespace qel {

/// An answer to actions, once the floor has taken it.
inline constexpr Event<Value> EVT_INFINITETOWER_SYNC_ACTIONS_SUCC{"EVT_INFINITETOWER_SYNC_ACTIONS_SUCC"};
/// The team was saved, by the player or by the server's choice.
inline constexpr Event<> EVT_INFINITETOWER_CHANGETEAM_SUCC{"EVT_INFINITETOWER_CHANGETEAM_SUCC"};

/// The climb as the screens see it: the floor, what the player does on it, and the fights.
class InfiniteTowerSystem : public GridRun {
 public:
  explicit InfiniteTowerSystem(Client& client);

  const InfiniteTower& getInfiniteTower() const { return world().get<InfiniteTower>(); }
  GridFloor& getFloor() override { return _floor; }
  /// A sweep that waits for a word: {pos: {xy}, index, result, reward}. Null when there is none.
  const Value& getSweepStatus() const { return _status; }

  /// The tower was not visited yet today.
  bool hasRedPoint() const;
  void markVisit();
  /// Asks for the floor and opens the screen.
  void tryEnter();
  void requestTeamUp(const Team& team, bool notShowTip, std::function<void()> done = {});
  void requestAutoTeamUp();

  /// Who stands there, with a hat of this number: a row of "InfinitiTowerStage", or null.
  RowOf<"InfinitiTowerStage"> getStage(GridPos pos, int index) const;
  /// The player met somebody: `index` names one of several hats. `begun` runs when the server agrees.
  void fight(GridPos pos, int index, const Team& team, std::function<void()> begun);

 private:
  void take(const Value& answer) override;
  void answered(const Value& data) override;
  void enterBattle(const Value& fight) override;
  void showResult(const Value& res, std::function<void()> leave) override;

  GridFloor _floor;
  // A sweep that waits for a word.
  Value _status;
};

}  // namespace qel
