#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "protocol/stage.h"
#include "qel/base/Actor.h"
#include "qel/battle/view/ServerFight.h"

namespace qel {

class BaseStagePoint;

/// The fights of the campaign, from the story before a fight to the popup with its result.
class StageFights : public Actor {
 public:
  explicit StageFights(Client& client);

  /// Pays for the point and starts its battle. `firstTeam`, 1 or 2, only matters for hard points, which take two teams.
  void enter(const std::string& pointId, int firstTeam = 1);

 private:
  void begin(const std::string& pointId, const Value& battle, bool guided = false);
  /// Sets what the battle's screen shows of the point, such as its title and stars.
  void setOptions(const BaseStagePoint& point, BattleOptions& options) const;
  const BaseStagePoint* pointOf(const Value& result) const;
  /// Called before a result is shown. Plays the story after a victory, and then calls `then`.
  void beforeResult(const ServerFight::Verdict& verdict, std::function<void()> then);
  /// Offers the second team's battle at a hard point, when the result of the first team's victory was sent only later.
  void offerNext(const ServerFight::Verdict& verdict, std::function<void()> then);
  /// Shows the rewards of a victory whose result could be sent only later, when the battle was no longer on the screen.
  void showLateWin(const ServerFight::Verdict& verdict);
  void showResult(const std::string& pointId, const protocol::stage::FinishedStage& end);

  ServerFight _fight;
  // The heroes who were defeated in the first battle of a hard point, as in LastBattle::fallen. The result counts both
  // battles.
  std::map<std::string, std::vector<std::string>> _defeated;
  // Whether the story before a fight is being played.
  bool _entering = false;
};

}  // namespace qel
