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

/// The fights of the campaign, from the story before them to the last picture of their result.
class StageFights : public Actor {
 public:
  explicit StageFights(Client& client);

  /// Pays for the point and goes into its battle. Where two teams are asked for, one of them goes first.
  void enter(const std::string& pointId, int firstTeam = 1);

 private:
  void begin(const std::string& pointId, const Value& battle, bool guided = false);
  /// What a point adds to the screen of its battle.
  void arrange(const BaseStagePoint& point, BattleOptions& options) const;
  const BaseStagePoint* pointOf(const Value& result) const;
  void beforeResult(const ServerFight::Verdict& verdict, std::function<void()> then);
  /// The first team's win has come late, and the other team still waits.
  void offerNext(const ServerFight::Verdict& verdict, std::function<void()> then);
  void showLateWin(const ServerFight::Verdict& verdict);
  void showResult(const std::string& pointId, const protocol::stage::FinishedStage& end);

  ServerFight _fight;
  // In a storm's first fight, as LastBattle has them: its stars count both.
  std::map<std::string, std::vector<std::string>> _folded;
  bool _entering = false;
};

}  // namespace qel
