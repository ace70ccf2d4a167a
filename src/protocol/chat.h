#pragma once

#include <optional>
#include <string>

#include "protocol/Ask.h"

/// What client and server say to each other in the chat.
///
/// A room is {type, id}: one of ChatRoomType, and which of its kind. A message is {id, type: a MessageType, channelIds,
/// sender, time (ms), content, params, battleStatus: a DateBattleStatus}; ids grow in the order in which things were
/// said. One that has changed since has a later number of the same row as `changed`. A sender is a card of
/// protocol/friends.h with {id, offlineTime} besides.
///
///   player.dateBattle {times, maxTimes, messageId, sendTime (s), cost: {id, amount}, rewards: {"1": 1 won, 2 lost}}
///   player.playerShareInfo {MessageType: {times, maxTimes}}
///
/// What `params` holds, by type: kSystem {key, params} of a text of ours; kRedPocket {itemId, total, senderInfo,
/// opened: [{rid, nickname, rewards, time}], bestIndex, closed: after its day}; kDateBattle, once fought, {reportId,
/// guest, names, won: by the first}; kReport {gameEnv, names, won}; kHeroSoul {id, level}; kMainTeam {team, combat};
/// kHero {heroId, rare, heroType, combat, star, level, quality, modelId, soulMap: {slot: {id, level}}, potential:
/// {index, id, level}, relations: [{id, level, lock}]}.
namespace qel::protocol::chat {

struct Since {
  // The last known number.
  std::int64_t since = 0;
  FIELDS(since)
};
/// `members` are senders by role id, `rooms` {roomType: {roomId: {messages}}}, `read` {roomType: {roomId: id}},
/// `lockState` {roomType: true where nobody may write}.
struct History {
  Value members, rooms, read, lockState, openRedPackets;
  FIELDS(members, rooms, read, lockState, openRedPackets)
};
inline constexpr Ask<Since, History> kHistory{12001};

struct Line {
  int roomType = 0;
  // Of a private room: shared ones need none.
  std::optional<std::string> roomId;
  std::string content;
  FIELDS(roomType, roomId, content)
};
inline constexpr Ask<Line> kSay{12003};

struct ReadUpTo {
  int roomType = 0;
  std::optional<std::string> roomId;
  std::int64_t id = 0;
  FIELDS(roomType, roomId, id)
};
inline constexpr Ask<ReadUpTo> kRead{12004};

struct Share {
  // Of the message: a MessageType.
  int roomType = 0, type = 0;
  Value object;
  FIELDS(roomType, type, object)
};
inline constexpr Ask<Share> kShare{12005};

/// Of a message.
struct MessageId {
  std::int64_t id = 0;
  FIELDS(id)
};
struct Records {
  Value records;
  FIELDS(records)
};
inline constexpr Ask<MessageId, Records> kSharedReport{12006};

struct DateCall {
  // Of the ring, which everybody shares.
  std::optional<int> roomType;
  std::optional<std::string> roomId;
  // {content}
  Value message;
  FIELDS(roomType, roomId, message)
};
inline constexpr Ask<DateCall> kSendDate{12011};
inline constexpr Ask<MessageId> kCancelDate{12012};
/// Fought already, or `live`: a room of both opens.
struct TakenDate {
  std::optional<bool> won;
  std::optional<Value> records;
  std::optional<bool> live;
  FIELDS(won, records, live)
};
inline constexpr Ask<MessageId, TakenDate> kTakeDate{12013};
inline constexpr Ask<MessageId, Records> kDateReport{12014};

struct SentPocket {
  std::string itemId;
  FIELDS(itemId)
};
inline constexpr Ask<SentPocket> kSendRedPocket{12021};
struct OpenedPocket {
  Value message;
  FIELDS(message)
};
// Also when none was left.
inline constexpr Ask<MessageId, OpenedPocket> kOpenRedPocket{12022};

struct Complaint {
  std::string rid, content;
  std::int64_t time = 0;
  Whole<1, 9> reason;
  FIELDS(rid, content, time, reason)
};
inline constexpr Ask<Complaint> kReportPlayer{12031};

/// Said just now, or changed: {roomType, roomId, message, sender}. Where many talk at once they come together, and who
/// is not looking hears the last one alone: then some were `skipped`, and stand in the history.
struct Said {
  Value lines;
  std::optional<bool> skipped;
  FIELDS(lines, skipped)
};
inline constexpr qel::Push<Said> kPushMessage{1200};
/// Told by a client whose player looks at the chat, or no longer does: {looks}.
inline constexpr int kLook = 12007;

enum ResultCode : int {
  kTooFast = 20121,
  kNotYourRoom = 20122,
  kTooLong = 20123,
  // Paper can't read, or one of both wants nothing of the other.
  kNobodyListens = 20124,
  kSaidBefore = 20125,
  kNoSharesLeft = 20126,
  // The invitation, the fight.
  kGone = 20127,
  // One invitation at a time.
  kDateWaits = 20128,
  kNothingToShow = 20129,
  kNoFairDuel = 20130,
  kChatClosed = 20131,
};

struct ChatRoomType {
  static constexpr int kSystem = 1, kUnion = 2, kTeam = 3, kSelf = 4, kPrivate = 5, kChatRoom = 6, kTeamBattle = 7,
                       kWorld = 8, kDateBattle = 9, kCamp = 10, kAll = 99;
};

enum class MessageType : int {
  kSystem = 1,
  kPlayer = 2,
  kDateBattle = 3,
  kRedPocket = 4,
  kHeroSoul = 5,
  kMainTeam = 6,
  kReport = 7,
  kHero = 8,
};

/// Of an invitation to a duel: whether somebody may still come, or has; then both may still be at it.
struct DateBattleStatus {
  static constexpr int kOver = 0, kWaits = 1, kFought = 2, kFights = 3;
};

/// What stands before the first "-" of a channel's id.
struct ChannelType {
  static constexpr const char *kBase = "base", *kChat = "chat", *kPrivate = "private", *kChatRoom = "room",
                              *kFilter = "filter", *kFlow = "flow";
};

struct ChannelId {
  static constexpr const char *kWorld = "chat-world", *kUnion = "chat-club", *kTeam = "chat-team",
                              *kSystem = "base-system", *kDateBattle = "chat-date", *kCamp = "chat-camp",
                              *kTeamBattle = "chat-teamBattle";
  // Who looks for partners, and the own team.
  static constexpr const char* kTeamBattleFilter = "filter-teamBattle";
  // What the Foyer hears.
  static constexpr const char* kHomeFilter = "filter-home";
  // Passes by on other screens.
  static constexpr const char* kFlow = "flow-all";
};

}  // namespace qel::protocol::chat
