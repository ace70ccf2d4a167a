#pragma once

#include <functional>
#include <string>

#include "config/RowOf.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/grid/GridRun.h"
#include "qel/gameplay/tower/model/InfiniteTower.h"

namespace qel {

/// The server's answer to actions. The floor has taken the changes already.
inline constexpr Event<Value> EVT_INFINITETOWER_SYNC_ACTIONS_SUCC{"EVT_INFINITETOWER_SYNC_ACTIONS_SUCC"};
/// The team was saved: one that the player has chosen, or the server for him.
inline constexpr Event<> EVT_INFINITETOWER_CHANGETEAM_SUCC{"EVT_INFINITETOWER_CHANGETEAM_SUCC"};

/// The Hatbox Tower for the screens: the floor, what the player does on it, and the fights.
class InfiniteTowerSystem : public GridRun {
 public:
  explicit InfiniteTowerSystem(Client& client);

  const InfiniteTower& getInfiniteTower() const { return world().get<InfiniteTower>(); }
  GridFloor& getFloor() override { return _floor; }
  /// A sweep that the player has not confirmed yet: {pos: {xy}, index, result, reward}. Null when there is none.
  const Value& getSweepStatus() const { return _status; }

  /// Whether the player has not visited the tower today.
  bool hasRedPoint() const;
  /// Notes that the player has visited the tower today.
  void markVisit();
  /// Loads the floor, then opens the screen.
  void tryEnter();
  /// Saves the team. With `notShowTip` no tip tells the player so.
  void requestTeamUp(const Team& team, bool notShowTip, std::function<void()> done = {});
  /// Lets the server choose and save the strongest team.
  void requestAutoTeamUp();

  /// The enemies at `pos`, a row of "InfinitiTowerStage", or null. `index` is the difficulty from 1, where the player
  /// can choose one.
  RowOf<"InfinitiTowerStage"> getStage(GridPos pos, int index) const;
  /// Begins a fight. `index` is the difficulty from 1, where the player can choose one. `begun` is called when the
  /// server lets the battle begin.
  void fight(GridPos pos, int index, const Team& team, std::function<void()> begun);

 private:
  void takeState(const Value& answer) override;
  void floorChanged(const Value& data) override;
  void enterBattle(const Value& fight) override;
  void showResult(const Value& res, std::function<void()> leave) override;

  GridFloor _floor;
  // The sweep that the player has not confirmed yet.
  Value _status;
};

}  // namespace qel
