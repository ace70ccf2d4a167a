#pragma once

/// What client and server say to each other about guessing who wins. It is an activity, so requests and data are those
/// of protocol/activity.h, with the row "Act_Bet":
///
///   fights {battle id: BattleGuessRecord}, bets {battle id: BattleGuessBet}
///   right: guesses so far, dbCoinTimes: purchases of today
namespace qel::protocol::battleguess {

/// "doActivityType".
enum Operation : int {
  kBet = 101,    // {betNumId, rid, coins: one of "Bet_Stakes"}
  kBuy = 103,    // {}: more Hunches, for diamonds
  kWatch = 104,  // {betNumId} -> {report: ArenaFight}
};

inline constexpr int kBetsClosed = 20309;
inline constexpr int kGuessedAlready = 20312;
inline constexpr int kAgainstYourself = 20313;  // whoever fights could lose on purpose

}  // namespace qel::protocol::battleguess
