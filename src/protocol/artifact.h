#pragma once

/// What client and server say to each other about Props.
///
///   player.develop.artifacts {artifact id: ...}
///     stage           0 in its crate, then the coat it wears
///     artiPoints      {point id: {level}}: of this coat; earlier coats count in full
///     time, timeBefore  actions taken ever, and before this coat
///     pos             {place from 0: point id}: for the kind that grows by choice, in the order in which they came
///     pointLvUpChoice {place from 0: point id}: what it offers now
///     paid            {item id: amount}: in this coat, for whoever starts it afresh
///     rewards         {coat: {progress: 2}}: those that were taken
///     artiSouls       {soul id: 1}: those at work
///     artiLogs        {entry: {time}}: server seconds
///
/// All else follows from these by rules that both sides run, so it can't be out of date: what may be unpacked, which
/// points can rise, how far research is.
namespace qel::protocol::artifact {

enum Opcode : int {
  kUpArtifactPoint = 14201,   // {id, pointId}
  kUpArtifact = 14202,        // {id}: unpacks it, or gives it the next coat
  kRsetArtifact = 14203,      // {id} -> {rewards}
  kUnlockSoul = 14204,        // {id, soulId}
  kRsetSoul = 14205,          // {id, soulId}: without a soul all of them
  kArtiRewards = 14206,       // {id, rewardIds} -> {rewards}
  kHistoryRewards = 14207,    // {id} -> {rewards}
  kUpArtifactIlvana = 14209,  // {id, actionId} -> {Flag, Point: {point id: levels}}
};

}  // namespace qel::protocol::artifact
