#pragma once

#include <string>
#include <string_view>

/// What client and server say to each other about the Road Show.
///
///   player.saStages {
///     point    where the company stands
///     stars    {point id: how many of its boss's three fights are won}
///     load     {item id: {amount, time}}   what lay on the cart at that second; what came since is worked out
///     taken    when the cart was last unloaded
///     rack     how often its roof was made larger
///     here     since when the player watches, 0 for whoever is away; today: seconds of the bonus for it used before
///     enemy    {number, hp, seed, strikes, helps, time}   who blocks the road, and how often each side has struck
///              the company's own blows are limited; after the last one the next enemy goes on with the hp left
///     flair    strikes since the last Showpiece
///     boxes    {slot from 0: {quality, endTime}}
///     waiting  [quality]: as many again for which there was no place yet, the best first
///     bought   {currency: times today}}
///
/// All times are seconds of the server's clock. Every blow follows from the enemy's seed and its number, so the server
/// only hears how many there were. An answer without a description is {rewards}.
namespace qel::protocol::adventure {

inline std::string roadPath(std::string_view field) { return "player.saStages." + std::string(field); }

enum Opcode : int {
  // {}
  kBuyVitality = 10114,
  // {}
  kBuyVigour = 10115,
  // {pointId} -> {playerData, logicSeed, dataSeed, weakness}
  kEnterAdventureBattle = 10428,
  // {battle, resultData} -> {result, stars, rewards, hp, hpTotal} `battle` is its logicSeed: the last battle's answer
  // is given again.
  kFinishAdventureBattle = 10429,
  // {}: unloads the cart.
  kObtainAdventureReward = 10430,
  // {pointId}
  kChangeAdventurePoint = 10431,
  // {}
  kLeaveAdventureBattle = 10432,
  // {beats, helps}: the player's blows and the company's own -> {rewards, boxes, lost}: how many were left there, and
  // how many had no room.
  kFinishAdEnemy = 10434,
  // {}: strikes until all vigour is spent -> {rewards, enemyNum, boxes, lost}
  kWipeOneFinishAdEnemy = 10436,
  // {positionId}: a box whose time is up.
  kObtainAdBoxReward = 10437,
  // {positionId}: the best box that waits goes to this free place.
  kChangeAdBoxRewardIndex = 10438,
  // {positionId}: opens it before its time, for a price.
  kUnlockAdBoxReward = 10439,
  // {positionId}: leaves it behind.
  kCloseAdBoxReward = 10440,
  // {}: the player is here.
  kEnterAdventureStage = 10441,
  // {}
  kLeaveAdventureStage = 10442,
  // {}: a larger roof.
  kBuyAdventureRewardMax = 10444,
  // {} -> {damage, rewards, boxes, lost}
  kUniqueSkillDamage = 10445,
  // {pointId}: beats a boss again that has nothing left to teach.
  kWipeAdventureStage = 10446,
};

}  // namespace qel::protocol::adventure
