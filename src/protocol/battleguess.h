#pragma once

/// What client and server say to each other about guessing who wins. It is an activity, so requests and data are those
/// of protocol/activity.h, with the row "Act_Bet":
///
///   fights {battle id: BattleGuessRecord}, bets {battle id: BattleGuessBet}
///   right: right guesses so far, dbCoinTimes: purchases of today
namespace qel::protocol::battleguess {

/// The "doActivityType" of a request, with its other parameters.
enum Operation : int {
  // {betNumId, rid, coins: one of "Bet_Stakes"}
  kBet = 101,
  // {}: buys more coins for guessing with diamonds.
  kBuy = 103,
  // {betNumId} -> {report: ArenaFight}
  kWatch = 104,
};

inline constexpr int kBetsClosed = 20309;
inline constexpr int kGuessedAlready = 20312;
// The player is in this fight, and may only bet on himself, because he could lose on purpose.
inline constexpr int kAgainstYourself = 20313;

}  // namespace qel::protocol::battleguess
