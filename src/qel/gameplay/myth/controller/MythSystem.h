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

  void requestSetOut(const std::string& pointId, std::function<void()> done);
  /// To the open run, or to the sheets.
  void tryEnter();
  /// The run's map is in front, and nobody is on the way to another screen.
  bool isMapShown() const;

  // --- the company. A team is the fighters' ids by position.
  using Places = std::map<int, std::string>;
  static Value wireTeam(const Places& team);
  void saveTeam(const Places& team, std::function<void()> done = {});
  void requestAutoTeamUp();
  void revive(int reviveType, const std::vector<std::string>& chooseHeroes);

  /// Ends the run. Without a callback the result opens by itself.
  void quitGame(std::function<void(const protocol::myth::Home& result)> done = {});
  /// The stretch that was won for the first time in the run that has just ended: once, then "".
  std::string takeNewPatch();

  void requestLearn(const std::string& growId);
  void requestBuyPerks();
  /// A prize for finds; without a map, of all maps.
  void requestTakeDpReward(const std::string& mapId, int index);
  /// Opens at those of a map; of all maps where nobody has been there yet.
  void openFinds(std::string_view mapId);

  // --- fights
  /// Against whoever stands there; `index` names one of several parties.
  void fight(GridPos pos, int index, const Places& team);
  /// Somebody stands there who can't be passed: the popup before the fight.
  void showFight(GridPos pos, int index);

  // --- words
  std::string getMythHeroName(std::string_view fighterId) const;
  /// What a prize for finds teaches the company.
  std::string describeSkill(std::string_view skillId) const;
  /// Whether the player's own hero behind a fighter carries a mark; lent ones carry none.
  bool hasHeritageFlag(std::string_view flag, std::string_view fighterId, std::string_view heroId) const;

 private:
  void take(const Value& state) override;
  void answered(const Value& data) override;
  void enterBattle(const Value& fight) override;
  void showResult(const Value& res, std::function<void()> leave) override;
  bool isInTeam(const std::string& fighter) override;
  void tellFinds(const Value& finds);

  // When somebody last looked.
  std::int64_t _dust = 0;
  // The stretch of the run, when it had not been won before.
  std::string _unsewn;
  Connection _synced;
};

}  // namespace qel
