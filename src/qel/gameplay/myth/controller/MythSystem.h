#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/grid/GridRun.h"
#include "qel/gameplay/myth/controller/MythEvents.h"
#include "qel/gameplay/myth/model/MythGame.h"

namespace qel {

/// The Moth Map as its screens see it: the open run, what the player does on it, and the fights.
class MythSystem : public GridRun {
 public:
  explicit MythSystem(Client& client);

  MythGame& getMythGame() { return world().get<MythGame>(); }
  GridFloor& getFloor() override { return getMythGame().getFloor(); }
  void checkDisplayList() { effects().checkDisplayList(); }

  /// Begins a run at a point. `done` is called when the player has seen the achievements of skipped floors.
  void requestSetOut(const std::string& pointId, std::function<void()> done);
  /// Opens the run that is under way, or else the screen with the maps.
  void tryEnter();
  /// Whether the run's map is the top screen, and no other screen is opening.
  bool isMapShown() const;

  // --- the team: fighter ids by place
  using Places = std::map<int, std::string>;
  static Value writeTeam(const Places& team);
  void saveTeam(const Places& team, std::function<void()> done = {});
  void requestAutoTeamUp();
  /// Revives fighters. `reviveType` is an entry of "Myth_ReviveConfig", from 1.
  void revive(int reviveType, const std::vector<std::string>& chooseHeroes);

  /// Ends the run. Without a callback the result opens by itself.
  void quitGame(std::function<void(const protocol::myth::RunResult& result)> done = {});
  /// The point that was passed for the first time in the run that has just ended. Returned only once, then "".
  std::string takeNewPoint();

  void requestLearn(const std::string& growId);
  void requestBuyPerks();
  /// Claims a reward for achievements. An empty `mapId` stands for all maps.
  void requestTakeDpReward(const std::string& mapId, int index);
  /// Opens the achievements of a map, or those of all maps if the player has never entered it.
  void openAchievements(std::string_view mapId);

  // --- fights
  /// Starts the fight against the enemies at `pos`. `index` chooses one of several parties.
  void fight(GridPos pos, int index, const Places& team);
  /// Opens the popup before a fight.
  void showFight(GridPos pos, int index);

  // --- texts
  std::string getMythHeroName(std::string_view fighterId) const;
  /// The description of a skill that is a reward for achievements.
  std::string describeSkill(std::string_view skillId) const;
  /// Whether the player's own hero behind a fighter has this mark of a Mask Hall. Lent fighters have none.
  bool hasHeritageFlag(std::string_view flag, std::string_view fighterId, std::string_view heroId) const;

 private:
  void takeState(const Value& state) override;
  void floorChanged(const Value& data) override;
  void enterBattle(const Value& fight) override;
  void showResult(const Value& res, std::function<void()> leave) override;
  bool isInTeam(const std::string& fighter) override;
  void showNewAchievements(const Value& finds);

  // How much Moth Dust the player had at the last check.
  std::int64_t _dust = 0;
  // The point of the run if the player had never passed it before, else "".
  std::string _newPoint;
  Connection _synced;
};

}  // namespace qel
