#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/ruxfight/model/RuxFightPlan.h"
#include "qel/gameplay/ruxfight/model/RuxFightPlayer.h"

namespace qel {

/// The player's rival in a round, and how the fight ended.
struct RuxRival {
  // The rival's id; "" when nobody is left to meet.
  std::string rivalRid;
  RuxFightPlayer rival;
  // How the fight ended for the player: -1 not fought, 0 lost, 1 won.
  int result = -1;
  // The player's box for this round: 0 none, 1 a box for a defeat, 2 for a victory, -1 opened.
  int rewardState = 0;
  std::string reportKey;
  FIELDS(rivalRid, rival, result, rewardState, reportKey)
};

/// A fight of the last eight players. They have seven in all: RuxFight::getFinalMatchTree() has the first four as "1"
/// to "4", the next two as "5" and "6", and the final as "7".
struct RuxMatch {
  std::string atkRid, defRid;
  // How the fight ended for the attacker: -1 not decided, 0 lost, 1 won.
  int atkWin = -1;
  std::string battleReportId;
  FIELDS(atkRid, defRid, atkWin, battleReportId)
};

/// The result of a fight in the first ten rounds, as one line shows it.
struct RuxFightReport {
  // How the fight ended for the attacker: 0 lost, 1 won; -1 when neither side had heroes.
  int atkWin = -1;
  std::string atkNickname, defNickname;
  int atkScore = 0, defScore = 0;
  FIELDS(atkWin, atkNickname, defNickname, atkScore, defScore)
};

/// A player on whom others can bet.
struct RuxFightOddPlayer {
  std::string rid, nickName, headId, frameId;
  int rank = 0, level = 0;
  // How many times the stake a won bet pays. 0 when the player can't bet on him: he is new, or players who could lose
  // on purpose decide too much.
  double odd = 0;
  bool isNew = false;
  // The player's own bet on him: 0 the small one, 1 the big one, -1 none.
  int bettingType = -1;
  FIELDS(rid, nickName, headId, frameId, rank, level, odd, isNew, bettingType)
};

/// A fight of the last tournament that is worth seeing.
struct RuxHighlight {
  int index = 0, round = 0;
  std::string reportId, winner, loser;
  FIELDS(index, round, reportId, winner, loser)
};

/// The tournament of a day as the server has told of it.
class RuxFight {
 public:
  /// What the server answers with. Getters return the fields one by one.
  struct State {
    RuxStatus status = RuxStatus::kNotOpen;
    int round = 0;
    RuxStageTime times;
    // Server seconds when signing up ends, bets close, and the first fights begin.
    std::int64_t applyEndTime = 0, betEndTime = 0, matchStartTime = 0;
    RuxMyStatus myStatus = RuxMyStatus::kNone;
    // The player's place, and how many places there are.
    int place = 0, places = 0;
    std::map<std::string, RuxTeam> firstTeam, finalTeam;
    // The player's rivals, by round.
    std::map<std::string, RuxRival> rivals;
    std::map<std::string, RuxMatch> finalMatchTree;
    std::vector<RuxFightPlayer> topEight, top3;
    // Some of the players who have signed up, the newest first.
    std::vector<std::string> names;
    FIELDS(status, round, times, applyEndTime, betEndTime, matchStartTime, myStatus, place, places, firstTeam,
           finalTeam, rivals, finalMatchTree, topEight, top3, names)
  };

  void initData() { *this = {}; }
  void synchronize(const Value& data);
  /// Takes over the player's own teams.
  void syncTeam(const Value& playerInfo);
  void setMyStatus(RuxMyStatus status) { _state.myStatus = status; }
  /// `state` is the new RuxRival::rewardState.
  void syncRoundBoxState(int round, int state);
  void syncWonderfulReport(const Value& data);
  void syncWatchTour(const Value& data);
  void syncOddPlayerList(std::vector<RuxFightOddPlayer> odds) { _odds = std::move(odds); }
  void syncFirstSimplifyReport(const Value& data);

  int getRound() const { return _state.round; }
  RuxStatus getStatus() const { return _state.status; }
  RuxMyStatus getMyStatus() const { return _state.myStatus; }
  const RuxStageTime& getCurStageTimeInfo() const { return _state.times; }
  std::int64_t getApplyEndTime() const { return _state.applyEndTime; }
  std::int64_t getBetEndTime() const { return _state.betEndTime; }
  std::int64_t getMatchStartTime() const { return _state.matchStartTime; }
  int getPlace() const { return _state.place; }
  int getPlaces() const { return _state.places; }
  const std::vector<std::string>& getNames() const { return _state.names; }
  /// The player's team; null for a round without one.
  const RuxTeam* getTeam(int round) const;
  /// The number of rounds for which the player's rival is known.
  int getMyAllRound() const;
  const std::map<std::string, RuxRival>& getRivalsInfo() const { return _state.rivals; }
  const RuxRival* getRivalInfoByRound(int round) const;
  const std::map<std::string, RuxMatch>& getFinalMatchTree() const { return _state.finalMatchTree; }
  const RuxFightPlayer* getPlayerFromTopEight(std::string_view rid) const;
  const std::vector<RuxFightPlayer>& getTop3() const { return _state.top3; }
  const std::vector<RuxFightReport>& getFirstSimplifyReport() const { return _reports; }
  const std::vector<RuxFightOddPlayer>& getOddPLayerList() const { return _odds; }
  const std::vector<RuxHighlight>& getWonderfulReport() const { return _wonderful; }
  /// RuxHighlight::index of each highlight that the player has watched.
  const std::vector<int>& getWatchTourList() const { return _watched; }
  /// The number of boxes that can be opened.
  int getBoxes() const;

 private:
  State _state;
  std::vector<RuxFightReport> _reports;
  std::vector<RuxFightOddPlayer> _odds;
  std::vector<RuxHighlight> _wonderful;
  std::vector<int> _watched;
};

}  // namespace qel
