#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/ruxfight.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/arena/model/ArenaReport.h"
#include "qel/gameplay/ruxfight/keys.h"
#include "qel/gameplay/ruxfight/model/RuxFight.h"
#include "qel/gameplay/ruxfight/service/RuxFightService.h"

namespace qel {

/// Which fight to show again, and how.
struct RuxReplay {
  std::string reportId;
  // The player whose side is the left one; "" for the client's own, if he fought.
  std::string mainPlayerId = {};
  // The number of a highlight; unused for other fights.
  int index = 0;
  // The page of the tournament's screen that opens after the fight, unless `back` names another view.
  RuxViewType viewType = RuxViewType::kMain;
  // The view that opens after the fight; empty for the tournament's screen.
  Route back = {};
};

/// Top Billing as its screens see it. Each answer of the server tells how the tournament stands; until the next one,
/// the clock tells what goes on.
class RuxFightSystem : public Actor {
 public:
  explicit RuxFightSystem(Client& client);
  using Done = std::function<void()>;
  using GotPlayer = std::function<void(const RuxFightPlayer&)>;

  const RuxFight& getRuxFight() const { return _ruxFight; }
  /// The last tournament that is over, for its highlights.
  const RuxFight& getRuxFightReport() const { return _ruxFightReport; }

  /// Asks how the tournament stands, and opens its screen.
  void tryEnter(const ShowRuxFight& data = {});
  /// Asks how the tournament stands; `go` then opens its screen.
  void prepare(Done go);

  // --- the clock
  RuxTimeStatus getCurRoundTimeStatus() const;
  struct Remains {
    std::int64_t seconds = 0;
    // The seconds as minutes or hours, such as "01:24" or "01:00:00".
    std::string text;
  };
  /// The time until teams are locked (kPreEmbattle) or fight (kPreNoEmbattle); 0 for any other state.
  Remains getRemainTime(RuxTimeStatus status) const;
  static std::string timeText(std::int64_t seconds);
  /// Seconds until today's first fights; nothing before 05:00 and once they have begun.
  std::optional<std::int64_t> getStartRemainTime() const;
  std::string getFinalRoundText(int round) const;
  /// "Round 7", or what a round of the last eight is called.
  std::string getRoundText(int round) const;

  /// The rival of the round that comes is much stronger than the hero who waits for him, and there is time to do
  /// something about it.
  bool isDangerous() const;

  // --- what entrances show
  bool hasRedPoint() const;
  /// The player has never opened the tournament since it was unlocked.
  bool hasNewOpenEffect() const;
  /// Whether the tournament is on: from the first fight of the day to the end of the last.
  bool isActive() const;
  bool getIsBetOpen() const;
  bool getCanJoin() const;
  /// What can be done now, in a few words; "" for nothing.
  std::string getStateText() const;
  /// Why the player should come in now: fights, or open bets when he has not been there today; "" for no reason.
  std::string getNowText() const;
  /// A sentence with the hours for signing up, and when the fights begin.
  std::string getHoursText() const;
  bool isBettingFinished() const;
  bool isWdReportWatched(int index) const;

  // --- heroes, the strongest first
  std::vector<std::string> getOwnHeroIds() const;
  std::vector<std::string> getHeroIdsByType(std::string_view heroType) const;
  void sortHeroList(std::vector<std::string>& heroes) const;

  // --- requests
  /// Asks how the tournament stands. When there is none yet, `done` isn't called.
  void requestData(Service::Waiting waiting = Service::Waiting::Shown, Done done = {});
  /// Signs the player up for today's tournament.
  void requestApply();
  /// Heroes by round, for those rounds that change: {"3": ["H002"]}.
  using Teams = std::map<std::string, std::vector<std::string>>;
  void requestTeamUp(Teams form, Done done = {}, bool notShowTips = false);
  /// Lets the server choose the teams of all rounds that can still be changed.
  void requestAutoTeamUp();
  /// Asks for a player's teams in today's tournament, or in yesterday's while he has none in today's.
  void requestPlayerInfo(const std::string& rid, GotPlayer got);
  /// Asks for a player's teams in today's tournament.
  void requestTodayPlayerInfo(const std::string& rid, GotPlayer got);
  /// Asks how the tournament stands, for the screen that shows the player's next rival.
  void requestRefreshCurrVsInfo(Done done = {});
  /// Asks how the tournament stands, for the screen that shows the last eight.
  void requestRefreshTourInfo();
  /// Asks for the results of all fights of the last round.
  void requestFindCurRoundVsInfo(Done done, Service::Waiting waiting = Service::Waiting::Shown);
  void requestRoundBoxReward(int round);
  /// Opens the boxes of all rounds.
  void requestOneKeyRuxFight();
  /// Tells the server what the player uses. Nothing follows from it.
  void requestInSystemPulse(const std::string& funcName);
  /// Asks for the last tournament that is over, with its highlights.
  void requestTourVsShow(Done done, Service::Waiting waiting = Service::Waiting::Shown);
  /// Shows a highlight of that tournament.
  void requestWatchTourVsShow(const RuxReplay& record, Service::Waiting waiting = Service::Waiting::Shown);
  /// Shows any other fight again.
  void requestBattleRecord(const RuxReplay& record, Service::Waiting waiting = Service::Waiting::Shown);
  /// Asks on whom the player can bet, and at which odds.
  void requestOddPlayerList(Done done);
  /// Bets at the odds that the player has seen. `fallen` runs when they are lower by now, or he can't bet at all.
  void requestBets(const RuxFightOddPlayer& on, int bettingType, Done done, Done fallen);

  /// Shows a fight; false when there is nothing to show.
  bool enterBattle(const ArenaFight& fight, const RuxReplay& record);

  /// Who has won a fight that the player has watched today; "" for any other. The server tells it after the round.
  std::string getSeenWinner(const std::string& reportId) const;

  void updateMyTeamResult(const Value& playerInfo) { _ruxFight.syncTeam(playerInfo); }
  void clearOldData();

 private:
  bool isUnlock() const;
  std::int64_t now() const;
  void askPlayer(const Ask<protocol::ruxfight::PlayerId, protocol::ruxfight::OnePlayer>& ask, const std::string& rid,
                 GotPlayer got);
  const Value& tourData() const;

  RuxFightService& _service = get<RuxFightService>();
  RuxFight _ruxFight, _ruxFightReport;
  // Winners' names, by the id of the report.
  std::map<std::string, std::string> _seenWinners;
};

}  // namespace qel
