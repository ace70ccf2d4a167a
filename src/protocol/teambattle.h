#pragma once

/// What client and server say to each other about Four Hands.
///
///   player.tbInfo {
///     team     {id, rival, captain, quick, players: {slot from "1": {rid, nickname, paper, heroId, level, star,
///     quality,
///              combat, trait, buffId, passStages}}, boxes: {index from "1": {rid, nickname, heroId, reward: a row of
///              "Reward"}}}
///     collect  {id of "TeamBattleCollect": {count, level, completeTs}}}   fights won beside a hero, rewards taken
///
/// A team lasts until the day turns. Its members fight on their own, each with all four heroes; the server fights every
/// battle again from the reported inputs. A box that somebody has earned and left comes by mail.
namespace qel::protocol::teambattle {

enum Opcode : int {
  kCreateTeam = 12201,        // {rivalId}
  kQuickJoin = 12202,         // {rivalId}: into a team that waits for somebody, or a new one
  kLeaveTeam = 12203,         // {}: before the first fight
  kForbidQuickJoin = 12204,   // {forbid}: the captain alone
  kSelectHero = 12205,        // {heroId}
  kSelectBuff = 12206,        // {buffId}
  kInviteList = 12207,        // {} -> {players}: cards as friends have them
  kInvite = 12208,            // {rid}: one who could join
  kJoinTeam = 12209,          // {teamId}: an invitation is accepted, or the team is open to all
  kWorldInvite = 12210,       // {}: calls for partners in the chat
  kEnterTeamBattle = 12211,   // {places: {slot: cell}} -> {stage: {stageId, level, combatPower}, playerData,
                              //   logicSeed, dataSeed}; whoever has no place gets one
  kFinishTeamBattle = 12212,  // {battle, resultData} -> {result, passStages, parted, hp, hpTotal}
                              //   `battle` is its logicSeed: the last battle's answer is given again. `parted`: its
                              //   team was yesterday's
  kOpenTeamBox = 12213,       // {index} -> {rewards}
  kGetCollectReward = 12214,  // {id} -> {rewards}
};

/// {teamId, nickname, rivalId}: somebody wants this player in a team.
inline constexpr int kPushInvite = 1190;

enum ResultCode : int {
  kTeamFull = 20191,
  kTaken = 20192,        // a hero, a buff or a box that another member has
  kAskedEnough = 20193,  // whoever is to be invited
  kNotInvited = 20194,
};

}  // namespace qel::protocol::teambattle
