#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct FriendPvpRecord;
class FriendPvp;
}  // namespace qel

/// What client and server say to each other about duels by invitation. The fight itself is described in
/// protocol/live.h.
///
/// A room is always sent as {roomId, op, type, fighting, playerInfo: [{id, host, nickname, headImg, headFrame, level,
/// combat, ready}]}. `type` is the battleType of the next duel: see protocol/live.h. Rooms are gone when the server
/// restarts.
namespace qel::protocol::duel {

inline constexpr Ask<Nothing, Written<FriendPvp>> kCreateRoom{14511};

struct Guest {
  std::string guestId;
  FIELDS(guestId)
};
inline constexpr Ask<Guest> kInviteFriend{14512};

struct GuestPage {
  // "friend" or "club"
  std::string type;
  std::optional<int> start, end;
  FIELDS(type, start, end)
};
/// Has only the list that was asked for.
struct Guests {
  std::optional<Written<std::vector<FriendPvpRecord>>> friends, club;
  int total = 0, online = 0;
  template <class F>
  void fields(F& f) {
    f("friend", friends), f("club", club), f("total", total), f("online", online);
  }
};
inline constexpr Ask<GuestPage, Guests> kInvitingList{14513};

struct Host {
  std::string hostId;
  FIELDS(hostId)
};
inline constexpr Ask<Host> kAcceptInvitation{14514};

struct Refusal {
  std::string hostId;
  // 1: the player wants no more invitations from this host today.
  std::optional<int> screen;
  FIELDS(hostId, screen)
};
inline constexpr Ask<Refusal> kRefuseInvitation{14515};
inline constexpr Ask<> kBattleReady{14516}, kCancelReady{14517}, kKickOut{14518}, kLeaveRoom{14519},
    kBattleStart{14520};
/// The player's screen is ready. The fight begins when both players have sent this.
inline constexpr Ask<> kAckEnterBattle{14521};
/// The room, with result: {winner, name, reason, detail} of the player's last duel.
inline constexpr Ask<Nothing, Written<FriendPvp>> kFinishBattle{14523};
inline constexpr Ask<Nothing, Written<FriendPvp>> kRefreshRoom{14524};

/// Whether the player is still in the room. A player who sends nothing for 30 s is removed from it.
struct Inside {
  bool inside = false;
  FIELDS(inside)
};
inline constexpr Ask<Nothing, Inside> kHeartBeat{14525};

enum : int {
  // The room, whenever something in it has changed.
  kRoomBroadcast = 2411,
  // {id, nickname, headImg, headFrame, level, combat}: the host.
  kReceiveInvitation = 2412,
  // {id}: the guest
  kReceiveRefuse = 2413,
  // {}
  kKickedOut = 2414,
};

/// What has happened in a room, as its `op`.
enum class FriendPvpState : int {
  kEnter = 1001,
  kBattle = 1003,
  kHostKickOut = 1004,
  kGuestEnter = 2001,
  kGuestReady = 2002,
  kGuestCancelReady = 2003,
  kGuestLeave = 3002,
  kHostLeave = 3003,
  // The fight was called off.
  kPVPFaild = 4002,
};

// There is no guest, or he isn't ready yet.
inline constexpr int kNotReady = 12304;
// The room, the invitation or the result is not there any more.
inline constexpr int kRoomGone = 20310;
// A player of the duel is offline, in another fight, or must not be invited.
inline constexpr int kTheyAreBusy = 20311;

}  // namespace qel::protocol::duel
