#pragma once

#include <optional>
#include <string>

#include "protocol/Ask.h"

/// What client and server say to each other in the chat.
///
/// A room is {type: a ChatRoomType, id}. A message is {id, type: a MessageType, channelIds, sender, time (ms), content,
/// params, battleStatus: a DateBattleStatus}. Ids of messages grow with time. A message that was changed later has the
/// number of that change in `changed`, from the same sequence as the ids. A sender is a card of protocol/friends.h with
/// {id, offlineTime} besides.
///
///   player.dateBattle {times, maxTimes, messageId, sendTime (s), cost: {id, amount}, rewards: {"1": 1 or 2}}
///     Each of today's duels has brought a winner's reward (1) or a loser's (2), by its number.
///   player.playerShareInfo {MessageType: {times, maxTimes}}
///
/// What `params` holds depends on the message's type:
///
///   kSystem      {key, params}: a text of the game
///   kRedPocket   {itemId, total, senderInfo, opened: [{rid, nickname, rewards, time}], bestIndex: number of
///                the player who got most, from 1, closed: true when its day is over}
///   kDateBattle  once the duel is over: {reportId, guest, names, won: by the message's sender}
///   kReport      {gameEnv, names, won}
///   kHeroSoul    {id, level}
///   kMainTeam    {team, combat}
///   kHero        {heroId, rare, heroType, combat, star, level, quality, modelId, soulMap: {slot: {id, level}},
///                potential: {index, id, level}, relations: [{id, level, lock}]}
namespace qel::protocol::chat {

struct Since {
  // The highest `id` or `changed` of a message that the client knows.
  std::int64_t since = 0;
  FIELDS(since)
};
/// `members` are senders by role id, `rooms` {roomType: {roomId: {messages}}}, `read` {roomType: {roomId: id of the
/// last message read}}, `lockState` {roomType: true where nobody may write}.
struct History {
  Value members, rooms, read, lockState, openRedPackets;
  FIELDS(members, rooms, read, lockState, openRedPackets)
};
inline constexpr Ask<Since, History> kHistory{12001};

struct Line {
  int roomType = 0;
  // Only for private rooms, because a player has just one room of each other type.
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
  // The room to post in, a ChatRoomType, and the MessageType of the message.
  int roomType = 0, type = 0;
  // What to show: {soulId}, {heroId}, {reportId, gameEnv}, or nothing for the main team.
  Value object;
  FIELDS(roomType, type, object)
};
inline constexpr Ask<Share> kShare{12005};

struct MessageId {
  std::int64_t id = 0;
  FIELDS(id)
};
struct Records {
  Value records;
  FIELDS(records)
};
inline constexpr Ask<MessageId, Records> kSharedReport{12006};

struct DateInvitation {
  // roomType and roomId are ignored, because all invitations are posted in the same room.
  std::optional<int> roomType;
  std::optional<std::string> roomId;
  // {content}: the text of the invitation.
  Value message;
  FIELDS(roomType, roomId, message)
};
inline constexpr Ask<DateInvitation> kSendDate{12011};
inline constexpr Ask<MessageId> kCancelDate{12012};
/// {live} when both players are online and free: a room for them opens, and they fight themselves. Otherwise their
/// teams have fought already, and the answer is {won, records}.
struct AcceptedDate {
  std::optional<bool> won;
  std::optional<Value> records;
  std::optional<bool> live;
  FIELDS(won, records, live)
};
inline constexpr Ask<MessageId, AcceptedDate> kAcceptDate{12013};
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
/// Opens a red pocket, or shows what others got when nothing is left in it.
inline constexpr Ask<MessageId, OpenedPocket> kOpenRedPocket{12022};

struct Complaint {
  std::string rid, content;
  std::int64_t time = 0;
  Whole<1, 9> reason;
  FIELDS(rid, content, time, reason)
};
inline constexpr Ask<Complaint> kReportPlayer{12031};

/// New or changed messages: [{roomType, roomId, message, sender}]. Many at once come together, and a player who doesn't
/// look at the chat gets only the latest. `skipped` then tells the client to ask for the history later.
struct NewMessages {
  Value lines;
  std::optional<bool> skipped;
  FIELDS(lines, skipped)
};
inline constexpr qel::Push<NewMessages> kPushMessage{1200};
/// The client tells {looks}: whether the player has the chat open.
inline constexpr int kSetOpen = 12007;

enum ResultCode : int {
  kTooFast = 20121,
  // The player is not in this room, or nobody can write there.
  kNotYourRoom = 20122,
  kTooLong = 20123,
  // One of the two players ignores the other.
  kIsIgnored = 20124,
  // The player's last message was the same.
  kSaidBefore = 20125,
  // The player has shown as much of this kind as a day allows.
  kNoSharesLeft = 20126,
  // The invitation or the fight does not exist any more.
  kGone = 20127,
  // The player has an open invitation already.
  kDateWaits = 20128,
  // The player doesn't have what he wants to show.
  kNothingToShow = 20129,
  // The player is much stronger than the one who has sent the invitation.
  kNoFairDuel = 20130,
  // The server's owner has switched the chat off.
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

/// The state of an invitation to a duel: closed, open, fought, or being fought.
struct DateBattleStatus {
  static constexpr int kOver = 0, kWaits = 1, kFought = 2, kFights = 3;
};

/// The part of a channel's id before the first "-".
struct ChannelType {
  static constexpr const char *kBase = "base", *kChat = "chat", *kPrivate = "private", *kChatRoom = "room",
                              *kFilter = "filter", *kFlow = "flow";
};

struct ChannelId {
  static constexpr const char *kWorld = "chat-world", *kUnion = "chat-club", *kTeam = "chat-team",
                              *kSystem = "base-system", *kDateBattle = "chat-date", *kCamp = "chat-camp",
                              *kTeamBattle = "chat-teamBattle";
  // Shows several channels together: players who look for partners, and the player's own team.
  static constexpr const char* kTeamBattleFilter = "filter-teamBattle";
  // Shows several channels together in the chat on the home screen.
  static constexpr const char* kHomeFilter = "filter-home";
  // The messages that run over other screens.
  static constexpr const char* kFlow = "flow-all";
};

}  // namespace qel::protocol::chat
