#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
class RuxFight;
struct ArenaFight;
struct Reward;
struct RuxFightOddPlayer;
struct RuxFightPlayer;
struct RuxFightReport;
struct RuxHighlight;
}  // namespace qel

/// What client and server say to each other about Top Billing, a contest that is held each evening. Answers with a
/// RuxFight carry all that its State has.
///
///   player.tourData {
///     day    the game day of the last contest for which the player has signed up
///     house  the number of the list that the player is on, since a day has several lists when many sign up
///     seen   1 once the player has opened the mode}
namespace qel::protocol::ruxfight {

// Where the player's data keeps the state described above.
inline const std::string kPart = "player.tourData";

inline constexpr Ask<Nothing, Written<RuxFight>> kEnter{14531};
// Signs up for today's contest. The reply also has the player's own teams, as playerInfo.
inline constexpr Ask<Nothing, Written<RuxFight>> kApply{14532};
inline constexpr Ask<Nothing, Written<RuxFight>> kRefreshCurrVsInfo{14537}, kRefreshTourInfo{14538};

/// {round: hero ids}, for the rounds "1" to "13". "14" holds substitutes, who fill gaps in any team.
struct Teams {
  std::map<std::string, std::vector<std::string>> form;
  FIELDS(form)
};
struct OnePlayer {
  Written<RuxFightPlayer> playerInfo;
  FIELDS(playerInfo)
};
inline constexpr Ask<Teams, OnePlayer> kTeamUp{14533};
inline constexpr Ask<Nothing, OnePlayer> kAutoTeamUp{14534};

struct PlayerId {
  std::string rid;
  FIELDS(rid)
};
// A player's teams in the contest that is shown at the moment.
inline constexpr Ask<PlayerId, OnePlayer> kPlayerInfo{14535};
inline constexpr Ask<PlayerId, OnePlayer> kTodayPlayerInfo{14536};

/// The fights of the last round.
struct Reports {
  Written<std::vector<RuxFightReport>> reports;
  FIELDS(reports)
};
inline constexpr Ask<Nothing, Reports> kFindCurRoundVsInfo{14539};

struct Box {
  Whole<1, 13> round;
  FIELDS(round)
};
struct OpenedBox {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
inline constexpr Ask<Box, OpenedBox> kRoundBoxReward{14540};
/// Opens all boxes. The reply is {round: its rewards}.
inline constexpr Ask<Nothing, Written<std::map<std::string, std::vector<Reward>>>> kOnekeyReward{14541};

struct Pulse {
  std::string funcName;
  FIELDS(funcName)
};
inline constexpr Ask<Pulse> kInSystemPulse{14542};

/// The last contest that is over, with wonderful: [RuxHighlight] and watched: [index] besides.
inline constexpr Ask<Nothing, Written<RuxFight>> kTourVsShow{14543};

struct Highlight {
  int index = 0;
  std::string reportId;
  FIELDS(index, reportId)
};
struct WatchedHighlight {
  Written<ArenaFight> fight;
  std::vector<int> watched;
  FIELDS(fight, watched)
};
inline constexpr Ask<Highlight, WatchedHighlight> kWatchTourVsShow{14544};

struct ReportToWatch {
  std::string reportId;
  FIELDS(reportId)
};
struct RecordedFight {
  Written<ArenaFight> fight;
  FIELDS(fight)
};
inline constexpr Ask<ReportToWatch, RecordedFight> kBattleRecord{14545};

struct Odds {
  Written<std::vector<RuxFightOddPlayer>> odds;
  FIELDS(odds)
};
inline constexpr Ask<Nothing, Odds> kOddPlayerList{14546};

struct Bet {
  std::string bettedId;
  // 0 for the small bet, 1 for the big one.
  int bettingType = 0;
  // The odds that the player has seen. The request is refused if they have fallen since.
  double odd = 0;
  FIELDS(bettedId, bettingType, odd)
};
inline constexpr Ask<Bet, Odds> kBets{14547};

// There is no contest to show. The client then opens no screen.
inline constexpr int kNoContestYet = 11310;
// Nobody can sign up for the contest at this time.
inline constexpr int kListClosed = 20304;
// The player has not signed up for the contest.
inline constexpr int kNotListed = 20305;
// One of the heroes is in more rounds than he may be.
inline constexpr int kHeroTired = 20306;
inline constexpr int kTeamsLocked = 20307;
inline constexpr int kHasBet = 20308;
inline constexpr int kBetsClosed = 20309;
// The odds have fallen since the player has seen them.
inline constexpr int kOddsFell = 20314;

}  // namespace qel::protocol::ruxfight
