#pragma once

/// What client and server say to each other about a player's card: {isBlack, basicInfo: a card of protocol/friends.h
/// with isFriend, isRobot, canInvite, praiseNum, canPraise (liked already), familiarity; team: [{pos, id, level, star,
/// quality}], ranks: [{type, rank}]}.
namespace qel::protocol::playerinfo {

enum Opcode : int {
  kPlayerInfo = 11501,    // {rid, showType} -> a card
  kPraisePlayer = 11502,  // {rid} -> {praiseNum}
};

}  // namespace qel::protocol::playerinfo
