#pragma once

#include <string>
#include <string_view>

/// What client and server say to each other about the Moth Map.
///
///   player.mythData {
///     times     runs that may still be begun today
///     points    {stretch: the highest floor reached there}; it is won once that is its last one
///     best      {map: {score, floor}}: of the best run
///     floors    {map: the highest floor ever entered}
///     grow      {perk: level}
///     letters   {map: how many were read}
///     globalDp  {score, rewardList, takenRewards}: the finds of all maps; mapDps {map: the same, and tasks}
///     dpSkills  {skill: level}: what finds have taught the company
///   }
///
/// The run itself is the server's. It tells of it in the answers:
///
///   {gameInfo: {mapId, pointId, floorLevel, score, die, win, infinite}, player: {chiefHeroId, heroes, team,
///    reviveTimes, bag, effects, buyPerksTimes}, cells, status, fight, number}
///
/// Moth Dust is the currency "IR_MythGrow"; on the map its rewards have type 7 and code "0".
namespace qel::protocol::myth {

inline std::string mythPath(std::string_view field) { return "player.mythData." + std::string(field); }

enum Opcode : int {
  kEnter = 13201,       // {} -> the whole run, or nothing when there is none
  kSetOut = 13202,      // {pointId} -> the same, {rewards, finds: [id]} of the floors before, and {reached}: finds here
  kActions = 13203,     // {actions, number} -> {res, d: {cells or floor, player, gameInfo}, display}
  kSaveTeam = 13204,    // {team: {waves, sub}} -> {d}
  kAutoTeam = 13205,    // {} -> {team}: only a proposal
  kRevive = 13206,      // {reviveType: 1 or 2, chooseHeroes: [hero id]} -> {d}
  kGoHome = 13207,      // {} -> {win, floor, kill, rewards}
  kLearnSkill = 13208,  // {id} -> {skillBook: {id: {level}}}
  kBuyPerks = 13209,    // {} -> {skillBook: {}}
  kTakeDpReward = 13210  // {mapId, index}: without a map of all; index from 1 -> {rewards}
};

/// A "doActivityType" of the Moth Week's ranking: {club, start, end} -> {lb: [row], pr: the player's own row}, who of a
/// club has caught what.
inline constexpr int kShowPlayers = 102;

}  // namespace qel::protocol::myth
