#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/model/ClubBoss.h"
#include "qel/gameplay/club/model/ClubBossRules.h"

namespace qel {

/// The club's Giant for its screens: whether he can be fought, the fights, and what lies ready. Callbacks run after a
/// success alone.
class ClubBossSystem : public Actor {
 public:
  explicit ClubBossSystem(Client& client);
  using Done = std::function<void()>;

  const ClubBoss& getClubBoss() const { return _boss; }
  const ClubBossRules& rules() const { return _rules; }

  // --- who may come
  /// Opens the Giant's screen, or says why not.
  void tryEnter();
  /// True when the player may visit him; says nothing.
  bool isUiLock() const;
  bool getLevelOpenSta() const;
  bool getOverTimeSta() const;
  /// Says so when he sleeps.
  bool getTimeOpenSta() const;
  bool getChallengeOpenState() const { return _rules.getWindow().open; }
  bool openCondition() const { return getLevelOpenSta() && getOverTimeSta() && getChallengeOpenState(); }
  /// A time of the server's day as the clock in the player's room shows it.
  std::string getRealShowTimeStr(std::string_view time) const;
  /// Wordings for the Giant were made for printf.
  static std::string filled(std::string wording, int with);

  // --- what there is to do
  int getChallengeTimes() const { return _boss.challengeTimes.value; }
  bool hasChallengePoint() const { return !_boss.currPoint.id.empty(); }
  std::vector<ClubBossReward> getAllReward() const { return _rules.getAllReward(_boss); }
  /// Something lies ready, whatever the hour.
  bool getRedPointSta() const { return getLevelOpenSta() && getOverTimeSta() && !getAllReward().empty(); }
  bool getChallengeState() const { return openCondition() && getChallengeTimes() > 0; }
  /// None of today's fights was fought.
  bool isVisibleCondition() const;
  bool isCanEmbattle() const;

  // --- requests
  /// Asks who stands at the window, when anybody can. Who has just come in sees him, too, though he has to wait.
  void look();
  void requestEnter(Done done = {}, Service::Waiting waiting = Service::Waiting::Shown);
  void requestPointInfo(const std::string& pointId, std::function<void(const protocol::club::Hitters& hitters)> done);
  void requestBeginFight(const std::string& pointId);
  void requestOneKeyClubBossFight(const std::string& pointId);
  void requestTakePassReward(const std::string& pointId);
  void requestPointProgressReward(const std::string& pointId, int index);
  void requestOneKeyTakeReward(Done done);
  void requestAddLikeNum(const std::string& rid, const std::string& clubId, Done done);

 private:
  void showParcel(const protocol::club::Got& got);
  void refreshCurHpPct(const std::string& pointId, int hpPct);
  void tellFelled();
  void enterBattle(const Value& battle);
  void showResult(const std::string& pointId, const protocol::club::ClubBossFight& fight, Done leave);
  ClubBoss _boss;
  ClubBossRules _rules;
  ServerFight _fight;
};

}  // namespace qel
