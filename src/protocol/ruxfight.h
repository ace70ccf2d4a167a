#pragma once

#include <string>

/// What client and server say to each other about Top Billing. Requests that change how things stand are answered with
/// the whole of it, a RuxFight::State; a player's own teams come as {playerInfo: RuxFightPlayer}.
///
///   player.tourData {
///     day    the game day on whose list the player stands
///     house  which of that day's lists it is
///     seen   1 once the player has looked in}
namespace qel::protocol::ruxfight {

inline const std::string kPart = "player.tourData";

enum Opcode : int {
  kEnter = 14531,               // {} -> State
  kApply = 14532,               // {} -> State, playerInfo
  kTeamUp = 14533,              // {form: {round: [hero ids]}}: "1" to "13", and "14" for the wings -> {playerInfo}
  kAutoTeamUp = 14534,          // {} -> {playerInfo}
  kPlayerInfo = 14535,          // {rid} -> {playerInfo}: of the evening that is on show
  kTodayPlayerInfo = 14536,     // {rid} -> {playerInfo}
  kRefreshCurrVsInfo = 14537,   // {} -> State
  kRefreshTourInfo = 14538,     // {} -> State
  kFindCurRoundVsInfo = 14539,  // {} -> {reports: [RuxFightReport]}: of the round that was fought last
  kRoundBoxReward = 14540,      // {round} -> {rewards}
  kOnekeyReward = 14541,        // {} -> {round: rewards}
  kInSystemPulse = 14542,       // {funcName} -> {}
  kTourVsShow = 14543,          // {} -> State of the last evening, wonderful: [RuxHighlight], watched: [index]
  kWatchTourVsShow = 14544,     // {index, reportId} -> {watched, fight: ArenaFight, isPreContest}
  kBattleRecord = 14545,        // {reportId} -> {fight: ArenaFight, isPreContest}
  kOddPlayerList = 14546,       // {} -> {odds: [RuxFightOddPlayer]}
  kBets = 14547,                // {bettedId, bettingType, odd: as it was shown} -> {odds}
};

inline constexpr int kSweeping = 11310;  // there is no evening yet: nobody has come for days
inline constexpr int kListClosed = 20304;
inline constexpr int kNotListed = 20305;
inline constexpr int kHeroTired = 20306;  // it has played enough
inline constexpr int kTeamsLocked = 20307;
inline constexpr int kOneBet = 20308;
inline constexpr int kBetsClosed = 20309;
inline constexpr int kOddsFell = 20314;

}  // namespace qel::protocol::ruxfight
