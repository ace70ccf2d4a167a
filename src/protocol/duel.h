#pragma once

/// What client and server say to each other about duels by invitation. The fight itself is live: see protocol/live.h.
///
/// A room, wherever it is told, is {roomId, op, type, fighting, playerInfo: [{id, host, nickname, headImg, headFrame,
/// level, combat, ready}]}. Rooms live in memory alone.
namespace qel::protocol::duel {

enum Opcode : int {
  kCreateRoom = 14511,        // {} -> room
  kInviteFriend = 14512,      // {guestId} -> {}
  kInvitingList = 14513,      // {type: "friend" or "club", start, end} -> {friend or club: [cards], total, online}
  kAcceptInvitation = 14514,  // {hostId} -> {}
  kRefuseInvitation = 14515,  // {hostId, screen: 1 for no more from this one today} -> {}
  kBattleReady = 14516,       // {} -> {}
  kCancelReady = 14517,       // {} -> {}
  kKickOut = 14518,           // {} -> {}
  kLeaveRoom = 14519,         // {} -> {}
  kBattleStart = 14520,       // {} -> {}
  kAckEnterBattle = 14521,    // {} -> {}: the fight begins when both have said so
  kFinishBattle = 14523,      // {} -> room, with result: {winner, name, reason, detail} of the player's last duel
  kRefreshRoom = 14524,       // {} -> room
  kHeartBeat = 14525,         // {} -> {inside}: whoever is silent for 30 s has left
};

enum Push : int {
  kRoomBroadcast = 2411,      // room
  kReceiveInvitation = 2412,  // {id, nickname, headImg, headFrame, level, combat}: the host
  kReceiveRefuse = 2413,      // {id}: the guest
  kKickedOut = 2414,          // {}
};

/// What a room tells of, in `op`.
enum class FriendPvpState : int {
  kEnter = 1001,
  kBattle = 1003,
  kHostKickOut = 1004,
  kGuestEnter = 2001,
  kGuestReady = 2002,
  kGuestCancelReady = 2003,
  kGuestLeave = 3002,
  kHostLeave = 3003,
  kPVPFaild = 4002,
};

inline constexpr int kNotReady = 12304;
inline constexpr int kRoomGone = 20310;
inline constexpr int kTheyAreBusy = 20311;

}  // namespace qel::protocol::duel
