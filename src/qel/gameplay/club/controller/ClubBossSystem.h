#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/model/ClubBoss.h"
#include "qel/gameplay/club/model/ClubBossRules.h"

namespace qel {

/// The club boss: whether the player may fight him, the fights, and the rewards. Callbacks run only after a success.
class ClubBossSystem : public Actor {
 public:
  explicit ClubBossSystem(Client& client);
  using Done = std::function<void()>;

  const ClubBoss& getClubBoss() const { return _boss; }
  const ClubBossRules& rules() const { return _rules; }

  // --- whether the player may visit and fight the boss
  /// Opens the boss's screen, or says why not.
  void tryEnter();
  /// True when the player may fight the boss at his hours. Shows no tip.
  bool isUiLock() const;
  /// The club's level is high enough for a boss.
  bool getLevelOpenSta() const;
  /// False for a day after the player has changed clubs.
  bool getOverTimeSta() const;
  /// True during the boss's hours; else a tip tells when they are.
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
  /// There are rewards to take, also outside the boss's hours.
  bool getRedPointSta() const { return getLevelOpenSta() && getOverTimeSta() && !getAllReward().empty(); }
  bool getChallengeState() const { return openCondition() && getChallengeTimes() > 0; }
  /// The boss can be fought now, and the player has all of today's fights left.
  bool isVisibleCondition() const;
  bool isCanEmbattle() const;

  // --- requests
  /// Asks for the present boss if the club can have one. A new member sees him, too, though he has to wait for his
  /// fights.
  void look();
  void requestEnter(Done done = {}, Service::Waiting waiting = Service::Waiting::Shown);
  void requestPointInfo(const std::string& pointId,
                        std::function<void(const protocol::club::BossDamageRanking& hitters)> done);
  void requestBeginFight(const std::string& pointId);
  void requestOneKeyClubBossFight(const std::string& pointId);
  void requestTakePassReward(const std::string& pointId);
  void requestPointProgressReward(const std::string& pointId, int index);
  void requestOneKeyTakeReward(Done done);
  void requestAddLikeNum(const std::string& rid, const std::string& clubId, Done done);

 private:
  void showParcel(const protocol::club::TakenRewards& got);
  void refreshCurHpPct(const std::string& pointId, int hpPct);
  void tellFelled();
  void enterBattle(const Value& battle);
  void showResult(const std::string& pointId, const protocol::club::ClubBossFight& fight, Done leave);
  ClubBoss _boss;
  ClubBossRules _rules;
  ServerFight _fight;
};

}  // namespace qel
