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
  void beforeResult(const ServerFight::Verdict& verdict, std::function<void()> then);
  /// Offers the second team's battle at a hard point, after the first team's win was confirmed late.
  void offerNext(const ServerFight::Verdict& verdict, std::function<void()> then);
  void showLateWin(const ServerFight::Verdict& verdict);
  void showResult(const std::string& pointId, const protocol::stage::FinishedStage& end);

  ServerFight _fight;
  // Heroes defeated in a hard point's first battle, as in LastBattle::folded. The result counts both battles.
  std::map<std::string, std::vector<std::string>> _defeated;
  bool _entering = false;
};

}  // namespace qel
