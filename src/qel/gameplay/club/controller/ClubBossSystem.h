#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/model/ClubBoss.h"
#include "qel/gameplay/club/model/ClubBossRules.h"

namespace qel {

/// The club boss, called Giant on the screen: whether the player may fight him, the fights, and the rewards. Callbacks
/// run only after a success.
class ClubBossSystem : public Actor {
 public:
  explicit ClubBossSystem(Client& client);
  using Done = std::function<void()>;

  const ClubBoss& getClubBoss() const { return _boss; }
  const ClubBossRules& rules() const { return _rules; }

  // --- whether the player may visit and fight the boss
  /// Opens the boss's screen, or tells the player why it stays closed.
  void tryEnter();
  /// Despite its name: true when the function is unlocked, the club's level is high enough, and the player needn't wait
  /// after changing clubs. The boss's hours don't matter here.
  bool isUiLock() const;
  /// The club's level is high enough for a boss.
  bool getLevelOpenSta() const;
  /// False for a day after the player has changed clubs.
  bool getOverTimeSta() const;
  /// True during the hours when the boss can be fought; else a tip tells the player when they are.
  bool getTimeOpenSta() const;
  bool getChallengeOpenState() const { return _rules.getWindow().open; }
  bool openCondition() const { return getLevelOpenSta() && getOverTimeSta() && getChallengeOpenState(); }
  /// "20:00" of the server's day as a time on the player's clock.
  std::string getRealShowTimeStr(std::string_view time) const;
  /// Puts a number in place of "%s", which some of the boss's texts have.
  static std::string filled(std::string wording, int with);

  // --- what there is to do
  int getChallengeTimes() const { return _boss.challengeTimes.value; }
  bool hasChallengePoint() const { return !_boss.currPoint.id.empty(); }
  std::vector<ClubBossReward> getAllReward() const { return _rules.getAllReward(_boss); }
  /// The player can take rewards of club bosses. The boss's hours don't matter here.
  bool getRedPointSta() const { return getLevelOpenSta() && getOverTimeSta() && !getAllReward().empty(); }
  bool getChallengeState() const { return openCondition() && getChallengeTimes() > 0; }
  /// The boss can be fought now, and the player has all of today's fights left.
  bool isVisibleCondition() const;
  /// The player could put more heroes into the team for the club boss.
  bool isCanEmbattle() const;

  // --- requests
  /// Asks the server for the club's boss if the club's level is high enough. Also for a new member, who sees the boss
  /// though he can't fight yet.
  void requestBossIfAny();
  void requestEnter(Done done = {}, Service::Waiting waiting = Service::Waiting::Shown);
  void requestPointInfo(const std::string& pointId,
                        std::function<void(const protocol::club::BossDamageRanking& hitters)> done);
  void requestBeginFight(const std::string& pointId);
  /// Lets the player's team fight by itself, as often as the player still can today.
  void requestOneKeyClubBossFight(const std::string& pointId);
  void requestTakePassReward(const std::string& pointId);
  void requestPointProgressReward(const std::string& pointId, int index);
  void requestOneKeyTakeReward(Done done);
  void requestAddLikeNum(const std::string& rid, const std::string& clubId, Done done);

 private:
  void showRewards(const protocol::club::TakenRewards& got);
  void refreshCurHpPct(const std::string& pointId, int hpPct);
  void showAlreadyDefeated();
  void enterBattle(const Value& battle);
  void showResult(const std::string& pointId, const protocol::club::ClubBossFight& fight, Done leave);
  ClubBoss _boss;
  ClubBossRules _rules;
  ServerFight _fight;
};

}  // namespace qel
