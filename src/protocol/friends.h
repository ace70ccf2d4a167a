#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about friends.
///
///   player.friendInfo {applyCount, friendCount, given, taken}   the last two count today's gifts
///
/// A card describes a player: {rid, nickname, level, combat, topHeroesCombat, headImg, headFrame, vipLevel, clubName,
/// slogan, groupId, online, lastOfflineTime (s), paper: true for a neighbour}. Cards of friends also have canSend and
/// canReceive, which are about gifts, close: the number of gifts between the two, and remark: the name that the player
/// gave the friend. Cards of players who have sent a friend request also have message and applyTime (s); those of
/// proposed players, recommendType and recommendFactor.
namespace qel::protocol::friends {

/// A list of cards.
using Cards = Value;

/// How many players the client remembers as met lately: enough for all friends and thirty others.
inline constexpr std::size_t kMostMet = 90;
struct FriendListRequest {
  // Players met lately, whose cards the client wants besides.
  std::optional<std::vector<std::string>> met;
  FIELDS(met)
};
struct FriendLists {
  Cards friends, applies, met;
  // How many players have not answered the player's applications yet.
  int asked = 0;
  FIELDS(friends, applies, met, asked)
};
inline constexpr Ask<FriendListRequest, FriendLists> kFriendList{11401};

struct FriendSearch {
  // The name to look for. Without a name the server proposes players.
  std::optional<std::string> name;
  FIELDS(name)
};
struct FoundPlayers {
  Cards players;
  FIELDS(players)
};
inline constexpr Ask<FriendSearch, FoundPlayers> kFindFriends{11402};

struct Application {
  // The player to ask, and a few words to him.
  std::string rid;
  std::optional<std::string> message;
  FIELDS(rid, message)
};
struct Applied {
  // The two are friends now, because the other player had applied as well.
  bool joined = false;
  FIELDS(joined)
};
inline constexpr Ask<Application, Applied> kApplyFriend{11403};

struct ApplyAnswer {
  std::string rid;
  bool yes = false;
  FIELDS(rid, yes)
};
inline constexpr Ask<ApplyAnswer> kAnswerApply{11404};

struct Somebody {
  std::string rid;
  FIELDS(rid)
};
inline constexpr Ask<Somebody> kRemoveFriend{11405};

struct Page {
  // The number of the first blocked player to send, from 1, and how many to send.
  Count start, count;
  FIELDS(start, count)
};
struct BlockedPlayers {
  Cards players;
  // How many players are blocked in all.
  int total = 0;
  FIELDS(players, total)
};
inline constexpr Ask<Page, BlockedPlayers> kBlackListPage{11406};
inline constexpr Ask<Somebody> kAddToBlackList{11407}, kLeaveBlackList{11408};

/// What the player and another one are to each other.
struct Friendship {
  int isFriend = 0;
  // How many gifts the two have given each other.
  std::int64_t close = 0;
  FIELDS(isFriend, close)
};
inline constexpr Ask<Somebody, Friendship> kSimpleFriendInfo{11409};

struct SomeFriends {
  std::vector<std::string> rids;
  FIELDS(rids)
};
inline constexpr Ask<SomeFriends> kGiveGifts{11410};
struct Gifts {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
inline constexpr Ask<SomeFriends, Gifts> kTakeGifts{11411};

struct Remark {
  std::string rid, remark;
  FIELDS(rid, remark)
};
inline constexpr Ask<Remark> kFriendRemark{11412};

struct FoughtDuel {
  // Whether the player who asked for the duel has won.
  bool won = false;
  Value records;
  FIELDS(won, records)
};
inline constexpr Ask<Somebody, FoughtDuel> kFriendPk{11417};

/// A friend, an application or a gift has come or gone, so the client should ask for its lists.
inline constexpr qel::Push<> kPushFriends{1140};

enum ResultCode : int {
  // The player's list of friends is full.
  kFriendsFull = 20111,
  // The other player's list of friends or applications is full.
  kOthersFull = 20112,
  // One of the two ignores the other.
  kIsIgnored = 20113,
  // The player has sent too many applications today.
  kTooManyApplies = 20114,
  // The player has given or taken all gifts that a day allows.
  kGiftLimit = 20115,
  kAlreadyFriends = 20116,
  kBadWords = 20117,
  // The player's energy is full, so the gifts stay where they are.
  kNoRoomForGifts = 20118,
};

}  // namespace qel::protocol::friends
