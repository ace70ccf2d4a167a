#pragma once

/// What client and server say to each other about a player's card: {isBlack, basicInfo: a card of protocol/friends.h
/// with isFriend, isRobot, canInvite, praiseNum, canPraise (liked already), familiarity; team: [{pos, id, level, star,
/// quality}], ranks: [{type, rank}], game: of the contest asked for {rank}, at the World Stage {stage, rankInStage}}.
/// What is asked of the Derby names the theme besides, as themeId.
namespace qel::protocol::playerinfo {

enum Opcode : int {
  kPlayerInfo = 11501,    // {rid, showType} -> a card
  kPraisePlayer = 11502,  // {rid} -> {praiseNum}
  kCompareTeams = 11503,  // {rid, type: a CombatCmpType} -> {own, other: a card with the team's combat,
                          // ways: [{id: a row of "CombatCompare", own, other}]}
  kPlayerHero = 11504,    // {rid, heroId, type} -> a hero as protocol/chat.h describes those that are shown
};

/// Whose teams are compared: the main ones, or those of a contest.
struct CombatCmpType {
  static constexpr const char *kCommon = "common", *kArena = "arena", *kGroupArena = "groupArena",
                              *kClubArena = "clubArena", *kCrossArena = "crossArena";
};

}  // namespace qel::protocol::playerinfo
